/*
 * Reads a slide into a SlideContent, either from a JSON description or from the XML of a slide
 * file, so that later steps need not know the source. Both ways bring placeholders down to the
 * same four names, count paragraph levels from 1 and clear shapes whose text is blank. Only the
 * way through the file resolves inherited positions, compares texts with their preset and keeps
 * the XML nodes; only the description tells which slide of how many it is.
 */
#include "service/slides/slidecontent.h"

#include "service/package/markup.h"

#include <QJsonArray>

#include <algorithm>

namespace
{

using Kind = SlideShape::Kind;

// Numbers not listed count as body. A shape that is no placeholder must not be sent here, or it
// would get a name; readShape checks for that first.
QString placeholderName(int type)
{
    switch (type) {
    case 1:
    case 3:
    case 5:
        return "title";
    case 4:
        return "subTitle";
    case 13:
    case 14:
    case 15:
    case 16:
        return "footer";
    default:
        return "body";
    }
}

// Must give the same names as the function for numbers, since the recognition compares them as
// text. findPlaceholder relies on it, too: "ctrTitle" on a slide finds "title" on a master.
QString placeholderName(const QString& type)
{
    if (type == "title" || type == "ctrTitle")
        return "title";
    if (type == "subTitle")
        return type;
    return type == "dt" || type == "ftr" || type == "sldNum" || type == "hdr" ? "footer" : "body";
}

// Whether a group holds more than decoration.
bool hasContent(const QJsonArray& group)
{
    // Goes down into nested groups. A missing "group" or "text" reads as an empty array, which
    // ends the descent.
    return std::any_of(group.begin(), group.end(), [](const QJsonValue& item) {
        const QJsonObject shape = item.toObject();
        const QJsonArray text = shape["text"].toArray();
        return shape.contains("picture") || hasContent(shape["group"].toArray()) ||
               std::any_of(text.begin(), text.end(),
                           [](const QJsonValue& part) { return part["charCount"].toInt() > 0; });
    });
}

// What the shape holds comes before its type number, so a shape of any type that has a table
// counts as a table.
Kind kindOf(const QJsonObject& shape)
{
    if (shape["hasTable"].toBool())
        return Kind::Table;
    if (shape["hasChart"].toBool())
        return Kind::Chart;
    if (shape["hasSmartArt"].toBool())
        return Kind::Diagram;
    if (shape.contains("picture"))
        return Kind::Picture;
    switch (shape["shapeType"].toInt()) {
    case 6:
        // A group that is mere decoration counts as text, not as an object, so it doesn't keep a
        // slide from being brief.
        return hasContent(shape["group"].toArray()) ? Kind::Other : Kind::Text;
    case 7:
    case 10:
    case 12:
        return Kind::Other;
    case 13:
        return Kind::Picture;
    case 16:
        return Kind::Media;
    default:
        return Kind::Text;
    }
}

// A shape that says nothing but its template's example text has no text.
void forgetPrompt(SlideShape& shape, const QString& prompt = {})
{
    // Runs of white space count as one space in the comparison, so other line breaks don't hide a
    // preset text. Without a prompt only blank texts are cleared.
    QString whole;
    for (const SlideParagraph& paragraph : shape.paragraphs)
        whole += paragraph.text + '\n';
    if (whole.trimmed().isEmpty() || (!prompt.isEmpty() && whole.simplified() == prompt.simplified()))
        shape.paragraphs.clear();
}

SlideShape readShape(const QJsonObject& entry)
{
    SlideShape shape;
    shape.id = entry["shapeID"].toInt(-1);
    shape.kind = kindOf(entry);
    shape.box = {entry["left"].toDouble(), entry["top"].toDouble(), entry["width"].toDouble(),
                 entry["height"].toDouble()};
    if (entry.contains("placeholderType"))
        shape.placeholder = placeholderName(entry["placeholderType"].toInt());
    shape.unitType = entry["tag"].toObject()["OVO_VQ_UNIT_TYPE"].toString();
    shape.unitIndex = entry["tag"].toObject()["OVO_VQ_UNIT_INDEX"].toString();
    // Objects and empty placeholders keep their box and marks but get no paragraphs.
    if (shape.kind != Kind::Text || entry["isEmptyPlaceholder"].toBool())
        return shape;

    for (const QJsonValue value : entry["text"].toArray()) {
        const QJsonObject text = value.toObject();
        SlideParagraph paragraph;
        // An empty paragraph is still added to the list, because ranges in the shape are counted
        // over all paragraphs before them.
        if (text["charCount"].toInt() > 0)
            paragraph.text = text["data"].toString();
        // Outline level 0, a missing one and negative ones become 1; 2 becomes 3.
        paragraph.level = 1 + std::max(0, text["outLine"].toInt());
        // The first font speaks for the whole paragraph. Without one the size is 0, which the
        // search for a title takes as unknown.
        const QJsonObject font = text["font"].toArray().first().toObject();
        paragraph.size = font["fontSize"].toDouble();
        paragraph.bold = font["bold"].toInt() == 1;
        shape.paragraphs.append(paragraph);
    }
    forgetPrompt(shape);
    return shape;
}

// The placeholder of a layout or master that stands behind one of the slide.
pugi::xml_node findPlaceholder(const pugi::xml_node& page, const pugi::xml_node& own, bool byKindOnly)
{
    // These are the values the format assumes where an attribute is left out.
    const QString type = own.attribute("type").as_string("obj");
    const QString index = own.attribute("idx").as_string("0");
    for (const pugi::xml_node shape : page.child("p:cSld").child("p:spTree").children()) {
        const pugi::xml_node other = placeholderOf(shape);
        if (!other)
            continue;
        // On a layout an index other than 0 decides alone, whatever the types; index 0 is matched
        // by kind. For a master byKindOnly is set, as its indexes don't correspond to those of the
        // slide.
        if (!byKindOnly && index != "0" && index == other.attribute("idx").as_string("0"))
            return shape;
        if (placeholderName(type) == placeholderName(QString(other.attribute("type").as_string("obj"))) &&
            (byKindOnly || index == "0"))
            return shape;
    }
    return {};
}

QRectF placedBox(const SlideFile& file, const pugi::xml_node& shape)
{
    // The nearest frame wins: the shape's own, then that of the layout, then that of the master. A
    // shape that has no frame and is no placeholder gets an empty box.
    if (frameOf(shape))
        return boxOf(shape);
    const pugi::xml_node own = placeholderOf(shape);
    if (!own)
        return {};
    const QString layout = file.target(file.slide(), "slideLayout");
    if (const pugi::xml_node model = findPlaceholder(file.root(layout), own, false); frameOf(model))
        return boxOf(model);
    return boxOf(findPlaceholder(file.root(file.master()), own, true));
}

QString textOf(const pugi::xml_node& paragraph)
{
    QString text;
    for (const pugi::xml_node part : paragraph.children()) {
        // A line break is one character, so that it takes up one place in the ranges.
        if (QString(part.name()) == "a:br")
            text += '\v';
        else
            text += QString::fromUtf8(part.child("a:t").text().get());
    }
    return text;
}

Kind kindOf(const pugi::xml_node& shape)
{
    const QString name = shape.name();
    if (name == "p:pic") {
        // The first child holds the shape's non-visual properties. A film or sound is stored as a
        // picture with a link to the media there, so the link has to be looked for.
        const pugi::xml_node properties = shape.first_child().child("p:nvPr");
        return properties.child("a:videoFile") || properties.child("a:audioFile") ? Kind::Media : Kind::Picture;
    }
    if (name == "p:graphicFrame") {
        const pugi::xml_node data = shape.child("a:graphic").child("a:graphicData");
        if (data.child("a:tbl"))
            return Kind::Table;
        // Charts and diagrams keep their content in other parts of the package; here only the end
        // of the URI tells them apart.
        const QString uri = data.attribute("uri").value();
        return uri.endsWith("/chart") ? Kind::Chart : uri.endsWith("/diagram") ? Kind::Diagram : Kind::Other;
    }
    // One text that isn't blank, one picture or one frame at any depth makes the group an object.
    // Otherwise it counts as text and, having no text body of its own, gets no paragraphs.
    if (name == "p:grpSp")
        return shape.select_node(".//a:t[normalize-space()] | .//p:pic | .//p:graphicFrame") ? Kind::Other : Kind::Text;
    return name == "p:sp" || name == "p:cxnSp" ? Kind::Text : Kind::Other;
}

SlideShape readShape(const SlideFile& file, const pugi::xml_node& node)
{
    SlideShape shape;
    // The node is a handle into the document of the file, not a copy, so it is good only as long
    // as that document is.
    shape.node = node;
    shape.id = node.first_child().child("p:cNvPr").attribute("id").as_int();
    shape.kind = kindOf(node);
    shape.box = placedBox(file, node);
    if (const pugi::xml_node placeholder = placeholderOf(node))
        shape.placeholder = placeholderName(QString(placeholder.attribute("type").as_string("obj")));
    const QMap<QString, QString> tags = file.tags(node.first_child().child("p:nvPr"));
    shape.unitType = tags["OVO_VQ_UNIT_TYPE"];
    shape.unitIndex = tags["OVO_VQ_UNIT_INDEX"];

    for (const pugi::xml_node text : node.child("p:txBody").children("a:p")) {
        SlideParagraph paragraph;
        paragraph.node = text;
        paragraph.text = textOf(text);
        // The format counts levels from 0 and leaves out 0, so a paragraph without the attribute
        // gets 1.
        paragraph.level = 1 + text.child("a:pPr").attribute("lvl").as_int();
        // Only what the first run itself states is read; a size inherited from layout or master
        // stays 0. Sizes are in hundredths of a point: 2400 becomes 24.
        const pugi::xml_node font = text.child("a:r").child("a:rPr");
        paragraph.size = font.attribute("sz").as_double() / 100;
        paragraph.bold = font.attribute("b").as_bool();
        shape.paragraphs.append(paragraph);
    }
    // Comes last, as it needs all paragraphs to compare them with the preset text.
    forgetPrompt(shape, tags["OVO_VQ_UNIT_PRESET_TEXT"]);
    return shape;
}

} // namespace

SlideContent readDescription(const QJsonObject& description)
{
    const QJsonObject slide = description["slide"].toObject();
    SlideContent content;
    content.size = {slide["width"].toDouble(), slide["height"].toDouble()};
    // Without numbers the slide counts as the first and only one.
    content.index = slide["slideIndex"].toInt(1);
    content.count = description["slideCount"].toInt(1);
    content.type = slide["tag"].toObject()["OVO_VQ_SLIDE_TYPE"].toString();
    const int layout = slide["slideLayout"].toInt();
    // Other layouts stay empty, which leaves the type to the recognition.
    content.layout = layout == 1 ? "title" : layout == 33 ? "sectionTitle" : "";
    for (const QJsonValue shape : slide["shapes"].toArray())
        content.shapes.append(readShape(shape.toObject()));
    return content;
}

SlideContent readSlide(const SlideFile& file)
{
    SlideContent content;
    const pugi::xml_node page = file.root(file.slide()).child("p:cSld");
    // The size belongs to the presentation, not to the slide; its part is found through the
    // relations of the package itself.
    const pugi::xml_node size = file.root(file.target("", "officeDocument")).child("p:sldSz");
    content.size = {size.attribute("cx").as_double() / emuPerPoint, size.attribute("cy").as_double() / emuPerPoint};
    content.type = file.tags(page)["OVO_VQ_SLIDE_TYPE"];
    const QString layout = file.root(file.target(file.slide(), "slideLayout")).attribute("type").value();
    content.layout = layout == "title" ? "title" : layout == "secHead" ? "sectionTitle" : "";
    for (const pugi::xml_node shape : page.child("p:spTree").children()) {
        const QString name = shape.name();
        // The tree also holds the properties of its own root group and an extension list, which
        // are no shapes.
        if (name != "p:nvGrpSpPr" && name != "p:grpSpPr" && name != "p:extLst")
            content.shapes.append(readShape(file, shape));
    }
    return content;
}
