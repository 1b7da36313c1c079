// The titles of a deck have one colour and one weight, also those that its user wrote into plain boxes. Each slide
// alone would take what suits its own things.
#pragma once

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

bool areTitlesAlikeIn(QRgb one, QRgb other); // to the eye, on slides apart: two yellows, as light

// One that is known already, if it is alike; else itself.
template<class Map>
QRgb knownColorLike(const Map& byColor, QRgb color)
{
    const auto known =
        std::ranges::find_if(byColor, [&](const auto& one) { return areTitlesAlikeIn(one.first, color); });
    return known == byColor.end() ? color : known->first;
}

// As clear as there: its user may have chosen a faint one. A slide that has its former design again may call another
// colour by that name. The contrast there is painted once, when it is asked for.
bool canTakeColorOf(const Heading& usual, const Heading& heading, std::optional<double>& contrastThere);

// Those that were alike before are so again: as most of them are now, where that can be read. Inside the caller's step;
// S_FALSE where there is none to change.
HRESULT keepTitlesAlike(const std::vector<SlideInLook>& slides);
// With the names beside them, which go along.
HRESULT makeHeadingsAlike(const std::vector<Heading>& headings, const std::vector<Heading>& names = {});
HRESULT setWeight(Shape& text, bool isBold); // E_FAIL where it would take another line
