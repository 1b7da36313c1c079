/*
 * Reads the words of a smart art as a tree, and recolours its texts, lines and grounds. The file
 * holds it twice: as data, with points and the connections between them, and as a drawing with
 * finished boxes. SmartArt::of needs the data alone. The three functions that change colours need
 * both parts, fail without them, and write to the two within one change, so that a new layout from
 * the data keeps the colours. Boxes and points are matched by modelId, but texts by their words.
 */
#include "host/document/smartart.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/shapenode.h"
#include "host/drawing/elements.h"
#include "host/drawing/outline.h"
#include "host/package/journal.h"
#include "host/package/package.h"
#include "host/text/inheritance.h"
#include "host/text/textcontent.h"
#include "host/text/writtenproperties.h"

#include <QMap>

#include <algorithm>
#include <cmath>
#include <map>
#include <string_view>

namespace
{

// A key outside the table gives an empty string, so an unknown family is left untold.
QString categoryName(const QString& stored)
{
    static const QMap<QString, QString> names = {
        {"list", "List"},           {"process", "Process"},           {"cycle", "Cycle"},     {"pyramid", "Pyramid"},
        {"hierarchy", "Hierarchy"}, {"relationship", "Relationship"}, {"picture", "Picture"}, {"matrix", "Matrix"}};
    return names.value(stored);
}

// The data is a list of points, and one of the lines between them.
class PointReader
{
public:
    // The map keys are views into the XML, so the document must outlive the reader and stay
    // unchanged meanwhile.
    explicit PointReader(pugi::xml_node model)
    {
        for (const pugi::xml_node point : model.child("dgm:ptLst").children("dgm:pt")) {
            // A point without a type is a node by the standard. Other kinds, such as those for
            // presentation and transitions, carry no entry of the tree and are passed over.
            const std::string_view kind = point.attribute("type").as_string("node");
            if (kind == "doc")
                document = point;
            else if (kind == "node" || kind == "asst")
                m_points.emplace(point.attribute("modelId").value(), point);
        }
        // Here too a missing type has a meaning: parOf, the line from parent to child.
        for (const pugi::xml_node line : model.child("dgm:cxnLst").children("dgm:cxn"))
            if (std::string_view(line.attribute("type").as_string("parOf")) == "parOf")
                m_lines.emplace(line.attribute("srcId").value(), line);
    }

    // Takes the points that it visits out of the reader, so a reader can build its tree only once.
    std::vector<SmartArtNode> below(pugi::xml_node parent, int depth = 0)
    {
        constexpr int deepest = 50;
        if (depth == deepest)
            return {};
        std::vector<pugi::xml_node> lines;
        const auto [first, last] = m_lines.equal_range(parent.attribute("modelId").value());
        std::transform(first, last, std::back_inserter(lines), [](const auto& entry) { return entry.second; });
        // The file may list children in any order, and srcOrd tells the right one: 2, 0, 1 becomes
        // 0, 1, 2. Equal numbers keep the order of the file.
        std::stable_sort(lines.begin(), lines.end(), [](pugi::xml_node a, pugi::xml_node b) {
            return a.attribute("srcOrd").as_int() < b.attribute("srcOrd").as_int();
        });
        std::vector<SmartArtNode> nodes;
        for (const pugi::xml_node line : lines) {
            // Taken out before going deeper: if A leads to B and B back to A, the second search
            // for A finds nothing and the branch ends. The same check drops lines to points that
            // the constructor passed over.
            const auto point = m_points.extract(line.attribute("destId").value()); // damaged files can go in circles
            if (point.empty())
                continue;
            const QString text = text::TextContent::read(point.mapped().child("dgm:t"), 0).text();
            nodes.push_back({text.chopped(1), below(point.mapped(), depth + 1)});
        }
        return nodes;
    }

    pugi::xml_node document;

private:
    std::map<std::string_view, pugi::xml_node> m_points;
    std::multimap<std::string_view, pugi::xml_node> m_lines;
};

// On the page, in points. A text has a rectangle of its own, with a rotation of its own.
QRectF placeOfText(pugi::xml_node box, const QPointF& corner)
{
    // An inch has 914400 EMU and 72 points.
    constexpr double emuPerPoint = 12700;
    // Angles are stored in 60000ths of a degree, so a quarter turn is 5400000.
    constexpr double fixedPerQuarterTurn = 90 * 60000;
    const pugi::xml_node shape = box.child("dsp:spPr").child("a:xfrm");
    const pugi::xml_node own = box.child("dsp:txXfrm");
    // Boxes without a text rectangle of their own use that of the shape.
    const pugi::xml_node transform = own ? own : shape;
    const auto value = [&](const char* element, const char* name) {
        return drawing::number(transform.child(element).attribute(name)) / emuPerPoint;
    };
    QRectF place(corner + QPointF(value("a:off", "x"), value("a:off", "y")),
                 QSizeF(value("a:ext", "cx"), value("a:ext", "cy")));
    const double rotation = drawing::number(shape.attribute("rot")) + drawing::number(own.attribute("rot"));
    // Rounded to the nearest quarter turn; an odd count swaps width and height around the centre.
    // A place of 100 by 40 at (0, 0), turned by 5400000, becomes 40 by 100 at (30, -30). Comparing
    // with 0 also covers turns to the left, where the remainder is -1.
    if (std::lround(rotation / fixedPerQuarterTurn) % 2 != 0) {
        const QPointF centre = place.center();
        place.setSize(place.size().transposed());
        place.moveCenter(centre);
    }
    return place;
}

using RunVisitor = std::function<void(const text::TextPiece& run, int level)>;

// Blank runs are skipped, as they show no colour. The level is clamped because callers look up
// inherited properties with it; a missing lvl is level 0.
void visitRuns(pugi::xml_node body, const RunVisitor& visit)
{
    for (const text::TextParagraph& paragraph : text::TextContent::read(body, 0).paragraphs)
        for (const text::TextPiece& piece : paragraph.pieces)
            if (piece.kind == text::TextPiece::Run && !piece.text.trimmed().isEmpty())
                visit(piece,
                      std::clamp(paragraph.node.child("a:pPr").attribute("lvl").as_int(), 0, text::levelCount - 1));
}

// In thousandths of a percent, so 35 % of the luminance. It is also the mark by which isShaded()
// knows a darkened ground: with another value, grounds darkened before would no longer be
// recognised.
constexpr int darkShade = 35000;

// The last transform of such a colour tells that it was made darker.
bool isShaded(pugi::xml_node color)
{
    const pugi::xml_node last = color.last_child();
    return std::string_view(last.name()) == "a:lumMod" && last.attribute("val").as_int() == darkShade;
}

// The drawing and its data; null unless both are there.
std::pair<package::Part*, package::Part*> partsToWrite(Shape& shape)
{
    package::Part* drawn = shape.isFree() ? nullptr : shapenode::diagramDrawing(shape.node());
    package::Part* data = drawn && drawn->isXml() ? shapenode::diagramData(shape.node()) : nullptr;
    // Both or neither, so callers need to check only the data.
    return {data ? drawn : nullptr, data};
}

} // namespace

SmartArt SmartArt::of(const Shape& shape)
{
    const package::Part* data = shape.isFree() ? nullptr : shapenode::diagramData(shape.node());
    if (!data)
        return {};
    // The tree starts at the doc point, which stands for the whole and isn't a node itself; its
    // children are the top level.
    PointReader reader(data->root());
    return {categoryName(reader.document.child("dgm:prSet").attribute("loCatId").value()),
            reader.below(reader.document)};
}

HRESULT recolorSmartArtTexts(Shape& shape, const SmartArtColorChoice& choose)
{
    using text::PropertySet;
    const auto [drawn, data] = partsToWrite(shape);
    if (!data)
        return E_FAIL;
    // Two passes: the drawing knows where a run stands and what it looks like, so the choice is
    // made there, and the data then follows by the words. If the same words get different colours
    // in two boxes, the later one counts for the data.
    return shape.presentation().transactionTool().change([&] {
        package::Journal& journal = shape.journal();
        const auto give = [&](package::Part& part, const text::TextPiece& run, const drawing::Color& color) {
            PropertySet set(PropertySet::Kind::Run);
            set.setFill(drawing::Fill::solid(color));
            text::writeProperties(journal, part, run.node, "a:rPr", set, false);
        };
        QMap<QString, drawing::Color> colors; // by the words
        for (const pugi::xml_node box : drawn->root().child("dsp:spTree").children("dsp:sp")) {
            const pugi::xml_node body = box.child("dsp:txBody");
            const text::Inheritance inherited(shape.drawing(), body, {});
            visitRuns(body, [&](const text::TextPiece& run, int level) {
                // The run's own properties, with those inherited at its level behind them, so the
                // choice sees the colour that is really painted.
                const PropertySet look(PropertySet::Kind::Run,
                                       text::readProperties(PropertySet::Kind::Run, run.node.child("a:rPr"), drawn),
                                       inherited.run(level));
                const drawing::Fill fill =
                    look.has(text::RunFill) ? look.fill() : drawing::Fill::solid(drawing::Color(drawing::Color::Text1));
                // Boxes are placed relative to the smart art, so its corner on the page is added.
                const auto color = choose(placeOfText(box, shape.frame().topLeft()), fill);
                if (!color)
                    return;
                colors.insert(run.text, *color);
                give(*drawn, run, *color);
            });
        }
        for (const pugi::xml_node point : data->root().child("dgm:ptLst").children("dgm:pt"))
            visitRuns(point.child("dgm:t"), [&](const text::TextPiece& run, int) {
                if (const auto color = colors.constFind(run.text); color != colors.constEnd())
                    give(*data, run, *color);
            });
        return S_OK;
    });
}

HRESULT recolorSmartArtLines(Shape& shape, const SmartArtColorChoice& choose)
{
    const auto [drawn, data] = partsToWrite(shape);
    if (!data)
        return E_FAIL;
    return shape.presentation().transactionTool().change([&] {
        package::Journal& journal = shape.journal();
        const auto give = [&](package::Part& part, pugi::xml_node properties, const drawing::Color& color) {
            // Starts from the line that this part already has and replaces only its fill. The
            // drawing and the data can therefore differ in the rest.
            drawing::Outline line = drawing::Outline::fromElement(properties.child("a:ln"), &part);
            line.setFill(drawing::Fill::solid(color));
            line.writeTo(journal, part, properties);
        };
        for (const pugi::xml_node box : drawn->root().child("dsp:spTree").children("dsp:sp")) {
            const pugi::xml_node properties = box.child("dsp:spPr");
            const drawing::Outline line = drawing::Outline::fromElement(properties.child("a:ln"), drawn);
            // Only shapes that have a line and no filling are meant; the borders of filled boxes
            // stay as they are.
            if (!properties.child("a:noFill") || !line.isVisible())
                continue;
            const auto color = choose(placeOfText(box, shape.frame().topLeft()), *line.fill());
            if (!color)
                continue;
            give(*drawn, properties, *color);
            const pugi::xml_node point =
                data->root()
                    .child("dgm:ptLst")
                    .find_child_by_attribute("dgm:pt", "modelId", box.attribute("modelId").value());
            // Without a matching point the colour goes to the drawing alone.
            if (point)
                give(*data, journal.ensure(point, "dgm:spPr"), *color);
        }
        return S_OK;
    });
}

// Icons are drawn for the pale ground that they lie on.
static bool carriesPicture(pugi::xml_node box)
{
    // Both rectangles leave out the corner of the smart art, which would shift them equally and
    // change nothing.
    const QRectF ground = placeOfText(box, {});
    // The centre decides: a picture that sticks out over the edge still counts, one that only
    // touches the ground with a corner doesn't.
    const auto lies = [&](pugi::xml_node other) {
        return other.child("dsp:spPr").child("a:blipFill") && ground.contains(placeOfText(other, {}).center());
    };
    return std::ranges::any_of(box.parent().children("dsp:sp"), lies);
}

HRESULT shadeSmartArtGrounds(Shape& shape, bool isDark)
{
    const auto [drawn, data] = partsToWrite(shape);
    if (!data)
        return E_FAIL;
    return shape.presentation().transactionTool().change([&] {
        package::Journal& journal = shape.journal();
        for (const pugi::xml_node point : data->root().child("dgm:ptLst").children("dgm:pt")) {
            // The role of a shape is told only by the data, so this loop starts from the points
            // and looks for the box of each.
            if (std::string_view(point.child("dgm:prSet").attribute("presStyleLbl").value()) != "bgShp")
                continue;
            const pugi::xml_node box =
                drawn->root()
                    .child("dsp:spTree")
                    .find_child_by_attribute("dsp:sp", "modelId", point.attribute("modelId").value());
            const pugi::xml_node color = box.child("dsp:spPr").child("a:solidFill").child("a:schemeClr");
            const bool isWanted = isDark && !carriesPicture(box);
            // Without a tint it isn't a pale ground, and a missing box ends here too, as its
            // colour is a null node. A ground already in the wanted state is passed over, so
            // repeated calls don't add a second shade.
            if (!color.child("a:tint") || isShaded(color) == isWanted)
                continue;
            // The shade goes behind the tint, as the last child, where isShaded() and the removal
            // look for it. Tint alone becomes tint and lumMod 35000, and on a light page tint
            // alone again.
            if (isWanted)
                journal.setAttribute(journal.insert(color, "a:lumMod"), "val", darkShade);
            else
                journal.remove(color.last_child());
            const pugi::xml_node kept = journal.ensure(journal.ensure(point, "dgm:spPr"), "a:solidFill");
            // A solid fill holds a single colour, so the old one goes before the changed colour of
            // the drawing is copied in.
            journal.removeChildren(kept, {"a:schemeClr", "a:srgbClr"});
            journal.insertCopy(kept, color);
        }
        return S_OK;
    });
}
