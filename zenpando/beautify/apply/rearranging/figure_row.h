// Pictures beside each other, each with its words below it, become as high as each other and stand at one height.
#pragma once

#include "zenpando/beautify/apply/rearranging/rearranging.h"

#include <functional>

class Shape;

// As large as the room allows. Remarks below all of them stay. Empty where they stand otherwise, or don't fit.
ShapeFrames framesInEvenRow(const std::vector<Shape*>& shapes, const std::vector<int>& moving, QRectF room,
                            const std::function<double(int text, double width)>& heightOf);
