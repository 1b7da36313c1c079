/*
 * Takes ornaments off a slide by giving it a layout without them, if they lie in the strip to the
 * left of the layout's title placeholder and no words stand level with them. The strip yields the
 * candidates, the texts near it are what they could mark, and takeLayoutWithout gets the ids of
 * those left over. S_FALSE says that nothing had to change.
 */
#include "zenpando/beautify/apply/memory/covers/lone_marks.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/beautify/apply/memory/grounds/covered_art.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

HRESULT removeLoneMarks(_Slide& slide)
{
    const Shape* title = slide.layout() ? titlePlaceholderOf(slide.layout()->shapes()) : nullptr;
    if (!title)
        return S_FALSE;
    const QRectF beside(0, title->top(), title->left(), title->height());
    const auto standsThere = [&](const Shape* text) {
        constexpr double far = 36; // points
        const QRectF words = shapeWordBounds(*text);
        return words.top() < beside.bottom() && words.bottom() > beside.top() && words.left() < beside.right() + far;
    };
    Shape* own = titlePlaceholderOf(slide.shapes());
    // Where the slide has a title of its own, that alone decides.
    std::vector<Shape*> texts = own ? std::vector{own} : textsOfCover(slide);
    std::erase_if(texts, [&](const Shape* text) { return !standsThere(text); });
    const auto isInLine = [&](const QRectF& mark) {
        constexpr double aboveLetters = 8; // points
        return std::ranges::any_of(texts, [&](const Shape* text) {
            const QRectF words = shapeWordBounds(*text);
            const double middle = mark.center().y();
            // For words from 100 to 150, the middle of a mark has to lie from 108 to 142, unless
            // the mark spans their whole height.
            return (middle >= words.top() + aboveLetters && middle <= words.bottom() - aboveLetters) ||
                   (mark.top() <= words.top() && mark.bottom() >= words.bottom());
        });
    };
    std::vector<std::pair<int, QRectF>> marks;
    // Cut to the page first, so an ornament that runs off its left edge can still lie within the
    // strip.
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.layout()->shapes(), Collect::Leaves))
        if (const QRectF seen = thickened(seenFrame(leaf->api())) & QRectF({}, slide.size());
            !leaf->isPlaceholder() && isShown(leaf->api()) && beside.contains(seen))
            marks.emplace_back(leaf->id(), seen);
    std::vector<int> lone; // a disc goes with the ring around it
    for (const auto& [id, place] : marks)
        if (std::ranges::none_of(marks, [&, place = place](const auto& other) {
                return other.second.intersects(place) && isInLine(other.second);
            }))
            lone.push_back(id);
    return lone.empty() ? S_FALSE : takeLayoutWithout(lone, slide);
}
