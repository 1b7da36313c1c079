/*
 * Turns a whole document into JSON and back. Root writes its header members, lets the root node
 * write itself into an object of its own, and has the theme and the attachments add their members
 * beside it. Reading checks the header first and stops at the first part that fails, leaving in
 * place what was read before. The two functions at the end read the JSON into a temporary Root;
 * the one that sets the type then writes the document anew from that Root, so its result holds
 * what the node classes know.
 */
#include "zenpando/document/commontree/root.h"

#include "zenpando/document/commontree/diagrams.h"
#include "zenpando/document/commontree/json_members.h"

#include <QJsonArray>

namespace beautify_common_data
{

namespace
{

// The names stand in the order of AttachmentFormat: TableHtml is the third value and
// af_ovo_table_clip_html the third name. A new value needs its name at the same place.
constexpr Names<5> attachmentFormats{"af_pic", "af_ovo_table_clip_bin", "af_ovo_table_clip_html",
                                     "af_ovo_chart_clip_bin", "af_pptx"};
constexpr Names<3> describeTypes{"dt_page", "dt_multi_page", "dt_diagram"};
// Written into documents and demanded of them: Root::fromJson refuses any other text, so a new
// value here shuts out documents written before.
const QLatin1String version("1.0");

// The result belongs to root and is valid only as long as root keeps its node. Null stands both
// for a failed read and for a root node of another class.
Diagram* readDiagram(Root& root, const QJsonObject& document)
{
    return root.fromJson(document) ? dynamic_cast<Diagram*>(root.rootNode.get()) : nullptr;
}

} // namespace

void Theme::toJson(QJsonObject& out) const
{
    QJsonObject theme;
    QJsonArray list;
    for (const int color : colors)
        list.append(color);
    if (!list.isEmpty())
        theme.insert(QLatin1String("color"), list);
    writeTexts(theme, "font", fonts);
    writeText(theme, "template_id", templateId);
    if (!theme.isEmpty())
        out.insert(QLatin1String("theme"), theme);
}

bool Theme::fromJson(const QJsonObject& object)
{
    const QJsonValue value = object.value(QLatin1String("theme"));
    // A document may lack the member, but one that is there and is not an object, even a JSON
    // null, makes the read fail.
    if (!value.isObject())
        return value.isUndefined();
    const QJsonObject theme = value.toObject();
    const QJsonArray colorList = theme.value(QLatin1String("color")).toArray();
    // An entry that is not a whole number becomes 0 and so keeps the places of those after it.
    // Colours are appended, so a Theme that already has some keeps them in front.
    for (const QJsonValue color : colorList)
        colors.append(color.toInt());
    // Fonts stand for headings and texts by their place, so none is skipped.
    const QJsonArray fontList = theme.value(QLatin1String("font")).toArray();
    for (const QJsonValue font : fontList)
        fonts.append(font.toString());
    templateId = readJsonText(theme, "template_id");
    return true;
}

void AttachmentItem::toJson(QJsonObject& out) const
{
    writeText(out, "url", url);
    writeText(out, "attachment_id", attachmentId);
    out.insert(QLatin1String("attachment_format"), nameOf(attachmentFormats, format));
}

bool AttachmentItem::fromJson(const QJsonObject& object)
{
    // The format is read first; when that fails, url and id are left as they were.
    if (!readName(object, "attachment_format", attachmentFormats, format))
        return false;
    url = readJsonText(object, "url");
    attachmentId = readJsonText(object, "attachment_id");
    return true;
}

void Attachment::toJson(QJsonObject& out) const
{
    QJsonArray list;
    for (const AttachmentItem& item : items) {
        QJsonObject object;
        item.toJson(object);
        list.append(object);
    }
    if (!list.isEmpty())
        out.insert(QLatin1String("attachment"), list);
}

bool Attachment::fromJson(const QJsonObject& object)
{
    const QJsonValue value = object.value(QLatin1String("attachment"));
    const QJsonArray list = value.toArray();
    for (const QJsonValue element : list) {
        if (!element.isObject())
            return false;
        // The result is not looked at: an item whose format cannot be read stays in the list,
        // whereas an element that is no object ends the reading.
        items.emplace_back().fromJson(element.toObject());
    }
    // A missing member gives an empty list above and counts as success; a member of another type
    // gives an empty list too but fails here.
    return value.isArray() || value.isUndefined();
}

void Root::toJson(QJsonObject& out) const
{
    out.insert(QLatin1String("data_comment"), QStringLiteral("Pomra美化3.0标准数据格式"));
    out.insert(QLatin1String("data_describe_type"), nameOf(describeTypes, describeType));
    out.insert(QLatin1String("data_version"), version);
    writeText(out, "doc_name", docName);
    if (rootNode) {
        QJsonObject node;
        rootNode->toJson(node);
        out.insert(QLatin1String("root_node"), node);
    }
    theme.toJson(out);
    attachment.toJson(out);
}

bool Root::fromJson(const QJsonObject& object)
{
    // Tested before anything else is read, so a refused document leaves the name and the root node
    // untouched.
    if (!readName(object, "data_describe_type", describeTypes, describeType) ||
        readJsonText(object, "data_version") != version)
        return false;
    docName = readJsonText(object, "doc_name");
    // A missing "root_node" becomes an empty object, which names no type and yields null. A node
    // that is there but not complete passes, since createChild does not report it.
    NodePtr node = createChild(object.value(QLatin1String("root_node")).toObject());
    if (!node)
        return false;
    rootNode = std::move(node);
    return theme.fromJson(object) && attachment.fromJson(object);
}

bool setDocumentDiagramType(QJsonObject& document, int type)
{
    Root root;
    Diagram* diagram = readDiagram(root, document);
    if (!diagram)
        return false;
    // The cast is made only for 0 to DiagramTypeCount - 1. With -1, say, the diagram keeps its
    // type, but the document is still written anew and the answer is true.
    if (type >= 0 && type < DiagramTypeCount)
        diagram->type = static_cast<DiagramType>(type);
    // toJson only inserts, so old members would survive without this. It comes after the read has
    // succeeded; a document that is refused stays untouched.
    document = {};
    root.toJson(document);
    return true;
}

QString documentDiagramTypeName(const QJsonObject& document)
{
    Root root;
    const Diagram* diagram = readDiagram(root, document);
    return diagram ? diagramTypeName(diagram->type) : QString();
}

} // namespace beautify_common_data
