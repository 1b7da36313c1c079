// Room for the words on the cards of a template.
#pragma once

#include "host/base/result.h"

class QRectF;
class _Slide;

// Where they fill one to its edges, all cards grow together, as far as the room (in twips) reaches down.
HRESULT giveCardsAir(_Slide& slide, const QRectF& room);
