/*
 * Picks out the gradients that blend a picture into the page. fadesOfPictures walks the shapes
 * from back to front and notes the pictures on its way, so a gradient is compared just with
 * pictures behind it. isFade judges the fill and endsPicture the place, after both rectangles are
 * cut to the page.
 */
#include "zenpando/beautify/apply/memory/covers/picture_fades.h"

#include "zenpando/document/shapes/page_art.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

static bool isFade(const Shape& shape)
{
    constexpr double clear = 0.9, solid = 0.1;
    const drawing::Fill fill = shape.fill();
    if (fill.kind() != drawing::FillType::Gradient || fill.stops().isEmpty() || shape.isPlaceholder() ||
        shape.drawing().hasText())
        return false;
    // minmax needs at least one stop, hence the test for emptiness above. Transparency from 0 to 1
    // passes; from 0 to 0.5 it fails, as nothing is clearer than 0.9.
    const auto [least, most] = std::ranges::minmax(
        fill.stops(), {}, [](const drawing::GradientStop& stop) { return stop.color.transparency(); });
    return least.color.transparency() < solid && most.color.transparency() > clear;
}

// Across an edge of it, so that the solid part lies where the page begins.
static bool endsPicture(const QRectF& fade, const QRectF& picture)
{
    constexpr double deepest = 0.02; // of the picture, that may look out
    const QRectF common = fade & picture;
    const double rest = deepest * picture.width(), below = deepest * picture.height();
    const bool isAcross = common.height() > picture.height() - below && common.width() > rest;
    const bool isAlong = common.width() > picture.width() - rest && common.height() > below;
    // A gradient that lies inside the picture, give or take a point, ends nothing.
    return (isAcross || isAlong) && !picture.adjusted(-1, -1, 1, 1).contains(fade);
}

std::vector<Shape*> fadesOfPictures(_Slide& slide)
{
    std::vector<Shape*> fades;
    std::vector<QRectF> pictures;
    const QRectF page({}, slide.size());
    for (Shape* shape : slide.shapes().range()) { // from the back
        if (!isShown(*shape))
            continue;
        if (shape->drawing().isPicture())
            pictures.push_back(shape->frame() & page);
        else if (isFade(*shape) && std::ranges::any_of(pictures, [&](const QRectF& picture) {
                     return endsPicture(shape->frame() & page, picture);
                 }))
            fades.push_back(shape);
    }
    return fades;
}
