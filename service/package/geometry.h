// Small verbs on rectangles.
#pragma once

#include <QLineF>
#include <QRectF>
#include <QTransform>
#include <QVector>

#include <algorithm>
#include <cmath>
#include <numeric>

inline double areaOf(const QRectF& box)
{
    return box.width() * box.height();
}

inline QRectF grown(const QRectF& box, double by)
{
    return box.adjusted(-by, -by, by, by);
}

// How much of a box lies in another, from 0 to 1.
inline double shareIn(const QRectF& box, const QRectF& other)
{
    const QRectF solid = grown(box, 0.5); // lines have no area
    return areaOf(solid & other) / areaOf(solid);
}

// A line has no area, and Qt's rectangles contain none.
inline bool holds(const QRectF& room, const QRectF& box)
{
    return grown(room, 0.5).contains(grown(box, 0.5));
}

inline double gapBetween(const QRectF& one, const QRectF& other)
{
    return std::hypot(std::max({0.0, one.left() - other.right(), other.left() - one.right()}),
                      std::max({0.0, one.top() - other.bottom(), other.top() - one.bottom()}));
}

// One that slants leaves most of its own box free.
inline double gapBetween(const QRectF& box, const QLineF& line)
{
    constexpr int steps = 40;
    double least = gapBetween(box, {line.p1(), QSizeF(0, 0)});
    for (int step = 1; step <= steps; ++step)
        least = std::min(least, gapBetween(box, {line.pointAt(double(step) / steps), QSizeF(0, 0)}));
    return least;
}

// Of two that stand side by side; below 0 where one is above the other.
inline double sharedHeight(const QRectF& one, const QRectF& other)
{
    return std::min(one.bottom(), other.bottom()) - std::max(one.top(), other.top());
}

struct Gap {
    double width = 0;
    int one = 0, other = 0; // of the boxes
};

// Between each two of the boxes, the narrowest first.
inline QVector<Gap> gapsBetween(const QVector<QRectF>& boxes)
{
    QVector<Gap> gaps;
    for (int one = 0; one < boxes.size(); ++one)
        for (int other = one + 1; other < boxes.size(); ++other)
            gaps += {gapBetween(boxes[one], boxes[other]), one, other};
    std::stable_sort(gaps.begin(), gaps.end(), [](const Gap& a, const Gap& b) { return a.width < b.width; });
    return gaps;
}

// The group of each box, as more and more distant ones are joined: once before each gap that is clearly wider than
// those within the groups. `least`: narrower gaps count as none.
inline QVector<QVector<int>> groupingsOf(const QVector<QRectF>& boxes, double clearer, double least)
{
    QVector<QVector<int>> groupings;
    QVector<int> groupOf(boxes.size());
    std::iota(groupOf.begin(), groupOf.end(), 0);
    double width = least;
    for (const Gap& gap : gapsBetween(boxes)) {
        const int kept = groupOf[gap.one], gone = groupOf[gap.other];
        if (kept == gone)
            continue;
        if (gap.width > clearer * width)
            groupings += groupOf;
        width = std::max(least, gap.width);
        std::replace(groupOf.begin(), groupOf.end(), gone, kept);
    }
    return groupings;
}

inline QRectF centredIn(const QRectF& room, const QSizeF& size)
{
    return {room.center() - QPointF(size.width(), size.height()) / 2, size};
}

// By which the first grows until it touches the sides of the second.
inline double scaleBetween(const QSizeF& from, const QSizeF& to)
{
    return std::min(to.width() / from.width(), to.height() / from.height());
}

inline QTransform transformBetween(const QRectF& from, const QRectF& to)
{
    const double x = from.width() > 0 ? to.width() / from.width() : 1;
    const double y = from.height() > 0 ? to.height() / from.height() : 1;
    return {x, 0, 0, y, to.left() - from.left() * x, to.top() - from.top() * y};
}

// For what must keep its form: it takes the smaller of the two scales, in the middle of where it would lie.
inline QRectF mappedInForm(const QTransform& transform, const QRectF& box)
{
    return centredIn(transform.mapRect(box), box.size() * std::min(transform.m11(), transform.m22()));
}

inline QRectF mirrored(const QRectF& box, double axis)
{
    return {2 * axis - box.right(), box.top(), box.width(), box.height()};
}

inline bool isSquare(const QRectF& box)
{
    return std::abs(box.width() - box.height()) < box.width() * 0.02;
}

// As a line of writing has the form.
inline bool isLowStrip(const QRectF& box, const QSizeF& page)
{
    constexpr double highest = 0.2 /* of the page */, form = 2.5;
    return box.height() < highest * page.height() && box.width() > form * box.height();
}

// The largest part of the box that lies at one side of the obstacle.
inline QRectF clearOf(const QRectF& box, const QRectF& obstacle)
{
    if (!box.intersects(obstacle))
        return box;
    QRectF best(box.topLeft(), QSizeF(0, 0));
    for (const QRectF& part : {QRectF(box.topLeft(), QPointF(obstacle.left(), box.bottom())),
                               QRectF(box.topLeft(), QPointF(box.right(), obstacle.top())),
                               QRectF(QPointF(obstacle.right(), box.top()), box.bottomRight()),
                               QRectF(QPointF(box.left(), obstacle.bottom()), box.bottomRight())})
        if (!part.isEmpty() && areaOf(part) > areaOf(best))
            best = part;
    return best;
}
