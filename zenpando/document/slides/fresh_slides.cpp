/*
 * Finds out whether a title slide is still as it was when it was added, and clears it away if so.
 * The comparison is made in a scratch presentation, where a copy of the slide stands beside a
 * fresh one, and the user's presentation stays unchanged until the slide is removed or moved.
 */
#include "zenpando/document/slides/fresh_slides.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/shapes/shape_comparison.h"

#include "host/animation/timeline.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"

#include <algorithm>

namespace BEAUTIFYDOCUMENT
{

namespace
{

// The design of new presentations, as large as the slide.
bool hasDefaultDesign(const _Slide& slide)
{
    const std::unique_ptr<_Presentation> fresh = _Presentation::create();
    // The size is matched first, since masters of different sizes could differ for that reason
    // alone.
    return fresh && succeeded(matchPresentationSlideSize(&slide.presentation(), fresh.get(), true)) &&
           contentTreesEqual(slide.master(), &fresh->designs().item(1)->master());
}

} // namespace

bool slideHasNoAnimation(_Presentation* presentation, int number)
{
    _Slide* slide = getSlideByIndex(presentation, number);
    // A number without a slide gives false, so it does not pass for a slide without animation.
    return slide && slide->timeline().mainSequenceCount() == 0 && slide->timeline().interactiveSequenceCount() == 0;
}

bool slideMatchesFreshSlide(_Presentation* presentation, int number)
{
    const _Slide* slide = getSlideByIndex(presentation, number);
    if (!slide || slide->layoutCode() != LayoutTitle)
        return false;
    const std::unique_ptr<_Presentation> scratch = _Presentation::create();
    if (!scratch)
        return false;
    // A copy stands in for the slide: to add a fresh one beside the user's own would be a change.
    SlideRange copies;
    if (failed(presentation->slides().range(number).copyTo(*scratch, 0, &copies)))
        return false;
    _Slide* copy = copies.item(1);
    // Added as the second slide, behind the copy.
    _Slide* fresh = scratch->slides().addFresh(2).item(1);
    if (!copy || !fresh || !singleShapeRangesEqual(copy->background(), fresh->background()))
        return false;
    const ShapeRange own = copy->shapes().range();
    const ShapeRange expected = fresh->shapes().range();
    // Shapes are compared pair by pair in their order, by name and drawing. With both ends given,
    // std::equal also returns false when the counts differ.
    return std::equal(own.begin(), own.end(), expected.begin(), expected.end(), [](Shape* one, Shape* other) {
        return one->name() == other->name() && drawingShapesEqual(&one->drawing(), &other->drawing());
    });
}

bool removeUntouchedTitleSlide(_Presentation* presentation, int number)
{
    _Slide* slide = getSlideByIndex(presentation, number);
    if (!slide)
        return false;
    // A slide with another layout is kept and goes one place back, from 1 to 2 for example.
    if (slide->layoutCode() != LayoutTitle)
        return succeeded(slide->moveTo(number + 1));
    // The checks stop at the first that fails. The last two create whole presentations to compare
    // with, so the cheap ones come before them.
    const bool isUntouched = slide->commentCount() == 0 && slide->notesText().isEmpty() &&
                             slide->transition().entryEffect == SlideTransition().entryEffect &&
                             slideHasNoAnimation(presentation, number) && hasDefaultDesign(*slide) &&
                             slideMatchesFreshSlide(presentation, number);
    return isUntouched && succeeded(slide->remove());
}

} // namespace BEAUTIFYDOCUMENT
