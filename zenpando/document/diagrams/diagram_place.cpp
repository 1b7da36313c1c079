/*
 * Finds the rectangle for a new diagram around the center of the old one. The free room between
 * obstacles is cut down by a margin and raised to at least half the page; the wanted size is kept
 * if it is no wider. Only then is the result pushed into the page, which can move it off the
 * center.
 */
#include "zenpando/document/diagrams/diagram_place.h"

#include "zenpando/document/base/geometry.h"

#include <algorithm>

namespace BEAUTIFYDOCUMENT
{

namespace
{

QRectF around(const QPointF& center, const QSizeF& size)
{
    QRectF rectangle(QPointF(), size);
    rectangle.moveCenter(center);
    return rectangle;
}

// A share of 1 or more would leave nothing, so such a small room stays whole.
QRectF withMargin(const QRectF& room, double share)
{
    return share < 1 ? around(room.center(), room.size() * (1 - share)) : room;
}

QRectF largestInRoom(const QSizeF& size, const QRectF& old, const QVector<QRectF>& obstacles, const QSizeF& page)
{
    constexpr double margin = pointsToTwips(14.15);
    const QPointF center = old.center();
    const QRectF wanted = around(center, size);
    // Without a height there is no ratio to divide by.
    if (size.isEmpty())
        return wanted;
    const double ratio = size.width() / size.height();
    QRectF room = rectForPoint(center, ratio, obstacles);
    if (room.width() <= 0)
        return wanted;

    // Both sides shrink by the same share, so one margin is larger than the other.
    const auto [narrow, broad] = std::minmax({2 * margin / room.width(), 2 * margin / room.height()});
    QRectF reach = withMargin(room, narrow);
    // In a room of 19200 by 9600 the smaller share is 566 / 19200, which leaves 18634 by 9317. On
    // the shorter side that is less than a full margin, so the margin is added again to see
    // whether it meets an obstacle.
    if (narrow < 1)
        reach.adjust(-margin, -margin, margin, margin);
    room = withMargin(room, rectIntersectsAny(reach, obstacles) ? broad : narrow);
    const QRectF smallest = around(center, fitSizeToAspect(ratio, page / 2));
    if (smallest.width() > room.width())
        room = smallest;
    return wanted.width() > room.width() ? room : wanted;
}

} // namespace

QRectF placeOfNewDiagram(const QSizeF& size, const QRectF& old, const QVector<QRectF>& obstacles, const QSizeF& page)
{
    QRectF place = largestInRoom(size, old, obstacles, page);
    // The maximum comes last, so a place larger than the page starts at 0.
    place.moveLeft(std::max(0.0, std::min(place.left(), page.width() - place.width())));
    place.moveTop(std::max(0.0, std::min(place.top(), page.height() - place.height())));
    return place;
}

} // namespace BEAUTIFYDOCUMENT
