#include "service/composing/tidying/growth/ring.h"

#include <algorithm>
#include <cmath>

static constexpr double fullTurn = 2 * M_PI;

// The radii of the upright ellipse on which the points lie best; null when they lie on none.
static QSizeF radiiThrough(const QVector<QPointF>& points)
{
    double xx = 0, xy = 0, yy = 0, x = 0, y = 0; // sums of the squares' products, and of the squares
    for (const QPointF& point : points) {
        const double wide = point.x() * point.x(), high = point.y() * point.y();
        xx += wide * wide;
        xy += wide * high;
        yy += high * high;
        x += wide;
        y += high;
    }
    const double determinant = xx * yy - xy * xy;
    const double a = (x * yy - y * xy) / determinant, b = (y * xx - x * xy) / determinant;
    return determinant > 0 && a > 0 && b > 0 ? QSizeF(1 / std::sqrt(a), 1 / std::sqrt(b)) : QSizeF();
}

static bool standInRing(const QVector<QRectF>& boxes)
{
    constexpr double longest = 2.5;             // radius, by the other one
    constexpr double nearly = 0.12, even = 0.4; // of the radius, of a step
    QPointF middle;
    for (const QRectF& box : boxes)
        middle += box.center() / boxes.size();
    QVector<QPointF> points;
    for (const QRectF& box : boxes)
        points += box.center() - middle;
    const QSizeF radii = radiiThrough(points);
    if (radii.isEmpty() || std::max(radii.width(), radii.height()) > longest * std::min(radii.width(), radii.height()))
        return false;
    QVector<double> angles;
    for (const QPointF& point : qAsConst(points)) {
        const double x = point.x() / radii.width(), y = point.y() / radii.height();
        if (std::abs(std::hypot(x, y) - 1) > nearly)
            return false;
        angles += std::atan2(y, x);
    }
    std::sort(angles.begin(), angles.end());
    const double step = fullTurn / angles.size();
    angles += angles.first() + fullTurn;
    for (int i = 1; i < angles.size(); ++i)
        if (std::abs(angles[i] - angles[i - 1] - step) > even * step)
            return false;
    return true;
}

bool haveRing(const QVector<QRectF>& boxes)
{
    constexpr int fewest = 5; // fewer stand in rows and columns as well
    constexpr double alike = 0.05;
    return std::any_of(boxes.begin(), boxes.end(), [&](const QRectF& first) {
        QVector<QRectF> same;
        for (const QRectF& box : boxes)
            if (std::abs(box.width() - first.width()) < alike * first.width() &&
                std::abs(box.height() - first.height()) < alike * first.height())
                same += box;
        return same.size() >= fewest && standInRing(same);
    });
}
