// The titles of a deck have one colour. Each slide alone would take the one that suits its own things.
#pragma once

#include "host/base/result.h"
#include "host/drawing/color.h"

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

// Those that were alike before are so again: in the colour that most of them have now, where it can be read. Inside the
// caller's step; S_FALSE where there is none to change.
HRESULT keepTitlesAlike(const std::vector<SlideInLook>& slides);
HRESULT makeHeadingsAlike(const std::vector<Heading>& headings);
