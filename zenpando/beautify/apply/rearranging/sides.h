// A picture, table or drawing and the text beside it change places, each with all that belongs to it.
#pragma once

#include "zenpando/beautify/apply/rearranging/rearranging.h"

class Shape;
class SlideGrounds;

// Of a large one, or one that reaches to the side of the page, or above the words there: the title belongs to them.
bool standsBesidePicture(Shape& title, const std::vector<Shape*>& shapes, const QSizeF& page);

// Empty where there are no such sides, they are joined, or the page's ground isn't the same below both.
ShapeFrames framesWithSidesExchanged(_Slide& slide, int title, const SlideGrounds& page,
                                     const std::vector<QRectF>& panels, const std::vector<QRectF>& marks);
