/*
 * Compares two rectangles or two images and forgives small differences. Rectangles are judged
 * through their intersection, whose size and place must stay close to those of the inner one.
 * Images of one size must match exactly, while large ones of unlike size are compared pixel by
 * pixel over the part they share.
 */
#include "zenpando/theme/template/shapes/likeness.h"

#include "zenpando/beautify/identify/model/rect_measures.h"

#include <cmath>

using identify::diagram::isNearlyEqual;

bool isRectMostlyInside(const QRectF& inner, const QRectF& outer)
{
    constexpr double sizeTolerance = 0.05;
    constexpr double placeTolerance = 0.03;
    const QRectF common = outer.intersected(inner);
    // Size alone would forgive too much: a page 1000 wide against itself moved by 40 keeps 960 of
    // its width, but its left edge is off by 40, over the 30 that placeTolerance allows.
    return isNearlyEqual(common.width(), inner.width(), sizeTolerance) &&
           isNearlyEqual(common.height(), inner.height(), sizeTolerance) &&
           isNearlyEqualRelative(inner.left(), common.left(), inner.width(), placeTolerance) &&
           isNearlyEqualRelative(inner.top(), common.top(), inner.height(), placeTolerance);
}

bool isNearlyEqualRelative(double a, double b, double size, double tolerance)
{
    const double distance = std::abs(a - b);
    // The fixed floor absorbs rounding errors where the size is zero or tiny.
    return distance <= 1e-5 || distance <= tolerance * size;
}

bool isImageSimilar(const QImage& a, const QImage& b)
{
    constexpr QSize least(901, 501);
    constexpr double sizeTolerance = 0.1;
    constexpr double equalShare = 0.95;
    // One differing pixel is enough for a no here, since images of equal size don't reach the
    // tolerant part below.
    if (a.size() == b.size())
        return a.format() == b.format() ? a == b : a == b.convertToFormat(a.format());
    const QSize common = a.size().boundedTo(b.size());
    if (common.width() < least.width() || common.height() < least.height() ||
        !isNearlyEqual(a.width(), b.width(), sizeTolerance) || !isNearlyEqual(a.height(), b.height(), sizeTolerance))
        return false;

    // One 32-bit format for both, so that each scan line can be read as QRgb values and compared
    // directly.
    const QImage first = a.convertToFormat(QImage::Format_ARGB32_Premultiplied);
    const QImage second = b.convertToFormat(QImage::Format_ARGB32_Premultiplied);
    qint64 equal = 0;
    for (int y = 0; y < common.height(); ++y) {
        const auto* one = reinterpret_cast<const QRgb*>(first.constScanLine(y));
        const auto* other = reinterpret_cast<const QRgb*>(second.constScanLine(y));
        for (int x = 0; x < common.width(); ++x)
            equal += one[x] == other[x];
    }
    // Nothing is scaled: pixels are paired from the top-left corner. A common part of 1000 by 600
    // needs 570000 equal ones.
    return equal >= equalShare * common.width() * common.height();
}
