// Some of the pixels of a picture.
#pragma once

#include <vector>

namespace theme_color
{

using Mask = std::vector<char>; // row by row

Mask widened(const Mask& mask, int width, int reach); // in pixels, to all sides

} // namespace theme_color
