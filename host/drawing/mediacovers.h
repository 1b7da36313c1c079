// Covers over the posters of videos. An add-on paints them.
#pragma once

#include "host/drawing/rendermodel.h"

#include <QByteArray>

namespace drawing
{

bool hasMediaCover(const AbstractShape& shape);
// The painter counts in twips from the video's corner, before it is turned.
void paintMediaCover(QPainter& painter, AbstractShape& video, const QSizeF& size, const KDrawingEnvParam& environment);
// Another text for other looks of the page's covers; empty when it has none.
QByteArray mediaCoverLooks(const SlideBase& page);

} // namespace drawing
