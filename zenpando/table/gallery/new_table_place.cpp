/*
 * Looks for a rectangle where a new table covers as little of the slide's content as possible.
 * placeForNewTable goes through four rooms in order: that of diagramRoom, the full width below the
 * content, then its left and right halves. The first one large enough wins. If none is, the table
 * goes near its usual height, centred, and moves on while its corner lies on that of another
 * shape.
 */
#include "zenpando/table/gallery/new_table_place.h"

#include "zenpando/diagram/apply/diagram_room.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Of a text that has no body of its own only the words count.
double lowerEdgeOf(Shape& shape, const QRectF& place)
{
    if (shape.hasTextFrame() != TriTrue || shape.textFrame().hasText() != TriTrue)
        return place.bottom();
    const TextRange words = shape.textFrame().textRange();
    const bool isBare = !shape.fill() && !shape.line().isVisible();
    // A bare box from 100 to 300 whose words end at 140 counts down to 140. Words that run out of
    // the box count only to its edge.
    return isBare ? std::min(place.bottom(), double(words.boundTop() + words.boundHeight())) : place.bottom();
}

// Below all that the slide shows between two edges, which are shares of its width, and above its footers.
QRectF roomBelow(_Slide& slide, double left, double right)
{
    constexpr double footers = 0.86; // of the page's height
    constexpr double gap = 14;       // points
    const QSizeF page = slide.size();
    left *= page.width();
    right *= page.width();
    // An empty page 540 points high leaves room from 43.2 to 507.6.
    double top = 0.08 * page.height();
    double bottom = 0.94 * page.height();
    for (Shape* shape : slide.shapes().range()) {
        QRectF place;
        const bool isEmpty = shape->isPlaceholder() && !placeholder::hasContent(*shape);
        if (!shape->visible() || isEmpty || failed(shapeTextRect(shape, TextRectMode::TextOrTurned, &place)))
            continue;
        // A shape that merely touches an edge of the column is not in it.
        if (place.right() <= left || place.left() >= right)
            continue;
        // On a page 540 high, a shape that starts below 464.4 is taken for a footer and raises the
        // bottom; the others push the top down.
        if (place.top() > footers * page.height())
            bottom = std::min(bottom, place.top() - gap / 2);
        else
            top = std::max(top, lowerEdgeOf(*shape, place) + gap);
    }
    // A full column gets height 0 instead of a negative one and so fails the caller's size test.
    return {left, top, right - left, std::max(0.0, bottom - top)};
}

bool hasShapeAt(_Slide& slide, const QPointF& corner)
{
    const ShapeRange shapes = slide.shapes().range();
    // Less than a point apart, both directions added, counts as the same corner, so small rounding
    // differences do not matter.
    return std::any_of(shapes.begin(), shapes.end(),
                       [&](const Shape* shape) { return (shape->frame().topLeft() - corner).manhattanLength() < 1; });
}

} // namespace

QRectF placeForNewTable(_Slide& slide, const QRectF& usual)
{
    constexpr double margin = 0.07;    // of the page, on each side
    constexpr double leastWidth = 0.5; // of the usual size
    constexpr double leastHeight = 0.7;
    constexpr double step = 18; // points
    // A usual size of 600 x 200 needs a room of at least 300 x 140; in a smaller one than usual
    // the table is cut to fit. All four rooms are computed before the first is tested.
    for (const QRectF& room : {diagramRoom(slide, {}), roomBelow(slide, margin, 1 - margin),
                               roomBelow(slide, margin, 0.5), roomBelow(slide, 0.5, 1 - margin)})
        if (room.width() >= leastWidth * usual.width() && room.height() >= leastHeight * usual.height()) {
            const QSizeF size = usual.size().boundedTo(room.size());
            return {QPointF(room.center().x() - size.width() / 2, room.top()), size};
        }
    const QSizeF page = slide.size();
    const QSizeF size = usual.size().boundedTo(page * (1 - 2 * margin));
    QPointF corner((page.width() - size.width()) / 2, std::min(usual.top(), page.height() - size.height()));
    // Tables inserted one after another form a cascade, 18 points right and down each time. The
    // height test ends the loop at the foot of the page, even if that corner is taken.
    while (hasShapeAt(slide, corner) && corner.y() + size.height() + step < page.height())
        corner += QPointF(step, step);
    return {corner, size};
}
