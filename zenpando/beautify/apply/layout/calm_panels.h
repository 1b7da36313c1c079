// The panels that a template in the deck's own look lays below the user's words.
#pragma once

#include "host/base/result.h"

class _Slide;

// They, and small marks beside the words, come in no hue that neither the page nor the user's own things have, if the
// theme has one that is like the page's.
HRESULT suitPanelsToPage(_Slide& slide);

// Where the art of the page would shine through one in patches, it takes the same shade without letting anything
// through. On photos and soft grounds they stay as they are.
HRESULT calmPanelsOverArt(_Slide& slide);

// One that lies partly on a plain area of the page in quite another colour.
bool hasPanelAcrossBand(_Slide& slide);

// Of a plain drawing of the page, most of which they hide.
bool hasScrapsBetweenPanels(_Slide& slide);
