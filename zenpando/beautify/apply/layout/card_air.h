// Room for the words on the cards of a template.
#pragma once

#include "host/base/result.h"

class QRectF;
class _Slide;

// Where they fill one to its edges, all cards grow together, as far as the room (in twips) reaches down. Else the words
// get a bit smaller.
HRESULT giveCardsAir(_Slide& slide, const QRectF& room, float formerSize);

// What stands in the texts' places smaller than it was gets the whole room, and grows with it.
HRESULT giveTextsRoom(_Slide& slide, const QRectF& room, float formerSize);
