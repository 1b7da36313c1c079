// Texts beside the bands that a design has at the edges of its slides.
#pragma once

#include "host/base/result.h"
#include "host/document/shaperange.h"

class _Slide;

namespace theme_template
{

// Texts at the foot of the slide go above the band there, and those at its left edge beside the one there, where
// nothing is in their way. The bands are on the layout, or among the art that came with it. What lies on a card or a
// picture of the slide stays. Stands inside the caller's step.
void keepOffBands(_Slide& slide, const ShapeRange& art = {});

} // namespace theme_template
