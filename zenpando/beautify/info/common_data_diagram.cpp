/*
 * Builds a tree of nodes from a diagram unit and the units below it. The unit's letter gives the
 * type of the diagram, and the type decides how the children are read: as nested spans for a
 * hierarchy, not at all for a contrast, and otherwise as items followed by the titles. Items can
 * hold items, so itemNode and addItemContent call each other until only leaves remain. Sizes are
 * taken from the shapes and given in whole points.
 */
#include "zenpando/beautify/info/common_data_diagram.h"

#include "zenpando/document/commontree/pictures.h"
#include "zenpando/document/commontree/spans.h"
#include "zenpando/document/commontree/unit_nodes.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/units/kpandobeautifyunit.h"

#include "host/document/shape.h"

#include <QRect>

using namespace BEAUTIFYDOCUMENT;
using namespace beautify_common_data;

namespace
{

std::optional<DiagramType> diagramTypeOf(const QString& letter)
{
    static const QMap<QString, DiagramType> types = {{"l", DiagramType::Sequence},  {"m", DiagramType::Step},
                                                     {"q", DiagramType::Circle},    {"o", DiagramType::Pyramid},
                                                     {"n", DiagramType::Discrete},  {"r", DiagramType::Contrast},
                                                     {"p", DiagramType::Hierarchy}, {"d", DiagramType::Picture}};
    // Asked with contains first, because the map would answer an unknown letter with a default
    // type instead of nothing.
    return types.contains(letter) ? std::optional(types[letter]) : std::nullopt;
}

QString shapeGuidOf(const KPandoBeautifyUnit& unit)
{
    return unit.shape() ? QString::number(unit.shape()->id()) : QString();
}

// Whole points, around all its shapes.
QRect unitRect(const KPandoBeautifyUnit& unit)
{
    constexpr int twipsPerPoint = 20;
    QRect all;
    for (Shape* shape : unit.shapes()) {
        // Position and size are divided separately and lose their fractions: 7210 twips become 360
        // points. A unit without shapes leaves the rectangle null, with a width and height of 0.
        const QRect twips = getShapeOutRect(shape).toRect();
        all |= QRect(twips.left() / twipsPerPoint, twips.top() / twipsPerPoint, twips.width() / twipsPerPoint,
                     twips.height() / twipsPerPoint);
    }
    return all;
}

// Returns the exact node type, so that leafNode can still set the number of an ItemNum.
template<typename Node>
std::unique_ptr<Node> spanNode(const KPandoBeautifyUnit& unit)
{
    auto node = std::make_unique<Node>();
    fillSpanFromUnit(*node, unit);
    return node;
}

template<typename Node>
NodePtr pictureNode(const KPandoBeautifyUnit& unit, bool namesShape)
{
    auto node = std::make_unique<Node>();
    const QRect rectangle = unitRect(unit);
    node->width = rectangle.width();
    node->height = rectangle.height();
    if (namesShape)
        node->shapeGuid = shapeGuidOf(unit);
    return node;
}

NodePtr leafNode(const KPandoBeautifyUnit& unit)
{
    const QString& letter = unit.unitTypeLetter();
    if (isTitleUnitType(letter))
        return spanNode<Title>(unit);
    if (isSubTitleUnitType(letter))
        return spanNode<SubTitle>(unit);
    if (isTextUnitType(letter))
        return spanNode<Text>(unit);
    if (letter == QLatin1String("d"))
        return pictureNode<Picture>(unit, true);
    // An icon names its shape only if the unit has a picture fill.
    if (unit.isUnitTypeX())
        return pictureNode<Icon>(unit, unit.fillBlip() != nullptr);
    // Of the remaining units only numbers with the subtype d become nodes; the others give null.
    if (!unit.isUnitTypeI() || unit.unitSubType() != QLatin1String("d"))
        return nullptr;
    std::unique_ptr<ItemNum> number = spanNode<ItemNum>(unit);
    // The number comes from the place of the parent, not from the text shown. A last part that is
    // no number gives 0.
    number->num = lastPathPart(unit.parentIndex()).toInt();
    return number;
}

void addItemContent(const KPandoBeautifyUnit& unit, ContainerNode& container);

NodePtr itemNode(const KPandoBeautifyUnit& unit) // null when it would be empty
{
    auto item = std::make_unique<DiagramItem>();
    addItemContent(unit, *item);
    return item->children().empty() ? nullptr : std::move(item);
}

void addItemContent(const KPandoBeautifyUnit& unit, ContainerNode& container)
{
    // Both calls can give null, for an empty item or a leaf of no known kind, so addChild is
    // handed nulls too.
    for (const KPandoBeautifyUnit* child : unit.children())
        container.addChild(child->isTypeHOrGraphic() ? itemNode(*child) : leafNode(*child));
}

// Leaves count only inside an item. A diagram without order has no items: it holds their content itself.
void addDiagramChildren(const KPandoBeautifyUnit& unit, Diagram& diagram)
{
    for (const KPandoBeautifyUnit* child : unit.children()) {
        if (!child->isTypeHOrGraphic())
            continue;
        // Only the outermost level is dissolved: items inside such a child still become nodes of
        // their own.
        if (diagram.type == DiagramType::Discrete)
            addItemContent(*child, diagram);
        else
            diagram.addChild(itemNode(*child));
    }
}

void addDiagramTitles(const KPandoBeautifyUnit& unit, Diagram& diagram)
{
    for (const KPandoBeautifyUnit* child : unit.children())
        if (child->unitTypeLetter() == QLatin1String("t"))
            appendUnitDiagramItem(diagram, *child, std::make_unique<Title>());
}

// A span for each branch, with all its texts in one.
void addSpanChildren(const KPandoBeautifyUnit& unit, ContainerNode& node)
{
    for (const KPandoBeautifyUnit* branch : unit.children()) {
        if (!branch->isTypeHOrGraphic())
            continue;
        auto span = std::make_unique<Span>();
        // The texts are joined just as they come, with nothing put between them, so a return that
        // separates two of them must be part of the unit's text. Only one at the very end is cut:
        // "Plan\r" and "Do\r" become "Plan\rDo".
        for (const KPandoBeautifyUnit* child : branch->children())
            if (child->isUnitTypeAOrB() || isTextUnitType(child->unitTypeLetter()))
                span->text += child->unitText();
        if (span->text.endsWith(QChar::CarriageReturn))
            span->text.chop(1);
        span->shapeGuid = shapeGuidOf(*branch);
        // Deeper branches become children of this span, and their texts stay out of its own. This
        // has to happen before the span is moved into the node.
        addSpanChildren(*branch, *span);
        node.addChild(std::move(span));
    }
}

} // namespace

std::unique_ptr<Diagram> buildCommonDataDiagram(const KPandoBeautifyUnit& unit)
{
    const std::optional<DiagramType> type = diagramTypeOf(unit.unitTypeLetter());
    if (!type)
        return nullptr;
    auto diagram = std::make_unique<Diagram>();
    diagram->type = *type;
    if (type == DiagramType::Hierarchy) {
        addSpanChildren(unit, *diagram);
    } else if (type != DiagramType::Contrast) {
        addDiagramChildren(unit, *diagram);
        addDiagramTitles(unit, *diagram);
    }
    // Without shapes, or with less than a whole point in one direction, the node keeps the size it
    // was made with.
    if (const QRect rectangle = unitRect(unit); rectangle.isValid()) {
        diagram->width = rectangle.width();
        diagram->height = rectangle.height();
    }
    return diagram;
}
