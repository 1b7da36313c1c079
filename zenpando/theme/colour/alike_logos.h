#pragma once

#include <vector>

class Shape;
class _Slide;

namespace theme_color
{

// Other slides around show the same picture as it is on their white pages, whatever is lost there.
bool standsOnWhiteElsewhere(Shape& logo);

// Logos in one row look alike, and each of them on all slides: where one needs paper, so do the others. When all slides
// have their colours. Inside the caller's step.
void layPapersAlike(const std::vector<_Slide*>& slides);

} // namespace theme_color
