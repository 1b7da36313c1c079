/*
 * Paints content into an image that lies pixel on pixel over the device, then draws that image
 * back. The constructor fixes the place and transform, paint fills the image, and putBack or
 * fillPath brings it to the painter while DevicePixels suspends the painter's own transform.
 */
#include "host/drawing/devicelayer.h"
#include "host/package/package.h"

#include <QPainterPath>
#include <QtMath>

#include <cmath>

namespace drawing
{

QRect DeviceLayer::placeOf(const QPainter& painter, const QRectF& area, int margin)
{
    const double ratio = painter.device()->devicePixelRatioF();
    const QRectF device(0, 0, painter.device()->width() * ratio, painter.device()->height() * ratio);
    // What lies further away than the device is large can't be seen to matter.
    const double around = std::min<double>(margin, std::max(device.width(), device.height()));
    // One pixel more on each side leaves room for smoothed edges.
    return painter.combinedTransform()
        .mapRect(area)
        .adjusted(-1, -1, 1, 1)
        .intersected(device.adjusted(-around, -around, around, around))
        .toAlignedRect();
}

DeviceLayer::DeviceLayer(const QPainter& painter, const QRectF& area, int margin)
    : m_toDevice(painter.combinedTransform())
    , m_hints(painter.renderHints())
{
    const QRect part = placeOf(painter, area, margin);
    // Nothing of the area is near the device: the image stays null, which callers can ask for.
    if (part.isEmpty())
        return;
    m_origin = part.topLeft();
    m_image = QImage(part.size(), QImage::Format_ARGB32_Premultiplied);
    m_image.fill(Qt::transparent);
}

void DeviceLayer::paint(const std::function<void(QPainter&)>& content)
{
    QPainter painter(&m_image);
    painter.setRenderHints(m_hints);
    // First to the device, then back by the origin: with origin (100, 50), that device pixel
    // becomes (0, 0) of the image.
    painter.setWorldTransform(m_toDevice * QTransform::fromTranslate(-m_origin.x(), -m_origin.y()));
    content(painter);
}

void DeviceLayer::putBack(QPainter& painter, const QPointF& offset) const
{
    const DevicePixels pixels(painter);
    painter.drawImage(m_origin + offset, m_image);
}

void DeviceLayer::fillPath(QPainter& painter, const QPainterPath& path) const
{
    QBrush brush(m_image);
    // Without the shift the brush would start its pattern at the device's corner.
    brush.setTransform(QTransform::fromTranslate(m_origin.x(), m_origin.y()));
    const DevicePixels pixels(painter);
    painter.fillPath(m_toDevice.map(path), brush);
}

QSizeF deviceScale(const QPainter& painter)
{
    const QTransform transform = painter.combinedTransform();
    // Lengths of the mapped unit vectors, so that a rotation doesn't change the result.
    return {std::hypot(transform.m11(), transform.m12()), std::hypot(transform.m21(), transform.m22())};
}

DevicePixels::DevicePixels(QPainter& painter)
    : m_painter(painter)
{
    const double ratio = painter.device()->devicePixelRatioF();
    painter.save();
    painter.setViewTransformEnabled(false);
    // Cancels the device's own scale: at ratio 2 a unit becomes half a point, one pixel.
    painter.setWorldTransform(QTransform::fromScale(1 / ratio, 1 / ratio));
}

} // namespace drawing
