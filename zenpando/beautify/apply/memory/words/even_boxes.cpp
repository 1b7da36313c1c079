/*
 * Remembers the size of filled text boxes that grow with their text, and later makes up for height
 * they have lost by widening their upper and lower margins. The constructor has to see the slide
 * before its text changes and keep afterwards, as the two are matched by shape id. Since only
 * margins change, a box still fits itself to its text.
 */
#include "zenpando/beautify/apply/memory/words/even_boxes.h"

#include "zenpando/beautify/apply/memory/words/lent_margins.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textframe.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr double same = 1; // points

bool growsWithText(const drawing::AbstractShape& leaf)
{
    return leaf.hasText() && leaf.api().rotation() == 0 && leaf.api().textFrame().orientation() == 1 &&
           leaf.api().textFrame().autoSize() == FitGrowShape;
}

// The caller's list holds the box itself too, and the test for overlap keeps it from being its own
// neighbour.
bool areInLine(const QRectF& one, const QRectF& other)
{
    const bool isColumn = std::abs(one.left() - other.left()) < same && std::abs(one.right() - other.right()) < same;
    return !one.intersects(other) && (isColumn || std::abs(one.bottom() - other.bottom()) < same);
}

double airIn(const Shape& box)
{
    return box.height() - shapeWordBounds(box).height();
}

} // namespace

EvenBoxes::EvenBoxes(_Slide& slide)
{
    DrawingShapes boxes = collectSlideShapes(slide.shapes(), Collect::Leaves);
    // Filled shapes that hold no text or don't grow stay in the list, as they too can form a row
    // or column with a box.
    std::erase_if(boxes, [](const drawing::AbstractShape* leaf) {
        return !isShown(leaf->api()) || leaf->api().fillFormat().visible() != TriTrue;
    });
    for (const drawing::AbstractShape* box : boxes)
        if (const Shape& shape = box->api(); growsWithText(*box))
            m_boxes.insert(box->id(),
                           {shape.frame().size(), airIn(shape), std::ranges::any_of(boxes, [&](const auto* other) {
                                return areInLine(shape.frame(), other->api().frame());
                            })});
}

void EvenBoxes::keep(_Slide& slide) const
{
    constexpr double seen = 12; // points
    for (auto former = m_boxes.begin(); former != m_boxes.end(); ++former) {
        Shape* box = slide.shapes().findById(former.key());
        // In another width the lines break elsewhere, so the former height is no measure any more.
        if (!box || !growsWithText(box->drawing()) || std::abs(box->width() - former->size.width()) > same)
            continue;
        TextFrame frame = box->textFrame();
        // In line with others the whole loss of height counts, from 1 point on: 60 to 52 gives 8.
        // Elsewhere it is the lesser of lost air and lost height, from 12 on: 20 and 15 give 15. A
        // box that grew comes out below 0 and is left alone.
        const double lost = former->air - airIn(*box), smaller = former->size.height() - box->height();
        const auto more = float(former->isInLine ? smaller : std::min(lost, smaller));
        if (more < (former->isInLine ? same : seen))
            continue;
        // Read before setMargins, since noteLentMargins is given the margins from before the
        // change.
        const QStringList before = marginsOf(frame);
        const int anchor = frame.anchor();
        // The air goes where the anchor leaves it: of 8 points, all above words at the bottom, 4
        // and 4 around those in the middle, otherwise all below.
        const float above = anchor == AnchorBottom ? more : anchor == AnchorMiddle ? more / 2 : 0;
        frame.setMargins(frame.marginLeft(), frame.marginTop() + above, frame.marginRight(),
                         frame.marginBottom() + more - above);
        noteLentMargins(*box, before);
    }
}
