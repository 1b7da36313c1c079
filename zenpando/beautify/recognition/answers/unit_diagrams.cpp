/*
 * Builds diagram nodes from the graphic units of a slide and tells the caller which shapes they
 * cover. The units come either from tags or from a fresh recognition; both ways lead to
 * appendDiagrams, which makes a diagram of each fitting unit, puts the tree's guids in place of
 * shape ids and hands the diagram to the container. The ids returned are those that other nodes
 * should leave alone. Shapes with text or content that no node names are left out of them, so that
 * they can still get nodes elsewhere.
 */
#include "zenpando/beautify/recognition/answers/unit_diagrams.h"

#include "zenpando/beautify/identify/automatic/kxpandosmartdiagramrecognizemgr.h"
#include "zenpando/beautify/info/common_data_diagram.h"
#include "zenpando/document/commontree/pictures.h"
#include "zenpando/document/commontree/spans.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/units/kbeautifyslide.h"

#include "host/document/shape.h"

using namespace beautify_common_data;

namespace beautify_ai_recognize
{

namespace
{

std::vector<KPandoBeautifyUnit*> topGraphicUnits(const KBeautifySlide& units)
{
    std::vector<KPandoBeautifyUnit*> top = units.findChildUnits({}, {}, {});
    std::erase_if(top, [](const KPandoBeautifyUnit* unit) { return !unit->isGraphicUnit(); });
    return top;
}

// One item with one child shows no relation between things, so it is not worth a diagram.
bool holdsOneThing(const Diagram& diagram)
{
    const auto* item =
        diagram.children().size() == 1 ? dynamic_cast<DiagramItem*>(diagram.children()[0].get()) : nullptr;
    return item && item->children().size() == 1;
}

// Answers the id of the node's shape, if it names one.
std::optional<int> remapNodeShapeGuid(TreeNodeBase& node, const ShapeGuids& guids, const QString& attachmentId)
{
    // The node comes with a shape id written as its guid: "12" becomes the guid of shape 12. If
    // the map has none, "12" stays, yet the id is still answered. A guid that is no number leaves
    // the node untouched.
    const auto remap = [&](auto& leaf) -> std::optional<int> {
        bool isNumber = false;
        const int id = leaf.shapeGuid.toInt(&isNumber);
        if (!isNumber)
            return {};
        leaf.shapeGuid = guids.value(id, leaf.shapeGuid);
        leaf.attachmentId = attachmentId;
        return id;
    };
    if (node.nodeType() == NodeType::Picture)
        return remap(static_cast<Picture&>(node));
    auto* span = dynamic_cast<Span*>(&node);
    return span ? remap(*span) : std::nullopt;
}

// A text or an object that has no node, such as a decoration with words, must not vanish with the diagram's shapes.
bool isLostWithoutNode(Shape& shape, const Diagram& diagram)
{
    // The shapes of a Hierarchy all count as covered, since their ids cannot be learned from its
    // nodes.
    if (diagram.type == DiagramType::Hierarchy) // its nodes name no shapes
        return false;
    const KBeautifyShapeUnit unit(&shape);
    return BEAUTIFYDOCUMENT::shapeHasText(&shape) ||
           (!BEAUTIFYDOCUMENT::isTextlessShape(&shape) && !unit.isUnitTypeI() && !unit.isUnitTypeX());
}

} // namespace

std::set<int> collectGraphicUnitShapeIds(_Slide& slide)
{
    KBeautifySlide units(&slide);
    units.buildUnits();
    std::set<int> ids;
    for (const KPandoBeautifyUnit* unit : topGraphicUnits(units))
        for (const Shape* shape : unit->shapes())
            ids.insert(shape->id());
    return ids;
}

AppendedDiagrams appendDiagrams(ContainerNode& container, const ShapeGuids& guids, const QString& attachmentId,
                                const KBeautifySlide& units)
{
    AppendedDiagrams appended;
    for (const KPandoBeautifyUnit* unit : topGraphicUnits(units)) {
        std::unique_ptr<Diagram> diagram = buildCommonDataDiagram(*unit);
        // The shapes of a unit that is passed over are not reported, so they stay free for other
        // nodes.
        if (!diagram || diagram->children().empty() || holdsOneThing(*diagram))
            continue;
        // Ids are gathered in two steps: first those that nodes name, then the unit's shapes that
        // can do without a node. Both need the diagram, so it is moved into the container last.
        visitDescendants(*diagram, [&](TreeNodeBase& node) {
            if (const std::optional<int> id = remapNodeShapeGuid(node, guids, attachmentId))
                appended.shapeIds.insert(*id);
        });
        for (Shape* shape : unit->shapes())
            if (!isLostWithoutNode(*shape, *diagram))
                appended.shapeIds.insert(shape->id());
        appended.units.insert(unit);
        container.addChild(std::move(diagram));
    }
    return appended;
}

std::set<int> appendTaggedDiagrams(ContainerNode& container, const ShapeGuids& guids, const QString& attachmentId,
                                   _Slide& slide)
{
    KBeautifySlide units(&slide);
    units.buildUnits();
    // Only the ids are handed on, because the unit pointers come from the local units object.
    return appendDiagrams(container, guids, attachmentId, units).shapeIds;
}

std::set<int> appendRecognizedDiagrams(ContainerNode& container, const ShapeGuids& guids, const QString& attachmentId,
                                       _Slide& slide)
{
    // Recognition has to run before the units are built from its results. Without a manager, they
    // are built from what is there already.
    if (auto* manager = KxPandoSmartDiagramRecognizeMgr::instance())
        manager->recognizeSlideNow(slide, true);
    KBeautifySlide units(&slide);
    units.buildRecognizedUnits();
    return appendDiagrams(container, guids, attachmentId, units).shapeIds;
}

// The node itself is not visited. A child's own children are read after its visit, so a visit may
// change them, but it must not add or remove siblings while they are walked.
void visitDescendants(const TreeNodeBase& node, const std::function<void(TreeNodeBase&)>& visit)
{
    const auto* container = dynamic_cast<const ContainerNode*>(&node);
    if (!container)
        return;
    for (const NodePtr& child : container->children()) {
        visit(*child);
        visitDescendants(*child, visit);
    }
}

} // namespace beautify_ai_recognize
