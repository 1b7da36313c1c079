// Photos that stand anyhow, with one text below them at most, in one block with even gaps.
#pragma once

#include "zenpando/beautify/apply/rearranging/rearranging.h"

#include <functional>

class Shape;

// All keep their proportions. None gets much smaller, and all together hardly. Those that show most come first.
std::vector<ShapeFrames> framesInCollage(const std::vector<Shape*>& shapes, const std::vector<int>& moving, QRectF room,
                                         const std::function<double(int text, double width)>& heightOf);
