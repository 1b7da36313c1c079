#include "zenpando/document/slides/slide_kinds.h"

#include "zenpando/document/shapes/shape_comparison.h"
#include "zenpando/document/shapes/shape_text.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

namespace BEAUTIFYDOCUMENT
{

namespace
{

// A picture that is the ground of no other layout says something: "Questions?".
bool hasPictureOfItsOwn(CustomLayout& layout)
{
    const drawing::Fill ground = layout.background().item(1)->fill();
    const std::vector<CustomLayout*>& all = layout.master()->layouts();
    return ground.kind() == drawing::FillType::Picture && std::ranges::none_of(all, [&](CustomLayout* other) {
               return other != &layout && other->background().item(1)->fill() == ground;
           });
}

bool isEmptyPlace(Shape* shape)
{
    return shape->isPlaceholder() && shape->hasTextFrame() == TriTrue &&
           getShapeTextRange(shape).text().trimmed().isEmpty();
}

// Other slides have something of their own on it: it is paper, and an empty slide waits for its words.
bool isPaperOfOthers(Shape* shape, _Slide& slide)
{
    const auto isLikeIt = [shape](Shape* other) {
        return shapesEquivalent(&shape->drawing(), &other->drawing()) &&
               getShapeTextRange(shape).text() == getShapeTextRange(other).text();
    };
    return std::ranges::any_of(slide.presentation().slides().all(), [&](_Slide* other) {
        return other != &slide && other->layout() && std::ranges::any_of(other->layout()->shapes().range(), isLikeIt) &&
               !std::ranges::all_of(other->shapes().range(), isEmptyPlace);
    });
}

} // namespace

bool showsOnlyItsLayout(_Slide& slide)
{
    if (!slide.layout() || !slide.master() || isOfOurDesign(slide))
        return false;
    const ShapeRange shapes = slide.shapes().range();
    // Blank pages, too, have a logo or a footnote. With a ground of its own such a page ends the deck.
    const bool isFinished = shapes.count() == 0 && !slide.layout()->followMasterBackground();
    if (isFinished && slide.followMasterBackground() == TriTrue && hasPictureOfItsOwn(*slide.layout()))
        return true;
    const double contentShare = isFinished ? 0 : 0.1; // of the slide
    const double least = contentShare * slide.size().width() * slide.size().height();
    const auto isContent = [=, &slide](Shape* shape) {
        return !shape->isPlaceholder() && shape->width() * shape->height() >= least &&
               (shape->type() == ShapeType::Picture || !getShapeTextRange(shape).text().trimmed().isEmpty()) &&
               (isFinished || !isPaperOfOthers(shape, slide));
    };
    return std::ranges::all_of(shapes, isEmptyPlace) &&
           std::ranges::any_of(slide.layout()->shapes().range(), isContent);
}

} // namespace BEAUTIFYDOCUMENT
