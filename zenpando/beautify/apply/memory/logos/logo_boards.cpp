/*
 * Finds what is drawn around a logo and belongs to it: a small filled shape under it, or parts
 * that it hangs on. paintWithBoard gathers these from the logo's own page and hands them to
 * paintLogo together with the logo, boards first and hanging parts only where there is no board.
 * logosOnBoard asks the other way round, from the board to its logos, by the same measure.
 */
#include "zenpando/beautify/apply/memory/logos/logo_boards.h"

#include "zenpando/document/pictures/figure_parts.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <iterator>

using namespace BEAUTIFYDOCUMENT;

static double areaOf(const QRectF& frame)
{
    return frame.width() * frame.height();
}

static bool isBoardOf(const QRectF& logo, const drawing::AbstractShape& shape, const QRectF& page)
{
    // A logo of 70 by 50 has an area of 3500, so its board must stay below 14000: a disc of 90 by
    // 90 passes with 8100, a panel of 480 by 300 doesn't.
    constexpr double largest = 4, ofPage = 0.15; // times the logo
    const QRectF board = shape.api().frame();
    return isShown(shape.api()) && !shape.isPlaceholder() && !shape.isPicture() && !shape.hasText() &&
           shape.api().fill().kind() == drawing::FillType::Solid && board.contains(logo) && page.contains(board) &&
           areaOf(board) < std::min(largest * areaOf(logo), ofPage * areaOf(page));
}

std::vector<const Shape*> logosOnBoard(const Shape& board)
{
    const QRectF page({}, board.page().size());
    const ShapeRange shapes = board.page().shapes().range();
    std::vector<const Shape*> logos;
    // Starts at the board, as only later shapes can stand on it.
    std::copy_if(std::ranges::find(shapes, &board), shapes.end(), std::back_inserter(logos), [&](const Shape* above) {
        return isBoardOf(above->frame(), board.drawing(), page) && isShown(*above) && isLogo(*above);
    });
    return logos;
}

// The cap and cord of a lamp, from the back, and the picture itself. Empty for a picture alone.
static DrawingShapes figureWith(drawing::AbstractShape& logo, const DrawingShapes& leaves)
{
    const std::vector<Shape*> parts = drawnPartsOf(logo.api());
    DrawingShapes figure;
    std::ranges::copy_if(leaves, std::back_inserter(figure), [&](drawing::AbstractShape* leaf) {
        // The parts are top-level shapes but the leaves may lie within groups, so each leaf is
        // looked up by its outermost shape. Copying from the leaves keeps their stacking order.
        return leaf == &logo || std::ranges::find(parts, &getTopLevelShape(leaf)->api()) != parts.end();
    });
    return parts.empty() ? DrawingShapes() : figure;
}

bool belongsToPicture(const DrawnLogo& drawn, SlideBase& page)
{
    return std::ranges::any_of(page.shapes().range(), [&](Shape* picture) {
        const std::vector<Shape*> parts =
            picture->drawing().isPicture() && isLogo(*picture) ? drawnPartsOf(*picture) : std::vector<Shape*>();
        // All parts must belong to one and the same picture; parts shared out among several don't
        // count.
        return std::ranges::all_of(drawn.parts, [&](drawing::AbstractShape* part) {
            return std::ranges::find(parts, &getTopLevelShape(part)->api()) != parts.end();
        });
    });
}

PaintedLogo paintWithBoard(drawing::AbstractShape& logo, _Slide& slide)
{
    const QRectF frame = logo.api().frame(), page({}, slide.size());
    const DrawingShapes leaves = collectSlideShapes(logo.api().page().shapes(), Collect::Leaves);
    std::vector<drawing::AbstractShape*> parts;
    // Stops at the logo, so what lies above it is never a board. Several boards on top of each
    // other are all taken.
    for (auto below = leaves.begin(); below != leaves.end() && *below != &logo; ++below)
        if (isBoardOf(frame, **below, page))
            parts.push_back(*below);
    if (parts.empty())
        parts = figureWith(logo, leaves);
    else
        parts.push_back(&logo);
    return parts.empty() ? PaintedLogo() : paintLogo({{}, parts, {}}, slide);
}
