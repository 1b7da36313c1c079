/*
 * Calculates with rectangles in points and twips: conversion, mapping between frames, gaps,
 * overlaps and the room around a point. For that room, rectForPoint asks widestBeside about each
 * obstacle and keeps the narrowest answer. QRectF doesn't count touching edges as an intersection,
 * and the search for room relies on this, since its rectangles end right at an obstacle's edge.
 */
#include "zenpando/document/base/geometry.h"

#include "host/shell/kxapplication.h"
#include "host/shell/widgets/kskin.h"

#include <QRegion>

#include <algorithm>
#include <cmath>
#include <numeric>
#include <utility>

namespace BEAUTIFYDOCUMENT
{

namespace
{

double scaleBetween(double to, double from)
{
    constexpr double noLength = 1e-12;
    // A side without length can't give a scale; 1 keeps sizes as they are instead of dividing by
    // zero or flattening them.
    return std::abs(from) > noLength && std::abs(to) > noLength ? to / from : 1;
}

QRectF around(const QPointF& centre, double halfWidth, double halfHeight)
{
    return {centre.x() - halfWidth, centre.y() - halfHeight, 2 * halfWidth, 2 * halfHeight};
}

// The widest rectangle around the point that ends at one of the obstacle's edges and stays clear of it.
QRectF widestBeside(const QRectF& obstacle, const QPointF& point, double aspectRatio)
{
    // Each edge gives one candidate. With the point at 0,0, a ratio of 2 and an obstacle from x 10
    // to 20 and y -5 to 5, the left edge gives 20 by 10, which just touches; the right edge gives
    // 40 by 20, which overlaps and is dropped.
    QRectF widest;
    const auto consider = [&](double halfWidth, double halfHeight) {
        const QRectF one = around(point, halfWidth, halfHeight);
        if (!one.intersects(obstacle) && one.width() > widest.width())
            widest = one;
    };
    for (const double edge : {obstacle.left(), obstacle.right()})
        consider(std::abs(edge - point.x()), std::abs(edge - point.x()) / aspectRatio);
    for (const double edge : {obstacle.top(), obstacle.bottom()})
        consider(std::abs(edge - point.y()) * aspectRatio, std::abs(edge - point.y()));
    return widest;
}

} // namespace

QRectF rectPointsToTwips(const QRectF& points)
{
    return {points.topLeft() * pointsToTwips(1), points.size() * pointsToTwips(1)};
}

QRectF rectTwipsToPoints(const QRectF& twips)
{
    return {twipsToPoints(twips.x()), twipsToPoints(twips.y()), twipsToPoints(twips.width()),
            twipsToPoints(twips.height())};
}

// From a frame 100 by 100 at 0,0 to one 200 by 100 at 50,0, a rectangle 20 by 20 at 10,10 becomes
// 40 by 20 at 70,10.
QRectF mapRectBetweenFrames(const QRectF& rectangle, const QRectF& to, const QRectF& from)
{
    const double scaleX = scaleBetween(to.width(), from.width());
    const double scaleY = scaleBetween(to.height(), from.height());
    return {to.x() + (rectangle.x() - from.x()) * scaleX, to.y() + (rectangle.y() - from.y()) * scaleY,
            rectangle.width() * scaleX, rectangle.height() * scaleY};
}

QRectF unitedRect(const QVector<QRectF>& rectangles)
{
    // A null rectangle adds nothing to a union, so the start doesn't pull in the origin. An empty
    // list gives a null rectangle.
    QRectF united;
    for (const QRectF& one : rectangles)
        united |= one;
    return united;
}

bool rectIntersectsAny(const QRectF& rectangle, const QVector<QRectF>& others)
{
    return std::any_of(others.begin(), others.end(), [&](const QRectF& one) { return rectangle.intersects(one); });
}

double gapBetween(const QRectF& one, const QRectF& other)
{
    // An axis on which the two overlap counts 0. Apart by 3 across and 4 down, the gap is 5.
    return std::hypot(std::max({0.0, one.left() - other.right(), other.left() - one.right()}),
                      std::max({0.0, one.top() - other.bottom(), other.top() - one.bottom()}));
}

bool areSideBySide(const QRectF& one, const QRectF& other)
{
    // Touching sides still count as beside each other, but the heights must truly overlap.
    return (one.right() <= other.left() || other.right() <= one.left()) && one.top() < other.bottom() &&
           other.top() < one.bottom();
}

double coveredShare(const QRectF& rectangle, const QVector<QRectF>& others)
{
    const QRectF whole = rectPointsToTwips(rectangle);
    // The region merges overlaps, so shared parts count once: covers from 0 to 60 and 40 to 100 of
    // a width of 100 give 1, not 1.2. It holds whole numbers, and twips lose less to rounding than
    // points. The rectangle needs an area, as that is the divisor.
    QRegion covered; // twips
    for (const QRectF& other : others)
        covered += rectPointsToTwips(other & rectangle).toRect();
    return std::accumulate(covered.begin(), covered.end(), 0.0,
                           [](double sum, const QRect& part) { return sum + double(part.width()) * part.height(); }) /
           (whole.width() * whole.height());
}

QRectF rectForPoint(const QPointF& point, double aspectRatio, const QVector<QRectF>& obstacles)
{
    for (const QRectF& obstacle : obstacles)
        if (obstacle.contains(point))
            return {point, point};
    QRectF room;
    bool isFirst = true;
    for (const QRectF& obstacle : obstacles) {
        const QRectF beside = widestBeside(obstacle, point, aspectRatio);
        // All candidates share centre and ratio, so the narrowest lies within the others and stays
        // clear of every obstacle. The first must be taken unasked, because the empty room has
        // width 0 and nothing is narrower. Without obstacles the result is a null rectangle.
        if (std::exchange(isFirst, false) || room.width() > beside.width())
            room = beside;
    }
    return room;
}

QSizeF fitSizeToAspect(double aspectRatio, const QSizeF& bound)
{
    const double width = bound.height() * aspectRatio;
    // The ratio is width to height. In 100 by 100 a ratio of 2 would need a width of 200, so the
    // width limits it to 100 by 50; a ratio of 0.5 gives 50 by 100.
    return width > bound.width() ? QSizeF(bound.width(), bound.width() / aspectRatio) : QSizeF(width, bound.height());
}

QString currentSkinName()
{
    const KSkin* skin = kxApp ? kxApp->skin() : nullptr;
    return skin ? skin->name() : QString();
}

} // namespace BEAUTIFYDOCUMENT
