// Pairs for a design that no service has matched to the slide: from units that are the same to those that are merely
// alike. Each unit and each shape of the design stands in one pair at most. The pairs are ordered by their keys, as
// texts. A unit of the user's that has the key of another one is given the next free number.
#pragma once

#include "zenpando/beautify/apply/applystate.h"

class SlideRecContext;

UnitPairs pairSlideWithSlide(_Slide& slide, _Slide& design, int slideId); // by its tags; inside the caller's step
UnitPairs pairSlideWithRecognition(_Slide& design, SlideRecContext& recognition, int slideId); // by the current reading
UnitPairs pairFirstSlideWithRecognition(_Presentation* design, SlideRecContext& recognition, int slideId);
