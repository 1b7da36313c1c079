/*
 * Turns a classifier's answer about one page into tree nodes, asking the context which text lines
 * or objects stand at the places it names. buildPageShapeNodes reads "page_shapes" in order, and
 * the class id of an element decides whether it becomes an outline, a diagram, or a single text or
 * picture. Those ways meet in spanNode and pictureNode, which carry over shape guids, text and
 * sizes. The context names things at the same place in turn, so elements must be read in the order
 * of the answer. A null node means that the class is unknown or nothing usable was found.
 */
#include "zenpando/beautify/recognition/answers/page_nodes.h"

#include "zenpando/beautify/recognition/answers/classifier_answers.h"
#include "zenpando/beautify/recognition/asking/shape_descriptions.h"
#include "zenpando/document/commontree/pictures.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"

using namespace beautify_common_data;

namespace beautify_ai_recognize
{

namespace
{

constexpr int soundMedia = 2;

// The class id is the place in the list, so an entry put in the middle would shift those after it:
// 16 has to stay Diagram and 17 OutLine, as diagramClass and outlineClass have it. Ids outside 0
// to 22 give Unknown.
NodeType nodeTypeOfClass(int classId)
{
    using enum NodeType;
    static const QVector<NodeType> types = {Title,   SubTitle, BgPicture, Logo,       Qrcode,  ContentOrnament,
                                            Span,    Author,   Company,   Year,       Date,    Contact,
                                            Picture, Table,    Chart,     SectionNum, Diagram, OutLine,
                                            Video,   Webpage,  Ole,       Formula,    WebShape};
    return types.value(classId, Unknown);
}

DiagramType diagramTypeOfClass(int classId)
{
    using enum DiagramType;
    static const QVector<DiagramType> types = {Sequence, Discrete, Step, Circle, Pyramid};
    return types.value(classId, Sequence);
}

template<class Node>
std::unique_ptr<Node> createAs(NodeType type) // null when nodes of that type are none of the class
{
    // The cast is tried while the pointer still owns the node, and only a fitting node is
    // released; another one is freed on return.
    NodePtr node = createNode(type);
    return std::unique_ptr<Node>(dynamic_cast<Node*>(node.get()) ? static_cast<Node*>(node.release()) : nullptr);
}

} // namespace

PageNodeBuilder::PageNodeBuilder(ClassifierAnswerContext& context, const ShapeGuids& guids, const QString& pageGuid)
    : m_context(context)
    , m_guids(guids)
    , m_pageGuid(pageGuid)
{
}

Nodes PageNodeBuilder::buildPageShapeNodes(const QJsonValue& answer)
{
    Nodes nodes;
    for (const QJsonValue element : answer["page_shapes"].toArray())
        if (NodePtr node = buildPageShapeNode(element))
            nodes.push_back(std::move(node));
    return nodes;
}

NodePtr PageNodeBuilder::buildPageShapeNode(const QJsonValue& element)
{
    switch (const NodeType type = nodeTypeOfClass(element["class_id"].toInt())) {
    case NodeType::Unknown:
        return nullptr;
    case NodeType::Span:
        return buildTextOutline(element);
    case NodeType::Diagram:
        return buildDiagramNode(element["diagram"]);
    case NodeType::OutLine:
        return buildOutline(element["outline"]);
    default:
        return buildClassNode(element, type);
    }
}

NodePtr PageNodeBuilder::buildClassNode(const QJsonValue& element, NodeType type)
{
    // A node is made and thrown away just to learn whether this type is a kind of Span. If it is
    // not, the element is an object, and its box is all that is needed.
    if (!createAs<Span>(type)) {
        const VirtualShapeBox* box = m_context.matchObject(element);
        return box ? pictureNode(*box, type) : nullptr;
    }
    const TextMatches lines = m_context.matchVirtualShapes(element);
    if (!lines.empty() && isEquationObject(*lines.front()->shape))
        return pictureNode(*lines.front(), NodeType::Formula);
    std::unique_ptr<Span> span = spanNode(lines, type);
    if (span && type == NodeType::Year)
        span->text = extractYear(span->text);
    return span;
}

NodePtr PageNodeBuilder::buildTextOutline(const QJsonValue& element)
{
    // A text that proves to be an equation comes back as a Formula and is not wrapped in an
    // outline.
    NodePtr node = buildClassNode(element, NodeType::Span);
    if (!node || node->nodeType() != NodeType::Span)
        return node;
    auto outline = std::make_unique<OutLine>();
    outline->shapeGuids = guidsOf(static_cast<Span&>(*node));
    outline->addChild(std::move(node));
    return outline;
}

NodePtr PageNodeBuilder::buildOutline(const QJsonValue& items)
{
    auto outline = std::make_unique<OutLine>();
    outline->attachmentId = m_pageGuid;
    const bool hasItems = buildClassIdTree(items, *outline, [&](const QJsonValue& item) {
        const QString words = item["position_text"].toString().trimmed();
        // An item with blank words is dropped before matching, so it takes no lines from the
        // context. What is named below it is dropped too.
        std::unique_ptr<Span> span =
            words.isEmpty() ? nullptr : spanNode(m_context.matchVirtualShapes(item), NodeType::Span);
        if (!span)
            return span;
        span->text = words;
        for (const QString& guid : guidsOf(*span))
            outline->addShapeGuid(guid);
        return span;
    });
    return hasItems ? std::move(outline) : nullptr;
}

NodePtr PageNodeBuilder::buildDiagramNode(const QJsonValue& object)
{
    // Without this check a missing class would be read as 0 and pass for a Sequence.
    if (!object["class_id"].isDouble())
        return nullptr;
    auto diagram = std::make_unique<Diagram>();
    diagram->type = diagramTypeOfClass(object["class_id"].toInt());
    for (const QJsonValue group : object["groups"].toArray())
        diagram->addChild(buildDiagramGroupItem(group, int(diagram->children().size()) + 1));
    return diagram->children().empty() ? nullptr : std::move(diagram);
}

NodePtr PageNodeBuilder::buildDiagramGroupItem(const QJsonValue& group, int number)
{
    static const QVector<NodeType> types = {NodeType::Title, NodeType::ItemNum, NodeType::Text};
    auto item = std::make_unique<DiagramItem>();
    for (const QJsonValue element : group.toArray()) {
        // The default of -1 keeps an element without a class from being taken for 0, a Title.
        const NodeType type = types.value(element["class_id"].toInt(-1), NodeType::Unknown);
        if (type == NodeType::Unknown)
            continue;
        std::unique_ptr<Span> span = spanNode(m_context.matchVirtualShapes(element), type);
        if (auto* counted = dynamic_cast<ItemNum*>(span.get()))
            counted->num = number;
        item->addChild(std::move(span));
    }
    return item->children().empty() ? nullptr : std::move(item);
}

NodePtr PageNodeBuilder::pictureNode(const VirtualShapeBox& box, NodeType type) const
{
    if (isEquationObject(*box.shape))
        type = NodeType::Formula;
    else if (type == NodeType::Video && box.shape->drawing().mediaType() == soundMedia)
        type = NodeType::Audio;
    // The type has to be one whose nodes are Pictures, because the result is used without a test
    // for null.
    std::unique_ptr<Picture> picture = createAs<Picture>(type);
    picture->attachmentId = m_pageGuid;
    picture->shapeId = QString::number(box.shapeId);
    picture->shapeGuid = m_guids.value(box.shapeId);
    picture->width = int(box.shapeBox.width());
    picture->height = int(box.shapeBox.height());
    return picture;
}

// One line puts its guid in shapeGuid, several put theirs in shapeGuids, each once: two lines of
// shape 4 and one of shape 7 give two guids. Readers should go through guidsOf, which hides the
// difference.
std::unique_ptr<Span> PageNodeBuilder::spanNode(const TextMatches& lines, NodeType type) const
{
    if (lines.empty())
        return nullptr;
    std::unique_ptr<Span> span = createAs<Span>(type);
    span->text = textOfLines(lines);
    span->attachmentId = m_pageGuid;
    if (lines.size() == 1) {
        span->shapeGuid = m_guids.value(lines.front()->shapeId);
        return span;
    }
    for (const KVirtualTextShape* line : lines)
        if (m_guids.contains(line->shapeId))
            span->shapeGuids += m_guids[line->shapeId];
    span->shapeGuids.removeDuplicates();
    return span;
}

QString textOfLines(const TextMatches& lines)
{
    QString joined;
    for (size_t i = 0; i < lines.size(); ++i) {
        // Lines of one shape are parted by a carriage return, those of different shapes by
        // nothing: "A" and "B" of shape 3, then "C" of shape 5, give "A\rBC".
        if (i > 0 && lines[i]->shapeId == lines[i - 1]->shapeId && !joined.isEmpty())
            joined += QChar::CarriageReturn;
        joined += lines[i]->text.trimmed();
    }
    return joined;
}

QStringList guidsOf(const Span& span)
{
    return span.shapeGuids.isEmpty() && !span.shapeGuid.isEmpty() ? QStringList{span.shapeGuid} : span.shapeGuids;
}

bool buildClassIdTree(const QJsonValue& items, ContainerNode& root, const SpanMaker& make)
{
    constexpr int deepest = 64; // trees are walked by recursion
    QHash<QString, ContainerNode*> nodes;
    for (const QJsonValue item : items.toArray()) {
        const QString name = item["class_id"].toString();
        const int cut = name.lastIndexOf(QLatin1Char('_'));
        // "1_2" is cut at its last underscore and looks for "1", which must have come earlier in
        // the answer; "1" has no underscore and goes below the root.
        ContainerNode* parent = cut < 0 ? &root : nodes.value(name.left(cut));
        // A class id that is no string reads as an empty name, which would otherwise land below
        // the root.
        if (!item["class_id"].isString() || !parent || name.count(QLatin1Char('_')) > deepest)
            continue;
        std::unique_ptr<Span> span = make(item);
        // The plain pointer stays good after the move, since the tree then owns the same node. Of
        // two items with one name, the first gets the children.
        if (span && !nodes.contains(name))
            nodes.insert(name, span.get());
        parent->addChild(std::move(span));
    }
    return !nodes.isEmpty();
}

} // namespace beautify_ai_recognize
