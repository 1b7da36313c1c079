/*
 * Turns the units of some shapes into trees, one for each diagram. The unit root groups the
 * shapes, the model picks the units that are diagrams and gives each an id, and units with the
 * same id are merged into one node. The nodes keep pointers to the root's units and to their
 * parents, so they are valid only as long as the model is. Queries then walk the trees and return
 * pointers that the model still owns.
 */
#include "zenpando/document/diagrams/diagrammodel.h"

#include "zenpando/document/diagrams/kbeautifydiagramtoolbase.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <set>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Marks a missing id, both in what a unit's tag gives and in what the search for a free shape
// returns.
constexpr int noId = -1;

bool isDiagram(const KPandoBeautifyUnit& unit)
{
    // Diagrams inside others are parts of them. Combinations have no number.
    return unit.isGraphicUnit() && unit.unitTypeWithoutLetter().isEmpty() &&
           unitTypeLetterIndex(unit.unitTypeLetter()) >= 0;
}

// Near shapes come first, so that the id stays the same while deeper parts come and go.
int freeShapeId(const KPandoBeautifyUnit& unit, const std::set<int>& taken)
{
    for (const KPandoBeautifyUnit* child : unit.children())
        if (const Shape* shape = child->shape(); shape && taken.count(shape->id()) == 0)
            return shape->id();
    for (const KPandoBeautifyUnit* child : unit.children())
        if (const int id = freeShapeId(*child, taken); id != noId)
            return id;
    return noId;
}

// An id from the tag is taken even if another diagram has it, which is how several containers come
// together. An id borrowed from a shape must be free, or two separate diagrams would merge.
int diagramIdOf(const KPandoBeautifyUnit& unit, const std::vector<DiagramModel::Diagram>& others)
{
    if (const int id = unit.diagramUniqueId(); id != noId)
        return id;
    std::set<int> taken;
    for (const DiagramModel::Diagram& other : others)
        taken.insert(other.id);
    if (const Shape* shape = unit.shape(); shape && taken.count(shape->id()) == 0)
        return shape->id();
    return freeShapeId(unit, taken);
}

bool isInsideOneOf(const drawing::AbstractShape& shape, const DrawingShapes& others)
{
    // Walks up through all enclosing groups, so a shape deep inside nested groups is found as
    // well.
    for (drawing::AbstractShape* group = shape.parentGroup(); group; group = group->parentGroup())
        if (std::find(others.begin(), others.end(), group) != others.end())
            return true;
    return false;
}

} // namespace

DiagramNode::DiagramNode(const KPandoBeautifyUnit& unit, const DiagramNode* parent)
    : m_parent(parent)
{
    addUnit(unit);
}

// Sorts the children into groups by kind and builds their subtrees through the constructor. A
// second container adds to groups that exist already. The unit is kept by address and has to
// outlive the node.
void DiagramNode::addUnit(const KPandoBeautifyUnit& unit)
{
    m_units.push_back(&unit);
    for (const KPandoBeautifyUnit* child : unit.children()) {
        const int letterIndex = unitTypeLetterIndex(child->unitTypeLetter());
        auto group = std::find_if(m_groups.begin(), m_groups.end(),
                                  [&](const Group& other) { return other.letterIndex == letterIndex; });
        // Inserting can move the vector's content, so the iterator is taken anew from the result.
        if (group == m_groups.end())
            group = m_groups.insert(group, Group{letterIndex, {}});
        // The children remember this node's address, so a node must not be moved once it has
        // parts.
        group->nodes.push_back(std::make_unique<DiagramNode>(*child, this));
    }
}

std::vector<const DiagramNode*> DiagramNode::parts(int letterIndex) const
{
    std::vector<const DiagramNode*> parts;
    for (const Group& group : m_groups)
        for (const auto& node : group.nodes)
            if (group.letterIndex == letterIndex)
                parts.push_back(node.get());
    return parts;
}

const DiagramNode* DiagramNode::findContent(const Shape& shape) const
{
    // Only content nodes are searched, so a decoration's shape gives null. Shapes are compared by
    // address, not by id.
    const std::vector<const DiagramNode*> nodes = contentNodes();
    const auto found =
        std::find_if(nodes.begin(), nodes.end(), [&](const DiagramNode* node) { return node->shape() == &shape; });
    return found == nodes.end() ? nullptr : *found;
}

const DiagramNode* DiagramNode::item() const
{
    const DiagramNode* node = this;
    // Stops one step below the root. For a text in a pair, the way text, pair, diagram ends at the
    // pair; called on the diagram itself, the loop doesn't run and the result is null.
    while (node->m_parent && node->m_parent->m_parent)
        node = node->m_parent;
    return node->m_parent ? node : nullptr;
}

DrawingShapes DiagramNode::shapes() const
{
    DrawingShapes all;
    collectShapes(all);
    // Each shape is tested against the full list and not against what has been kept so far, so the
    // order of groups and members doesn't matter.
    DrawingShapes outer;
    std::copy_if(all.begin(), all.end(), std::back_inserter(outer),
                 [&](const drawing::AbstractShape* shape) { return !isInsideOneOf(*shape, all); });
    return outer;
}

void DiagramNode::collectShapes(DrawingShapes& found) const
{
    // All merged containers count here, whereas shape() knows only the first one's.
    for (const KPandoBeautifyUnit* unit : m_units)
        if (unit->shape())
            found.push_back(getDrawingShape(unit->shape()));
    for (const Group& group : m_groups)
        for (const auto& node : group.nodes)
            node->collectShapes(found);
}

std::vector<const DiagramNode*> DiagramNode::contentNodes() const
{
    std::vector<const DiagramNode*> found;
    collectContentNodes(found);
    return found;
}

void DiagramNode::collectContentNodes(std::vector<const DiagramNode*>& found) const
{
    // Only units that hold others are descended into. For anything else the search ends here,
    // whether the node is taken or left out.
    if (!unit().isTypeHOrGraphic()) {
        if (!unit().isUnitTypeI() && !unit().isUnitTypeX())
            found.push_back(this);
        return;
    }
    for (const Group& group : m_groups)
        for (const auto& node : group.nodes)
            node->collectContentNodes(found);
}

DiagramModel::DiagramModel(std::unique_ptr<KBeautifyUnitRoot> root)
    : m_root(std::move(root))
{
    // The root is already in place as a member, so the addresses of its units stay valid for the
    // nodes. The diagrams found so far are handed on, because their ids are taken.
    for (const KPandoBeautifyUnit* unit : m_root->collectGraphicUnits()) {
        if (!isDiagram(*unit))
            continue;
        const int id = diagramIdOf(*unit, m_diagrams);
        // Diagrams without any id must not match each other, or all of them would become one.
        const auto same = std::find_if(m_diagrams.begin(), m_diagrams.end(),
                                       [&](const Diagram& other) { return id != noId && other.id == id; });
        if (same != m_diagrams.end())
            same->node->addUnit(*unit);
        else
            m_diagrams.push_back({id, std::make_unique<DiagramNode>(*unit)});
    }
}

std::unique_ptr<DiagramModel> DiagramModel::build(const KBeautifyDiagramToolBase& tool, const DrawingShapes& shapes)
{
    std::unique_ptr<KBeautifyUnitRoot> root = tool.buildUnitTree(shapes);
    // The constructor is private, which rules out std::make_unique.
    return root ? std::unique_ptr<DiagramModel>(new DiagramModel(std::move(root))) : nullptr;
}

const DiagramNode* DiagramModel::findDiagram(int id) const
{
    const auto found =
        std::find_if(m_diagrams.begin(), m_diagrams.end(), [id](const Diagram& one) { return one.id == id; });
    return found == m_diagrams.end() ? nullptr : found->node.get();
}

const DiagramNode* DiagramModel::findDiagramWith(const Shape& content) const
{
    // Asks each tree for the content, so a shape that is only a decoration belongs to no diagram
    // here.
    const auto found = std::find_if(m_diagrams.begin(), m_diagrams.end(),
                                    [&](const Diagram& one) { return one.node->findContent(content); });
    return found == m_diagrams.end() ? nullptr : found->node.get();
}
