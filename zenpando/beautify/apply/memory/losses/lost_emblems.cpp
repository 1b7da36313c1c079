#include "zenpando/beautify/apply/memory/losses/lost_emblems.h"

#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/beautify/apply/memory/logos/seen_pages.h"
#include "zenpando/beautify/apply/memory/losses/lost_photos.h"
#include "zenpando/document/pictures/signs.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slide_kinds.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

// A sign or a number in a small shape of its own, which the layout may have for it.
static QString seal(_Slide& slide, const QString& letters = {})
{
    constexpr int longest = 3;
    constexpr double largest = 0.05; // of the page
    DrawingShapes shapes = collectSlideShapes(slide.shapes(), Collect::Leaves);
    const DrawingShapes texts = shapes;
    if (slide.layout() && slide.displayMasterShapes() != TriFalse)
        for (drawing::AbstractShape* leaf : collectSlideShapes(slide.layout()->shapes(), Collect::Leaves))
            shapes.push_back(leaf);
    for (const drawing::AbstractShape* text : texts) {
        const QString words =
            text->hasText() && isShown(text->api()) ? text->textBody()->text().simplified() : QString();
        const QRectF place = words.isEmpty() ? QRectF() : shapeWordBounds(text->api());
        const auto isAround = [&](const drawing::AbstractShape* leaf) {
            return !leaf->api().isPlaceholder() && leaf->api().fill() && isShown(leaf->api()) &&
                   page_shares::shareOfPage(leaf->api()) < largest && seenFrame(leaf->api()).contains(place);
        };
        if (!words.isEmpty() && words.size() <= longest && (letters.isEmpty() || words == letters) &&
            std::ranges::any_of(shapes, isAround))
            return words;
    }
    return {};
}

// It would be a stray letter among the lines of a cover or an end.
static bool losesSeal(_Slide& former, _Slide& now)
{
    const QString letters = isFirstOrLast(former) ? seal(former) : QString();
    return !letters.isEmpty() && seal(now, letters).isEmpty();
}

bool losesEmblem(_Slide& former, _Slide& now)
{
    if (!former.layout() || former.displayMasterShapes() == TriFalse || isOfOurDesign(former) ||
        !isOfFew(former, [&](_Slide& slide) { return slide.layout() == former.layout(); }))
        return false;
    if (losesSeal(former, now))
        return true;
    std::vector<QRectF> texts;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(former.shapes(), Collect::Leaves))
        if (leaf->hasText() && isShown(leaf->api()) && !leaf->api().isTitle())
            texts.push_back(shapeWordBounds(leaf->api()));
    return std::ranges::any_of(former.layout()->shapes().range(), [&](Shape* shape) {
        return isShown(*shape) && isEmblem(*shape) &&
               std::ranges::any_of(texts, [&](const QRectF& words) { return isBesideEmblem(words, *shape); }) &&
               !seen_pages::isShownOn(now, seen_pages::pictureOf(shape->drawing()));
    });
}
