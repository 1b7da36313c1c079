/*
 * Multiplies the absolute sizes in a piece of drawing XML by a ratio. A table built once says
 * which attributes of which elements are such sizes, within what limits, and what they are when
 * absent; scale walks the tree and looks up each element in it. scaleDiagram first moves and
 * resizes the shapes of a stored smart art drawing and then uses scale for its sizes and those of
 * its data. The work is done in place, so two calls multiply: 2 and 2 give 4.
 */
#include "host/document/measures.h"

#include "host/document/shapenode.h"
#include "host/drawing/outline.h"
#include "host/package/journal.h"
#include "host/package/nodes.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <string_view>

namespace measures
{

namespace
{

using package::Journal;

struct Limits {
    double least;
    double most;
};

// The farthest a coordinate may go either way, so that results still fit a 32-bit integer.
constexpr double longest = std::numeric_limits<int>::max();
constexpr Limits coordinate{-longest, longest};
constexpr Limits distance{0, longest};
constexpr Limits fontSize{100, 400000};
constexpr Limits indent{0, 51206400};
constexpr Limits weight{0, 20116800};

constexpr long long usualSideMargin = 91440;
constexpr long long usualTopMargin = 45720;

// Entries in the table may give the attribute alone; then it can't be negative, and it is left
// alone when absent.
struct Measure {
    const char* attribute;
    Limits limits = distance;
    long long unstated = 0; // what it is when absent; 0 where that is nothing, or inherited
};

// Null for elements that hold no measures, which scale passes through to their children.
const std::vector<Measure>* measuresOf(std::string_view element)
{
    using Table = std::map<std::string_view, std::vector<Measure>>;
    static const Table table = [] {
        Table table;
        const auto add = [&table](std::initializer_list<const char*> elements, const std::vector<Measure>& measures) {
            for (const char* name : elements)
                table.emplace(name, measures);
        };
        add({"a:rPr", "a:defRPr", "a:endParaRPr"},
            {{"sz", fontSize}, {"spc", {-fontSize.most, fontSize.most}}, {"kern", {0, fontSize.most}}});
        add({"a:pPr", "a:defPPr", "a:lvl1pPr", "a:lvl2pPr", "a:lvl3pPr", "a:lvl4pPr", "a:lvl5pPr", "a:lvl6pPr",
             "a:lvl7pPr", "a:lvl8pPr", "a:lvl9pPr"},
            {{"marL", indent}, {"marR", indent}, {"indent", {-indent.most, indent.most}}, {"defTabSz", coordinate}});
        add({"a:spcPts"}, {{"val", {0, 158400}}});
        add({"a:buSzPts"}, {{"val", fontSize}});
        add({"a:tab"}, {{"pos", coordinate}});
        add({"a:bodyPr"},
            {{"lIns", coordinate}, {"tIns", coordinate}, {"rIns", coordinate}, {"bIns", coordinate}, {"spcCol"}});
        add({"a:ln", "a:uLn"}, {{"w", weight}});
        // A cell border that doesn't state its weight is drawn at the default one, so that is what
        // gets scaled and written. Plain lines above have no such value: theirs may be inherited.
        add({"a:lnL", "a:lnR", "a:lnT", "a:lnB", "a:lnTlToBr", "a:lnBlToTr"},
            {{"w", weight, drawing::Outline().width()}});
        add({"a:outerShdw", "a:innerShdw", "a:prstShdw", "a:reflection"}, {{"blurRad"}, {"dist"}});
        add({"a:glow", "a:softEdge", "a:blur"}, {{"rad"}});
        add({"a:sp3d"}, {{"extrusionH"}, {"contourW"}, {"z", coordinate}});
        add({"a:bevelT", "a:bevelB"}, {{"w"}, {"h"}});
        // Scales count in thousandths of a percent, so a tile that states none is at 100000, and a
        // ratio of 0.5 writes 50000.
        add({"a:tile"},
            {{"tx", coordinate}, {"ty", coordinate}, {"sx", coordinate, 100000}, {"sy", coordinate, 100000}});
        add({"a:gridCol"}, {{"w"}});
        add({"a:tr"}, {{"h"}});
        add({"a:tcPr"}, {{"marL", coordinate, usualSideMargin},
                         {"marR", coordinate, usualSideMargin},
                         {"marT", coordinate, usualTopMargin},
                         {"marB", coordinate, usualTopMargin}});
        add({"c:size"}, {{"val", {2, 72}}}); // of a chart's markers
        return table;
    }();
    const auto found = table.find(element);
    return found == table.end() ? nullptr : &found->second;
}

void scaleMeasure(Journal& journal, pugi::xml_node node, const Measure& measure, double ratio)
{
    // An absent attribute is written only if the table knows its value; otherwise a 0 would
    // override what is inherited.
    const pugi::xml_attribute stated = node.attribute(measure.attribute);
    if (!stated && measure.unstated == 0)
        return;
    char* unit = nullptr; // files may write "12pt" and "50%"
    const double number = stated ? double(std::strtoll(stated.value(), &unit, 10)) : double(measure.unstated);
    // strtoll stops at the first character that is no digit. Anything left over, like the "pt" in
    // "12pt", means the value isn't in the plain unit, and it stays untouched.
    if (unit && *unit)
        return;
    // A size of 1800 at ratio 1.5 becomes 2700; one of 150 at 0.5 would be 75 and is held at the
    // least, 100.
    journal.setAttribute(node, measure.attribute,
                         std::llround(std::clamp(number * ratio, measure.limits.least, measure.limits.most)));
}

// Members of groups follow their group.
std::vector<pugi::xml_node> outerTransforms(pugi::xml_node tree)
{
    // Only direct children of the tree are visited. A shape can give two transforms, its own and
    // that of its text, and both have to be scaled to stay together.
    std::vector<pugi::xml_node> transforms;
    for (const pugi::xml_node shape : tree.children())
        for (const pugi::xml_node transform : {shape.child("dsp:spPr").child("a:xfrm"),
                                               shape.child("dsp:grpSpPr").child("a:xfrm"), shape.child("dsp:txXfrm")})
            if (transform.child("a:off") && transform.child("a:ext"))
                transforms.push_back(transform);
    return transforms;
}

} // namespace

void scale(Journal& journal, pugi::xml_node tree, double ratio)
{
    if (ratio == 1 || !tree)
        return;
    // A cell without properties still has the usual margins. The element must exist before the
    // children are walked below, as that is where its margins get stated and scaled.
    if (std::string_view(tree.name()) == "a:tc")
        journal.ensure(tree, "a:tcPr");
    if (const std::vector<Measure>* measures = measuresOf(tree.name()))
        for (const Measure& measure : *measures)
            scaleMeasure(journal, tree, measure, ratio);
    for (const pugi::xml_node child : tree.children())
        scale(journal, child, ratio);
}

void stateInsets(Journal& journal, pugi::xml_node bodyProperties)
{
    // The table gives a:bodyPr no values for absent insets, so scale skips them. Stating them
    // first is what makes them grow with the rest.
    for (const char* name : {"lIns", "tIns", "rIns", "bIns"})
        if (bodyProperties && !bodyProperties.attribute(name))
            journal.setAttribute(bodyProperties, name, *name == 'l' || *name == 'r' ? usualSideMargin : usualTopMargin);
}

void scaleDiagram(Journal& journal, pugi::xml_node shape, const QSizeF& ratios, double measureRatio)
{
    const package::Part* drawing = shapenode::diagramDrawing(shape);
    if (!drawing || (ratios == QSizeF(1, 1) && measureRatio == 1))
        return;
    // For a text transform, own is the rotation of the shape it belongs to, and the two add up.
    // For the others the path finds nothing and adds 0.
    for (const pugi::xml_node transform : outerTransforms(drawing->root().child("dsp:spTree"))) {
        // A shape that lies on its side shows its width where the frame's height is. Its text turns with it.
        const pugi::xml_node own = transform.parent().child("dsp:spPr").child("a:xfrm");
        // Angles are stored in 60000ths of a degree.
        const double degrees = (transform.attribute("rot").as_double() + own.attribute("rot").as_double()) / 60000;
        // A turn from 45 up to, but not including, 135 degrees counts as lying on its side, and so
        // does its opposite. A rotation of 5400000 is 90 degrees: 90 + 45 = 135, which is at least
        // 90, so the ratios swap. At 180 the remainder is 45, and they don't.
        const QSizeF sides = std::fmod(std::abs(degrees) + 45, 180) >= 90 ? ratios.transposed() : ratios;
        const auto scaleAxis = [&](const char* offset, const char* extent, double ratio, double sideRatio) {
            const double length = transform.child("a:ext").attribute(extent).as_llong();
            // The middle moves with the frame while the length may follow the other side's ratio,
            // so the offset is worked out from the middle. Offset 100 and length 200 with ratios 2
            // and 1: the middle goes from 200 to 400, the length stays 200, and the offset becomes
            // 300.
            const double middle = transform.child("a:off").attribute(offset).as_llong() + length / 2;
            const auto rounded = [](double emu) { return std::llround(std::clamp(emu, -longest, longest)); };
            journal.setAttribute(transform.child("a:off"), offset, rounded(middle * ratio - length * sideRatio / 2));
            journal.setAttribute(transform.child("a:ext"), extent, rounded(length * sideRatio));
        };
        scaleAxis("x", "cx", ratios.width(), sides.width());
        scaleAxis("y", "cy", ratios.height(), sides.height());
    }
    for (const pugi::xml_node body : package::findNamed(drawing->root(), "a:bodyPr"))
        stateInsets(journal, body);
    scale(journal, drawing->root(), measureRatio);
    // Other programs lay the diagram out anew from its data, which may state sizes.
    if (const package::Part* data = shapenode::diagramData(shape))
        scale(journal, data->root(), measureRatio);
}

} // namespace measures
