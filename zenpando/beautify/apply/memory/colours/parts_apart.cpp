/*
 * Remembers which parts stood out clearly from the area they lie on, and restores the looks of
 * their heap when a change has made such a pair nearly one colour. The constructor takes pairs and
 * looks before the change; keep() compares the colours after it. The limits lie apart on purpose:
 * a pair needs a difference of 64 to be remembered, but counts as joined only at 24 or less, so
 * one that falls to 40 is left alone.
 */
#include "zenpando/beautify/apply/memory/colours/parts_apart.h"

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

// Refers into the thing, which has to outlive the result.
const std::optional<Paint>& mainPaintOf(const Thing& thing)
{
    return thing.ground ? thing.ground : thing.line;
}

// What stands out over the edge would be seen by its form.
bool areApart(const Thing& part, const Thing& area)
{
    constexpr int clearly = 64; // of 255
    // The margin of 1 on each side lets a part count that is flush with the edge of its area.
    return &part != &area && area.ground && area.frame.adjusted(-1, -1, 1, 1).contains(part.frame) &&
           mainPaintOf(part) && differenceBetween(mainPaintOf(part)->color, area.ground->color) >= clearly;
}

} // namespace

PartsApart::PartsApart(const std::vector<Things>& heaps, _Slide& slide)
{
    for (const Things& heap : heaps) {
        Heap found;
        for (const Thing* part : heap)
            for (const Thing* area : heap)
                if (areApart(*part, *area))
                    found.apart.emplace_back(part->place.first, area->place.first);
        if (found.apart.empty())
            continue;
        // The looks cover all heaps as large as this one, so that equal groups are not treated
        // differently.
        Things alike;
        for (const Things& other : heaps)
            if (colored::areAsLarge(heap, other))
                alike.insert(alike.end(), other.begin(), other.end());
        found.looks = DrawnLooks(alike, {}, slide);
        m_heaps.push_back(std::move(found));
    }
}

HRESULT PartsApart::keep(_Slide& slide) const
{
    if (m_heaps.empty())
        return S_OK;
    std::map<int, QRgb> colors;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    colored::forEachThing(slide, [&](const auto& place, const Shape* shape, const theme_color::IShapeFillAgent& agent) {
        if (!shape)
            return;
        // The fill first and then the line, in the same order as mainPaintOf.
        std::optional<Paint> paint = colored::paintOf(agent.getForeFill(), theme, 0);
        if (!paint)
            paint = colored::paintOf(agent.getLineFill(), theme, 0);
        if (paint)
            colors.emplace(place.first, paint->color);
    });
    const auto haveJoined = [&](const std::pair<int, int>& pair) {
        constexpr int hardly = 24; // of 255
        const auto part = colors.find(pair.first), area = colors.find(pair.second);
        // A shape that is gone or has no paint now can't have joined.
        return part != colors.end() && area != colors.end() && differenceBetween(part->second, area->second) <= hardly;
    };
    // The colours were read once above, so restoring one heap doesn't alter the verdict on the
    // next.
    for (const Heap& heap : m_heaps)
        if (std::ranges::any_of(heap.apart, haveJoined))
            if (const HRESULT code = heap.looks.keep(slide); failed(code))
                return code;
    return S_OK;
}
