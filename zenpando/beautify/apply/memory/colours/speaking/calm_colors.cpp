/*
 * Keeps a new look from turning the neighbours of a red warning red as well. The constructor
 * remembers strong red things with words that will keep their colours, and the looks of strong
 * things in other colours. After the change, `keep` picks out those neighbours that are red now.
 * They get their former look back or, if that came from the deck's art, a free accent of the new
 * theme.
 */
#include "zenpando/beautify/apply/memory/colours/speaking/calm_colors.h"

#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/beautify/apply/memory/colours/speaking/answer_colors.h"
#include "zenpando/beautify/apply/memory/colours/speaking/signal_colors.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/slide.h"

#include <algorithm>
#include <map>

using namespace BEAUTIFYDOCUMENT;
using namespace colored;
using drawing::Color;
using drawing::Fill;
using Theme = drawing::SchemeColorInterpreter;

namespace
{

// An accent of the look that is no red either, and that nothing else on the slide has.
std::optional<Fill> calmAccent(const std::vector<QRgb>& taken, const Theme& theme)
{
    for (int slot = Color::Accent1; slot <= Color::Accent6; ++slot) {
        const Color accent{Color::SchemeColor(slot)};
        const QRgb color = accent.toRgb(theme) | 0xFF000000;
        // One taken colour of a similar hue rules an accent out, and the first of the six that is
        // left wins.
        if (isColored(color) && !isReddish(color) &&
            std::ranges::none_of(taken, [&](QRgb other) { return !hasOtherHue(color, other); }))
            return Fill::solid(accent);
    }
    return {};
}

} // namespace

CalmColors::CalmColors(const std::vector<Thing>& things, const KeptLooks& kept, const Dress& dress)
{
    const auto warns = [&](const Thing& thing) {
        return thing.fill && isReddish(thing.fill->color) && !isPale(thing.fill->color) && kept.contains(thing.place) &&
               !thing.text.trimmed().isEmpty();
    };
    for (const Thing& thing : things)
        if (warns(thing))
            m_warnings.emplace(thing.place, KeptLook{.fill = fixed(*thing.fill)});
    // Without a warning the two maps of neighbours stay empty, which is what makes `keep` return
    // at once.
    if (m_warnings.empty())
        return;
    for (const Thing& thing : things)
        if (thing.ground && !thing.isOfTable() && !thing.text.trimmed().isEmpty() && !thing.ground->isOfPage &&
            !isPale(thing.ground->color) && !isReddish(thing.ground->color))
            (dress.hasArtIn(thing.ground->color) ? m_ofArt : m_former).emplace(thing.place, lookOf(thing, true));
}

void CalmColors::keep(_Slide& slide) const
{
    if (m_former.empty() && m_ofArt.empty())
        return;
    const Theme theme = slide.themeAgent().interpreter();
    KeptLooks warning, ofArt;
    std::vector<QRgb> taken;
    forEachThing(slide, [&](const std::pair<int, int>& place, const Shape*, const theme_color::IShapeFillAgent& agent) {
        const std::optional<Paint> now = paintOf(agent.getForeFill(), theme);
        if (!now)
            return;
        // Noted before the test for red, so that an accent has to differ from the fills that stay
        // as well.
        taken.push_back(now->color);
        if (toneOfOpposite(now->color) != Tone::Red)
            return;
        if (const auto former = m_former.find(place); former != m_former.end())
            warning.insert(*former);
        if (const auto former = m_ofArt.find(place); former != m_ofArt.end())
            ofArt.insert(*former);
    });
    std::map<QRgb, Fill> accents; // by the former colours
    for (auto& [place, look] : ofArt) {
        const QRgb former = look.fill->color().toRgb();
        // Boxes that shared a colour share their accent: two former blue ones get the same, and a
        // green one gets the next, since the first is taken by then. Where no accent is free, the
        // former look in `ofArt` stays as it is.
        if (!accents.contains(former))
            if (const std::optional<Fill> accent = calmAccent(taken, theme)) {
                accents[former] = *accent;
                taken.push_back(accent->color().toRgb(theme));
            }
        if (accents.contains(former))
            look = {.fill = accents[former]};
    }
    warning.merge(ofArt);
    // The warnings come back only together with a neighbour. If none has turned red, nothing on
    // the slide is touched.
    if (!warning.empty())
        warning.insert(m_warnings.begin(), m_warnings.end());
    bringBack(warning, slide);
}
