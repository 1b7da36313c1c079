// Some decks carry their look on each slide by itself: its ground, a band, a logo. New slides take it, too.
#pragma once

#include "host/base/result.h"

class _Slide;

// What the two nearest slides with content have alike. Stands inside the caller's step.
HRESULT takeLookOfNeighbours(_Slide& slide);
