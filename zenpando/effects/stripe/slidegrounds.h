// What lies behind the texts of a slide, as it looks: shapes, pictures and gradients alike. Painted once, without text.
#pragma once

#include <QColor>
#include <QImage>
#include <QRectF>

#include <optional>

class _Slide;

class SlideGrounds
{
public:
    explicit SlideGrounds(_Slide& slide);

    bool isNull() const { return m_picture.isNull(); }
    // As light as most of the area, which counts in points. Nothing beside the slide.
    std::optional<QColor> behind(const QRectF& area) const;

private:
    QImage m_picture;
    QSizeF m_size;
};
