/*
 * Keeps the models of a presentation, finds them by the address of their node and counts edits.
 * Each reported change raises one common counter, whose new value is stamped on the models and
 * parts concerned, so caches need only compare numbers. When nodes are dropped or the trees
 * released, the models lose their node but stay owned here, so that pointers to them remain valid.
 * It also remembers shape ids that differ from those in the file until they can be written.
 */
#include "host/document/modelregistry.h"

#include "host/document/shapetree.h"
#include "host/package/journal.h"

#include <algorithm>
#include <string_view>

AbstractModel* ModelRegistry::find(pugi::xml_node node) const
{
    const auto found = m_byNode.find(node.internal_object());
    return found == m_byNode.end() ? nullptr : found->second;
}

void ModelRegistry::enter(pugi::xml_node node, std::unique_ptr<AbstractModel> model)
{
    if (!model)
        return;
    // The map only points; m_models owns. A second model for the same node takes its place in the
    // map, but the first lives on.
    m_byNode[node.internal_object()] = model.get();
    m_models.push_back(std::move(model));
}

void ModelRegistry::enterAlias(pugi::xml_node node, AbstractModel& model)
{
    m_byNode[node.internal_object()] = &model;
}

quint64 ModelRegistry::revision(const package::Part& part) const
{
    const auto found = m_parts.find(&part);
    // 0 means that no change was reported for the part; the first change gives a higher number.
    return found == m_parts.end() ? 0 : found->second.all;
}

quint64 ModelRegistry::revisionBesideShapes(const package::Part& part) const
{
    const auto found = m_parts.find(&part);
    return found == m_parts.end() ? 0 : found->second.besideShapes;
}

quint64 ModelRegistry::revisionBesideEffects(const package::Part& part) const
{
    const auto found = m_parts.find(&part);
    return found == m_parts.end() ? 0 : found->second.besideEffects;
}

int ModelRegistry::replacedShapeId(pugi::xml_node shape) const
{
    if (m_replacedShapeIds.empty())
        return 0;
    const auto found = m_replacedShapeIds.find(shape.internal_object());
    return found == m_replacedShapeIds.end() ? 0 : found->second.second;
}

void ModelRegistry::replaceShapeId(pugi::xml_node shape, int id)
{
    // The node is stored beside its address, because takeShapeIdsToWrite needs the node itself.
    m_replacedShapeIds[shape.internal_object()] = {shape, id};
}

std::vector<std::pair<pugi::xml_node, int>> ModelRegistry::takeShapeIdsToWrite()
{
    std::vector<std::pair<pugi::xml_node, int>> found;
    if (m_editedParts.empty())
        return found;
    for (const auto& [key, replaced] : m_replacedShapeIds) {
        const auto& [shape, id] = replaced;
        // Entries aren't erased once written. They drop out here as soon as the file says the same
        // id.
        if (shapetree::idOf(shape) == id)
            continue;
        const package::Part* part = package::partHolding(shape);
        // Nothing can be written to what an edit has removed, be it the shape or its whole page.
        if (part && m_editedParts.count(part) && part->isInForce(shape))
            found.push_back(replaced);
    }
    // Only the list of parts is used up: an id that was passed over gets its next chance when its
    // part is edited again.
    m_editedParts.clear();
    return found;
}

void ModelRegistry::releaseTrees()
{
    // Models go first, while their objects are still listed; afterwards the maps hold nothing that
    // leads into the old trees.
    for (const auto& model : m_models) {
        model->m_node = {};
        model->dropCaches();
    }
    m_byNode.clear();
    m_replacedShapeIds.clear();
    m_parts.clear();
    m_editedParts.clear();
    ++m_revision;
}

void ModelRegistry::nodeChanged(package::Part& part, pugi::xml_node node)
{
    ++m_revision;
    bool inShapes = false;
    bool inEffects = false;
    // An edit counts for everything around it, so the way up to the root stamps each model it
    // meets, and notes on the way whether it passes the shapes or the timing.
    for (pugi::xml_node one = node; one; one = one.parent()) {
        const std::string_view name = one.name();
        inShapes = inShapes || name == "p:spTree";
        inEffects = inEffects || name == "p:timing";
        if (AbstractModel* model = find(one))
            model->m_revision = m_revision;
    }
    // An edit inside p:spTree raises all and besideEffects but not besideShapes, so caches that
    // don't depend on shapes stay good.
    Revisions& revisions = m_parts[&part];
    revisions.all = m_revision;
    if (!inShapes)
        revisions.besideShapes = m_revision;
    if (!inEffects)
        revisions.besideEffects = m_revision;
    if (!m_replacedShapeIds.empty())
        m_editedParts.insert(&part);
}

void ModelRegistry::partChanged(package::Part& part)
{
    ++m_revision;
    // It isn't known what changed within the part, so all three counts move; of the models, only
    // the root's is stamped.
    m_parts[&part] = {m_revision, m_revision, m_revision};
    if (AbstractModel* model = find(part.root()))
        model->m_revision = m_revision;
}

void ModelRegistry::tagsChanged(package::TagStore&) {}

void ModelRegistry::nodeDropped(package::Part&, pugi::xml_node node)
{
    // Another node may get the address of this one, so nothing may lead from it any more.
    struct Walker : pugi::xml_tree_walker {
        ModelRegistry& registry;
        explicit Walker(ModelRegistry& registry)
            : registry(registry)
        {
        }
        bool for_each(pugi::xml_node& below) override
        {
            registry.forget(below.internal_object());
            return true;
        }
    } walker(*this);
    // traverse visits what lies below the node but not the node itself.
    forget(node.internal_object());
    node.traverse(walker);
}

void ModelRegistry::forget(const void* node)
{
    m_replacedShapeIds.erase(node);
    const auto found = m_byNode.find(node);
    if (found == m_byNode.end())
        return;
    // If the dropped node was only an alias, the model keeps its own node and caches, and just
    // this entry goes.
    if (found->second->m_node.internal_object() == node) {
        found->second->m_node = {};
        found->second->dropCaches();
    }
    m_byNode.erase(found);
}
