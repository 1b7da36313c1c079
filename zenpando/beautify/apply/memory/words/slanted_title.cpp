/*
 * Remembers a slanted title that stands on a band of another colour, and gives it the turn and
 * place of the layout's title once that band has gone. The constructor must see the slide before
 * the change and straighten after it; the title's id is all that is kept between them. Without
 * such a title, or a layout with a straight place for one, nothing is changed.
 */
#include "zenpando/beautify/apply/memory/words/slanted_title.h"

#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/slidepainter.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

static bool isSlanted(const Shape& shape)
{
    constexpr double least = 1; // degrees
    return std::abs(std::remainder(shape.rotation(), 90)) > least;
}

// Its page has another colour there than elsewhere.
static bool isOnBand(const Shape& title, _Slide& slide)
{
    constexpr int width = 96; // pixels
    constexpr int clear = 40; // of 255
    // For a page 960 wide this is 0.1, so a title with its middle at 340, 70 is judged by the
    // pixel at 34, 7. A middle off the page counts as no band.
    const double scale = width / slide.size().width();
    const QImage ground = drawing::paintSlide(slide, (slide.size() * scale).toSize(), {.paintsOwnShapes = false});
    const QPoint middle = (title.frame().center() * scale).toPoint();
    return ground.rect().contains(middle) &&
           differenceBetween(ground.pixel(middle), page_shares::mostFrequent(ground).color) > clear;
}

static bool isOnContent(Shape& title)
{
    const QRectF words = shapeWordBounds(title);
    return std::ranges::any_of(
        collectSlideShapes(title.page().shapes(), Collect::Leaves), [&](const drawing::AbstractShape* leaf) {
            return &leaf->api() != &title && isShown(leaf->api()) && seenFrame(leaf->api()).intersects(words);
        });
}

SlantedTitle::SlantedTitle(_Slide& slide)
{
    // The ground is painted last, only for a title that is slanted. If several fit, the last one
    // is kept.
    for (const Shape* shape : slide.shapes().range())
        if (shape->isTitle() && isSlanted(*shape) && isOnBand(*shape, slide))
            m_title = shape->id();
}

void SlantedTitle::straighten(_Slide& slide) const
{
    Shape* title = m_title ? slide.shapes().findById(m_title) : nullptr;
    const Shape* place = title && slide.layout() ? titlePlaceholderOf(slide.layout()->shapes()) : nullptr;
    // A title that was straightened meanwhile or still has a band behind it is left as it is.
    if (!place || !isSlanted(*title) || isSlanted(*place) || isOnBand(*title, slide))
        return;
    const QRectF former = title->frame();
    QRectF frame = place->frame();
    frame.setLeft(former.left()); // in line with what stands below it
    // The place may stand at a quarter turn, which isn't slanted, so its rotation is taken over
    // rather than set to 0.
    title->setRotation(place->rotation());
    title->setFrame(frame);
    // Tested with the new frame in place, since the bounds of the words depend on it. Going back
    // restores the frame alone, not the slant.
    if (isOnContent(*title))
        title->setFrame(former);
}
