// What a layout has drawn once and its slides put their marks on: the case around a battery's bars, the shaft of a
// lift. The marks say nothing without it, so it comes onto the slide before another look.
#pragma once

#include "host/base/result.h"

#include <vector>

class Shape;
class SlideBase;
class _Slide;

// Inside the caller's step, before a change of its layout; the former slide has the same shapes.
HRESULT bringGauges(_Slide& former, _Slide& slide);

// Where the layout shows them itself.
HRESULT removeNeedlessGauges(_Slide& slide);
HRESULT markAsGauge(Shape& copy); // another one of a layout's, which goes with them

std::vector<Shape*> shapesOnGauges(SlideBase& page);
bool isOnGauge(const Shape& shape); // or is a part of one, on the slide itself
