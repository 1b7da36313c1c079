#include "zenpando/document/pictures/figure_parts.h"

#include "zenpando/document/base/heaps.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/page_art.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

namespace BEAUTIFYDOCUMENT
{

namespace
{

bool isDrawn(Shape& shape)
{
    return isShown(shape) && !shape.isPlaceholder() && !shape.hasLink() && isDrawnOnly(shape);
}

// A rule across the page that begins at a logo is none.
bool isThread(const Shape& line, const QRectF& picture)
{
    constexpr double thickest = 4, longest = 3; // points, heights of the picture
    const QRectF frame = thickened(line.frame());
    return line.rotation() == 0 && frame.width() <= thickest && frame.height() <= longest * picture.height();
}

bool endsOn(const QRectF& thread, const QRectF& held)
{
    return held.contains(thread.center().x(), thread.top()) != held.contains(thread.center().x(), thread.bottom());
}

// What lies at the side of a photo is no part of it. Nor is what stands on a picture as large as a ground.
bool isCutOut(const Shape& picture)
{
    constexpr double largest = 0.25; // of the page
    const QSizeF page = picture.page().size();
    const drawing::PictureAtomPtr shown = picture.drawing().picture().blip().blipAtom();
    return shown && picture.width() * picture.height() < largest * page.width() * page.height() &&
           isSeeThrough(smallCopyOf(*shown));
}

} // namespace

std::vector<Shape*> drawnPartsOf(Shape& picture)
{
    if (picture.parentGroup())
        return {}; // which stays whole
    const QRectF whole = picture.frame();
    std::vector<Shape*> shapes = picture.page().shapes().range().shapes();
    std::erase_if(shapes, [&](Shape* shape) {
        const bool isSmaller = shape->width() < whole.width() && shape->height() < whole.height();
        return shape != &picture && !((isSmaller || isThread(*shape, whole)) && isDrawn(*shape));
    });
    const bool hasBodies = shapes.size() > 1 && isCutOut(picture);
    std::vector<Shape*> figure =
        takeHeap(shapes, std::ranges::find(shapes, &picture), [&](const Shape* one, const Shape* other) {
            const QRectF held = thickened(one->frame()), next = thickened(other->frame());
            return isThread(*other, whole) ? endsOn(next, held) : hasBodies && held.intersects(next);
        });
    figure.erase(figure.begin());
    return figure;
}

} // namespace BEAUTIFYDOCUMENT
