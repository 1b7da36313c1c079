/*
 * Finds the shapes that recur on the text slides of a deck, takes them off a slide and puts the
 * backgrounds back. collect has to run first: it keeps one shape for each repeated group.
 * stripSlide compares a slide's shapes with these and notes, under the slide's position, where in
 * the stack each one was. restoreBackgrounds reads the notes and copies the kept shapes, so it
 * needs the same object and the same position. The groups hold pointers to shapes of the
 * presentation that was collected, which is why isFree is asked before they are used.
 */
#include "zenpando/beautify/apply/deck/krepeatedshapegroups.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/beautify/apply/memory/grounds/gauges.h"
#include "zenpando/document/shapes/shape_comparison.h"
#include "zenpando/document/shapes/shape_copies.h"
#include "zenpando/document/slides/slide_backgrounds.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

// Starts afresh on each call, so the notes of earlier stripping are lost. True when at least one
// group is repeated often enough.
bool KRepeatedShapeGroups::collect(_Presentation& presentation, const SlideRecognitions& recognitions,
                                   const QVector<int>& textSlides)
{
    constexpr int manySlides = 5;
    m_decorations.clear();
    m_backgrounds.clear();
    if (textSlides.size() < 2)
        return false;

    for (const int position : textSlides) {
        const auto data = recognitions.find(position);
        _Slide* slide = presentation.slides().item(position + 1);
        // Slides without a recognition are passed over, though they still count towards the number
        // of text slides below.
        if (data == recognitions.end() || !slide)
            continue;
        for (const bool ofLayout : {false, true}) {
            const BackgroundShapes found =
                collectBackgroundAndDecorations(slide, ofLayout ? nullptr : data->second.store.get(), ofLayout);
            for (drawing::AbstractShape* shape : found.decorations)
                m_decorations.push_back({shape, slide, ofLayout, {}});
            for (drawing::AbstractShape* shape : found.backgrounds)
                m_backgrounds.push_back({shape, slide, ofLayout, {}});
        }
    }
    // Two alike are enough in a deck of up to four text slides; from five on it takes three.
    for (Groups* groups : {&m_decorations, &m_backgrounds})
        keepRepeatedGroups(*groups, textSlides.size() < manySlides ? 2 : 3);
    return !m_decorations.empty() || !m_backgrounds.empty();
}

// The first of each group stands for it.
void KRepeatedShapeGroups::keepRepeatedGroups(Groups& groups, int threshold)
{
    Groups leaders;
    std::vector<int> counts;
    for (const RepeatedShapeEntry& entry : groups) {
        const auto leader = std::find_if(leaders.begin(), leaders.end(), [&](const RepeatedShapeEntry& one) {
            // Two like shapes on one slide are no repetition, unless one belongs to the layout.
            // Slides can share a layout, so the very same shape may turn up again, and the
            // pointers are compared before the costlier likeness.
            return (one.slide != entry.slide || one.isOfLayout || entry.isOfLayout) &&
                   (one.shape == entry.shape || shapesEquivalent(one.shape, entry.shape));
        });
        if (leader != leaders.end()) {
            ++counts[size_t(leader - leaders.begin())];
            continue;
        }
        leaders.push_back(entry);
        counts.push_back(1);
    }
    groups.clear();
    for (size_t i = 0; i < leaders.size(); ++i)
        if (counts[i] >= threshold)
            groups.push_back(leaders[i]);
}

// Only notes and gathers in the loop and removes at the end, so that the indexes are all read from
// an undisturbed stack.
HRESULT KRepeatedShapeGroups::strip(Groups& groups, const DrawingShapes& shapes, int position)
{
    DrawingShapes repeated;
    for (drawing::AbstractShape* shape : shapes) {
        const auto group = std::find_if(groups.begin(), groups.end(), [&](const RepeatedShapeEntry& one) {
            return !one.shape->isFree() && shapesEquivalent(one.shape, shape);
        });
        if (group == groups.end() || isOnGauge(shape->api()))
            continue;
        // The index is that of the top-level shape, as a shape inside a group has no place of its
        // own in the slide's stack. A second like shape on the same slide overwrites the note of
        // the first.
        group->positions.insert(position, getTopLevelShape(shape)->indexAmongSiblings());
        repeated.push_back(shape);
    }
    return makeShapeRange(repeated, false).remove();
}

HRESULT KRepeatedShapeGroups::stripSlide(_Slide& slide, const SlideRecContext* recognition, int position,
                                         bool withLayout)
{
    for (const bool ofLayout : {false, true}) {
        if (ofLayout && !withLayout)
            break;
        const BackgroundShapes found =
            collectBackgroundAndDecorations(&slide, ofLayout ? nullptr : recognition, ofLayout);
        // Backgrounds go first, so their indexes are noted while the decorations still stand.
        HRESULT code = strip(m_backgrounds, found.backgrounds, position);
        if (succeeded(code))
            code = strip(m_decorations, found.decorations, position);
        if (failed(code))
            return code;
    }
    return S_OK;
}

// Leaves the notes as they are. Groups that were not taken off at this position are skipped, so
// without any the slide stays unchanged and the result is S_OK.
HRESULT KRepeatedShapeGroups::restoreBackgrounds(_Slide& slide, int position) const
{
    // Several may share an index, for instance one from the slide and one from its layout, so a
    // plain map would lose shapes.
    std::multimap<int, drawing::AbstractShape*> lost; // by their places in the stack
    for (const RepeatedShapeEntry& group : m_backgrounds)
        if (group.positions.contains(position) && !group.shape->isFree())
            lost.emplace(group.positions.value(position), group.shape);

    // Each copy is sent to the very back, so the walk goes from the top down: with indexes 0 and
    // 2, the shape of 2 goes first and that of 0 then slips beneath it.
    for (auto one = lost.rbegin(); one != lost.rend(); ++one) {
        drawing::AbstractShape* copy = copyShapeToSlide(&slide, one->second);
        if (const HRESULT code = copy ? copy->api().zOrder(Shape::ToBack) : E_FAIL; failed(code))
            return code;
    }
    return S_OK;
}
