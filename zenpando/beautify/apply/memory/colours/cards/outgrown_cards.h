// Cards whose last words look out of them at the foot. Black ones may have been read on the card and on the page alike;
// where the one is light now and the other dark, no colour shows on both, and the card becomes as high as its words.
#pragma once

#include "host/base/result.h"

class _Slide;

// When cards and page have their colours, before the words take theirs. Cards that end level with it do so again.
// Inside the caller's step.
HRESULT growCardsToWords(_Slide& slide);
