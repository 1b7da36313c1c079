/*
 * Finds room for a frame among those already taken, as near to its former place and size as it
 * can. freePlace leads: it tries the former place, then that place moved off the stripes, then for
 * several parts a slightly smaller one close to them, and last it searches through corners, shifts
 * and scales. Each candidate goes through areFree, which tests the parts and not the whole frame,
 * so something taken may lie between them. No state is kept, and an empty result means that
 * nothing was free.
 */
#include "zenpando/beautify/apply/memory/logos/free_places.h"

#include <algorithm>
#include <array>

static constexpr double gap = 4; // points

bool isFree(const QRectF& place, const std::vector<QRectF>& taken, double aside)
{
    // The margin is aside to the left and right, but 4 points above and below whatever the caller
    // asks. Frames that only touch do not intersect, so a distance of exactly the margin is free.
    const QRectF around = place.adjusted(-aside, -gap, aside, gap);
    return std::ranges::none_of(taken, [&](const QRectF& one) { return one.intersects(around); });
}

QRectF placeOfPart(const QRectF& part, const QRectF& whole)
{
    return {whole.left() + part.left() * whole.width(), whole.top() + part.top() * whole.height(),
            part.width() * whole.width(), part.height() * whole.height()};
}

static bool areFree(const Parts& parts, const QRectF& whole, const std::vector<QRectF>& taken, double aside = 12)
{
    return std::ranges::all_of(parts,
                               [&](const QRectF& part) { return isFree(placeOfPart(part, whole), taken, aside); });
}

namespace
{

struct Corner {
    bool isLeft, isUpper;
    bool operator==(const Corner&) const = default;
};

} // namespace

// A little further in: along the edges of the page, or aslant.
static std::optional<QRectF> freePlaceNear(const QRectF& place, const Corner& corner, bool isAslant,
                                           const std::vector<QRectF>& taken, const Parts& parts)
{
    // Seven steps from 0 to 36, and the nearest free one wins. When straight, it goes sideways
    // before it goes up or down; aslant, both shifts are the same.
    constexpr double step = 6, furthest = 36; // points
    for (double in = 0; in <= furthest; in += step) {
        const double across = corner.isLeft ? in : -in, down = corner.isUpper ? in : -in;
        for (const QPointF& shift : {QPointF(across, isAslant ? down : 0), QPointF(isAslant ? across : 0, down)})
            if (areFree(parts, place.translated(shift), taken))
                return place.translated(shift);
    }
    return {};
}

QRectF offStripes(QRectF place, const QSizeF& page, const std::vector<QRectF>& taken, double aside, double above)
{
    // One pass in the order of taken, and each stripe meets the place as moved so far. A move may
    // lead onto something else, so freePlace tests the result again.
    for (const QRectF& stripe : taken) {
        if (!isStripeAtEdge(stripe, page) || !stripe.intersects(place.adjusted(-aside, -above, aside, above)))
            continue;
        if (stripe.width() < stripe.height())
            stripe.left() < 1 ? place.moveLeft(stripe.right() + aside) : place.moveRight(stripe.left() - aside);
        else
            stripe.top() < 1 ? place.moveTop(stripe.bottom() + above) : place.moveBottom(stripe.top() - above);
    }
    return place;
}

// Several parts take much room. Close to a stripe they are still nearly as large as the owner knows them.
static std::optional<QRectF> placeCloseToStripes(const QRectF& former, const Corner& corner, const QSizeF& page,
                                                 const std::vector<QRectF>& taken, const Parts& parts)
{
    constexpr std::array scales{1.0, 0.95, 0.9, 0.85, 0.8};
    // Half a point more than areFree asks for below, so the stripe just left does not count as too
    // near.
    constexpr double close = gap + 0.5;
    for (const double scale : scales) {
        // It shrinks towards the corner it stood in, so its outer edges stay where they were until
        // a stripe moves them.
        QRectF place({}, former.size() * scale);
        place.moveLeft(corner.isLeft ? former.left() : former.right() - place.width());
        place.moveTop(corner.isUpper ? former.top() : former.bottom() - place.height());
        place = offStripes(place, page, taken, close, close);
        if (areFree(parts, place, taken, gap))
            return place;
    }
    return {};
}

std::optional<QRectF> freePlace(const QRectF& former, const QSizeF& page, const std::vector<QRectF>& taken,
                                double smallest, const Parts& parts)
{
    constexpr std::array scales{1.0, 0.85, 0.7};
    // The margins for the other corners come from the former place: 20 points from the nearer side
    // stay 20, 3 become 12 and 100 become 48.
    const double side = std::clamp(std::min(former.left(), page.width() - former.right()), 12.0, 48.0);
    const double rim = std::clamp(std::min(former.top(), page.height() - former.bottom()), 9.0, 24.0);
    const bool isLeft = former.center().x() < page.width() / 2, isUpper = former.center().y() < page.height() / 2;
    const QRectF inner = QRectF({}, page).adjusted(side, rim, -side, -rim);
    for (const QRectF& place : {former, offStripes(former, page, taken)})
        if (areFree(parts, place, taken, gap))
            return place;
    if (parts.size() > 1)
        if (const auto place = placeCloseToStripes(former, {isLeft, isUpper}, page, taken, parts))
            return place;
    const std::array<Corner, 4> corners{
        {{isLeft, isUpper}, {!isLeft, isUpper}, {isLeft, !isUpper}, {!isLeft, !isUpper}}};
    // The inner loops run out first: all shifts at full size, then the smaller sizes, then the
    // same aslant, and only then another corner.
    for (const QRectF& room : {former, inner})
        for (const Corner& corner : corners)
            for (const bool isAslant : {false, true}) // smaller in its line, it stands as on the other slides
                for (const double scale : scales) {
                    // The former frame counts for its own corner only; the other corners are those
                    // of the page within its margins. A smallest of 1 leaves nothing but full
                    // size.
                    if (scale < smallest || (room == former && corner != corners.front()))
                        continue;
                    const QSizeF size = former.size() * scale;
                    const QPointF place(corner.isLeft ? room.left() : room.right() - size.width(),
                                        corner.isUpper ? room.top() : room.bottom() - size.height());
                    if (const auto free = freePlaceNear({place, size}, corner, isAslant, taken, parts))
                        return free;
                }
    return {};
}

bool isAcross(const QRectF& logo, const QSizeF& page)
{
    constexpr double narrowest = 0.8;
    return logo.width() > narrowest * page.width() || logo.height() > narrowest * page.height();
}

bool isStripeAtEdge(const QRectF& frame, const QSizeF& page)
{
    // On a page of 720 by 540 a lying stripe is under 27 high and over 360 wide, a standing one
    // under 36 wide and over 270 high.
    constexpr double widest = 0.05, shortest = 0.5; // of the page
    const bool isLying = frame.height() < widest * page.height() && frame.width() > shortest * page.width();
    const bool isStanding = frame.width() < widest * page.width() && frame.height() > shortest * page.height();
    return (isLying && (frame.top() < 1 || frame.bottom() > page.height() - 1)) ||
           (isStanding && (frame.left() < 1 || frame.right() > page.width() - 1));
}
