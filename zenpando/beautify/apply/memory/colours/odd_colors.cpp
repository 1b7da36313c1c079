/*
 * Finds shapes whose fill differs in hue from at least two others like them, and gives the old
 * fill back if a new look turns it into a warning red or an agreeing green. The constructor has to
 * see the things before the change, and keep() runs on the slide after it. Both find a shape by
 * its place.
 */
#include "zenpando/beautify/apply/memory/colours/odd_colors.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/shared_colors.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/slide.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using colored::Thing;
using colored::Tone;

namespace
{

// A salmon and a crimson warn, too.
Tone meaningOf(QRgb color)
{
    // Greys must be sorted out before the hue is asked: Qt gives them the hue -1, which would pass
    // as red. Crimson 0xDC143C, with hue 348 and lightness 0.47, is red.
    constexpr double dullest = 0.5, darkest = 0.25, palest = 0.8;
    const QColor shown(color);
    if (shown.hslSaturationF() < dullest || shown.lightnessF() < darkest || shown.lightnessF() > palest)
        return Tone::None;
    const int hue = shown.hslHue();
    return hue <= 14 || hue >= 340 ? Tone::Red : hue >= 80 && hue <= 165 ? Tone::Green : Tone::None;
}

} // namespace

OddColors::OddColors(const std::vector<Thing>& things)
{
    constexpr size_t fewest = 2; // of the others
    for (const Thing& thing : things) {
        if (thing.isOfTable() || !thing.fill || !thing.fill->isPicked)
            continue;
        std::vector<const Thing*> others;
        for (const Thing& other : things)
            if (&other != &thing && other.fill && thing.isLike(other))
                others.push_back(&other);
        const auto isLikeFirst = [&](const Thing* other) {
            return differenceBetween(other->fill->color, others.front()->fill->color) <= colored::same;
        };
        // The count comes first because the lambda needs a front element. Of two blue steps and an
        // orange one, just the orange is kept: for a blue one, the others differ among themselves.
        if (others.size() < fewest || !std::ranges::all_of(others, isLikeFirst) ||
            hueDistance(others.front()->fill->color, thing.fill->color) < colored::otherHue)
            continue;
        m_odd.emplace(thing.place, Odd{*thing.fill, thing.line, others.front()->place});
    }
}

void OddColors::keep(_Slide& slide) const
{
    if (m_odd.empty())
        return;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    // All tones are read before any fill is set, so the second walk judges the look as it came.
    std::map<std::pair<int, int>, Tone> tones;
    colored::forEachThing(slide, [&](const auto& place, Shape*, const theme_color::IShapeFillAgent& agent) {
        if (const std::optional<colored::Paint> paint = colored::paintOf(agent.getForeFill(), theme))
            tones[place] = meaningOf(paint->color);
    });
    const auto toneAt = [&](const std::pair<int, int>& place) {
        const auto found = tones.find(place);
        return found == tones.end() ? Tone::None : found->second;
    };
    colored::forEachThing(slide, [&](const auto& place, Shape*, theme_color::IShapeFillAgent& agent) {
        const auto odd = m_odd.find(place);
        const Tone tone = toneAt(place);
        // A tone that the shape had before, or that its neighbours now share, says nothing new and
        // may stay.
        if (odd == m_odd.end() || tone == Tone::None || tone == meaningOf(odd->second.fill.color) ||
            tone == toneAt(odd->second.other))
            return;
        agent.setForeFill(colored::fixed(odd->second.fill));
        if (odd->second.line)
            agent.setOutline(colored::fixed(*odd->second.line));
    });
}
