#include "zenpando/beautify/apply/memory/colours/told_apart.h"

#include "zenpando/theme/colour/engine/fill_agents.h"
#include "zenpando/theme/colour/engine/huecolormap.h"

#include "host/document/slide.h"

#include <QColor>

#include <algorithm>
#include <cmath>
#include <set>

using colored::Paint;
using theme_color::areOfOneFamily;

namespace
{

bool lookAlike(QRgb one, QRgb other)
{
    constexpr double nearly = 0.15; // of lightness
    return one == other ||
           (areOfOneFamily(one, other) && std::abs(QColor(one).lightnessF() - QColor(other).lightnessF()) < nearly);
}

} // namespace

// The head has its own colour, which says nothing about the cells below.
ToldApart::ToldApart(const std::vector<colored::Thing>& things)
{
    std::set<std::pair<int, QRgb>> ofHeads;
    for (const colored::Thing& thing : things)
        if (thing.row == 1 && thing.fill)
            ofHeads.emplace(thing.place.first, thing.fill->color);
    for (const colored::Thing& thing : things)
        if (thing.isOfTable() && thing.fill && thing.fill->isPicked &&
            !ofHeads.contains({thing.place.first, thing.fill->color}))
            m_tables[thing.place.first].emplace(thing.place.second, *thing.fill);
}

void ToldApart::keep(_Slide& slide) const
{
    if (m_tables.empty())
        return;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    std::map<int, std::map<QRgb, QRgb>> present; // of each table, by the former colours
    colored::forEachThing(slide, [&](const auto& place, const Shape*, const theme_color::IShapeFillAgent& agent) {
        const auto table = m_tables.find(place.first);
        const std::optional<Paint> now = colored::paintOf(agent.getForeFill(), theme, 0);
        if (table != m_tables.end() && table->second.contains(place.second) && now)
            present[place.first].emplace(table->second.at(place.second).color, now->color);
    });
    std::set<int> confused;
    for (const auto& [table, colors] : present)
        for (const auto& [one, oneNow] : colors)
            for (const auto& [other, otherNow] : colors)
                if (!areOfOneFamily(one, other) && one != other && lookAlike(oneNow, otherNow))
                    confused.insert(table);
    if (confused.empty())
        return;
    colored::forEachThing(slide, [&](const auto& place, const Shape*, theme_color::IShapeFillAgent& agent) {
        if (!confused.contains(place.first))
            return;
        const std::map<int, Paint>& cells = m_tables.at(place.first);
        if (const auto former = cells.find(place.second); former != cells.end())
            agent.setForeFill(former->second.fill);
    });
}
