#include "service/composing/tidying/growth/ring.h"

#include <algorithm>
#include <cmath>
#include <numeric>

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

static bool standInRing(QVector<QRectF> boxes)
{
    constexpr double longest = 2.5;             // radius, by the other one
    constexpr double nearly = 0.12, even = 0.4; // of the radius, of a step
    QPointF middle;
    for (const QRectF& box : qAsConst(boxes))
        middle += box.center() / boxes.size();
    QVector<QPointF> points;
    for (const QRectF& box : qAsConst(boxes))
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

// Each a step further to the right, and all steps lead as far up or down as the former ones, or steadily more.
static bool standInStairs(QVector<QRectF> boxes)
{
    constexpr double apart = 0.7, high = 0.2, even = 0.1; // of a box's width; of its height
    std::sort(boxes.begin(), boxes.end(), [](const QRectF& one, const QRectF& other) { return one.x() < other.x(); });
    const double height = boxes.first().height();
    QVector<double> steps, turns;
    double highest = 0;
    for (int i = 1; i < boxes.size(); ++i) {
        const QPointF step = boxes[i].center() - boxes[i - 1].center();
        if (step.x() < apart * boxes[i].width())
            return false;
        steps += step.y();
        highest = std::max(highest, std::abs(step.y()));
        if (i > 1)
            turns += steps[i - 1] - steps[i - 2];
    }
    const double turn = turns.size() > 2 ? std::accumulate(turns.begin(), turns.end(), 0.0) / turns.size() : 0;
    return highest > high * height &&
           std::all_of(turns.begin(), turns.end(), [&](double one) { return std::abs(one - turn) < even * height; });
}

// That many boxes of one size do.
static bool doAlike(const QVector<QRectF>& boxes, int fewest, bool (*stand)(QVector<QRectF>))
{
    constexpr double alike = 0.05;
    return std::any_of(boxes.begin(), boxes.end(), [&](const QRectF& first) {
        QVector<QRectF> same;
        for (const QRectF& box : boxes)
            if (std::abs(box.width() - first.width()) < alike * first.width() &&
                std::abs(box.height() - first.height()) < alike * first.height())
                same += box;
        return same.size() >= fewest && stand(same);
    });
}

bool haveRing(const QVector<QRectF>& boxes)
{
    constexpr int fewest = 5; // fewer stand in rows and columns as well
    return doAlike(boxes, fewest, standInRing);
}

bool haveStairs(const QVector<QRectF>& boxes)
{
    constexpr int fewest = 3;
    return doAlike(boxes, fewest, standInStairs);
}
