/*
 * Moves the slide's free texts off the bands at the foot and the left edge of the page. The edges
 * are measured once, from the art handed in and from the layout if the slide shows it; then each
 * text is first lifted above the foot and after that shifted to the right of the side band. Both
 * moves measure the words rather than the frame, and both are given up as soon as another shape is
 * in the way.
 */
#include "zenpando/theme/template/slide/bands.h"

#include "zenpando/document/base/geometry.h"
#include "zenpando/theme/template/slide/leftovers.h"
#include "zenpando/theme/template/slide/title_place.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace theme_template
{

namespace
{

constexpr double footShare = 0.12; // of the slide
constexpr double sideShare = 0.05;

// Where the bands begin.
struct Edges {
    double foot;
    double side = 0;
};

Edges edgesOf(_Slide& slide, const ShapeRange& art)
{
    const QSizeF page = slide.size();
    // Without a band the foot is the end of the page, so a text that hangs over it is still lifted
    // back, and a side of 0 means that nothing moves sideways.
    Edges edges{page.height()};
    const auto keepOff = [&](const ShapeRange& shapes) {
        for (const Shape* one : shapes) {
            const QRectF band = one->frame();
            if (one->isPlaceholder())
                continue;
            // On a page of 960 by 540 a foot band is wider than 480, lower than 64.8 and ends
            // within a point of the page's end. A bar from 510 to 540 sets the foot to 510; of
            // several bands the highest top counts.
            if (band.width() > page.width() / 2 && band.height() < footShare * page.height() &&
                band.bottom() > page.height() - 1)
                edges.foot = std::min(edges.foot, band.top());
            if (band.height() > page.height() / 2 && band.width() < sideShare * page.width() && band.left() < 1)
                edges.side = std::max(edges.side, band.right());
        }
    };
    keepOff(art);
    if (slide.layout() && slide.displayMasterShapes() != TriFalse)
        keepOff(slide.layout()->shapes().range());
    return edges;
}

// Wide lines have free room above their letters.
QRectF lettersOf(Shape& shape)
{
    constexpr double twipsPerPoint = 20, letterHeight = 1.25;
    QRectF words = seenRect(shape);
    const double line = shape.drawing().textBody()->layout().lineRectangle(0).height() / twipsPerPoint;
    const double letters = letterHeight * shape.textFrame().textRange().characters(0, 1).font().size();
    // Size 20 gives letters of 25; in a line of 40 the words then begin 15 lower than their
    // rectangle.
    if (letters > 0 && letters < line)
        words.setTop(words.top() + line - letters);
    return words;
}

void lift(Shape& shape, double foot, double pageHeight)
{
    const QRectF words = lettersOf(shape);
    const double lift = words.bottom() - foot;
    const bool isHidden = words.center().y() > pageHeight; // and comes in by no means
    // Only words that begin in the lowest 12 % of the page are lifted, from 475.2 on with a height
    // of 540. A taller text that merely reaches down there stays.
    if (lift <= 0 || isHidden || words.top() < (1 - footShare) * pageHeight)
        return;
    // The strip that the words newly take up: words from 500 to 520 over a foot at 510 go up by 10
    // and need 490 to 500 free.
    const QRectF way(words.left(), words.top() - lift, words.width(), lift);
    QVector<QRectF> others = rectsBeside(shape);
    others.erase(
        std::remove_if(others.begin(), others.end(), [&](const QRectF& other) { return other.intersects(words); }),
        others.end()); // it lies on them as it is
    if (!rectIntersectsAny(way, others))
        shape.setFrame(shape.frame().translated(0, -lift));
}

void moveBeside(Shape& shape, double side, double pageWidth)
{
    constexpr double gap = 6;
    const QRectF words = seenRect(shape);
    const double shift = side + gap - words.left();
    // The words have to begin on the band and end beyond it. Those that lie on it entirely stay,
    // as do turned ones and those that would run off the page.
    if (shape.rotation() != 0 || words.left() >= side || words.right() <= side || words.right() + shift > pageWidth)
        return;
    // The strip the words leave and the one they enter have to be free. With words from 10 to 200
    // and a side of 30 the shift is 26, and the strips are 10 to 30 and 200 to 226.
    const QRectF first(words.left(), words.top(), side - words.left(), words.height());
    const QRectF way(words.right(), words.top(), shift, words.height());
    const QVector<QRectF> others = rectsBeside(shape);
    if (rectIntersectsAny(first, others) || rectIntersectsAny(way, others))
        return;
    QRectF frame = shape.frame().translated(shift, 0);
    // A frame may be much wider than its words. What hangs over the page is cut off, but not
    // closer than the gap to the words.
    if (frame.right() > pageWidth)
        frame.setRight(std::max(words.right() + shift + gap, pageWidth));
    shape.setFrame(frame);
}

} // namespace

void keepOffBands(_Slide& slide, const ShapeRange& art)
{
    const Edges edges = edgesOf(slide, art);
    const std::vector<Shape*> bands = art.shapes();
    // A filled shape of the slide itself, without text, that reaches below the foot carries its
    // text, so lifting would take the words off it. The art is left out here, as it is what the
    // texts should avoid.
    const auto isOnOwnBand = [&](Shape& text) {
        const QPointF words = seenRect(text).center();
        return std::ranges::any_of(slide.shapes().range(), [&](Shape* own) {
            return !own->drawing().hasText() && own->fill() && std::ranges::find(bands, own) == bands.end() &&
                   own->frame().contains(words) && own->frame().bottom() > edges.foot;
        });
    };
    for (Shape* shape : slide.shapes().range()) {
        if (!shape->drawing().hasText() || shape->isPlaceholder() || shape->fill() ||
            std::ranges::find(bands, shape) != bands.end())
            continue;
        if (!isOnOwnBand(*shape))
            lift(*shape, edges.foot, slide.size().height());
        if (edges.side > 0)
            moveBeside(*shape, edges.side, slide.size().width());
    }
}

} // namespace theme_template
