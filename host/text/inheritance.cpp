/*
 * Works out how a text looks before its own runs and paragraphs say otherwise. The constructor
 * lines up XML sources from the strongest to the weakest and reads the frame from the same bodies;
 * run() and paragraph() lay the sources over one another when a level is first asked for, and keep
 * the result. A source only fills what stronger ones left open, so the order of m_sources is the
 * precedence. The sources are handles into the parts' trees, which must therefore stay in place
 * while levels may still be asked for. revision() gives callers a number by which to notice
 * changes.
 */
#include "host/text/inheritance.h"

#include "host/document/design.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/tablestyle.h"
#include "host/package/package.h"
#include "host/text/fonts.h"
#include "host/text/writtenproperties.h"

#include <cstring>

namespace text
{

namespace
{

constexpr const char* levelElements[levelCount] = {"a:lvl1pPr", "a:lvl2pPr", "a:lvl3pPr", "a:lvl4pPr", "a:lvl5pPr",
                                                   "a:lvl6pPr", "a:lvl7pPr", "a:lvl8pPr", "a:lvl9pPr"};

// The shape itself, its layout's placeholder, its master's.
std::vector<const Shape*> lineOf(const Shape& shape)
{
    // The limit ends a chain that leads back to itself. The shape counts too, so the chain adds
    // three sources at most.
    constexpr size_t longest = 4;
    std::vector<const Shape*> line;
    for (const Shape* one = &shape; one && line.size() < longest; one = one->placeholderSource())
        line.push_back(one);
    // One that was cut off from its layout has a frame of its own, but still the letters of its kind.
    const SlideBase* master = shape.page().master();
    // Only a chain that found nothing beyond the shape gets this substitute. On the master's own
    // page the search is left out, as the shape could otherwise be matched with itself.
    if (line.size() == 1 && master && master != &shape.page())
        if (const Shape* kindred = placeholder::matchOn(*master, shape, true))
            line.push_back(kindred);
    return line;
}

// Tables and diagrams may stand in the place of a placeholder; their texts take nothing from it.
bool hasPlaceholderText(const Shape& shape)
{
    return shape.isPlaceholder() && std::strcmp(shape.node().name(), "p:graphicFrame") != 0;
}

// Names the child of "p:txStyles" to read. Placeholders that are neither title, header nor footer
// take the body style, whatever else they hold.
const char* masterStyleFor(const Shape& shape)
{
    if (!hasPlaceholderText(shape))
        return "p:otherStyle";
    const PlaceholderKind kind = placeholder::kindOf(shape.node());
    if (placeholder::isTitle(kind))
        return "p:titleStyle";
    return placeholder::isHeaderOrFooter(kind) ? "p:otherStyle" : "p:bodyStyle";
}

void addThemeFaces(PropertySet::Values& values, bool isMajor)
{
    // The faces stay references into the theme, such as "+mj-lt" for the major Latin face; they
    // are not resolved to a family here.
    const QString theme = isMajor ? QStringLiteral("+mj-") : QStringLiteral("+mn-");
    values[RunLatinFace] = QString(theme + QLatin1String("lt"));
    values[RunEastAsianFace] = QString(theme + QLatin1String("ea"));
    values[RunComplexFace] = QString(theme + QLatin1String("cs"));
}

// The font and the colour that the shape's style gives its text.
PropertySet::Values valuesOfStyle(pugi::xml_node style)
{
    // A missing style needs no check: null nodes answer with empty text, so no value is set. An
    // index other than "major" and "minor" leaves the faces open but may still come with a colour.
    PropertySet::Values values;
    const pugi::xml_node reference = style.child("a:fontRef");
    const std::string_view index = reference.attribute("idx").value();
    if (index == "major" || index == "minor")
        addThemeFaces(values, index == "major");
    if (drawing::Color::elementIn(reference))
        values[RunFill] = drawing::Fill::solid(drawing::Color::readFrom(reference));
    return values;
}

// Keys that "values" already has are kept, so callers must go from strong to weak. The weaker set
// comes by value because merge() moves entries out of it.
void mergeUnder(PropertySet::Values& values, PropertySet::Values weaker)
{
    values.merge(weaker);
}

TextDirection directionOf(std::string_view name)
{
    if (name == "vert")
        return TextDirection::Rotated90;
    if (name == "vert270")
        return TextDirection::Rotated270;
    if (name == "eaVert")
        return TextDirection::EastAsianVertical;
    if (name == "wordArtVert" || name == "wordArtVertRtl")
        return TextDirection::Stacked;
    return name == "mongolianVert" ? TextDirection::Mongolian : TextDirection::Horizontal;
}

// Other names and a missing attribute give 1.
int anchorOf(std::string_view name)
{
    return name == "ctr" ? 3 : name == "b" ? 4 : 1;
}

} // namespace

Inheritance::Inheritance(const drawing::AbstractShape& drawn, pugi::xml_node body, pugi::xml_node cell)
{
    const Shape& shape = drawn.api();
    // Bodies and sources grow in the same order, the text's own first. readFrame() relies on that
    // as much as merged() does.
    std::vector<pugi::xml_node> bodies{body};
    m_sources.push_back({body.child("a:lstStyle"), shape.part()});
    if (hasPlaceholderText(shape))
        for (const Shape* source : lineOf(shape))
            if (source != &shape) {
                // A source without a text body leaves null nodes in both lists. They do no harm,
                // since looking up children in them finds nothing.
                const pugi::xml_node sourceBody = source->node().child("p:txBody");
                bodies.push_back(sourceBody);
                m_sources.push_back({sourceBody.child("a:lstStyle"), source->part()});
            }
    // The style ranks below the lists of the shape and its placeholders, but above the master's
    // text styles and the presentation's defaults. For a plain shape this is 1.
    m_styleBefore = m_sources.size();
    // Shapes of a diagram carry their style under another name, beside the body. With a null body
    // this node is null as well, and the shape's "p:style" is used.
    const pugi::xml_node styleInDiagram = body.parent().child("dsp:style");
    m_styleValues =
        cell ? valuesOfTable(drawn) : valuesOfStyle(styleInDiagram ? styleInDiagram : shape.node().child("p:style"));

    const _Master* master = drawn.page().master();
    Source masterStyle;
    if (master && master->part())
        masterStyle = {master->part()->root().child("p:txStyles").child(masterStyleFor(shape)), master->part()};
    const package::Part* main = shape.presentation().package().mainPart();
    const Source defaults{main ? main->root().child("p:defaultTextStyle") : pugi::xml_node(), main};
    // Plain shapes look at the presentation first, placeholders at their master alone.
    if (!hasPlaceholderText(shape))
        m_sources.push_back(defaults);
    // Added even when it is empty: merged() puts in the style's values on reaching the source
    // numbered m_styleBefore, so at least one source has to follow them.
    m_sources.push_back(masterStyle);
    readFrame(bodies, cell);
}

PropertySet::Values Inheritance::valuesOfTable(const drawing::AbstractShape& cell)
{
    PropertySet::Values values;
    const Shape* shape = tableShapeOf(cell);
    const Table* table = shape ? shape->table() : nullptr;
    if (!table)
        return values;
    const objtable::TableStyle tableStyle(*table);
    if (tableStyle.isEmpty())
        return values;
    const pugi::xml_node node = cell.api().node();
    const objtable::CellTextStyle style = tableStyle.text(Table::numberOf(node.parent()), Table::numberOf(node));
    // Bold and italic have three states: a style that says "not bold" writes 0 and so hides weaker
    // sources, while one that says nothing leaves the key out.
    if (style.bold)
        values[RunBold] = *style.bold ? 1 : 0;
    if (style.italic)
        values[RunItalic] = *style.italic ? 1 : 0;
    if (style.color)
        values[RunFill] = drawing::Fill::solid(*style.color);
    if (style.font != drawing::ShapeStyle::FontKind::None)
        addThemeFaces(values, style.font == drawing::ShapeStyle::FontKind::Major);
    return values;
}

quint64 Inheritance::revision(const drawing::AbstractShape& drawn)
{
    const Shape& shape = drawn.api();
    const ModelRegistry& models = shape.presentation().models();
    // The newest of the shape, its page's look and the parts of the pages above it counts, so an
    // edit of a layout or master is noticed even if the shape was not touched.
    quint64 newest = std::max(shape.revision(), drawn.page().lookRevision());
    for (const SlideBase* page = drawn.page().parentPage(); page; page = page->parentPage())
        if (page->part())
            newest = std::max(newest, models.revision(*page->part()));
    // Fonts change without any edit of the document, so their count has bits of its own: font
    // revision 2 and newest edit 5 give 2 * 2^48 + 5.
    constexpr int editBits = 48; // the fonts count above them
    return newest + (quint64(fontsRevision()) << editBits);
}

PropertySet::Values Inheritance::merged(PropertySet::Kind kind, int level) const
{
    const bool isRun = kind == PropertySet::Kind::Run;
    PropertySet::Values values;
    for (size_t i = 0; i < m_sources.size(); ++i) {
        if (isRun && i == m_styleBefore)
            mergeUnder(values, m_styleValues);
        // Paragraph values stand on the level's element itself, those of characters in its
        // "a:defRPr". A source that lacks the level is passed over.
        const pugi::xml_node paragraph = m_sources[i].levels.child(levelElements[level]);
        if (const pugi::xml_node properties = isRun ? paragraph.child("a:defRPr") : paragraph)
            mergeUnder(values, readProperties(kind, properties, m_sources[i].part));
    }
    if (!isRun) {
        // Assigned rather than merged, so the level asked for wins over anything read. The values
        // below only fill gaps: no bullet, no indents, single line spacing, no space around. Runs
        // get no such last defaults here.
        values[OutlineLevel] = level;
        mergeUnder(values, {{BulletKindProperty, 0},
                            {ParagraphAlignment, 1},
                            {LeftIndent, 0},
                            {FirstLineIndent, 0},
                            {RightIndent, 0},
                            {LineSpacing, Spacing{1, true}.packed(LineSpacing)},
                            {SpaceBefore, Spacing{0, false}.packed(SpaceBefore)},
                            {SpaceAfter, Spacing{0, false}.packed(SpaceAfter)}});
    }
    return values;
}

const std::shared_ptr<const PropertySet::Values>& Inheritance::run(int level) const
{
    // Filled on first use and shared from then on. Later changes of the XML don't reach a level
    // that is already kept.
    auto& values = m_runs[static_cast<size_t>(std::clamp(level, 0, levelCount - 1))];
    if (!values)
        values = std::make_shared<const PropertySet::Values>(merged(PropertySet::Kind::Run, level));
    return values;
}

const std::shared_ptr<const PropertySet::Values>& Inheritance::paragraph(int level) const
{
    auto& values = m_paragraphs[static_cast<size_t>(std::clamp(level, 0, levelCount - 1))];
    if (!values)
        values = std::make_shared<const PropertySet::Values>(merged(PropertySet::Kind::Paragraph, level));
    return values;
}

void Inheritance::readFrame(const std::vector<pugi::xml_node>& bodies, pugi::xml_node cell)
{
    // Each attribute is looked up on its own, so the left inset may come from the shape and the
    // top one from its layout. The first body that has it wins.
    const auto attribute = [&bodies](const char* name) {
        for (const pugi::xml_node body : bodies)
            if (const pugi::xml_attribute found = body.child("a:bodyPr").attribute(name))
                return found;
        return pugi::xml_attribute();
    };
    // A missing attribute leaves the value alone, which keeps the defaults of FrameStyle. Lengths
    // in the file are EMU, 635 to a twip.
    const auto length = [](pugi::xml_attribute written, double& value) {
        if (written)
            value = twipsFromEmu(written.as_llong());
    };
    FrameStyle& frame = m_frame;
    double left = frame.margins.left(), top = frame.margins.top();
    double right = frame.margins.right(), bottom = frame.margins.bottom();
    // Cells keep margins, anchor and direction in "a:tcPr" and take none of them from the bodies.
    // The early return leaves wrapping, columns, rotation and fit at their defaults.
    if (cell) {
        const pugi::xml_node properties = cell.child("a:tcPr");
        length(properties.attribute("marL"), left);
        length(properties.attribute("marT"), top);
        length(properties.attribute("marR"), right);
        length(properties.attribute("marB"), bottom);
        frame.margins = {left, top, right, bottom};
        frame.anchor = anchorOf(properties.attribute("anchor").value());
        frame.isCell = true;
        frame.isCentered = isTrue(properties.attribute("anchorCtr").value());
        frame.direction = directionOf(properties.attribute("vert").value());
        return;
    }
    length(attribute("lIns"), left);
    length(attribute("tIns"), top);
    length(attribute("rIns"), right);
    length(attribute("bIns"), bottom);
    frame.margins = {left, top, right, bottom};
    frame.anchor = anchorOf(attribute("anchor").value());
    frame.isCentered = isTrue(attribute("anchorCtr").value());
    frame.direction = directionOf(attribute("vert").value());
    // Text wraps unless "none" is written; a missing attribute compares as empty text.
    frame.wraps = std::strcmp(attribute("wrap").value(), "none") != 0;
    // Without the attribute there is one column; 0 becomes 1 and 20 becomes 16.
    frame.columns = std::clamp(attribute("numCol").as_int(1), 1, 16);
    length(attribute("spcCol"), frame.columnGap);
    // Angles are written in 60000ths of a degree: 5400000 is 90.
    frame.rotation = attribute("rot").as_int() / 60000.0;
    frame.isUpright = isTrue(attribute("upright").value());

    // The strongest body with one of the three fit elements decides alone. "a:noAutofit" ends the
    // search as well, so that a layout's shrinking can't come through.
    for (const pugi::xml_node body : bodies) {
        const pugi::xml_node properties = body.child("a:bodyPr");
        if (const pugi::xml_node shrink = properties.child("a:normAutofit")) {
            frame.fit = 2;
            // 100000 stands for the full size, so 90000 gives 0.9. The lower bound keeps letters
            // from vanishing, and the bound on the reduction below leaves at least a tenth of the
            // line spacing.
            frame.fontScale =
                std::clamp(thousandths(shrink.attribute("fontScale").as_string("100000")) / 100000.0, 0.01, 1.0);
            frame.lineReduction =
                std::clamp(thousandths(shrink.attribute("lnSpcReduction").as_string("0")) / 100000.0, 0.0, 0.9);
            return;
        }
        if (properties.child("a:spAutoFit")) {
            frame.fit = 1;
            return;
        }
        if (properties.child("a:noAutofit"))
            return;
    }
}

Shape* tableShapeOf(const drawing::AbstractShape& cell)
{
    // Climbs from the cell's node to the frame around its table. Other shapes start with a null
    // node, skip the loop and get null.
    pugi::xml_node frame = cell.isCell() ? cell.api().node() : pugi::xml_node();
    while (frame && std::strcmp(frame.name(), "p:graphicFrame") != 0)
        frame = frame.parent();
    return frame ? Shape::of(cell.page(), frame) : nullptr;
}

} // namespace text
