// Plain arithmetic on lengths and rectangles, and two other small values that stand nowhere else.
#pragma once

#include <QRectF>
#include <QString>
#include <QVector>

namespace BEAUTIFYDOCUMENT
{

constexpr double pointsToTwips(double points)
{
    return points * 20;
}

constexpr double twipsToPoints(double twips)
{
    return twips / 20;
}

QRectF rectTwipsToPoints(const QRectF& twips);
QRectF rectPointsToTwips(const QRectF& points);

// Where a rectangle that lies in one frame lies in the other. Along a side without length it keeps its scale.
QRectF mapRectBetweenFrames(const QRectF& rectangle, const QRectF& to, const QRectF& from);

QRectF unitedRect(const QVector<QRectF>& rectangles); // null for an empty list
bool rectIntersectsAny(const QRectF& rectangle, const QVector<QRectF>& others);
double gapBetween(const QRectF& one, const QRectF& other);  // 0 when they overlap
bool areSideBySide(const QRectF& one, const QRectF& other); // left and right, at some height
// How much of a rectangle in points the others hide together, up to 1.
double coveredShare(const QRectF& rectangle, const QVector<QRectF>& others);

// The room around a point between obstacles, in a given ratio of width to height. Without size when the point lies
// in an obstacle; null without obstacles.
QRectF rectForPoint(const QPointF& point, double aspectRatio, const QVector<QRectF>& obstacles);

// The largest size of a ratio of width to height inside a bound.
QSizeF fitSizeToAspect(double aspectRatio, const QSizeF& bound);

QString currentSkinName(); // dark when it ends in "_dark"; empty without a skin

// Time from start to end; clocks that were set back count as no time.
constexpr qint64 nonNegativeDiff(qint64 start, qint64 end)
{
    return end > start ? end - start : 0;
}

} // namespace BEAUTIFYDOCUMENT
