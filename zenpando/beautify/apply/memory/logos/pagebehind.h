// How much of what the page shows can be seen through the slide's own shapes. A thin veil hides nothing.
#pragma once

#include <QImage>
#include <QRectF>

class _Slide;

class PageBehind
{
public:
    enum Part { Drawings, WithWords };

    explicit PageBehind(_Slide& slide, Part part = Drawings)
        : m_slide(slide)
        , m_part(part)
    {
    }

    bool isBlank(const QRectF& mark); // white on white: on a dark page it would be an empty box
    bool isCovered(const QRectF& mark);
    QRgb colorAround(const QRectF& mark);

private:
    QImage paint(bool isWhole) const;

    _Slide& m_slide;
    Part m_part;
    QImage m_page;
    QImage m_whole;
};
