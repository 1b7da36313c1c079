#include "zenpando/beautify/apply/memory/losses/lost_emblems.h"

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

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

bool losesEmblem(_Slide& former, _Slide& now)
{
    if (!former.layout() || former.displayMasterShapes() == TriFalse || isOfOurDesign(former) ||
        !isOfFew(former, [&](_Slide& slide) { return slide.layout() == former.layout(); }))
        return false;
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
