// Boxes around a middle, such as the stations of a cycle: they belong to their circle, not to rows and columns.
#pragma once

#include <QRectF>
#include <QVector>

// Five or more of one size do, at even distances from each other. The ring may be wider than high.
bool haveRing(const QVector<QRectF>& boxes);

// Three or more of one size lead up or down in even steps, or along an arc. An uneven row doesn't.
bool haveStairs(const QVector<QRectF>& boxes);
