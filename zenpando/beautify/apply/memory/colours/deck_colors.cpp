/*
 * Tells which colours picked by hand on a slide are its own rather than the deck's. ownColorsAmong
 * first gathers candidates that stand beside another hue, then strikes those near a hue of the
 * slide's Dress or of deckColors, which joins usualColors with what the parent pages and the first
 * accent bring.
 */
#include "zenpando/beautify/apply/memory/colours/deck_colors.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/slides/colours/color_names.h"
#include "zenpando/document/slides/colours/shared_colors.h"

#include "host/document/presentation.h"
#include "host/document/slide.h"

#include <algorithm>
#include <map>

using namespace BEAUTIFYDOCUMENT;

std::vector<QRgb> colored::usualColors(_Slide& slide)
{
    constexpr int fewest = 3;
    constexpr double many = 0.35; // of these slides
    const std::vector<_Slide*> around = slidesAround(slide);
    std::map<QRgb, int> counts;
    for (_Slide* one : around)
        for (const auto& [color, count] : colorsByHand(*one))
            ++counts[color];
    std::vector<QRgb> usual;
    // Of 6 slides the share would be 2.1, so the floor of 3 decides; of 10 it is 3.5, so a colour
    // needs 4.
    for (const auto& [color, count] : counts)
        if (count >= std::max(double(fewest), many * double(around.size())))
            usual.push_back(color);
    return usual;
}

namespace
{

constexpr int sameHue = 12; // degrees

std::vector<QRgb> deckColors(_Slide& slide)
{
    std::vector<QRgb> colors = colored::usualColors(slide);
    for (SlideBase* page = slide.parentPage(); page; page = page->parentPage())
        for (const auto& [color, count] : colorsByHand(*page))
            colors.push_back(color);
    colors.push_back(drawing::Color(drawing::Color::Accent1).toRgb(slide.themeAgent().interpreter()));
    // Greys go, since the caller compares hues alone and a grey has none.
    std::erase_if(colors, [](QRgb color) { return !isColored(color); });
    return colors;
}

} // namespace

std::vector<QRgb> colored::ownColorsAmong(const std::vector<Paint>& paints, _Slide& slide)
{
    constexpr int fewestSlides = 5;
    std::vector<QRgb> picked;
    // The other paint needn't be picked by hand: a theme's colour 30 degrees away is enough.
    for (const Paint& one : paints)
        if (one.isPicked && isColored(one.color) && std::ranges::any_of(paints, [&](const Paint& other) {
                return isColored(other.color) && hueDistance(one.color, other.color) >= otherHue;
            }))
            picked.push_back(one.color);
    if (picked.empty() || slide.presentation().slides().count() < fewestSlides)
        return {};
    const Dress dress(slide);
    const std::vector<QRgb> ofDeck = deckColors(slide);
    // Against ofDeck, 11 degrees strike a candidate and 12 leave it, unless the dress has its hue.
    std::erase_if(picked, [&](QRgb color) {
        return dress.hasHueOf(color, sameHue) ||
               std::ranges::any_of(ofDeck, [&](QRgb one) { return hueDistance(one, color) < sameHue; });
    });
    return picked;
}
