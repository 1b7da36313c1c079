#include "zenpando/beautify/apply/memory/logos/logo_boards.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

static double areaOf(const QRectF& frame)
{
    return frame.width() * frame.height();
}

static bool isBoardOf(const QRectF& logo, const drawing::AbstractShape& shape, const QRectF& page)
{
    constexpr double largest = 4, ofPage = 0.15; // times the logo
    const QRectF board = shape.api().frame();
    return isShown(shape.api()) && !shape.isPlaceholder() && !shape.isPicture() && !shape.hasText() &&
           shape.api().fill().kind() == drawing::FillType::Solid && board.contains(logo) && page.contains(board) &&
           areaOf(board) < std::min(largest * areaOf(logo), ofPage * areaOf(page));
}

PaintedLogo paintWithBoard(drawing::AbstractShape& logo, _Slide& slide)
{
    const QRectF frame = logo.api().frame(), page({}, slide.size());
    const DrawingShapes leaves = collectSlideShapes(logo.api().page().shapes(), Collect::Leaves);
    std::vector<drawing::AbstractShape*> parts;
    for (auto below = leaves.begin(); below != leaves.end() && *below != &logo; ++below)
        if (isBoardOf(frame, **below, page))
            parts.push_back(*below);
    if (parts.empty())
        return {};
    parts.push_back(&logo);
    return paintLogo({{}, parts, {}}, slide);
}
