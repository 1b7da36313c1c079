/*
 * Makes the text below a cover's title fit, either by dividing the height under the title among
 * the placeholders there or by lifting the title and giving the height gained to the last of them.
 * Both ways start from placesBelowTitle, whose order decides which place counts as first and which
 * as last. Text is measured by giving its frame four page heights for a moment, so that the frame
 * does not limit it, and reading the bounds of its words. Frames are changed directly, with no
 * step opened here.
 */
#include "zenpando/beautify/apply/memory/covers/room_below_title.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textstyle.h"

#include <algorithm>
#include <numeric>

using namespace BEAUTIFYDOCUMENT;

// With the rule that a look has put below it, as far as the page is free above. Returns how far.
static double raiseTitle(_Slide& slide, double wanted, const std::vector<Shape*>& places)
{
    // Words that begin at 150 on a page 540 high can rise by 150 - 0.12 * 540 = 85.2 at most,
    // however much is wanted.
    constexpr double highest = 0.12; // of the page's height
    const std::vector<Shape*> shapes = slide.shapes().range().shapes();
    const auto title = std::ranges::find_if(shapes, &Shape::isTitle);
    if (title == shapes.end())
        return 0;
    const QRectF words = shapeWordBounds(**title);
    const double top = places.front()->top();
    const auto isBetween = [&](const QRectF& one) {
        return one.top() >= words.bottom() && one.bottom() <= top && one.left() < words.right() &&
               one.right() > words.left();
    };
    // Text between the title and the first place that is not one of the places would be run over
    // by what rises, so one such line stops the whole move.
    const auto staysBetween = [&](const Shape* shape) { // typed lines
        return shape != *title && shape->drawing().hasText() && BEAUTIFYDOCUMENT::isShown(*shape) &&
               std::ranges::find(places, shape) == places.end() && isBetween(shapeWordBounds(*shape));
    };
    if (std::ranges::any_of(shapes, staysBetween))
        return 0;
    const double way = std::min(wanted, words.top() - highest * slide.size().height());
    if (way <= 0 || std::ranges::any_of(artBeside(slide, words), isBetween)) // it would stay behind
        return 0;
    // The title is not among the places, as its top lies above its own middle, so it joins here
    // and moves once.
    std::vector<Shape*> moving = places;
    std::ranges::copy_if(shapes, std::back_inserter(moving), [&](const Shape* shape) {
        return shape == *title || (!shape->drawing().hasText() && isBetween(shape->frame()));
    });
    if (!isFreeOnCover({words.left(), words.top() - way, words.width(), way}, **title, moving))
        return 0;
    for (Shape* shape : moving)
        shape->setTop(shape->top() - float(way));
    return way;
}

std::vector<Shape*> placesBelowTitle(_Slide& slide)
{
    std::vector<Shape*> places;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->hasText() && leaf->textBody() && !isHeaderOrFooter(leaf->api()))
            places.push_back(&leaf->api());
    const auto title = std::ranges::find_if(places, [](const Shape* shape) { return shape->isTitle(); });
    // Without a title the limit is the page's bottom edge, which leaves no place that begins on
    // the page.
    const double top = title == places.end() ? slide.size().height() : (*title)->frame().center().y();
    std::erase_if(places, [top](const Shape* shape) { return !shape->placeholderSource() || shape->top() < top; });
    std::ranges::sort(places, {}, &Shape::top);
    return places;
}

void shareRoomBelowTitle(_Slide& slide)
{
    const std::vector<Shape*> places = placesBelowTitle(slide);
    const auto isTooSmall = [](const Shape* place) {
        return place->drawing().textBody()->shownFontScale() < 1 || place->textFrame().overflows() == TriTrue;
    };
    if (std::ranges::none_of(places, isTooSmall))
        return;

    std::vector<double> needs;
    for (Shape* place : places) {
        const TextFrame frame = place->textFrame();
        place->setFrame({place->left(), place->top(), place->width(), 4 * slide.size().height()});
        needs.push_back(shapeWordBounds(*place).height() + frame.marginTop() + frame.marginBottom() + 8);
    }
    double top = places.front()->top();
    // From a top of 300 on a page 540 high the room is 486 - 300 = 186. Needs of 120 and 190 then
    // get a share of 0.6, which is 72 and 114. A quarter of the first need keeps the room above
    // zero when the first place begins too low.
    const double room = std::max(needs.front() / 4, 0.9 * slide.size().height() - top);
    const double share = std::min(1.0, room / std::accumulate(needs.begin(), needs.end(), 0.0));
    for (size_t i = 0; i < places.size(); ++i) {
        places[i]->setFrame({places[i]->left(), top, places[i]->width(), needs[i] * share});
        top += needs[i] * share;
    }
}

void raiseTitleOfFullCover(_Slide& slide)
{
    const std::vector<Shape*> places = placesBelowTitle(slide);
    if (places.empty())
        return;
    Shape& last = *places.back();
    const QRectF frame = last.frame();
    const text::TextBody& body = *last.drawing().textBody();
    if (body.shownFontScale() == 1 && body.frameStyle().lineReduction == 0)
        return;
    last.setFrame({frame.topLeft(), QSizeF(frame.width(), 4 * slide.size().height())});
    const double missing = shapeWordBounds(last).bottom() - frame.bottom();
    // Back before the title is raised, since raiseTitle reads the tops of the places and moves
    // them from there.
    last.setFrame(frame);
    // The top goes up with the title while the bottom stays: a place 100 high that is raised by 40
    // becomes 140 high.
    if (const double way = raiseTitle(slide, missing, places); way > 0)
        last.setFrame(frame.adjusted(0, -way, 0, 0));
}
