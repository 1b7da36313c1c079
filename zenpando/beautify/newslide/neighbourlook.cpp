#include "zenpando/beautify/newslide/neighbourlook.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/beautify/apply/layout/content_room.h"
#include "zenpando/beautify/apply/layout/layout_check.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_comparison.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int farthest = 6;

bool saysMuch(_Slide& slide)
{
    constexpr int fewestLetters = 60;
    constexpr int fewestShapes = 12;
    const DrawingShapes shapes = collectSlideShapes(slide.shapes(), Collect::Leaves);
    int letters = 0;
    for (drawing::AbstractShape* shape : shapes)
        letters += getShapeTextRange(&shape->api()).text().size();
    return slide.index() > 1 && (letters >= fewestLetters || int(shapes.size()) >= fewestShapes);
}

// Two, and those before the slide first. Some decks have the layout of titles everywhere: then what stands on a slide
// tells.
std::vector<_Slide*> nearestWithContent(_Slide& slide)
{
    Slides& slides = slide.presentation().slides();
    std::vector<_Slide*> found;
    const auto collect = [&](auto isMeant) {
        for (const int step : {-1, 1})
            for (int distance = 1; distance <= farthest && found.size() < 2; ++distance)
                if (_Slide* other = slides.item(slide.index() + step * distance); other && isMeant(*other))
                    found.push_back(other);
    };
    collect([](_Slide& other) { return !hasHeadingLayout(other) && other.shapes().count() > 0; });
    if (found.empty())
        collect(saysMuch);
    return found;
}

bool haveOneGround(_Slide& one, _Slide& other)
{
    return one.followMasterBackground() == other.followMasterBackground() &&
           (one.followMasterBackground() || singleShapeRangesEqual(one.background(), other.background()));
}

bool standsOn(_Slide& slide, Shape& shape)
{
    return std::ranges::any_of(slide.shapes().range().shapes(),
                               [&](Shape* other) { return shapesEquivalent(&shape.drawing(), &other->drawing()); });
}

// A band, a logo. Words are the slides' own, and so are the cards of an earlier new slide.
bool isArt(Shape& shape)
{
    return !shape.isPlaceholder() && !shape.drawing().isGroup() && !shape.drawing().hasText() &&
           !KBeautifyShapeUnit(&shape).isBeautifyUnit();
}

// Part of what two slides show, such as the disc behind a picture. Bands and panels reach further than a card.
bool isAmongContent(const Shape& art, _Slide& slide)
{
    const QRectF place = art.frame();
    return std::ranges::any_of(slide.shapes().range().shapes(), [&](const Shape* shape) {
        const QRectF card = shape->frame();
        return !shape->isTitle() && card.contains(place.center()) && place.width() < 2 * card.width() &&
               place.height() < card.height();
    });
}

// Neighbours whose titles are plain texts have them beside a bar of their own, which would cross the words here.
HRESULT putBesideBars(Shape& title, const std::vector<Shape*>& art)
{
    constexpr double gap = 10;   // points
    constexpr double high = 0.5; // of the title; lower ones are rules and ornaments
    const QRectF former = title.frame();
    QRectF place = former;
    for (const Shape* shape : art)
        if (const QRectF bar = shape->frame(); (bar & former).height() > high * former.height() &&
                                               bar.right() > place.left() && bar.right() < former.center().x())
            place.setLeft(bar.right() + gap);
    return place == former ? S_OK : title.setFrame(place);
}

} // namespace

HRESULT takeLookOfNeighbours(_Slide& slide)
{
    const std::vector<_Slide*> neighbours = nearestWithContent(slide);
    if (neighbours.empty() || neighbours.front()->design() != slide.design())
        return S_OK;
    _Slide& model = *neighbours.front();
    _Slide& other = *neighbours.back();

    HRESULT code = S_OK;
    if (!model.displayMasterShapes() && !other.displayMasterShapes())
        code = slide.setDisplayMasterShapes(false);
    if (succeeded(code) && !model.followMasterBackground() && haveOneGround(model, other)) {
        code = slide.setFollowMasterBackground(false);
        if (succeeded(code))
            code = slide.background().item(1)->setFill(model.background().item(1)->fill());
    }
    std::vector<Shape*> shared;
    if (&model != &other)
        for (Shape* shape : model.shapes().range())
            if (isArt(*shape) && standsOn(other, *shape))
                shared.push_back(shape);
    std::erase_if(shared, [&](const Shape* shape) { return isAmongContent(*shape, slide); });
    if (failed(code))
        return code;

    // Beside a band, where the neighbours have their title and what is below it.
    SlideGrounds grounds(slide, SlideGrounds::PageAlone);
    for (Shape* shape : shared)
        grounds.add(*shape);
    const ShapeRange own = slide.shapes().range();
    if (std::ranges::any_of(own.shapes(), [&](const Shape* shape) { return hasEdge(grounds, shape->frame()); })) {
        PlacesInRoom places;
        if (const QRectF room = contentRoom(model); !room.isEmpty())
            code = fitPlacesIntoRoom(slide, room, &places);
        Shape* title = titlePlaceholderOf(slide.shapes());
        const Shape* titles[] = {titlePlaceholderOf(model.shapes()), titlePlaceholderOf(other.shapes())};
        if (succeeded(code) && title && titles[0] && titles[1] &&
            shapeRectsMatch(titles[0]->drawing(), titles[1]->drawing(), true))
            code = title->setFrame(titles[0]->frame());
    }
    if (Shape* title = titlePlaceholderOf(slide.shapes()); title && succeeded(code))
        code = putBesideBars(*title, shared);
    if (failed(code) || shared.empty())
        return code;
    ShapeRange copies;
    code = ShapeRange(shared).copyTo(slide, ShapeRange::TargetLook, &copies);
    for (int number = copies.count(); succeeded(code) && number > 0; --number)
        code = copies.item(number)->zOrder(Shape::ToBack);
    return code;
}
