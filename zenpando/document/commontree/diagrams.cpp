/*
 * Writes pages, diagrams and outlines as JSON and reads them back. Diagram and Page handle their
 * own members and leave the children to ContainerNode. An outline uses OutLine for its entries
 * too: a parent makes a child in createChild, where it also gets its text, and writes it through
 * writeChild, which renames it to a span. Outlines can also be built with addAtLevel, which walks
 * down along the last entries.
 */
#include "zenpando/document/commontree/diagrams.h"

#include "zenpando/document/commontree/json_members.h"

#include <QJsonArray>

#include <algorithm>

namespace beautify_common_data
{

// A new type needs its name here and a higher DiagramTypeCount, as a name left out of the array
// would be a null pointer.
constexpr Names<DiagramTypeCount> diagramTypes{"dt_seq", "dt_stp", "dt_cir", "dt_pyr", "dt_dis",
                                               "dt_cst", "dt_hie", "dt_pic", "dt_mat"};
constexpr Names<5> pageTypes{"pt_title", "pt_contents", "pt_section_title", "pt_text", "pt_end"};

QString diagramTypeName(DiagramType type)
{
    return nameOf(diagramTypes, type);
}

void Diagram::toJson(QJsonObject& out) const
{
    out.insert(QLatin1String("diagram_type"), diagramTypeName(type));
    writeNumber(out, "width", width);
    writeNumber(out, "height", height);
    writeText(out, "shape_guid", shapeGuid);
    writeText(out, "attachment_id", attachmentId);
    ContainerNode::toJson(out);
}

bool Diagram::fromJson(const QJsonObject& object)
{
    width = readJsonInt(object, "width");
    height = readJsonInt(object, "height");
    shapeGuid = readJsonText(object, "shape_guid");
    attachmentId = readJsonText(object, "attachment_id");
    // An unknown name ends the reading here: the sizes and ids are already set, but type keeps its
    // value and the children are not read.
    return readName(object, "diagram_type", diagramTypes, type) && ContainerNode::fromJson(object);
}

void Page::toJson(QJsonObject& out) const
{
    out.insert(QLatin1String("page_type"), nameOf(pageTypes, type));
    writeNumber(out, "width", width);
    writeNumber(out, "height", height);
    writeText(out, "attachment_id", attachmentId);
    ContainerNode::toJson(out);
}

bool Page::fromJson(const QJsonObject& object)
{
    width = readJsonInt(object, "width");
    height = readJsonInt(object, "height");
    attachmentId = readJsonText(object, "attachment_id");
    return readName(object, "page_type", pageTypes, type) && ContainerNode::fromJson(object);
}

void OutLine::toJson(QJsonObject& out) const
{
    ContainerNode::toJson(out);
    // Comes after the base call, so that this name replaces any that the base has written.
    out.insert(QLatin1String("node_type"), QLatin1String(isDiagram ? "nt_diagram" : "nt_outline"));
    writeText(out, "text", text);
    writeTexts(out, "shape_guids", shapeGuids);
    if (shapeGuids.isEmpty())
        writeText(out, "attachment_id", attachmentId);
}

void OutLine::writeChild(const TreeNodeBase& child, QJsonObject& out) const
{
    child.toJson(out);
    out.insert(QLatin1String("node_type"), nodeTypeName(NodeType::Span));
}

bool OutLine::fromJson(const QJsonObject& object)
{
    appendJsonTexts(object, "shape_guids", shapeGuids);
    attachmentId = readJsonText(object, "attachment_id");
    return ContainerNode::fromJson(object);
}

NodePtr OutLine::createChild(const QJsonObject& object) const
{
    if (readJsonText(object, "node_type").isEmpty())
        return nullptr;
    auto entry = std::make_unique<OutLine>();
    entry->text = readJsonText(object, "text");
    entry->fromJson(object);
    return entry;
}

void OutLine::addAtLevel(NodePtr node, int level)
{
    OutLine* parent = this;
    // Level 3 takes two steps down, and level 1 or less takes none. The cap keeps a huge level
    // from making a huge number of entries.
    for (int step = std::min(level, DeepestLevel); step > 1; --step)
        parent = &parent->lastEntry();
    parent->addChild(std::move(node));
}

OutLine& OutLine::lastEntry()
{
    // A last child that is no OutLine can't take entries, so a new empty one goes behind it.
    if (auto* last = children().empty() ? nullptr : dynamic_cast<OutLine*>(children().back().get()))
        return *last;
    auto made = std::make_unique<OutLine>();
    OutLine& entry = *made;
    addChild(std::move(made));
    return entry;
}

void OutLine::addShapeGuid(const QString& guid)
{
    if (!guid.isEmpty() && !shapeGuids.contains(guid))
        shapeGuids.append(guid);
}

bool hasSpanLeaf(const QJsonObject& object)
{
    const QJsonValue children = object.value(QLatin1String("children"));
    // An object with a list is judged by its children alone: a span with an empty list is no leaf,
    // while a span without a list is one.
    if (!children.isArray())
        return object.value(QLatin1String("node_type")) == QLatin1String("nt_span");
    const QJsonArray list = children.toArray();
    return std::any_of(list.begin(), list.end(),
                       [](const QJsonValue& child) { return child.isObject() && hasSpanLeaf(child.toObject()); });
}

} // namespace beautify_common_data
