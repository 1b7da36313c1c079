/*
 * Sorts the drawings on the user's slide by how they lie to what moves and what doesn't. The
 * constructor first walks the leaves to gather the frames of both kinds, then judges each
 * outermost drawing against them, so its answers hold for the slide as it was at that moment.
 * withDrawingsAmong stores no result: it uses the same filter to widen a figure by the drawings
 * that lie mostly within its bounds.
 */
#include "zenpando/beautify/apply/layout/users_drawings.h"

#include "host/animation/timeline.h"
#include "host/document/fillformat.h"
#include "host/document/pictureformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/units/animation_copies.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// A shape as wide as a page 540 points high is ground once it is higher than 351 points.
constexpr double groundShare = 0.65; // of the page
constexpr double wholeSide = 0.97;
constexpr double thin = 4; // points

double areaOf(const QRectF& rect)
{
    return rect.width() * rect.height();
}

bool canBeSeen(Shape& shape)
{
    return shape.drawing().isGroup() || shape.fillFormat().visible() == TriTrue ||
           shape.lineFormat().visible() == TriTrue;
}

// An earlier layout has brought its own, and a template its own numbers.
bool isDrawing(const ApplyState& state, Shape& shape)
{
    return canBeSeen(shape) && !shape.drawing().hasText() && !shape.isPlaceholder() && !state.taken.isTouched(shape) &&
           !state.taken.holdsContent(shape) && !isAnimationCopy(shape) && !KBeautifyShapeUnit(&shape).isBeautifyUnit();
}

} // namespace

UsersDrawings::UsersDrawings(const ApplyState& state)
{
    const ShapeRange shapes = state.userSlide.shapes().range();
    const QSizeF size = getOwnerSlideSize(&state.userSlide);
    const double page = areaOf({{}, size});
    std::vector<QRectF> moving;
    std::vector<QRectF> staying;
    QRectF around;
    QRectF words; // of the last one that moves
    bool groundMoves = false;
    for (const drawing::AbstractShape* leaf : collectRangeShapes(shapes, Collect::Leaves)) {
        Shape& shape = leaf->api();
        const QRectF rect = seenFrame(shape);
        if (!state.taken.isTouched(shape)) {
            // Only texts count as staying put; other untouched leaves may be drawings themselves
            // and are judged below.
            if (leaf->hasText())
                staying.push_back(rect);
            continue;
        }
        moving.push_back(rect);
        around |= rect;
        words = leaf->hasText() ? shapeWordBounds(shape) : QRectF();
        groundMoves |= !shape.picture().isNull() && areaOf(rect) > groundShare * page;
    }
    if (moving.size() == 1 && !words.isEmpty()) // beside the words there is nothing to stand between
        around = words;
    for (Shape* shape : shapes) {
        if (!isDrawing(state, *shape))
            continue;
        const QRectF frame = shape->frame();
        const auto holds = [&](const QRectF& one) { return frame.contains(one.center()); };
        const bool isGround = areaOf(frame) > groundShare * page;
        // A card has the centre of at least one moving shape inside it and that of no text that
        // stays. Going by centres, content that juts out over the edge of its card still counts as
        // held.
        const bool isCard = !isGround && std::ranges::any_of(moving, holds) && std::ranges::none_of(staying, holds);
        const bool isUpright =
            frame.width() < thin && frame.height() > frame.width(); // it parts columns; one text has none
        // When nothing moves, around is an empty rectangle that contains no point, there are no
        // cards and no ground moves, so the slide is not torn.
        const bool isBetween =
            !isGround && !isCard && around.contains(frame.center()) && !(moving.size() == 1 && isUpright);
        const bool isOfPage = frame.height() > wholeSide * size.height() || frame.width() > wholeSide * size.width();
        m_wouldBeTorn |= isBetween || (isGround && groundMoves) || (isCard && (isOfPage || hasFormOfArrow(*shape)));
        if (!isCard)
            m_staying.insert(shape);
    }
}

ShapeRange withDrawingsAmong(const ApplyState& state, const ShapeRange& figure)
{
    const double page = areaOf({{}, getOwnerSlideSize(&state.userSlide)});
    QRectF around;
    QSet<const Shape*> outermost;
    for (Shape* shape : figure) {
        around |= seenFrame(*shape);
        outermost.insert(getApiShape(getTopLevelShape(&shape->drawing())));
    }
    constexpr double leastWithin = 0.7; // else it is a band that the figure only touches
    std::vector<Shape*> shapes = figure.shapes();
    for (Shape* shape : state.userSlide.shapes().range()) {
        const QRectF frame = shape->frame().adjusted(-0.5, -0.5, 0.5, 0.5); // lines have no area
        if (!outermost.contains(shape) && areaOf(frame & around) > leastWithin * areaOf(frame) &&
            areaOf(frame) <= groundShare * page && isDrawing(state, *shape)) {
            if (state.userSlide.timeline().animates(shape->id()))
                return {};
            shapes.push_back(shape);
        }
    }
    // Members of one group share the position of their outermost shape; being stable, the sort
    // leaves them in the order in which the figure had them.
    std::ranges::stable_sort(
        shapes, {}, [](Shape* shape) { return getApiShape(getTopLevelShape(&shape->drawing()))->zOrderPosition(); });
    return ShapeRange(shapes);
}
