/*
 * Paints the slide once, small and without text, and then finds the prevailing lightness of an
 * area by counting its pixels by grey level.
 */
#include "zenpando/effects/stripe/slidegrounds.h"

#include "host/document/slide.h"
#include "host/drawing/slidepainter.h"

#include <algorithm>
#include <array>

namespace
{

constexpr double pictureScale = 0.25;

QImage paintGrounds(_Slide& slide)
{
    drawing::KDrawingEnvParam environment;
    environment.paintsText = false;
    return drawing::paintSlide(slide, (slide.size() * pictureScale).toSize(), environment);
}

} // namespace

SlideGrounds::SlideGrounds(_Slide& slide)
    : m_picture(paintGrounds(slide))
    , m_size(slide.size())
{
}

std::optional<QColor> SlideGrounds::behind(const QRectF& area) const
{
    // Taken from the real picture, whose sides are rounded to whole pixels. A slide 960 wide gives
    // 240 pixels, so 100 points become pixel 25.
    const double across = m_picture.width() / m_size.width();
    const double down = m_picture.height() / m_size.height();
    const QRect pixels = QRect(QPoint(int(area.left() * across), int(area.top() * down)),
                               QPoint(int(area.right() * across), int(area.bottom() * down))) &
                         m_picture.rect();
    // The example is a colour that really occurs, the last one seen of that grey.
    struct Grey {
        int count = 0;
        QRgb example = 0;
    };
    std::array<Grey, 256> greys;
    for (int y = pixels.top(); y <= pixels.bottom(); ++y)
        for (int x = pixels.left(); x <= pixels.right(); ++x) {
            const QRgb color = m_picture.pixel(x, y);
            Grey& grey = greys[size_t(qGray(color))];
            ++grey.count;
            grey.example = color;
        }
    // Without pixels each count is 0, and the maximum would yield a meaningless colour.
    if (pixels.isEmpty())
        return {};
    return QColor(std::ranges::max_element(greys, {}, &Grey::count)->example); // the darker one of equals
}
