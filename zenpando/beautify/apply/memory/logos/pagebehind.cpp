/*
 * Paints the slide at half size, once without its own shapes and once with them, and judges a mark
 * on the page by comparing grey values. Each image is painted for the first question that needs it
 * and then kept. An object therefore answers for the slide as it was at that time, and a changed
 * slide needs a new one.
 */
#include "zenpando/beautify/apply/memory/logos/pagebehind.h"

#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"

#include "host/document/slide.h"
#include "host/drawing/slidepainter.h"

#include <algorithm>

static constexpr double scale = 0.5;

// Holds each pixel against the top left one, after growing the place by a pixel so that a soft rim
// counts too. A mark wholly off the page leaves nothing to compare and is blank.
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
    const int ground = qGray(theme_color::colorAround(m_page, place.adjusted(1, 1, -1, -1)));
    int area = 0, ink = 0, seenInk = 0;
    double edges = 0, seenEdges = 0; // of the mark, not those of what lies on it
    const auto add = [&](int below, int seen) {
        const bool isInk = std::abs(below - ground) > visible;
        area += std::abs(below - seen) < same;
        ink += isInk;
        seenInk += isInk && std::abs(below - seen) < same;
    };
    // A step of 40 greys that shows as 20 through a veil adds 1600 to edges and 800 to seenEdges.
    // That is a half, more than least, so the mark is still seen.
    const auto addEdge = [&](const QPoint& one, const QPoint& next) {
        const double below = qGray(m_page.pixel(next)) - qGray(m_page.pixel(one));
        edges += below * below;
        seenEdges += below * (qGray(m_whole.pixel(next)) - qGray(m_whole.pixel(one)));
    };
    for (int y = place.top(); y <= place.bottom(); ++y)
        for (int x = place.left(); x <= place.right(); ++x) {
            add(qGray(m_page.pixel(x, y)), qGray(m_whole.pixel(x, y)));
            if (x < place.right())
                addEdge({x, y}, {x + 1, y});
            if (y < place.bottom())
                addEdge({x, y}, {x, y + 1});
        }
    // Both colours and edges must be gone, since a veil can change every grey and yet leave the
    // edges readable. A place without any contrast has neither ink nor edges and counts as
    // covered.
    return (area < leastArea * place.width() * place.height() || seenInk <= leastInk * ink) &&
           seenEdges <= least * edges;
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
