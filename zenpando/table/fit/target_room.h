// How much room a table may take on its slide.
#pragma once

#include <QRectF>

class Shape;

// From the table's frame outwards to its neighbours and the slide's margins, in an order that depends on its form. The
// table may be thought to stand elsewhere than it does. Points; empty without a table.
QRectF planTableTargetRect(Shape* table, const QRectF& frame = {});
