/*
 * Records how outlines relate to each other and to fills before a change of colours, and mends
 * these relations after it. The constructor stores groups of like shapes with one outline colour,
 * outlines in the hue of their own fill, and textless lines in a hue that no area has. keep()
 * reads the present colours into maps by shape id, lets shareEdges(), followAreas() and tellWays()
 * alter the map of lines in turn, and writes back those that differ. As all three work on one map,
 * a later step sees and may replace what an earlier one has set.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/line_relations.h"

#include "zenpando/beautify/apply/memory/colours/cards/tinted_boxes.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/slide.h"
#include "host/drawing/contrast.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using colored::Paint;
using colored::Thing;

LineRelations::LineRelations(const std::vector<Thing>& things)
{
    findEqualEdges(things);
    findOwnEdges(things);
    findWays(things);
}

void LineRelations::findEqualEdges(const std::vector<Thing>& things)
{
    colored::Things edged;
    for (const Thing& thing : things)
        if (!thing.isOfTable() && thing.ground && thing.stroke)
            edged.push_back(&thing);
    const auto areEqual = [](const Thing& one, const Thing& other) {
        // Likeness is asked both ways, so a match in one direction alone joins nothing.
        return one.stroke->color == other.stroke->color && one.isLike(other) && other.isLike(one);
    };
    // A shape that is alone in its heap has no equal to keep up with and is not stored.
    for (const colored::Things& equal : colored::heapsOf(std::move(edged), areEqual))
        if (equal.size() > 1)
            std::ranges::transform(equal, std::back_inserter(m_equal.emplace_back()),
                                   [](const Thing* thing) { return thing->place.first; });
}

// A red one warns, one that several areas share belongs to none of them, and a tint follows the accent around it.
void LineRelations::findOwnEdges(const std::vector<Thing>& things)
{
    // A black outline around a green and a blue box is shared, and so is one whose colour a bare
    // line has too. Boxes with the same fill and the same outline do not count against each other.
    const auto isShared = [&](const Thing& thing) {
        return std::ranges::any_of(things, [&](const Thing& other) {
            return other.stroke && other.stroke->color == thing.stroke->color &&
                   (!other.ground || other.ground->color != thing.ground->color);
        });
    };
    // The tests for fill and outline come first because the later ones read both without asking.
    // The contrast stored is what followAreas() tries to reach again.
    for (const Thing& thing : things)
        if (!thing.isOfTable() && thing.ground && thing.stroke &&
            colored::toneOf(thing.stroke->color) != colored::Tone::Red && !colored::isTintOfEdge(thing) &&
            !isShared(thing) &&
            areOfOneHue(thing.ground->color, thing.stroke->color, colored::otherHue, colored::leastChroma))
            m_ownEdges.emplace(thing.place.first, drawing::contrast(thing.ground->color, thing.stroke->color));
}

void LineRelations::findWays(const std::vector<Thing>& things)
{
    // All areas have to be known before the first line is judged, since one that comes later in
    // the list may have its hue.
    for (const Thing& thing : things)
        if (!thing.isOfTable() && thing.fill && !thing.fill->isOfPage)
            m_areas.emplace(thing.place.first, *thing.fill);
    for (const Thing& thing : things)
        if (!thing.isOfTable() && !thing.ground && thing.line && isColored(thing.line->color) &&
            thing.text.trimmed().isEmpty() && std::ranges::all_of(m_areas, [&](const auto& area) {
                return hueDistance(area.second.color, thing.line->color) >= colored::otherHue;
            }))
            m_ways.emplace(thing.place.first, *thing.line);
}

HRESULT LineRelations::keep(_Slide& slide) const
{
    // Ways count for nothing without areas: findWays() then accepts any coloured textless line,
    // and there is nothing to tell it from.
    if (m_equal.empty() && m_ownEdges.empty() && (m_ways.empty() || m_areas.empty()))
        return S_OK;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    Paints lines, areas;
    // Places without a shape get into neither map, and so are not written below.
    colored::forEachThing(slide, [&](const auto& place, Shape* shape, const theme_color::IShapeFillAgent& agent) {
        if (const auto line = shape ? colored::paintOf(agent.getLineFill(), theme, 0) : std::nullopt)
            lines.emplace(place.first, *line);
        if (const auto area = shape ? colored::paintOf(agent.getForeFill(), theme, 0) : std::nullopt)
            areas.emplace(place.first, *area);
    });
    // Kept from before the three steps, to find out which lines they have altered. They replace
    // values and add no shapes, so at() below finds each one.
    const Paints present = lines;
    shareEdges(lines);
    followAreas(areas, theme, lines);
    const SlideGrounds grounds(slide, SlideGrounds::PageAlone);
    // White stands in where no single colour can be told behind the whole slide.
    tellWays(areas, grounds.behind(QRectF({}, slide.size())).value_or(Qt::white).rgb(), lines);
    HRESULT code = S_OK;
    colored::forEachThing(slide, [&](const auto& place, Shape* shape, theme_color::IShapeFillAgent& agent) {
        const auto line = shape ? lines.find(place.first) : lines.end();
        // The walk cannot be left early, so after a failure the remaining visits do nothing and
        // the first code is returned.
        if (failed(code) || line == lines.end() || line->second.fill == present.at(place.first).fill)
            return;
        const OwnColors before(*shape);
        agent.setOutline(line->second.fill);
        code = before.note();
    });
    return code;
}

// The colour of most, or else the calmest: a single strong one would mark its card.
void LineRelations::shareEdges(Paints& lines) const
{
    for (const std::vector<int>& equal : m_equal) {
        std::vector<Paint> edges;
        for (const int shape : equal)
            if (const auto line = lines.find(shape); line != lines.end())
                edges.push_back(line->second);
        const auto isOther = [&](const Paint& edge) {
            return differenceBetween(edge.color, edges.front().color) > colored::same;
        };
        // A group is left alone if one of its shapes has no readable outline now, or if all are
        // still alike. The count is tested first: it keeps front() from an empty list and makes
        // at() below safe.
        if (edges.size() < equal.size() || std::ranges::none_of(edges, isOther))
            continue;
        const Paint shared = *std::ranges::max_element(edges, {}, [&](const Paint& edge) {
            const auto alike = std::ranges::count_if(
                edges, [&](const Paint& other) { return differenceBetween(edge.color, other.color) <= colored::same; });
            // Pairs compare by the count first, then by the lower chroma. With one edge in an
            // accent and two in grey, grey wins by 2 to 1; with three different ones each counts 1
            // and the dullest wins.
            return std::pair(alike, -chromaOf(edge.color));
        });
        for (const int shape : equal)
            lines.at(shape) = shared;
    }
}

// In a darker or lighter shade of the accent that the area has now.
void LineRelations::followAreas(const Paints& areas, const drawing::SchemeColorInterpreter& theme, Paints& lines) const
{
    constexpr float clear = 2;
    for (const auto& [shape, former] : m_ownEdges) {
        const auto area = areas.find(shape);
        const auto line = lines.find(shape);
        // Steps in only where the area now has a vivid theme colour and the outline is coloured in
        // another hue. An outline that already goes with its area, or is grey, stays.
        if (area == areas.end() || line == lines.end() || !area->second.fill.color().isScheme() ||
            area->second.isOfPage || chromaOf(area->second.color) < colored::leastChroma ||
            !isColored(line->second.color) || hueDistance(area->second.color, line->second.color) < colored::otherHue)
            continue;
        // The plain accent is tried first, then a little darker, lighter, and much darker.
        for (const double brightness : {0.0, -0.25, 0.4, -0.5}) {
            drawing::Color shade = area->second.fill.color().base();
            shade.setBrightness(brightness);
            const QRgb color = shade.toRgb(theme) | 0xFF000000;
            // An edge that had a contrast of 1.5 needs only that again, and one that had 4 needs
            // 2. If no shade gets there, the outline stays as it is.
            if (drawing::contrast(color, area->second.color) < std::min(former, clear))
                continue;
            // The shade is built from the area's theme colour, not from a fixed one.
            line->second = {drawing::Fill::solid(shade), color};
            break;
        }
    }
}

// Where the areas have stayed as they were, a theme's colour may come to be one of theirs, or none.
void LineRelations::tellWays(const Paints& areas, QRgb page, Paints& lines) const
{
    // One area that is gone or has another colour is enough to leave all ways to the new look.
    const bool haveStayed = !m_areas.empty() && std::ranges::all_of(m_areas, [&](const auto& area) {
        const auto now = areas.find(area.first);
        return now != areas.end() && now->second.color == area.second.color;
    });
    if (!haveStayed)
        return;
    constexpr float visible = 2;
    for (const auto& [shape, former] : m_ways) {
        const auto now = lines.find(shape);
        const auto isInHueOf = [&](const auto& area) {
            return hueDistance(area.second.color, now->second.color) < colored::otherHue;
        };
        // A way gets its former colour back if it is grey now or has come into the hue of an area,
        // and only if that colour still has a contrast of 2 to the page. The test for end() must
        // stay first, as isInHueOf() reads the line.
        if (now != lines.end() && (!isColored(now->second.color) || std::ranges::any_of(m_areas, isInHueOf)) &&
            drawing::contrast(former.color, page) >= visible)
            now->second = {colored::fixed(former), former.color, true, false};
    }
}
