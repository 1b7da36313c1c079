// Where all words of a deck were typed into boxes, its layouts may be blank. New slides get a title and a text, too.
#pragma once

#include "host/base/result.h"

class _Slide;
struct Neighbours;

// Where and as the neighbours have theirs. Stands inside the caller's step.
HRESULT addPlacesForWords(const Neighbours& neighbours, _Slide& slide);

// Some layouts have places for words, but neither they nor their master say where. Stands inside the caller's step.
HRESULT unfoldPlaces(_Slide& slide);
