/*
 * Remembers the one strongly coloured thing on a slide whose hue no other thing shares, and gives
 * it its fill back if the new look has spoilt that. The constructor stores it only if a single one
 * qualifies. After the change, keep collects the present colour of each thing, looks for others
 * that now resemble the stored one, and has bringBack restore it where needed.
 */
#include "zenpando/beautify/apply/memory/colours/cards/lone_hues.h"

#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/slide.h"

#include <algorithm>
#include <map>

using namespace BEAUTIFYDOCUMENT;
using colored::Paint;
using colored::Thing;
using colored::Tone;

namespace
{

bool isStrong(const std::optional<Paint>& paint)
{
    return paint && isColored(paint->color) && !colored::isPale(paint->color);
}

} // namespace

LoneHues::LoneHues(const std::vector<Thing>& things, const colored::Dress& dress)
{
    // Things without a colour are passed over. If no other is coloured the answer is false, as a
    // hue stands alone only beside different ones.
    const auto isAlone = [&](const Thing& thing) {
        size_t others = 0;
        for (const Thing& other : things)
            if (const std::optional<Paint>& paint = mainPaintOf(other);
                &other != &thing && paint && isColored(paint->color)) {
                if (hueDistance(paint->color, thing.fill->color) < colored::otherHue)
                    return false;
                ++others;
            }
        return others > 0;
    };
    const auto isSign = [](const Thing& thing) { // a gold star
        constexpr double largest = 64;           // points
        return colored::toneOf(thing.fill->color) == Tone::Amber && thing.frame.width() <= largest &&
               thing.frame.height() <= largest;
    };
    // The order matters: isStrong makes sure there is a fill before isPicked, isSign and isAlone
    // read it.
    for (const Thing& thing : things)
        if (!thing.isOfTable() && isStrong(thing.fill) && thing.fill->isPicked &&
            (!thing.words.empty() || isSign(thing)) && !dress.hasHueOf(thing.fill->color) && isAlone(thing))
            m_former.emplace(thing.place, colored::KeptLook{.fill = thing.fill->fill});
    if (m_former.size() > 1) // each has its own
        m_former.clear();
}

void LoneHues::keep(_Slide& slide) const
{
    if (m_former.empty())
        return;
    constexpr int sameHue = 15; // degrees
    constexpr double asStrong = 0.8;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    std::map<std::pair<int, int>, QRgb> present;
    colored::forEachThing(slide, [&](const auto& place, Shape*, const theme_color::IShapeFillAgent& agent) {
        if (const std::optional<Paint> paint = colored::paintOf(agent.getForeFill(), theme))
            present[place] = paint->color;
    });
    // If the thing is gone or shows no paint any more, nothing is restored.
    const auto own = present.find(m_former.begin()->first);
    if (own == present.end())
        return;
    const bool warns = colored::toneOf(m_former.begin()->second.fill->color().toRgb() | 0xFF000000) == Tone::Amber;
    const Tone tone = colored::toneOf(own->second);
    // With a chroma of 50 here, another thing has joined it from 40 on, if their hues are at most
    // 15 degrees apart. A much duller one in the same hue doesn't count.
    const bool hasJoined = std::ranges::any_of(present, [&](const auto& other) {
        return other.first != own->first && chromaOf(other.second) >= asStrong * chromaOf(own->second) &&
               hueDistance(other.second, own->second) <= sameHue;
    });
    // An amber thing may turn red, which warns as well, but any other tone brings the amber back.
    if (hasJoined || (warns && tone != Tone::Amber && tone != Tone::Red))
        bringBack(m_former, slide);
}
