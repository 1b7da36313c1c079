#include "zenpando/beautify/apply/memory/colours/drawings/parts_apart.h"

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
    return &part != &area && area.ground && colored::holds(area, part) && mainPaintOf(part) &&
           differenceBetween(mainPaintOf(part)->color, area.ground->color) >= clearly;
}

} // namespace

PartsApart::PartsApart(std::vector<Things> heaps, const SlideGrounds& page)
{
    while (!heaps.empty()) {
        const Things first = heaps.front();
        const auto alike =
            std::ranges::stable_partition(heaps, [&](const Things& heap) { return !colored::areAsLarge(first, heap); });
        Things parts;
        Set found;
        for (const Things& heap : alike) {
            parts.insert(parts.end(), heap.begin(), heap.end());
            for (const Thing* part : heap)
                for (const Thing* area : heap)
                    if (areApart(*part, *area))
                        found.apart.emplace_back(part->place.first, area->place.first);
        }
        heaps.erase(alike.begin(), alike.end());
        if (found.apart.empty())
            continue;
        found.looks = DrawnLooks(parts, {}, page);
        m_sets.push_back(std::move(found));
    }
}

HRESULT PartsApart::keep(_Slide& slide) const
{
    if (m_sets.empty())
        return S_OK;
    std::map<int, QRgb> colors;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    colored::forEachThing(slide, [&](const auto& place, const Shape* shape, const theme_color::IShapeFillAgent& agent) {
        if (!shape)
            return;
        std::optional<Paint> paint = colored::paintOf(agent.getForeFill(), theme, 0);
        if (!paint)
            paint = colored::paintOf(agent.getLineFill(), theme, 0);
        if (paint)
            colors.emplace(place.first, paint->color);
    });
    const auto haveJoined = [&](const std::pair<int, int>& pair) {
        constexpr int hardly = 24; // of 255
        const auto part = colors.find(pair.first), area = colors.find(pair.second);
        return part != colors.end() && area != colors.end() && differenceBetween(part->second, area->second) <= hardly;
    };
    for (const Set& set : m_sets)
        if (std::ranges::any_of(set.apart, haveJoined))
            if (const HRESULT code = set.looks.keep(slide); failed(code))
                return code;
    return S_OK;
}
