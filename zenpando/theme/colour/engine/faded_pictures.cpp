/*
 * Makes a half-clear picture opaque unless shown text lies over its frame, which takes a look at
 * all leaf shapes of its page.
 */
#include "zenpando/theme/colour/engine/faded_pictures.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace theme_color
{

static bool bearsWords(Shape& picture)
{
    const QRectF frame = seenFrame(picture);
    // Tests where the words are, not the shape's box, and ignores whether they lie before or
    // behind the picture.
    return std::ranges::any_of(
        collectSlideShapes(picture.page().shapes(), Collect::Leaves), [&](const drawing::AbstractShape* leaf) {
            return leaf->hasText() && isShown(leaf->api()) && shapeWordBounds(leaf->api()).intersects(frame);
        });
}

void showFadedPicture(Shape& picture)
{
    constexpr double pale = 0.5;
    drawing::Fill shown = picture.drawing().picture();
    const double transparency = shown.hasBlip() ? shown.transparency() : 0;
    // Exactly 0.5 is still shown in full. The search for words comes last, as it walks the page.
    if (transparency <= 0 || transparency > pale || bearsWords(picture))
        return;
    shown.setTransparency(0);
    picture.drawing().setPicture(shown);
}

} // namespace theme_color
