/*
 * Puts back the fills that told like things apart where a change of colours has brought two of
 * their hues into one. The constructor heaps like things before the change and stores their paints
 * by place, so keep() can find them again only while the places still name the same shapes. A set
 * gets all its fills back or none.
 */
#include "zenpando/beautify/apply/memory/colours/cards/accents_apart.h"

#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/theme/colour/engine/fill_agents.h"
#include "zenpando/theme/colour/engine/huecolormap.h"

#include "host/document/slide.h"
#include "host/drawing/contrast.h"

#include <QColor>

#include <algorithm>

using colored::Thing;
using theme_color::areOfOneFamily;

using Colors = std::map<QRgb, QRgb>; // by the former ones

// True where two colours of different families before now have colours of one family. Asked of the
// former fills, it tells whether these would fall together as well in the present theme.
static bool haveMet(const Colors& colors)
{
    return std::ranges::any_of(colors, [&](const auto& one) {
        return std::ranges::any_of(colors, [&](const auto& other) {
            return !areOfOneFamily(one.first, other.first) && areOfOneFamily(one.second, other.second);
        });
    });
}

AccentsApart::AccentsApart(const std::vector<Thing>& things, const colored::KeptLooks& kept)
{
    const auto isKept = [&](const Thing& thing) {
        const auto look = kept.find(thing.place);
        return look != kept.end() && look->second.fill;
    };
    colored::Things accents;
    for (const Thing& thing : things)
        if (!thing.isOfTable() && thing.fill && !thing.fill->isPicked && !thing.fill->isOfPage && !isKept(thing))
            accents.push_back(&thing);
    const auto areAlike = [](const Thing& one, const Thing& other) {
        return one.isNearlyLike(other) || one.isInLineWith(other);
    };
    for (const colored::Things& likes : colored::heapsOf(std::move(accents), areAlike)) {
        Set& set = m_sets.emplace_back();
        for (const Thing* thing : likes)
            set.emplace(thing->place, *thing->fill);
    }
    // A thing alone has no other whose hue it could meet.
    std::erase_if(m_sets, [](const Set& set) { return set.size() < 2; });
}

void AccentsApart::keep(_Slide& slide) const
{
    constexpr float leastSeen = 1.5f; // contrast to the page
    if (m_sets.empty())
        return;
    // Read after the change, so a former fill that names a theme colour is judged by what that
    // name gives now.
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const auto areSeen = [&](const Colors& colors) {
        const SlideGrounds grounds(slide, SlideGrounds::PageAlone);
        const QRgb page = grounds.behind({{}, slide.size()}).value_or(Qt::white).rgb();
        return std::ranges::all_of(colors,
                                   [&](const auto& one) { return drawing::contrast(one.second, page) >= leastSeen; });
    };
    for (const Set& set : m_sets) {
        Colors present, own;
        colored::forEachThing(slide, [&](const auto& place, const Shape*, const theme_color::IShapeFillAgent& agent) {
            const auto former = set.find(place);
            const auto now = former == set.end() ? std::nullopt : colored::paintOf(agent.getForeFill(), theme, 0);
            if (!now)
                return;
            // Things that had one colour before count once, with the present colour of the first.
            // Both maps thus have the same keys.
            present.emplace(former->second.color, now->color);
            own.emplace(former->second.color, former->second.fill.color().toRgb(theme) | 0xFF000000);
        });
        if (!haveMet(present) || haveMet(own) || !areSeen(own))
            continue;
        // Written in a second pass, as the whole set has to be judged first.
        colored::forEachThing(slide, [&](const auto& place, const Shape*, theme_color::IShapeFillAgent& agent) {
            if (const auto former = set.find(place); former != set.end())
                agent.setForeFill(former->second.fill);
        });
    }
}
