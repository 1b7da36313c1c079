#include "zenpando/beautify/apply/memory/words/title_off_art.h"

#include "zenpando/beautify/apply/memory/words/formertext.h"
#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

std::vector<QRectF> contentAt(const drawing::AbstractShape& leaf, const QMarginsF& further)
{
    const QRectF words = shapeWordBounds(leaf.api()).marginsAdded(further);
    std::vector<QRectF> content;
    for (const drawing::AbstractShape* other : collectSlideShapes(leaf.api().page().shapes(), Collect::Leaves)) {
        if (other == &leaf || !isShown(other->api()))
            continue;
        const QRectF place = other->hasText() ? shapeWordBounds(other->api()) : seenRect(other->api());
        if (place.intersects(words))
            content.push_back(place);
    }
    return content;
}

// Boxes that stand below these words: what is written in them begins further down.
static double topOfBoxesBelow(const drawing::AbstractShape& leaf)
{
    const QRectF words = shapeWordBounds(leaf.api());
    double top = leaf.api().page().size().height();
    for (const drawing::AbstractShape* other : collectSlideShapes(leaf.api().page().shapes(), Collect::Leaves))
        if (const QRectF box = other->api().fill() ? seenRect(other->api()) : QRectF();
            other != &leaf && isShown(other->api()) && box.top() > words.center().y() && box.left() < words.right() &&
            box.right() > words.left())
            top = std::min(top, box.top());
    return top;
}

// By the little that a strip at the edge of the page takes, as far as there is room.
static bool moveOff(const std::vector<QRectF>& art, drawing::AbstractShape& leaf, bool mayTouchMore)
{
    constexpr double gap = 6.5, furthest = 0.05; // points; of the page's height
    constexpr double foot = 0.1;                 // of the letters, which hardly reach down
    const size_t touched = contentAt(leaf).size();
    const QRectF words = shapeWordBounds(leaf.api());
    const double most = furthest * leaf.api().page().size().height();
    double way = 0;
    for (const QRectF& one : art)
        if (one.center().y() < words.center().y() && one.right() > words.left() && one.left() < words.right())
            way = std::max(way, one.bottom() + gap - words.top());
    if (way > most)
        return false;
    for (const QRectF& one : contentAt(leaf, {0, 0, 0, most}))
        if (one.top() >= words.bottom())
            way = std::min(way, one.top() - words.bottom());
        else if (!mayTouchMore && one.top() > words.center().y())
            way = std::min(way, std::max(0.0, one.top() + foot * FormerText::sizeOf(leaf) - words.bottom()));
    if (!mayTouchMore)
        way = std::min(way, std::max(0.0, topOfBoxesBelow(leaf) - words.bottom()));
    leaf.api().setTop(leaf.api().top() + float(way));
    const QRectF moved = words.translated(0, way);
    return std::ranges::none_of(art, [&](const QRectF& one) { return one.intersects(moved); }) &&
           contentAt(leaf).size() <= touched;
}

// A title that stood on a band of the old look may be next to an edge of the new one.
static bool isCloseTo(const std::vector<QRectF>& art, const drawing::AbstractShape& title)
{
    constexpr double gap = 6; // points
    const QRectF words = shapeWordBounds(title.api()).adjusted(-gap, -gap, gap, gap);
    return std::ranges::any_of(art, [&](const QRectF& one) { return one.intersects(words); });
}

// Two lines between a strip and the text below them may want smaller letters, or one line.
bool findsRoomOff(const std::vector<QRectF>& art, drawing::AbstractShape& title)
{
    constexpr double step = 0.95;
    constexpr int mostSteps = 4;
    const auto shrink = [&] {
        for (int number = 0; number <= mostSteps; ++number) {
            const double top = title.api().top();
            if (!isCloseTo(art, title) || moveOff(art, title, false))
                return S_OK;
            title.api().setTop(float(top));
            if (const HRESULT code = identify::layout::scaleShapeFonts(title.api(), step); failed(code))
                return code;
            title.textBody()->layoutNow();
        }
        return E_FAIL;
    };
    return !isCloseTo(art, title) || succeeded(title.api().presentation().transactionTool().change(shrink)) ||
           moveOff(art, title, true);
}
