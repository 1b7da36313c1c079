/*
 * Finds the colour behind a text box's words by stacking what is shown below the box on the page's
 * own ground.
 */
#include "zenpando/textbox/styles/ground_color.h"

#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/textbox/styles/style_shapes.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

QColor groundColorBehind(_Slide& slide, Shape& box, const QRectF& words)
{
    SlideGrounds grounds(slide, SlideGrounds::PageAlone);
    const ShapeList own = accessoriesOf(box);
    // An ornament can be a group, so each leaf is traced to its top-level shape before the
    // comparison.
    const auto isOwn = [&own](drawing::AbstractShape* leaf) {
        return std::ranges::find(own, getApiShape(getTopLevelShape(leaf))) != own.end();
    };
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        // The box ends the walk: what follows it doesn't count as ground.
        if (leaf == &box.drawing())
            break;
        if (isShown(leaf->api()) && !isOwn(leaf))
            grounds.add(leaf->api());
    }
    return grounds.behind(words).value_or(QColor());
}
