// Some decks carry their look on each slide by itself: its ground, a band, a logo. New slides take it, too.
#pragma once

#include "host/base/result.h"

#include <vector>

class Shape;
class _Presentation;
class _Slide;

struct Neighbours {
    _Slide* model = nullptr;     // whose design and look a new slide takes; null in a deck without content
    std::vector<_Slide*> others; // before and behind it; what one of them has as well is no content
    bool shareGround = false;    // which each of them carries by itself
};

// The nearest slides with content around what comes behind so many slides. One that stands alone between two with a
// ground of their own is no model.
Neighbours neighboursOf(_Presentation& presentation, int position);

// A picture as their ground, a band, a panel: beside it there is no room for the art of a template.
bool carryLargeArt(const Neighbours& neighbours);

bool isArtOfTemplate(Shape* shape); // it belongs to the page, not to a card

// What they have alike. Pages with art of their own do without, where it is as large. Stands inside the caller's step.
HRESULT takeLookOf(const Neighbours& neighbours, _Slide& slide);
