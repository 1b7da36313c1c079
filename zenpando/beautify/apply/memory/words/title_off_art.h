// A title in its former place, where the new look has a strip or a band along the edge of the page.
#pragma once

#include <QMarginsF>
#include <QRectF>

#include <vector>

namespace drawing
{
class AbstractShape;
}

// Other words, pictures and drawings that these words touch, or would if they reached further.
std::vector<QRectF> contentAt(const drawing::AbstractShape& leaf, const QMarginsF& further = {});

// It moves off that art a little, or gets smaller letters. Inside the caller's step.
bool findsRoomOff(const std::vector<QRectF>& art, drawing::AbstractShape& title);
