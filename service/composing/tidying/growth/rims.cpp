/*
 * Finds one width and one height by which all growing boxes can be widened at each edge. Each
 * growing box is compared with the others that don't follow an edge, and the gap between them,
 * less what arrows and words need, limits the rim in that direction. The tightest gap decides for
 * all boxes. Shares of the boxes' own sizes then cap the result, the width first because the cap
 * on the height depends on it.
 */
#include "service/composing/tidying/growth/rims.h"

#include "service/package/geometry.h"

#include <algorithm>
#include <array>

namespace
{

// In points, on a slide of the usual size.
constexpr double forArrow = 22, besideOthers = 14, aroundWords = 12, mostAroundWords = 40;

// Words between two boxes keep their room, and what they need to grow.
double lengthOfWords(const QVector<Rimmed>& parts, const QRectF& between, bool isBeside, bool mayGrow, double scale)
{
    constexpr double aside = 3; // heights of a line
    // Stays 0 where no words lie between the boxes; of several, the one that needs most counts,
    // not their sum.
    double length = 0;
    for (const Rimmed& words : parts)
        if ((words.way == Rimmed::Follows || (mayGrow && words.way == Rimmed::Stands)) && between.intersects(words.box))
            length = std::max(length, (isBeside ? words.box.width() : words.box.height()) +
                                          (mayGrow ? std::clamp(aside * words.box.height(), aroundWords * scale,
                                                                mostAroundWords * scale)
                                                   : aroundWords * scale));
    return length;
}

// Sorts the four edges in each direction and takes the middle two: the gap where the boxes are
// apart, and their common stretch where they overlap. Boxes from 0 to 100 and from 160 to 260 give
// 100 to 160.
QRectF between(const QRectF& one, const QRectF& other)
{
    const auto middle = [](double a, double b, double c, double d) { // of four edges
        std::array<double, 4> edges{a, b, c, d};
        std::sort(edges.begin(), edges.end());
        return std::pair(edges[1], edges[2]);
    };
    const auto [left, right] = middle(one.left(), one.right(), other.left(), other.right());
    const auto [top, bottom] = middle(one.top(), one.bottom(), other.top(), other.bottom());
    return {QPointF(left, top), QPointF(right, bottom)};
}

} // namespace

QSizeF rimsOf(const QVector<Rimmed>& parts, double scale)
{
    constexpr double kept = 0.55;                // of a gap
    constexpr double ofBoxes = 0.2, most = 0.62; // of the smallest ones; height by width
    double wide = 1e9, high = 1e9;
    for (const Rimmed& one : parts)
        for (const Rimmed& other : parts) {
            // Negative where the boxes overlap in that direction; if both are negative, there is
            // no gap.
            const double beside = std::max(other.box.left() - one.box.right(), one.box.left() - other.box.right());
            const double above = std::max(other.box.top() - one.box.bottom(), one.box.top() - other.box.bottom());
            if (&other == &one || one.way != Rimmed::Grows || other.way == Rimmed::Follows ||
                std::max(beside, above) < 0)
                continue;
            const bool isBeside = beside > above;
            const double gap = std::max(beside, above);
            const double words =
                lengthOfWords(parts, between(one.box, other.box), isBeside, isBeside && above < 0, scale);
            const double least = other.way == Rimmed::Grows ? forArrow : besideOthers;
            // A gap of 40 keeps max(0.55 * 40, 22) = 22 and has 18 free, 9 for each of two growing
            // boxes. A neighbour that stays leaves all of it to one.
            const double free = gap - std::max({kept * gap, least * scale, words});
            double& rim = isBeside ? wide : high;
            rim = std::min(rim, std::max(0.0, free) / (other.way == Rimmed::Grows ? 2 : 1));
        }
    if (wide == 1e9) // there are no gaps to grow into
        wide = 0;
    if (high == 1e9)
        high = 0;
    for (const Rimmed& one : parts)
        if (one.way == Rimmed::Grows)
            wide = std::min(wide, ofBoxes * one.box.width());
    // A grown box is at most 0.62 times as high as wide: 100 by 60 with 2 at each side allows
    // (0.62 * 104 - 60) / 2 = 2.24 above and below.
    for (const Rimmed& one : parts)
        if (one.way == Rimmed::Grows)
            high = std::min({high, ofBoxes * one.box.height(),
                             std::max(0.0, (most * (one.box.width() + 2 * wide) - one.box.height()) / 2)});
    return {wide, high};
}
