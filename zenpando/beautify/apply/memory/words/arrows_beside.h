// The arrows that lead away from labels begin at some distance from their words.
#pragma once

namespace drawing
{
class AbstractShape;
}

double spaceToArrows(const drawing::AbstractShape& label); // points, 0 where they touch it

// In wider letters, or with a further word on its line.
bool runsIntoArrow(double space, double spaceBefore);
