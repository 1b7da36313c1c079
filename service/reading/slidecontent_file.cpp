#include "service/reading/slidecontent.h"

#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/texts/ticks.h"

#include <array>

namespace
{

using Kind = SlideShape::Kind;

pugi::xml_node tableIn(const pugi::xml_node& shape)
{
    return shape.child("a:graphic").child("a:graphicData").child("a:tbl");
}

Kind kindOf(const pugi::xml_node& shape)
{
    if (is(shape, "p:pic")) {
        const pugi::xml_node part = applicationPart(shape);
        return part.child("a:videoFile") || part.child("a:audioFile") ? Kind::Media : Kind::Picture;
    }
    if (is(shape, "p:graphicFrame")) {
        const QString uri = shape.child("a:graphic").child("a:graphicData").attribute("uri").value();
        if (tableIn(shape))
            return Kind::Table;
        return uri.endsWith("/chart") ? Kind::Chart : uri.endsWith("/diagram") ? Kind::Diagram : Kind::Other;
    }
    if (is(shape, "p:grpSp"))
        return Kind::Group;
    const pugi::xml_node properties = shape.child("p:spPr");
    if (is(shape, "p:cxnSp") || qstrcmp(properties.child("a:prstGeom").attribute("prst").value(), "line") == 0)
        return Kind::Line;
    return is(shape, "p:sp") && !properties.child("a:blipFill") ? Kind::Text : Kind::Other;
}

// From the measures of a group's members to those around it.
QTransform transformOf(const pugi::xml_node& group)
{
    const auto length = [frame = frameOf(group)](const char* child, const char* name) {
        return frame.child(child).attribute(name).as_double() / emuPerPoint;
    };
    return transformBetween(
        {length("a:chOff", "x"), length("a:chOff", "y"), length("a:chExt", "cx"), length("a:chExt", "cy")},
        boxOf(group));
}

// Nobody has laid the lines out; this is about where they stand.
void guessLineBoxes(SlideShape& shape, const QString& anchor)
{
    double top = 0;
    for (SlideLine& line : shape.lines) {
        const double rows = std::ceil(widthOf(line.text) * line.size * 0.5 / std::max(1.0, shape.box.width()));
        line.box = {shape.box.left(), top, shape.box.width(), rows * line.size * 1.25};
        top = line.box.bottom();
    }
    const double above = std::max(0.0, shape.box.height() - top) * (anchor == "b" ? 1 : anchor == "ctr" ? 0.5 : 0);
    for (SlideLine& line : shape.lines)
        line.box.translate(0, shape.box.top() + above);
}

class FileReader
{
public:
    explicit FileReader(const SlideFile& file)
        : m_file(file)
        , m_theme(file)
    {
    }

    SlideContent run()
    {
        m_content.size = m_file.size();
        m_content.index = 1 + m_file.slides().indexOf(m_file.slide());
        m_content.count = m_file.slides().size();
        const QMap<QString, QString> tags = m_file.tags(m_file.shapeTree().parent());
        m_content.type = tags["OVO_VQ_SLIDE_TYPE"];
        m_content.templateId = tags["OVO_VQ_TEMPLATE_CATEGORY"] + tags["OVO_VQ_TEMPLATE_INDEX"];
        m_content.hasControls = m_file.shapeTree().parent().child("p:controls").first_child();
        const QString layout = m_file.root(m_file.layout()).attribute("type").value();
        m_content.layout = layout == "title" ? "title" : layout == "secHead" ? "sectionTitle" : "";
        for (const pugi::xml_node node : shapesIn(m_file.shapeTree())) {
            m_content.shapes.append(readShape(node, {}));
            if (is(node, "p:grpSp"))
                addMembers(node, m_content.shapes.size() - 1, {}, 0);
        }
        return m_content;
    }

private:
    void addMembers(const pugi::xml_node& group, int outermost, const QTransform& around, int depth)
    {
        constexpr int deepest = 64;
        const QTransform toPage = transformOf(group) * around;
        for (const pugi::xml_node node : shapesIn(group)) {
            if (!is(node, "p:grpSp")) {
                m_content.shapes.append(readShape(node, toPage));
                m_content.shapes.last().group = outermost;
                m_content.shapes[outermost].likes = m_content.shapes.last().likes; // only members have marks
            } else if (depth < deepest) {
                addMembers(node, outermost, toPage, depth + 1);
            }
        }
    }

    // Of an empty placeholder nobody sees what its layout gives it.
    void readLook(SlideShape& shape, const Inheritance& inherited) const
    {
        const pugi::xml_node own = shownForm(shape.node);
        const QColor fill = shape.hasText() ? inherited.fill(m_theme) : m_theme.fillOf(own);
        const QColor line =
            shape.hasText() ? inherited.outline(m_theme) : m_theme.fillIn(own.child("p:spPr").child("a:ln"));
        const bool hasStyledLine = own.child("p:style").child("a:lnRef").attribute("idx").as_int() > 0;
        shape.isOpaque = fill.isValid() && fill.alpha() == 255;
        shape.isPainted = (fill.isValid() && fill.alpha() > 0) || (line.isValid() ? line.alpha() > 0 : hasStyledLine);
    }

    SlideShape readShape(const pugi::xml_node& node, const QTransform& toPage) const
    {
        const Inheritance inherited(m_file, node);
        const QMap<QString, QString> tags = m_file.tags(applicationPart(node));
        SlideShape shape;
        shape.node = node;
        shape.id = tags.contains("MH_OLD_SHAPE_ID") ? tags["MH_OLD_SHAPE_ID"].toInt() : idOf(node);
        shape.kind = kindOf(shownForm(node));
        shape.isFilm = shape.kind == Kind::Media && applicationPart(shownForm(node)).child("a:videoFile");
        shape.box = toPage.mapRect(inherited.box());
        shape.rotation = frameOf(node).attribute("rot").as_double() / 60000;
        shape.isHidden = identityOf(node).attribute("hidden").as_bool();
        shape.isAnimationCopy =
            tags["OVO_VQ_UNIT_SUBTYPE"] == "f" && !tags["OVO_VQ_DECORATE_TAGETSHAPES_IDS"].isEmpty();
        shape.placeholder = placeholderKind(node);
        shape.unitType = tags["OVO_VQ_UNIT_TYPE"];
        shape.unitIndex = unitIndexOf(shape.unitType, tags["OVO_VQ_UNIT_INDEX"], tags["OVO_VQ_UNIT_ID"]);
        const QStringList likes = tags["LU_LIKE_SHAPES"].split(',');
        shape.likes = {likes.value(0).toInt(), likes.value(1).toInt()};
        if (shape.kind == Kind::Table)
            readCells(shape);
        if (shape.kind == Kind::Text)
            shape.lines = readLines(node, inherited);
        if (shape.text().simplified() == tags["OVO_VQ_UNIT_PRESET_TEXT"].simplified())
            shape.lines.clear(); // only its template's example
        readLook(shape, inherited);
        guessLineBoxes(shape, inherited.ofFrame("anchor").value());
        return shape;
    }

    QVector<SlideLine> linesOf(const pugi::xml_node& paragraph, const Inheritance& inherited) const
    {
        SlideLine blank;
        blank.paragraph = paragraph;
        blank.level = 1 + std::clamp(paragraph.child("a:pPr").attribute("lvl").as_int(), 0, 8);
        blank.margin = inherited.ofParagraph(paragraph, "marL").as_double() / emuPerPoint;
        blank.slants = inherited.ofRun(paragraph.child("a:pPr"), "i").as_bool();
        const pugi::xml_node bullet = inherited.bulletOf(paragraph);
        blank.mark = !bullet || is(bullet, "a:buNone") ? Mark::None
                     : is(bullet, "a:buAutoNum")       ? Mark::Number
                                                       : Mark::Bullet;
        if (blank.mark == Mark::None)
            blank.indent = inherited.ofParagraph(paragraph, "indent").as_double() / emuPerPoint;
        blank.hasTick = bool(tickOf(paragraph));
        blank.numbering = is(bullet, "a:buAutoNum") ? bullet.attribute("type").value() : "";
        blank.isLettered = blank.numbering.startsWith("alpha");
        blank.ordinal = bullet.attribute("startAt").as_int(1);

        QVector<SlideLine> lines{blank};
        int longest = 0, plain = 0;
        for (const pugi::xml_node piece : paragraph.children()) {
            const QString text = textOfRun(piece);
            SlideLine& line = lines.last();
            if (is(piece, "a:br")) {
                blank.offset = line.offset + line.text.size() + 1;
                blank.followsBreak |= !line.text.trimmed().isEmpty();
                blank.indent = 0;
                lines.append(blank);
                longest = plain = 0;
                continue;
            }
            line.text += text;
            const int length = text.trimmed().size();
            const bool isBold = inherited.ofRun(piece, "b").as_bool();
            line.hasBoldWords |= isBold && plain > 0 && length > 0;
            plain += isBold ? 0 : length;
            line.bold = plain <= 1 && plain < line.text.trimmed().size();
            if (length <= longest)
                continue;
            longest = length;
            line.size = inherited.sizeOf(piece);
            line.face = m_theme.face(inherited.faceOf(piece));
            line.ink = inherited.inkOf(piece, m_theme);
        }
        return lines;
    }

    QVector<SlideLine> readLines(const pugi::xml_node& shape, const Inheritance& inherited) const
    {
        QVector<SlideLine> lines;
        std::array<int, 10> counted{}; // by level: the numbered paragraphs in a row
        int start = 0;
        for (const pugi::xml_node paragraph : textBodyOf(shape).children("a:p")) {
            for (SlideLine line : linesOf(paragraph, inherited)) {
                line.start = start;
                start += line.text.size() + 1;
                if (line.text.trimmed().isEmpty())
                    continue;
                if (!line.followsBreak) {
                    std::fill(counted.begin() + line.level + (line.mark == Mark::Number), counted.end(), 0);
                    counted[line.level] += line.mark == Mark::Number;
                }
                line.ordinal += counted[line.level] - 1;
                lines.append(line);
            }
        }
        return lines;
    }

    void readCells(SlideShape& shape) const
    {
        QMap<double, int> letters; // by size
        QMap<QString, int> faces;  // letters, too
        int row = 0;
        const pugi::xml_node table = tableIn(shownForm(shape.node));
        for (const pugi::xml_node column : table.child("a:tblGrid").children("a:gridCol"))
            shape.columnWidths += column.attribute("w").as_double() / emuPerPoint;
        for (const pugi::xml_node line : table.children("a:tr")) {
            int column = -1;
            for (const pugi::xml_node node : line.children("a:tc")) {
                ++column;
                if (node.attribute("hMerge").as_bool() || node.attribute("vMerge").as_bool())
                    continue;
                const auto span = [&](const char* name) { return std::clamp(node.attribute(name).as_int(1), 1, 1000); };
                TableCell cell{row, column, span("rowSpan"), span("gridSpan"), {}};
                const Inheritance inherited(m_file, node);
                for (const pugi::xml_node paragraph : textBodyOf(node).children("a:p"))
                    for (const SlideLine& one : linesOf(paragraph, inherited)) {
                        cell.lines += one.text;
                        letters[one.size] += one.text.trimmed().size();
                        faces[one.face] += one.text.trimmed().size();
                        cell.isBold |= one.bold;
                        if (cell.face.isEmpty() && !one.text.trimmed().isEmpty())
                            cell.face = one.face;
                    }
                const auto isBlank = [](const QString& text) { return text.trimmed().isEmpty(); };
                while (cell.lines.size() > 1 && isBlank(cell.lines.first()))
                    cell.lines.removeFirst();
                while (cell.lines.size() > 1 && isBlank(cell.lines.last()))
                    cell.lines.removeLast();
                shape.cells.append(cell);
            }
            ++row;
        }
        if (letters.isEmpty())
            return;
        shape.cellSize = std::max_element(letters.begin(), letters.end()).key();
        shape.cellFace = std::max_element(faces.begin(), faces.end()).key();
    }

    const SlideFile& m_file;
    const Theme m_theme;
    SlideContent m_content;
};

} // namespace

SlideContent readSlide(const SlideFile& file)
{
    return FileReader(file).run();
}
