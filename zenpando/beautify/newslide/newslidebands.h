// Where the content of a new slide stands when its neighbours show bands. Both stand inside the caller's step.
#pragma once

#include "host/base/result.h"

#include <vector>

class Shape;
class SlideGrounds;
class _Slide;

// A band of that art may part the title from the rest, with a logo in its gap.
HRESULT standBelowBand(_Slide& slide, const std::vector<Shape*>& art);
// Where the neighbour has its title and what is below it.
HRESULT standBesideBands(_Slide& slide, const SlideGrounds& grounds, _Slide& neighbour);
