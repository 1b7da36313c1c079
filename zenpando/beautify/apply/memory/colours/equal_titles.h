// The titles of a deck have one colour and one weight, also those that its user wrote into plain boxes. Each slide
// alone would take what suits its own things.
#pragma once

#include "zenpando/document/base/color_contrast.h"

#include "host/base/result.h"
#include "host/drawing/color.h"

#include <algorithm>
#include <optional>
#include <vector>

class Shape;
class _Slide;
struct SlideInLook;

struct Heading {
    _Slide* slide;
    Shape* shape;
    drawing::Color color;
};
std::optional<drawing::Color> colorOfAllWords(const Shape& text); // none where they have several

// To the eye the same as one that is known already; else itself.
template<class Map>
QRgb knownColorLike(const Map& byColor, QRgb color)
{
    constexpr int alike = 12; // of 255
    const auto known = std::ranges::find_if(
        byColor, [&](const auto& one) { return BEAUTIFYDOCUMENT::differenceBetween(one.first, color) <= alike; });
    return known == byColor.end() ? color : known->first;
}

// Those that were alike before are so again: as most of them are now, where that can be read. Inside the caller's step;
// S_FALSE where there is none to change.
HRESULT keepTitlesAlike(const std::vector<SlideInLook>& slides);
HRESULT makeHeadingsAlike(const std::vector<Heading>& headings);
