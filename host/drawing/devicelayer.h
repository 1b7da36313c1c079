// An own image over a part of the painter's device, pixel on pixel, to be filled and put back.
#pragma once

#include <QImage>
#include <QPainter>

#include <functional>

namespace drawing
{

class DeviceLayer
{
public:
    // Covers the area (painter units), or as much of it as lies on the device with the margin (pixels) around.
    DeviceLayer(const QPainter& painter, const QRectF& area, int margin = 0);
    static QRect placeOf(const QPainter& painter, const QRectF& area, int margin); // on the device, before it is made

    bool isNull() const { return m_image.isNull(); }
    QImage& image() { return m_image; }
    const QPoint& origin() const { return m_origin; } // on the device

    // With the painter's own transform and hints.
    void paint(const std::function<void(QPainter&)>& content);

    void putBack(QPainter& painter, const QPointF& offset = {}) const;
    // The image seen through a path (painter units), with smooth edges.
    void fillPath(QPainter& painter, const QPainterPath& path) const;

private:
    QTransform m_toDevice;
    QPainter::RenderHints m_hints;
    QPoint m_origin;
    QImage m_image;
};

// Pixels for one unit of the painter, along its axes.
QSizeF deviceScale(const QPainter& painter);

// Lets the painter count in the device's pixels as long as it lives. A window on a sharp screen has several of them
// for each point; QPainter::combinedTransform() leads to pixels too.
class DevicePixels
{
public:
    explicit DevicePixels(QPainter& painter);
    ~DevicePixels() { m_painter.restore(); }
    DevicePixels(const DevicePixels&) = delete;

private:
    QPainter& m_painter;
};

} // namespace drawing
