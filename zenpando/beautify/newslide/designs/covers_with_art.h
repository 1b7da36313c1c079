#pragma once

#include "host/base/result.h"

class _Slide;

// Designs for whole decks have a bare layout for covers, which suits any content, and one with their art. A first or
// last slide of nothing but a few words takes that, and a section that was all in colour, unless it would lose
// something. S_FALSE for all others. Inside the caller's step.
HRESULT takeCoverWithArt(_Slide& former, _Slide& now);
