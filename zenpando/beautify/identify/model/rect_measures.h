// Places and sizes compared with tolerances, as a person's eye does. For any thread.
#pragma once

#include <QRectF>

#include <vector>

namespace identify::diagram
{

using Rects = std::vector<QRectF>;
using Points = std::vector<QPointF>;

constexpr double negligible = 1e-12;

inline double area(const QRectF& rect)
{
    return rect.width() * rect.height();
}

// Tolerances are shares of the larger value: 500 and 540 are nearly equal with 0.1.
bool isNearlyEqual(double a, double b, double tolerance);
bool isSimilarSize(const QRectF& a, const QRectF& b, double tolerance);
bool isSimilarWidthSameHeight(const QRectF& a, const QRectF& b, double tolerance);
bool isSimilarHeightSameWidth(const QRectF& a, const QRectF& b, double tolerance);

bool liesWithin(const QRectF& inner, const QRectF& outer); // errors of rounding forgiven

// Of a shape that is turned by 90 or 270 degrees: its sides swapped about the centre. Other turns don't count.
QRectF rotatedBoundingRect(const QRectF& rect, double degrees);

// Along which axes the mean of the centres lies in the middle of all rectangles.
enum class Balance { None = 0, Both = 1, Horizontal = 2, Vertical = 3 };
Balance centreBalance(const Rects& rects, double tolerance);
bool isBalanced(const Rects& rects); // closely, along one axis at least

QPointF areaWeightedCentre(const Rects& rects);
// What the rectangles leave of the frame, as one square that keeps the whole balanced about the target. Empty when they
// leave nothing.
QRectF balancingSquare(const QRectF& frame, const QPointF& target, const Rects& rects);

double populationVariance(const std::vector<double>& values); // 0 without values
// They differ from their mean by about 20 points at most, along both axes.
bool areAlikeOffsets(const Points& offsets);

} // namespace identify::diagram
