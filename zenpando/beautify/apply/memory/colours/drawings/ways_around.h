// Along a line, or around a form: what lies there decides whether it is seen.
#pragma once

#include <QPolygonF>

namespace drawing
{
class AbstractShape;
}

namespace colored
{

constexpr size_t placesOnWay = 100;

// Evenly along its outline, in points on the page; so far outside of it, if it has a fill.
QPolygonF wayAround(const drawing::AbstractShape& shape, double outside = 0);

} // namespace colored
