// One photo with several texts around it: these come below each other at its side.
#pragma once

#include "zenpando/beautify/apply/rearranging/rearranging.h"

#include <functional>

class Shape;

// The photo is as large as the texts allow, and no smaller. Empty where something else is among them.
ShapeFrames framesWithTextsBesidePhoto(const std::vector<Shape*>& shapes, const std::vector<int>& moving,
                                       const QRectF& room,
                                       const std::function<double(int text, double width)>& heightOf);
