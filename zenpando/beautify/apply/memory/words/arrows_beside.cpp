#include "zenpando/beautify/apply/memory/words/arrows_beside.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

static constexpr double air = 4; // points

double spaceToArrows(const drawing::AbstractShape& label)
{
    double space = 2 * air; // and more is all the same
    const std::vector<QRectF> lines = seenLines(label);
    for (const drawing::AbstractShape* leaf : collectSlideShapes(label.api().page().shapes(), Collect::Leaves)) {
        if (leaf == &label || leaf->hasText() || !isShown(leaf->api()) || !isArrow(leaf->api()))
            continue;
        const QRectF arrow = thickened(leaf->api().frame());
        for (const QRectF& line : lines)
            if (line.top() < arrow.bottom() && arrow.top() < line.bottom())
                space = std::min(space, std::max({0.0, arrow.left() - line.right(), line.left() - arrow.right()}));
    }
    return space;
}

bool runsIntoArrow(double space, double spaceBefore)
{
    constexpr double clearly = 1; // points
    return space < air && spaceBefore - space >= clearly;
}
