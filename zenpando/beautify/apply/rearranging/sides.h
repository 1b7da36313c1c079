// A picture, table or drawing and the text beside it change places, each with all that belongs to it.
#pragma once

#include "zenpando/beautify/apply/rearranging/rearranging.h"

class SlideGrounds;

// Empty where there are no such sides, they are joined, or the page's ground isn't the same below both.
ShapeFrames framesWithSidesExchanged(_Slide& slide, int title, const SlideGrounds& page,
                                     const std::vector<QRectF>& panels);
