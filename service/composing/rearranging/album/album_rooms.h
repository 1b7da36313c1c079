// Where the page leaves room for pictures.
#pragma once

#include "service/composing/tidying/drawing.h"

// The largest first. `below`: what stands above them; `moving`: a headline that doesn't count, or -1.
QVector<QRectF> roomsForAlbum(const Drawing& drawing, const QRectF& pictures, double below, int moving);
