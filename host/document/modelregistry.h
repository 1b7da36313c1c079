// Leads from nodes to their objects, and tells the objects what the journal does to their nodes.
#pragma once

#include "host/document/model.h"
#include "host/package/journallistener.h"

#include <functional>
#include <memory>
#include <memory_resource>
#include <unordered_map>
#include <unordered_set>
#include <vector>

class ModelRegistry : public package::JournalListener
{
public:
    // The object of a node, if one was made.
    AbstractModel* find(pugi::xml_node node) const;

    template<class T>
    T* find(pugi::xml_node node) const
    {
        return dynamic_cast<T*>(find(node));
    }

    // The object of a node, made now when there is none yet.
    template<class T>
    T* obtain(pugi::xml_node node, const std::function<std::unique_ptr<T>()>& make)
    {
        if (!node)
            return nullptr;
        if (T* known = find<T>(node))
            return known;
        std::unique_ptr<T> made = make();
        T* model = made.get();
        enter(node, std::move(made));
        return model;
    }

    // A second node that leads to the same object: a slide's entry in the list of slides.
    void enterAlias(pugi::xml_node node, AbstractModel& model);

    // All grow with edits, undone and redone ones included, and never answer an old number again.
    quint64 revision() const { return m_revision; }                 // any edit of the presentation
    quint64 revision(const package::Part& part) const;              // any edit of the part
    quint64 revisionBesideShapes(const package::Part& part) const;  // edits of its links or outside its shape tree
    quint64 revisionBesideEffects(const package::Part& part) const; // all but those of its animations

    // Ids in memory for shapes whose id in the file was taken already. They outlast undo.
    int replacedShapeId(pugi::xml_node shape) const; // 0 = none
    void replaceShapeId(pugi::xml_node shape, int id);
    // Those that the tree doesn't have yet although their page was edited since the last call.
    std::vector<std::pair<pugi::xml_node, int>> takeShapeIdsToWrite();

    void releaseTrees(); // the presentation closes: all objects become free for good

    void nodeChanged(package::Part& part, pugi::xml_node node) override;
    void nodeDropped(package::Part& part, pugi::xml_node node) override;
    void partChanged(package::Part& part) override;
    void tagsChanged(package::TagStore& tags) override;

private:
    struct Revisions {
        quint64 all = 0;
        quint64 besideShapes = 0;
        quint64 besideEffects = 0;
    };

    void enter(pugi::xml_node node, std::unique_ptr<AbstractModel> model);
    void forget(const void* node);

    std::pmr::monotonic_buffer_resource m_entries; // like the objects, their entries go with the presentation only
    std::pmr::unordered_map<const void*, AbstractModel*> m_byNode{&m_entries};
    std::unordered_map<const void*, std::pair<pugi::xml_node, int>> m_replacedShapeIds;
    std::unordered_map<const package::Part*, Revisions> m_parts;
    std::unordered_set<const package::Part*> m_editedParts; // as long as there are replaced ids
    std::vector<std::unique_ptr<AbstractModel>> m_models;   // freed with the presentation object only
    quint64 m_revision = AbstractModel::firstRevision;
};
