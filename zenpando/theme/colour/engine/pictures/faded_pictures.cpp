/*
 * Shows a half-clear picture in full when its page turns from dark to light or the reverse, and
 * gives it its old transparency when the page turns again. Meanwhile that value waits in a tag on
 * the picture, under a key for the kind of page it belongs to.
 */
#include "zenpando/theme/colour/engine/pictures/faded_pictures.h"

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
    return std::ranges::any_of(
        collectSlideShapes(picture.page().shapes(), Collect::Leaves), [&](const drawing::AbstractShape* leaf) {
            return leaf->hasText() && isShown(leaf->api()) && shapeWordBounds(leaf->api()).intersects(frame);
        });
}

// Under it stands how clear the picture is on such a page.
static QString noteFor(bool isDark)
{
    return isDark ? QStringLiteral("fadedOnDark") : QStringLiteral("fadedOnLight");
}

void turnFadedPicture(Shape& picture, bool isDark)
{
    constexpr double pale = 0.5;
    drawing::Fill shown = picture.drawing().picture();
    if (!shown.hasBlip())
        return;
    Tags& tags = picture.tags();
    const double present = shown.transparency(), former = tags.value(noteFor(isDark)).toDouble();
    // At 0.3 on a dark page that turns light, 0.3 is noted as fadedOnDark and the picture gets 0.
    // When the page is dark again, that note is found and 0.3 returns.
    const bool isBack = present == 0 && former > 0 && former <= pale;
    if (!isBack && (present <= 0 || present > pale || bearsWords(picture)))
        return;
    // The note goes first: if it can't be written, the picture keeps its transparency, which would
    // otherwise be lost.
    if (failed(isBack ? tags.remove(noteFor(isDark)) : tags.add(noteFor(!isDark), QString::number(present))))
        return;
    shown.setTransparency(isBack ? former : 0);
    picture.drawing().setPicture(shown);
}

} // namespace theme_color
