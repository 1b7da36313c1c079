#pragma once

#include <QRectF>

class _Slide;

// Where a new table stands: in a room that the slide has left, narrower or flatter if need be. On a full slide it
// stands where it usually would, but clear of the corner of one like it. Points.
QRectF placeForNewTable(_Slide& slide, const QRectF& usual);
