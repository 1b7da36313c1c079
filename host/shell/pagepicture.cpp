/*
 * Paints a page into a rectangle at the pixel resolution of the target device, so that it stays
 * sharp on scaled screens.
 */
#include "host/shell/pagepicture.h"

#include "host/drawing/slidepainter.h"

#include <QPainter>

void drawPage(QPainter& painter, const QRect& place, SlideBase& page, const drawing::KDrawingEnvParam& environment)
{
    const double ratio = painter.device()->devicePixelRatioF();
    QImage image = drawing::paintSlide(page, (QSizeF(place.size()) * ratio).toSize(), environment);
    image.setDevicePixelRatio(ratio);
    painter.drawImage(place.topLeft(), image);
}
