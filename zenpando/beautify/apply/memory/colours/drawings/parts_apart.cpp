/*
 * Notes, before a change, which parts of a drawing lie on one another in clearly different
 * colours, and afterwards gives the former look back to drawings in which that has been lost. The
 * constructor gathers heaps that are as large as one another into one set, with its pairs, its
 * figures and a DrawnLooks of all their parts. keep reads the colours that the shapes have now,
 * matches them by id, and hands a set to its DrawnLooks as soon as one pair has joined or one
 * figure is torn.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/parts_apart.h"

#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/slide.h"

#include <algorithm>
#include <map>

using namespace BEAUTIFYDOCUMENT;
using colored::Paint;
using colored::Thing;
using colored::Things;

namespace
{

// What stands out over the edge would be seen by its form.
bool areApart(const Thing& part, const Thing& area)
{
    constexpr int clearly = 64; // of 255
    // The tests for a ground and a paint come before the difference, which reads both.
    return &part != &area && area.ground && colored::holds(area, part) && mainPaintOf(part) &&
           differenceBetween(mainPaintOf(part)->color, area.ground->color) >= clearly;
}

// Without a word, and with parts in several sizes that somebody has coloured. Bars, cards and their icons come in equal
// ones.
bool isFigure(const Things& heap)
{
    // A body, three equal stripes and a head make five parts in three sizes, which is enough. Four
    // equal bars are of one size and are no figure.
    constexpr size_t fewestParts = 4, fewestSizes = 3;
    return heap.size() >= fewestParts &&
           std::ranges::all_of(heap,
                               [](const Thing* part) {
                                   const std::optional<Paint>& paint = mainPaintOf(*part);
                                   return part->text.trimmed().isEmpty() && (!paint || paint->isPicked);
                               }) &&
           countKinds(heap, [](const Thing& one, const Thing& other) { return one.isLike(other); }) >= fewestSizes;
}

} // namespace

PartsApart::PartsApart(std::vector<Things> heaps, const SlideGrounds& page)
{
    while (!heaps.empty()) {
        // This is a copy, since the partition moves the heaps about and a reference to the front
        // could soon mean another one.
        const Things first = heaps.front();
        // Heaps of other sizes go to the front in their order, and the range that comes back is
        // the alike ones at the end. The first is among them, so each round shortens the list.
        const auto alike =
            std::ranges::stable_partition(heaps, [&](const Things& heap) { return !colored::areAsLarge(first, heap); });
        Things parts;
        Set found;
        for (const Things& heap : alike) {
            parts.insert(parts.end(), heap.begin(), heap.end());
            if (isFigure(heap))
                for (Colors& figure = found.figures.emplace_back(); const Thing* part : heap)
                    if (const std::optional<Paint>& paint = mainPaintOf(*part); // pale ones may turn with the page
                        paint && !colored::isPale(paint->color))
                        figure.emplace(part->place.first, paint->color);
            for (const Thing* part : heap)
                for (const Thing* area : heap)
                    if (areApart(*part, *area))
                        found.apart.emplace_back(part->place.first, area->place.first);
        }
        heaps.erase(alike.begin(), alike.end());
        // Figures are dropped here too: one without a pair that is apart is not followed.
        if (found.apart.empty())
            continue;
        found.looks = DrawnLooks(parts, {}, page);
        m_sets.push_back(std::move(found));
    }
}

// Some of its parts have changed, while most have stayed, and one with a hue among them.
bool PartsApart::isTorn(const Colors& figure, const Colors& colors)
{
    // A part that has no colour now, or is gone, counts as changed.
    const auto hasStayed = [&](const std::pair<const int, QRgb>& part) {
        const auto now = colors.find(part.first);
        return now != colors.end() && differenceBetween(now->second, part.second) <= colored::same;
    };
    const auto staying = std::ranges::count_if(figure, hasStayed);
    // With five parts, three or four that stay make it torn; five do not, as nothing has changed,
    // nor do two. A figure left empty because its parts were pale is never torn.
    return staying < std::ssize(figure) && 2 * staying > std::ssize(figure) &&
           std::ranges::any_of(figure, [&](const auto& part) { return isColored(part.second) && hasStayed(part); });
}

HRESULT PartsApart::keep(_Slide& slide) const
{
    if (m_sets.empty())
        return S_OK;
    Colors colors;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    colored::forEachThing(slide, [&](const auto& place, const Shape* shape, const theme_color::IShapeFillAgent& agent) {
        if (!shape)
            return;
        // The fill goes before the line, which speaks only for shapes without a fill colour. Where
        // an id comes again, emplace keeps the first colour.
        std::optional<Paint> paint = colored::paintOf(agent.getForeFill(), theme, 0);
        if (!paint)
            paint = colored::paintOf(agent.getLineFill(), theme, 0);
        if (paint)
            colors.emplace(place.first, paint->color);
    });
    const auto haveJoined = [&](const std::pair<int, int>& pair) {
        // Pairs began at 64 or more, so one that has come closer but is still above 24 apart is
        // left alone.
        constexpr int hardly = 24; // of 255
        const auto part = colors.find(pair.first), area = colors.find(pair.second);
        return part != colors.end() && area != colors.end() && differenceBetween(part->second, area->second) <= hardly;
    };
    for (const Set& set : m_sets)
        if (std::ranges::any_of(set.apart, haveJoined) ||
            std::ranges::any_of(set.figures, [&](const Colors& figure) { return isTorn(figure, colors); }))
            if (const HRESULT code = set.looks.keep(slide); failed(code))
                return code;
    return S_OK;
}
