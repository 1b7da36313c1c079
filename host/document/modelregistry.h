// Leads from nodes to their objects, and tells the objects what the journal does to their nodes.
#pragma once

#include "host/document/model.h"

#include <functional>
#include <memory>
#include <unordered_map>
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

    quint64 revision() const { return m_revision; } // grows with every edit of the presentation

    void nodeChanged(package::Part& part, pugi::xml_node node) override;
    void nodeInserted(package::Part& part, pugi::xml_node node) override;
    void nodeRemoved(package::Part& part, pugi::xml_node node) override;
    void nodeDropped(package::Part& part, pugi::xml_node node) override;
    void partChanged(package::Part& part) override;
    void tagsChanged(package::TagStore& tags) override;

private:
    void enter(pugi::xml_node node, std::unique_ptr<AbstractModel> model);

    std::unordered_map<const void*, AbstractModel*> m_byNode;
    std::vector<std::unique_ptr<AbstractModel>> m_models; // freed with the presentation object only
    quint64 m_revision = 1;
};
