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
    const Shape* own = titlePlaceholderOf(slide.shapes());
    if (own ? standsThere(own) : std::ranges::any_of(textsOfCover(slide), standsThere))
        return S_FALSE;
    std::vector<int> marks;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.layout()->shapes(), Collect::Leaves))
        if (const QRectF seen = thickened(seenFrame(leaf->api())) & QRectF({}, slide.size());
            !leaf->isPlaceholder() && isShown(leaf->api()) && beside.contains(seen))
            marks.push_back(leaf->id());
    return marks.empty() ? S_FALSE : takeLayoutWithout(marks, slide);
}
