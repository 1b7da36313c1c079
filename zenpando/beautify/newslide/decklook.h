// New slides in the look of the user's deck.
#pragma once

#include "host/base/result.h"

class SlideRange;
class _Presentation;
struct NewSlidesChoice;

// As insertNewSlideFromFile(). But a text slide without any art of its own goes onto the deck's layout for a title and
// what is below it, so that its title stands where all others do, in their letters.
HRESULT insertSlideInDeckLook(_Presentation& presentation, int position, const NewSlidesChoice& choice,
                              SlideRange* inserted);
