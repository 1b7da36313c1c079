/*
 * Finds small ornaments that a slide and its layout form together in a corner, and removes the
 * slide's share once the layout's share is gone. The constructor must see the slide before the
 * change: it gathers small drawn shapes of the slide and the pages behind it, sorts them into
 * groups and remembers ids for the slide's own parts and frames for the others. giveWay compares
 * these frames with what is on the page after the change.
 */
#include "zenpando/beautify/apply/memory/grounds/corner_ornaments.h"

#include "zenpando/beautify/apply/memory/grounds/gauges.h"
#include "zenpando/beautify/apply/memory/logos/seen_pages.h"
#include "zenpando/document/base/heaps.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/animation/timeline.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Each place, grown by a point, must contain the other, so no side may differ by more than a
// point.
bool isAt(const QRectF& place, const QRectF& other)
{
    constexpr double near = 1; // points
    return place.adjusted(-near, -near, near, near).contains(other) &&
           other.adjusted(-near, -near, near, near).contains(place);
}

bool isAmong(const std::vector<QRectF>& places, const QRectF& one)
{
    return std::ranges::any_of(places, [&](const QRectF& other) { return isAt(one, other); });
}

bool isInCorner(const QRectF& place, const QSizeF& page)
{
    constexpr double widest = 0.25, furthest = 0.06; // of either side of the page; from its edges
    const auto isAtEnd = [](double first, double last, double side) {
        return last - first <= widest * side && (first <= furthest * side || last >= (1 - furthest) * side);
    };
    return isAtEnd(place.left(), place.right(), page.width()) && isAtEnd(place.top(), place.bottom(), page.height());
}

struct Part {
    QRectF frame;
    Shape* own; // null for one of the layout
};

void addPart(Shape& shape, SlideBase& page, std::vector<Part>& parts)
{
    constexpr double largest = 0.04; // of the page's width
    const QRectF frame = seenFrame(shape);
    // On a page 960 points wide the longer side may have 38.4 points at most.
    if (std::max(frame.width(), frame.height()) <= largest * page.size().width() && shape.fill() && isShown(shape) &&
        isDrawnOnly(shape) && !shape.isPlaceholder() && !shape.hasLink())
        parts.push_back({frame, &shape.page() == &page ? &shape : nullptr});
}

std::vector<Part> partsOn(_Slide& slide)
{
    std::vector<Part> parts;
    for (Shape* shape : slide.shapes().range())
        if (!slide.timeline().animates(shape->id()) && !isOnGauge(*shape))
            addPart(*shape, slide, parts);
    // Without a part of its own the slide can have no mixed group, so the pages behind it needn't
    // be searched.
    if (parts.empty())
        return parts;
    seen_pages::forEachPage(slide, [&](SlideBase& page) {
        if (&page != &slide)
            for (drawing::AbstractShape* leaf : collectSlideShapes(page.shapes(), Collect::Leaves))
                addPart(leaf->api(), slide, parts);
    });
    return parts;
}

bool areOfOneGroup(const Part& one, const Part& other)
{
    constexpr double alike = 0.75, reach = 1.5; // of their size
    const auto sizeOf = [](const Part& part) { return std::max(part.frame.width(), part.frame.height()); };
    const auto [smaller, larger] = std::minmax(sizeOf(one), sizeOf(other));
    const double gap = reach * larger;
    return smaller >= alike * larger && one.frame.adjusted(-gap, -gap, gap, gap).intersects(other.frame);
}

QRectF placeOf(const std::vector<Part>& group)
{
    QRectF place;
    for (const Part& part : group)
        place |= part.frame;
    return place;
}

// Squares beside words tell what colours mean.
bool hasWordsBeside(const QRectF& place, _Slide& slide)
{
    constexpr double close = 12; // points
    const QRectF around = place.adjusted(-close, -close, close, close);
    return std::ranges::any_of(collectSlideShapes(slide.shapes(), Collect::Leaves), [&](const auto* leaf) {
        return leaf->hasText() && isShown(leaf->api()) && shapeWordBounds(leaf->api()).intersects(around);
    });
}

} // namespace

CornerOrnaments::CornerOrnaments(_Slide& slide)
{
    constexpr size_t fewest = 3;
    for (std::vector<Part> parts = partsOn(slide); !parts.empty();) {
        // The loop relies on takeHeap taking the group out of the parts.
        const std::vector<Part> group = takeHeap(parts, parts.end() - 1, areOfOneGroup);
        const QRectF place = placeOf(group);
        const auto own = std::ranges::count_if(group, [](const Part& part) { return part.own; });
        // Only a mixed group counts: one wholly of the slide doesn't depend on the layout, and one
        // wholly of the layout leaves nothing to remove.
        if (own == 0 || own == std::ssize(group) || group.size() < fewest || !isInCorner(place, slide.size()) ||
            hasWordsBeside(place, slide))
            continue;
        for (const Part& part : group)
            if (part.own)
                m_ids.insert(part.own->id());
            else
                m_ofLayout.push_back(part.frame);
    }
}

HRESULT CornerOrnaments::giveWay(_Slide& slide) const
{
    if (m_ids.isEmpty())
        return S_FALSE;
    std::vector<QRectF> art = artBeside(slide, {});
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) // where a look may have it
        art.push_back(seenFrame(leaf->api()));
    // A single missing part of the layout is enough to make all of the slide's parts go, as the
    // rest would be an incomplete group.
    if (std::ranges::all_of(m_ofLayout, [&](const QRectF& one) { return isAmong(art, one); }))
        return S_FALSE;
    std::vector<Shape*> leaving = slide.shapes().range().shapes();
    // Ids that the slide no longer has are passed over, and if none is left nothing is removed.
    std::erase_if(leaving, [this](const Shape* shape) { return !m_ids.contains(shape->id()); });
    return leaving.empty() ? S_FALSE : ShapeRange(leaving).remove();
}
