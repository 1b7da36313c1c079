/*
 * Gives drawings that touched an edge of the page before a look moved them that edge again.
 * putBackOnEdges takes the former place from placeBeforeLook, asks edgesUnder which edges it
 * touched and leaves out what still stands there clear of words. For the rest takenBeside collects
 * what is in the way, and placeOn looks for the largest free place along the edge. The obstacles
 * are gathered anew for one drawing after another, as earlier ones may have moved.
 */
#include "zenpando/beautify/apply/memory/covers/pictures_on_edges.h"

#include "zenpando/beautify/apply/memory/logos/free_places.h"
#include "zenpando/beautify/apply/memory/moved_aside.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

// On a page 540 high the zone is 16.2 points at all four sides, so a drawing that ends at 530
// touches the bottom edge. What reaches beyond the page counts too, and several edges may be set.
Qt::Edges edgesUnder(const QRectF& drawing, const QSizeF& page)
{
    constexpr double near = 0.03; // of the page's height
    const double zone = near * page.height();
    Qt::Edges edges;
    edges.setFlag(Qt::LeftEdge, drawing.left() < zone);
    edges.setFlag(Qt::TopEdge, drawing.top() < zone);
    edges.setFlag(Qt::RightEdge, drawing.right() > page.width() - zone);
    edges.setFlag(Qt::BottomEdge, drawing.bottom() > page.height() - zone);
    return edges;
}

namespace
{

// Close beside a large number, a drawing seems to be a part of it.
std::vector<QRectF> linesWithAir(const drawing::AbstractShape& text)
{
    constexpr double aside = 0.5, above = 0.2; // of a line
    std::vector<QRectF> lines = seenLines(text);
    for (QRectF& line : lines)
        line.adjust(-aside * line.height(), -above * line.height(), aside * line.height(), above * line.height());
    return lines;
}

bool liesOnWords(const Shape& drawing, _Slide& slide)
{
    // Measured without the air of linesWithAir: a drawing that is still on its edge is disturbed
    // for overlap, not for being close.
    return std::ranges::any_of(collectSlideShapes(slide.shapes(), Collect::Leaves), [&](const auto* leaf) {
        return leaf->hasText() && isShown(leaf->api()) && !isFree(drawing.frame(), seenLines(*leaf), 0);
    });
}

std::vector<QRectF> takenBeside(const Shape& drawing, _Slide& slide)
{
    constexpr double ground = 0.8; // of either side
    std::vector<QRectF> taken = artBeside(slide, {});
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (getTopLevelShape(leaf) != &drawing.drawing() && isShown(leaf->api()))
            std::ranges::copy(leaf->hasText() ? linesWithAir(*leaf) : placesOnPage(leaf->api()),
                              std::back_inserter(taken));
    // What is larger than 768 by 432 on a page of 960 by 540 is ground to stand on. If it counted
    // as taken, placeOn would find nothing free in front of it.
    std::erase_if(taken, [&](const QRectF& one) {
        return one.width() > ground * slide.size().width() && one.height() > ground * slide.size().height();
    });
    return taken;
}

// Along the edge it may go aside, but not out of a corner.
std::optional<QRectF> placeOn(Qt::Edges edges, const QRectF& before, const QSizeF& page,
                              const std::vector<QRectF>& taken)
{
    constexpr double smallest = 0.68, smaller = 0.05, step = 12, furthest = 240;
    const bool slidesAcross = !(edges & (Qt::LeftEdge | Qt::RightEdge));
    const bool slidesDown = !(edges & (Qt::TopEdge | Qt::BottomEdge));
    // A drawing that reached beyond the page may do so again.
    const QRectF room = QRectF({}, page) | before;
    // Seven sizes from 1 down to 0.7. Size goes before nearness: the full one is tried up to 240
    // points aside before a smaller one gets its turn.
    for (double scale = 1; scale > smallest; scale -= smaller) {
        QRectF place({}, before.size() * scale);
        place.moveCenter(before.center());
        if (!slidesAcross)
            edges& Qt::LeftEdge ? place.moveLeft(before.left()) : place.moveRight(before.right());
        if (!slidesDown)
            edges& Qt::TopEdge ? place.moveTop(before.top()) : place.moveBottom(before.bottom());
        for (double way = 0; way <= (slidesAcross || slidesDown ? furthest : 0); way += step)
            for (const double shift : {way, -way})
                if (const QRectF moved = place.translated(slidesAcross ? shift : 0, slidesDown ? shift : 0);
                    room.contains(moved) && isFree(moved, taken))
                    return moved;
    }
    return {};
}

// Moved with others that it lay on and that don't reach as far, such as the ground below somebody's feet.
bool isPartOfFigure(Shape& drawing, const QRectF& before, Qt::Edges edges, _Slide& slide)
{
    // The other shape must have gone the same way to within a point; one that was moved otherwise
    // has come apart from the drawing already.
    const QPointF way = drawing.frame().topLeft() - before.topLeft();
    return std::ranges::any_of(slide.shapes().range(), [&](Shape* other) {
        const std::optional<QRectF> place = placeBeforeLook(*other);
        return other != &drawing && place && place->intersects(before) && !other->drawing().hasText() &&
               (edgesUnder(*place, slide.size()) & edges) != edges &&
               (other->frame().topLeft() - place->topLeft() - way).manhattanLength() < 1;
    });
}

} // namespace

void putBackOnEdges(_Slide& slide)
{
    const QSizeF page = slide.size();
    for (Shape* drawing : slide.shapes().range()) {
        const std::optional<QRectF> before = placeBeforeLook(*drawing);
        const Qt::Edges edges = before ? edgesUnder(*before, page) : Qt::Edges();
        if (!edges || !isShown(*drawing) || drawing->drawing().hasText() || isLogo(*drawing) ||
            ((edgesUnder(drawing->frame(), page) & edges) == edges && !liesOnWords(*drawing, slide)))
            continue;
        if (isPartOfFigure(*drawing, *before, edges, slide))
            continue;
        // With no free place the drawing stays where the look has put it.
        if (const std::optional<QRectF> place = placeOn(edges, *before, page, takenBeside(*drawing, slide)))
            moveAside(*drawing, *place);
    }
}
