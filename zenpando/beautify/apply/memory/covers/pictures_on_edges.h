// Drawings that stood on an edge of the page, as a skyline does, and that a look has moved into the air.
#pragma once

#include <QRectF>

class _Slide;

Qt::Edges edgesUnder(const QRectF& drawing, const QSizeF& page); // also a few points away from them

// Inside the caller's step, once the words have their places: they stand on their edge again, as large as they can.
void putBackOnEdges(_Slide& slide);
