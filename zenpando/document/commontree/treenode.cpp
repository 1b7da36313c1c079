/*
 * Makes nodes from type names and carries the tree between memory and JSON. One table ties a type
 * to its name and its maker, and the lookups in both directions go through it. Reading is
 * recursive: ContainerNode::fromJson asks createChild for a node per element, createChild finds
 * the type, makes the node and lets it read its own object. Writing goes down the same way through
 * writeChild.
 */
#include "zenpando/document/commontree/treenode.h"

#include "zenpando/document/commontree/diagrams.h"
#include "zenpando/document/commontree/json_members.h"
#include "zenpando/document/commontree/pictures.h"
#include "zenpando/document/commontree/root.h"
#include "zenpando/document/commontree/spans.h"

#include <QJsonArray>

#include <algorithm>

namespace beautify_common_data
{

namespace
{

// A constructor has no address, so this wraps it in a function that the table can point to.
template<class Node>
NodePtr make()
{
    return std::make_unique<Node>();
}

struct Kind {
    NodeType type;
    const char* name;
    // Null for a type that has a name but no nodes; createNode tests for it before the call.
    NodePtr (*make)();
};

// Searched from the front, so the order matters where two entries share a name: "nt_span" must
// give Span, which is why OutLine comes after it. A type that is not listed can be neither made
// nor named.
constexpr Kind kinds[] = {
    {NodeType::Span, "nt_span", make<Span>},
    {NodeType::Title, "nt_title", make<Title>},
    {NodeType::SubTitle, "nt_subtitle", make<SubTitle>},
    {NodeType::Text, "nt_text", make<Text>},
    {NodeType::Author, "nt_author", make<Author>},
    {NodeType::Date, "nt_date", make<Date>},
    {NodeType::SectionNum, "nt_section_num", make<SectionNum>},
    {NodeType::Numeric, "nt_numeric", make<Numeric>},
    {NodeType::ItemNum, "nt_item_num", make<ItemNum>},
    {NodeType::Year, "nt_year", make<Year>},
    {NodeType::Company, "nt_company", make<Company>},
    {NodeType::Contact, "nt_contact", make<Contact>},
    {NodeType::Logo, "nt_logo", make<Logo>},
    {NodeType::WebShape, "nt_webshape_chart", make<WebShape>},
    {NodeType::Formula, "nt_formula", make<Formula>},
    {NodeType::BgPicture, "nt_bg_picture", make<BgPicture>},
    {NodeType::ContentOrnament, "nt_content_ornament", make<ContentOrnament>},
    {NodeType::Ole, "nt_ole", make<Ole>},
    {NodeType::Qrcode, "nt_qrcode", make<Qrcode>},
    {NodeType::Video, "nt_video", make<Video>},
    {NodeType::Audio, "nt_audio", make<Audio>},
    {NodeType::Webpage, "nt_webpage", make<Webpage>},
    {NodeType::Picture, "nt_picture", make<Picture>},
    {NodeType::Icon, "nt_icon", make<Icon>},
    {NodeType::Table, "nt_table", make<Table>},
    {NodeType::Chart, "nt_chart", make<Chart>},
    {NodeType::Theme, "nt_theme", make<Theme>},
    {NodeType::Attachment, "", make<Attachment>},
    {NodeType::AttachmentItem, "", make<AttachmentItem>},
    {NodeType::Container, "nt_container", nullptr},
    {NodeType::Diagram, "nt_diagram", make<Diagram>},
    {NodeType::DiagramItem, "nt_diagram_item", make<DiagramItem>},
    {NodeType::Page, "nt_page", make<Page>},
    {NodeType::MultiPage, "nt_multi_page", make<MultiPage>},
    {NodeType::Root, "", make<Root>},
    // Shares its name with the first, which a reader takes.
    {NodeType::OutLine, "nt_span", make<OutLine>},
};

// Null for a type that is not in the table, such as Unknown; the callers test for it.
const Kind* kindOf(NodeType type)
{
    const auto found = std::find_if(std::begin(kinds), std::end(kinds), [&](auto& kind) { return kind.type == type; });
    return found == std::end(kinds) ? nullptr : found;
}

} // namespace

NodePtr createNode(NodeType type)
{
    const Kind* kind = kindOf(type);
    return kind && kind->make ? kind->make() : nullptr;
}

QString nodeTypeName(NodeType type)
{
    const Kind* kind = kindOf(type);
    return kind ? QString::fromLatin1(kind->name) : QString();
}

NodeType nodeTypeFromName(const QString& name)
{
    if (name.isEmpty())
        return NodeType::Unknown;
    // The first match wins, with letter case ignored: "NT_Title" gives Title, and "nt_span" gives
    // Span, never OutLine.
    for (const Kind& kind : kinds)
        if (name.compare(QLatin1String(kind.name), Qt::CaseInsensitive) == 0)
            return kind.type;
    return NodeType::Unknown;
}

NodePtr TreeNodeBase::createChild(const QJsonObject& object) const
{
    NodeType type = nodeTypeFromName(readJsonText(object, "node_type"));
    // OutLine cannot be reached by name, as Span takes "nt_span". It is chosen here, for an object
    // named as a diagram for which hasSpanLeaf holds.
    if (type == NodeType::Diagram && hasSpanLeaf(object))
        type = NodeType::OutLine;
    NodePtr child = createNode(type);
    // The result is dropped on purpose of the rule that an incomplete child is still a child: a
    // span without "children" reads as false and would otherwise be lost.
    if (child)
        child->fromJson(object);
    return child;
}

void ContainerNode::addChild(NodePtr child)
{
    // Keeps null out of m_children, which lets toJson use the children without a test.
    if (child)
        m_children.push_back(std::move(child));
}

void ContainerNode::toJson(QJsonObject& out) const
{
    writeText(out, "node_type", nodeTypeName(nodeType()));
    // A node without children gets no "children" member at all, not an empty array.
    if (m_children.empty())
        return;
    QJsonArray list;
    for (const NodePtr& child : m_children) {
        QJsonObject object;
        // Goes through the virtual writeChild, so a derived container can change how its children
        // are written without repeating this loop.
        writeChild(*child, object);
        list.append(object);
    }
    out.insert(QLatin1String("children"), list);
}

bool ContainerNode::fromJson(const QJsonObject& object)
{
    const QJsonValue value = object.value(QLatin1String("children"));
    const QJsonArray list = value.toArray();
    for (const QJsonValue element : list) {
        NodePtr child = element.isObject() ? createChild(element.toObject()) : nullptr;
        // Children added so far stay. If the second of three elements has no known type, the first
        // is kept, the third is never read and the result is false.
        if (!child)
            return false;
        addChild(std::move(child));
    }
    // A missing member or one of another type skips the loop as an empty array and fails here; an
    // empty array succeeds.
    return value.isArray();
}

} // namespace beautify_common_data
