/*
 * Compares rectangles by shares of their size, and finds centres of mass with area as the weight.
 * isNearlyEqual() underlies the comparisons of size and of balance, so a change to it shifts them
 * all. weightOf() supplies the sums for areaWeightedCentre() and balancingSquare(); rectangles
 * that overlap count in full there, the shared part twice.
 */
#include "zenpando/beautify/identify/model/rect_measures.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace identify::diagram
{

namespace
{

constexpr double hardlyAnything = 1e-5;
constexpr double sameLengthTolerance = 0.001;

// The moment is the sum of centres times areas; divided by the area it gives the common centre.
struct Weight {
    double area = 0;
    QPointF moment;
};

Weight weightOf(const Rects& rects)
{
    Weight sum;
    for (const QRectF& rect : rects) {
        sum.area += area(rect);
        sum.moment += rect.center() * area(rect);
    }
    return sum;
}

} // namespace

bool isNearlyEqual(double a, double b, double tolerance)
{
    constexpr float nearZero = 10; // a share of nothing would be nothing
    const float larger = float(std::max(a, b));
    const float difference = larger - float(std::min(a, b));
    if (difference <= hardlyAnything)
        return true;
    // Reached only when the smaller value is negative, and keeps the division below from a zero.
    // Here the distance decides, not the tolerance: 0 and -6 are nearly equal, 0 and -12 are not.
    if (std::abs(larger) <= hardlyAnything)
        return difference < nearZero;
    return tolerance >= difference / larger;
}

bool isSimilarSize(const QRectF& a, const QRectF& b, double tolerance)
{
    return isNearlyEqual(a.width(), b.width(), tolerance) && isNearlyEqual(a.height(), b.height(), tolerance);
}

bool isSimilarWidthSameHeight(const QRectF& a, const QRectF& b, double tolerance)
{
    return isNearlyEqual(a.width(), b.width(), tolerance) && isNearlyEqual(a.height(), b.height(), sameLengthTolerance);
}

bool isSimilarHeightSameWidth(const QRectF& a, const QRectF& b, double tolerance)
{
    return isSimilarWidthSameHeight(a.transposed(), b.transposed(), tolerance);
}

bool liesWithin(const QRectF& inner, const QRectF& outer)
{
    return outer.adjusted(-hardlyAnything, -hardlyAnything, hardlyAnything, hardlyAnything).contains(inner);
}

QRectF rotatedBoundingRect(const QRectF& rect, double degrees)
{
    // fmod keeps the sign, so the inner abs makes 90, 270, -90 and 450 all come out as 90.
    if (std::abs(std::abs(std::fmod(degrees, 180)) - 90) > hardlyAnything)
        return rect;
    // Transposing keeps the top left corner, so the centre has to be put back: 100 by 20 at (0, 0)
    // becomes 20 by 100 at (40, -40).
    QRectF turned = rect.transposed();
    turned.moveCenter(rect.center());
    return turned;
}

// Compares the mean of the centres with the centre of the common bound. Three boxes 100 wide in
// one row, centred at x 100, 200 and 600, have a mean of 300 and a bound centred at 350; 50 / 350
// is 0.14, so with a tolerance of 0.05 only Vertical is left. A single rectangle counts as
// Vertical, and so as balanced.
Balance centreBalance(const Rects& rects, double tolerance)
{
    if (rects.size() < 2)
        return rects.empty() ? Balance::None : Balance::Vertical;
    QRectF all;
    QPointF mean;
    for (const QRectF& rect : rects) {
        all |= rect;
        mean += rect.center();
    }
    mean /= double(rects.size());
    const bool vertically = isNearlyEqual(mean.y(), all.center().y(), tolerance);
    if (isNearlyEqual(mean.x(), all.center().x(), tolerance))
        return vertically ? Balance::Both : Balance::Horizontal;
    return vertically ? Balance::Vertical : Balance::None;
}

bool isBalanced(const Rects& rects)
{
    return centreBalance(rects, 0.05) != Balance::None;
}

// A single rectangle gives its centre even without an area; otherwise no area in total gives (0,
// 0).
QPointF areaWeightedCentre(const Rects& rects)
{
    if (rects.size() == 1)
        return rects.front().center();
    const Weight all = weightOf(rects);
    return std::abs(all.area) > negligible ? all.moment / all.area : QPointF();
}

QRectF balancingSquare(const QRectF& frame, const QPointF& target, const Rects& rects)
{
    const Weight covered = weightOf(rects);
    const double left = area(frame) - covered.area;
    if (left <= negligible)
        return {};
    QRectF square(0, 0, std::sqrt(left), std::sqrt(left));
    // Solves target * frame area = covered moment + centre * left. In a frame of 100 by 100 with
    // the target in its middle and the left half covered, this is (500000 - 125000) / 5000 = 75
    // for x.
    square.moveCenter((target * area(frame) - covered.moment) / left);
    return square;
}

double populationVariance(const std::vector<double>& values)
{
    if (values.empty())
        return 0;
    const double mean = std::accumulate(values.begin(), values.end(), 0.0) / double(values.size());
    double squares = 0;
    for (const double value : values)
        squares += (value - mean) * (value - mean);
    return squares / double(values.size());
}

bool areAlikeOffsets(const Points& offsets)
{
    // The square of 20 points: offsets of 0 and 40 have a variance of 400 and pass, 0 and 42 have
    // 441 and don't. No offsets at all pass too.
    constexpr double largestVariance = 400;
    std::vector<double> xs;
    std::vector<double> ys;
    for (const QPointF& offset : offsets) {
        xs.push_back(offset.x());
        ys.push_back(offset.y());
    }
    return populationVariance(xs) <= largestVariance && populationVariance(ys) <= largestVariance;
}

} // namespace identify::diagram
