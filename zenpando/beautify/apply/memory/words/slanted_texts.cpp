/*
 * Remembers which placeholders with text were slanted on a slide whose ground isn't plain, and
 * turns them straight once that ground has changed. The constructor has to run before the change
 * and straighten after it, as both judge the slide as it stands; only the ids link them. A title
 * that is the only one turned also takes the layout's place for titles, unless its words would
 * then run into something else.
 */
#include "zenpando/beautify/apply/memory/words/slanted_texts.h"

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

namespace
{

bool isSlanted(const Shape& shape)
{
    constexpr double least = 0.5; // degrees
    // The remainder is the distance to the nearest quarter turn: 88 degrees give -2 and count as
    // slanted, while 90 and 180 give 0 and don't.
    return std::abs(std::remainder(shape.rotation(), 90)) > least;
}

QImage groundOf(_Slide& slide)
{
    constexpr int width = 96; // pixels
    // Without the slide's own shapes, the picture shows only what lies behind them. A page of 960
    // by 540 becomes 96 by 54 pixels.
    return drawing::paintSlide(slide, slide.size().scaled(width, width, Qt::KeepAspectRatio).toSize(),
                               {.paintsOwnShapes = false});
}

// The page has another colour there than elsewhere.
bool isOnBand(const Shape& text, const QImage& ground)
{
    constexpr int clear = 40; // of 255
    const QPoint middle = (text.frame().center() * ground.width() / text.page().size().width()).toPoint();
    return ground.rect().contains(middle) &&
           differenceBetween(ground.pixel(middle), page_shares::mostFrequent(ground).color) > clear;
}

bool isOnContent(const Shape& text)
{
    const QRectF words = shapeWordBounds(text);
    return std::ranges::any_of(
        collectSlideShapes(text.page().shapes(), Collect::Leaves), [&](const drawing::AbstractShape* leaf) {
            return &leaf->api() != &text && isShown(leaf->api()) && seenFrame(leaf->api()).intersects(words);
        });
}

} // namespace

SlantedTexts::SlantedTexts(_Slide& slide)
{
    constexpr double plain = 0.9; // of the page
    for (const Shape* shape : slide.shapes().range())
        if (shape->isPlaceholder() && shape->drawing().hasText() && isSlanted(*shape))
            m_ids.insert(shape->id());
    // The ground is painted only if some text is slanted. If one colour fills more than 0.9 of it,
    // there is no band that the slant could follow.
    if (!m_ids.isEmpty() && page_shares::mostFrequent(groundOf(slide)).share > plain)
        m_ids.clear();
}

void SlantedTexts::straighten(_Slide& slide) const
{
    constexpr double nearly = 0.05; // of the page's width
    const Shape* place = m_ids.isEmpty() || !slide.layout() ? nullptr : titlePlaceholderOf(slide.layout()->shapes());
    if (!place || isSlanted(*place))
        return;
    const QImage ground = groundOf(slide);
    std::vector<Shape*> texts = slide.shapes().range().shapes();
    // A text that still has a band behind its middle keeps its slant.
    std::erase_if(texts, [&](const Shape* text) {
        return !m_ids.contains(text->id()) || !isSlanted(*text) || isOnBand(*text, ground);
    });
    for (Shape* text : texts) {
        text->setRotation(0);
        // Left edges that nearly agree are drawn to the first text's: on a page 960 wide, one at
        // 70 moves to 40, but one at 100 stays.
        if (const double way = texts.front()->left() - text->left(); std::abs(way) < nearly * slide.size().width())
            text->setLeft(texts.front()->left());
    }
    if (texts.size() != 1 || !texts.front()->isTitle())
        return;
    const QRectF former = texts.front()->frame();
    QRectF frame = place->frame();
    // Moves only the left edge, so the right one stays where the layout has it and the width
    // changes.
    frame.setLeft(former.left()); // in line with what stands below it
    texts.front()->setFrame(frame);
    // The words have to be in the new frame before this can be tested. If they hit something, the
    // old frame comes back, but the title stays straight.
    if (isOnContent(*texts.front()))
        texts.front()->setFrame(former);
}
