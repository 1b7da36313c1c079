// The arrows that lead away from labels begin at some distance from their words.
#pragma once

#include <QRectF>

#include <vector>

namespace drawing
{
class AbstractShape;
}
class SlideBase;

std::vector<QRectF> arrowsOn(SlideBase& page);
// From each of its paragraphs: points, 0 where one touches it.
std::vector<double> spacesToArrows(const drawing::AbstractShape& label, const std::vector<QRectF>& arrows);

// In wider letters, or with a further word on its line.
bool runsIntoArrow(double space, double spaceBefore);
