// Slides of another presentation come into the user's: pasted as they are, or rebuilt on new slides of his design.
// Everything stands inside the caller's step, which takes back what a failure leaves.
#pragma once

#include "zenpando/core/services/ibeautifyoperations.h"

// The chosen slides behind the first "position" ones. Path and password of the choice don't count. The source is
// changed on the way. They get the footers of their layouts, join the section that the view shows, and are selected.
HRESULT insertSlideRange(_Presentation& target, int position, _Presentation& source, const NewSlidesChoice& choice,
                         SlideRange* inserted = nullptr);
// What they get when they have come another way. The section is the one that was shown before.
HRESULT settleInsertedSlides(_Presentation& target, int shownSection, SlideRange& slides);
// Without footers, section and selection: for slides that are only guests.
HRESULT copySlidesIn(_Presentation& target, int position, _Presentation& source, const NewSlidesChoice& choice,
                     SlideRange& inserted);

// For content that goes behind so many slides: the layout with this code where slides have it, else the one that most
// have: what nobody uses may look like another deck. Titles and sections don't count, for their grounds are made for
// few words. Null when there is none.
CustomLayout* layoutForContent(_Presentation& presentation, int position, int code);
// That one, which may look other than the deck's "title only" one. Null without any that has a title.
CustomLayout* titledLayout(_Presentation& presentation, int position, CustomLayout* contents);

// The destination has copies of the source's shapes in place of its own.
HRESULT replaceSlideShapes(_Slide& source, _Slide& destination, bool keepFormatting);
// The units of diagrams remember whether they came in the look of their template.
HRESULT tagSourceFormatApply(_Slide& slide, bool usesSourceFormat);
