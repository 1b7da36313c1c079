#include "zenpando/beautify/apply/memory/logos/pagebehind.h"

#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"

#include "host/document/slide.h"
#include "host/drawing/slidepainter.h"

#include <algorithm>

static constexpr double scale = 0.5;

bool PageBehind::isBlank(const QRectF& mark)
{
    constexpr int seen = 6; // of 255
    if (m_page.isNull())
        m_page = paint(false);
    const QRect place =
        QRectF(mark.topLeft() * scale, mark.size() * scale).toAlignedRect().adjusted(-1, -1, 1, 1) & m_page.rect();
    const int first = place.isEmpty() ? 0 : qGray(m_page.pixel(place.topLeft()));
    for (int y = place.top(); y <= place.bottom(); ++y)
        for (int x = place.left(); x <= place.right(); ++x)
            if (std::abs(qGray(m_page.pixel(x, y)) - first) > seen)
                return false;
    return true;
}

bool PageBehind::isCovered(const QRectF& mark)
{
    constexpr double rim = 3, least = 0.25;
    constexpr double leastArea = 0.3, leastInk = 0.1; // of one that is half hidden
    constexpr int visible = 25, same = 8;             // of 255
    if (m_page.isNull())
        m_page = paint(false);
    if (m_whole.isNull())
        m_whole = paint(true);
    const QRect place =
        QRectF(mark.topLeft() * scale, mark.size() * scale).adjusted(-rim, -rim, rim, rim).toAlignedRect() &
        m_page.rect();
    double count = 0, sum = 0, sumOfWhole = 0, squares = 0, products = 0;
    const int ground = qGray(theme_color::colorAround(m_page, place.adjusted(1, 1, -1, -1)));
    int area = 0, ink = 0, seenInk = 0;
    const auto add = [&](int below, int seen) {
        sum += below;
        sumOfWhole += seen;
        squares += double(below) * below;
        products += double(below) * seen;
        const bool isInk = std::abs(below - ground) > visible;
        area += std::abs(below - seen) < same;
        ink += isInk;
        seenInk += isInk && std::abs(below - seen) < same;
    };
    for (int y = place.top(); y <= place.bottom(); ++y)
        for (int x = place.left(); x <= place.right(); ++x, ++count)
            add(qGray(m_page.pixel(x, y)), qGray(m_whole.pixel(x, y)));
    return (area < leastArea * count || seenInk <= leastInk * ink) &&
           count * products - sum * sumOfWhole <= least * (count * squares - sum * sum);
}

QRgb PageBehind::colorAround(const QRectF& mark)
{
    if (m_page.isNull())
        m_page = paint(false);
    return theme_color::colorAround(m_page, QRectF(mark.topLeft() * scale, mark.size() * scale).toAlignedRect() &
                                                m_page.rect());
}

QImage PageBehind::paint(bool isWhole) const
{
    return drawing::paintSlide(m_slide, (m_slide.size() * scale).toSize(),
                               {.paintsText = m_part == WithWords, .paintsOwnShapes = isWhole});
}
