/*
 * Decides what happens to ornaments that collide with a slide's own content: they stay, shrink
 * about a fixed point, or leave. Ornaments are painted alone on a sheet to learn whether they join
 * opposite edges of the page, in which case they aren't shrunk. For others, smaller scales are
 * tried until the content is free. The results are returned as proposals, and the slide's shapes
 * aren't moved here.
 */
#include "zenpando/theme/template/slide/art_beside_content.h"

#include "host/document/shape.h"
#include "host/document/slide.h"

#include <algorithm>

namespace theme_template
{

namespace
{

double shareOf(const Ornament& one, const QSizeF& page)
{
    // Parts beyond the page don't count. It is the share of the frame, not of the painted area, so
    // a thin ring counts as much as a disc.
    const QRectF seen = one.frame & QRectF({}, page);
    return seen.width() * seen.height() / (page.width() * page.height());
}

PaintedSheet sheetOf(const Ornaments& figure, _Slide& slide)
{
    PaintedSheet alone(slide.size());
    for (const Ornament& one : figure)
        alone.add(*one.shape, slide);
    return alone;
}

// From one edge of the page to the other: a panel, a stalk, or hills. Smaller, it would end in the air.
bool runsAcross(const PaintedSheet& alone, const QSizeF& page)
{
    constexpr double depth = 4;   // points
    constexpr double least = 0.3; // of its width anywhere else
    const double all = alone.coveredBy(alone).first;
    const auto reaches = [&](const QRectF& edge) {
        PaintedSheet strip(page);
        strip.add(edge);
        const double share = edge.width() * edge.height() / (page.width() * page.height());
        // The strip must hold at least a good part of what it would get if the paint were spread
        // evenly. On a page of 1000 by 500, a strip 4 deep along the top has a share of 0.008;
        // with 100000 painted pixels, an even spread gives 800, and more than 240 are needed.
        return alone.coveredBy(strip).second > least * all * share;
    };
    // The edges must be opposite: an ornament in a corner touches two edges but doesn't run
    // across.
    return (reaches({0, 0, page.width(), depth}) && reaches({0, page.height() - depth, page.width(), depth})) ||
           (reaches({0, 0, depth, page.height()}) && reaches({page.width() - depth, 0, depth, page.height()}));
}

// Where it stays while it gets smaller: at the edge that it reaches, else wherever there is room.
std::vector<double> fixedPoints(double first, double last, double end)
{
    // With one edge reached, that edge is the sole choice, so no gap opens there: from -50 to 300
    // on 1000 gives 0. With none or both, the middle of the visible part comes first, then its
    // ends: 200 to 600 gives 400, 600, 200.
    const bool isAtStart = first <= 0, isAtEnd = last >= end;
    if (isAtStart != isAtEnd)
        return {isAtEnd ? end : 0};
    const double from = std::max(first, 0.0), to = std::min(last, end);
    return {(from + to) / 2, to, from};
}

std::optional<QTransform> smallerBeside(const OwnContent& content, const Ornaments& figure, const QSizeF& page)
{
    constexpr double step = 0.05, smallest = 0.5;
    const QRectF frame = frameOf(figure);
    const std::vector<double> across = fixedPoints(frame.left(), frame.right(), page.width());
    const std::vector<double> down = fixedPoints(frame.top(), frame.bottom(), page.height());
    // Starts at 0.95 and tries all points before shrinking further, so the largest size that fits
    // wins. The half step in the condition keeps rounding from skipping 0.5.
    for (double scale = 1 - step; scale > smallest - step / 2; scale -= step)
        for (const double y : down)
            for (const double x : across) {
                // Applied to a point from right to left: the fixed point goes to the origin, the
                // scale acts, and it goes back. With x at 1000 and a scale of 0.8, a left edge at
                // 700 moves to 760.
                const QTransform change = QTransform::fromTranslate(x, y).scale(scale, scale).translate(-x, -y);
                if (content.isFreeOf(figure, change))
                    return change;
            }
    return {};
}

} // namespace

bool isGround(const Ornament& one, _Slide& slide)
{
    constexpr double largest = 0.25; // of the page
    if (shareOf(one, slide.size()) <= largest)
        return false;
    const PaintedSheet alone = sheetOf({one}, slide);
    // The frame passed the same limit above, but a large outline with little paint in it fails
    // here.
    return alone.coveredBy(alone).first > largest * alone.pixelCount() && runsAcross(alone, slide.size());
}

// Without a value, the figure either runs across the page or still collides at half its size. The
// present size isn't tried, so a change makes the figure smaller even if it was free before.
std::optional<QTransform> changeThatFits(const Ornaments& figure, const OwnContent& content, _Slide& slide)
{
    return runsAcross(sheetOf(figure, slide), slide.size()) ? std::nullopt
                                                            : smallerBeside(content, figure, slide.size());
}

// No value means that nothing should be changed: there is no large ornament, none needs a change,
// or more would be lost than kept.
std::optional<ArtChanges> changesBesideContent(_Slide& slide, const Ornaments& art, SmallArt small)
{
    constexpr double large = 0.08; // of the page
    const auto isLarge = [&](const Ornament& one) { return shareOf(one, slide.size()) > large; };
    if (std::ranges::none_of(art, isLarge))
        return {};
    const OwnContent content(slide, art);
    ArtChanges changes;
    double kept = 0, lost = 0;
    for (const Ornament& one : art) {
        const double share = shareOf(one, slide.size());
        // Small ornaments can be in the way just under SmallArt::Leaves, and they are not shrunk.
        const bool isInTheWay = (isLarge(one) || small == SmallArt::Leaves) && content.disturbs({one});
        // A large one is also touched when it doesn't disturb but isn't free of the content as it
        // stands. If no smaller size fits, such a one stays unchanged.
        const bool isTouched = isLarge(one) && (isInTheWay || !content.isFreeOf({one}, {}));
        const bool isAcross = isTouched && runsAcross(sheetOf({one}, slide), slide.size());
        const std::optional<QTransform> change =
            isTouched && !isAcross ? smallerBeside(content, {one}, slide.size()) : std::nullopt;
        if (change)
            changes.places[one.shape] = change->mapRect(one.shape->frame());
        const bool belongsToPanel = isAcross && small == SmallArt::Leaves;
        // What was shrunk counts as kept with its full former share. What is in the way and found
        // no smaller place leaves, except for art across the page when small art leaves too.
        if (change || !isInTheWay || belongsToPanel) { // as its stripes do
            kept += share;
        } else {
            changes.leaving.push_back(one.shape);
            lost += share;
        }
    }
    // With a share of 0.3 leaving and 0.1 kept, too little of the picture would remain, so no
    // changes are proposed at all.
    const bool isScrap = lost > kept;
    return isScrap || (changes.leaving.empty() && changes.places.empty()) ? std::nullopt : std::optional(changes);
}

} // namespace theme_template
