/*
 * Hides small shapes of a slide when the narrow strip under them goes with a change of look, and
 * shows them again once a strip lies under them. The constructor runs before the change and notes
 * the shape ids with the frame of their strip; keep runs after it and compares these with the
 * strips now behind the slide. A tag on the hidden shape carries the state on to later changes,
 * for which a new object knows nothing of this one.
 */
#include "zenpando/beautify/apply/memory/grounds/strip_marks.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/tags.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

const QString hiddenTag = QStringLiteral("hiddenWithStrip");

// Of the layout and the master.
std::vector<QRectF> stripsBehind(_Slide& slide)
{
    // On a page of 960 by 540 points a strip is narrower than 48 and taller than 486, and less
    // than 1 point from the left or right edge.
    constexpr double widest = 0.05, least = 0.9; // of the page
    constexpr double touching = 1;               // points
    const QSizeF size = slide.size();
    std::vector<QRectF> strips;
    // The test is made on the page before going up from it: a slide that hides master shapes
    // yields no strips at all, and a layout that does so still gives its own but not the master's.
    for (SlideBase* page = &slide; page->displayMasterShapes() != TriFalse && page->parentPage();) {
        page = page->parentPage();
        for (const Shape* shape : page->shapes().range())
            if (const QRectF frame = shape->frame();
                isShown(*shape) && shape->fill() && frame.width() < widest * size.width() &&
                frame.height() > least * size.height() &&
                (frame.left() < touching || frame.right() > size.width() - touching))
                strips.push_back(frame);
    }
    return strips;
}

bool isMark(const drawing::AbstractShape& leaf)
{
    return !leaf.isPlaceholder() && !leaf.isPicture() && !leaf.hasText() && leaf.api().fill();
}

} // namespace

StripMarks::StripMarks(_Slide& slide)
{
    const std::vector<QRectF> strips = stripsBehind(slide);
    // Only marks that are seen now are noted, so one that was already hidden for another reason is
    // not tagged later and not brought back by keep.
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (isMark(*leaf) && isShown(leaf->api()))
            for (const QRectF& strip : strips)
                if (strip.contains(leaf->api().frame()))
                    m_marks.emplace_back(leaf->id(), strip);
}

HRESULT StripMarks::keep(_Slide& slide) const
{
    const std::vector<QRectF> strips = stripsBehind(slide);
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& mark = leaf->api();
        const auto former = std::ranges::find(m_marks, leaf->id(), &std::pair<int, QRectF>::first);
        // The tag tells shapes that were hidden here from those hidden by others, which have to
        // stay as they are.
        const bool isHidden = mark.tags().contains(hiddenTag);
        const bool hasStrip =
            std::ranges::any_of(strips, [&](const QRectF& one) { return one.contains(mark.frame()); });
        HRESULT code = S_OK;
        // Any strip around the mark will do for showing it, but hiding asks for the very frame
        // noted before the change. The tag is written or removed only after the visibility has
        // changed, so the two agree if that call fails.
        if (isHidden && hasStrip) {
            code = mark.setVisible(true);
            if (succeeded(code))
                code = mark.tags().remove(hiddenTag);
        } else if (!isHidden && former != m_marks.end() && std::ranges::find(strips, former->second) == strips.end()) {
            code = mark.setVisible(false);
            if (succeeded(code))
                code = mark.tags().add(hiddenTag, QStringLiteral("1"));
        }
        if (failed(code))
            return code;
    }
    return S_OK;
}
