/*
 * Paints pages with as many pixels as their place really has on the device; both functions share
 * one size calculation, so that they ask about the same picture.
 */
#include "host/shell/widgets/pagepicture.h"

#include "host/drawing/slidepainter.h"

#include <QPainter>

namespace
{

QSize pixelsOf(const QPainter& painter, const QRect& place)
{
    return (QSizeF(place.size()) * painter.device()->devicePixelRatioF()).toSize();
}

} // namespace

bool isDrawnAtOnce(const QPainter& painter, const QRect& place, const SlideBase& page)
{
    return !drawing::keptPicture(page, pixelsOf(painter, place)).isNull();
}

void drawPage(QPainter& painter, const QRect& place, SlideBase& page, const drawing::KDrawingEnvParam& environment)
{
    QImage image = drawing::paintSlide(page, pixelsOf(painter, place), environment);
    // Without the ratio Qt would draw the image larger than place on a scaled screen.
    image.setDevicePixelRatio(painter.device()->devicePixelRatioF());
    painter.drawImage(place.topLeft(), image);
}
