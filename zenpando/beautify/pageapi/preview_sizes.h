// How large the picture of a design must be to cover a slide view. Pixels.
#pragma once

#include <QSize>

class QWidget;

// The view's own room, or the most that it can get when its window is made larger. Null asks for the screens alone.
QSize largestPreviewRoom(const QWidget* view);
// The slide inside that room, with a height that is a multiple of 16. Empty when the room is too small.
QSize previewSizeInRoom(const QSizeF& slide, const QSize& room);
