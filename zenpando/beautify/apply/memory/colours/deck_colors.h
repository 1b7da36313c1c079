// A deck is dressed in a few colours: its theme's first accent, those of its designs and titles, and what comes back on
// many slides. A colour in another hue, with which somebody has told things apart, was picked for a reason.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include <vector>

class _Slide;

namespace colored
{
std::vector<QRgb> usualColors(_Slide& slide); // picked on many slides around this one

// Of the colours of these things on the slide, those that were picked beside another hue and aren't the deck's. Where
// there are few slides, nobody can tell.
std::vector<QRgb> ownColorsAmong(const std::vector<Paint>& paints, _Slide& slide);

} // namespace colored
