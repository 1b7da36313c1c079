// The animation of number diagrams: what shows a value grows, turns or fills up to it, its text counts, and what stands
// beside it moves along. The slide remembers that it has one. All edits stand inside the caller's step; effects that the
// user has given to other shapes stay.
#pragma once

#include "host/base/result.h"

class _Slide;

enum class NumberStart : int { OnClick = 1, Together = 2 }; // of one number after the other

bool getDynamicNumAnimFlag(_Slide& slide);
NumberStart getDynamicNumAnimSeqType(_Slide& slide); // on click while there is no animation

HRESULT applyDynamicNumAnimFlag(_Slide& slide, bool on);
HRESULT buildDynamicNumAnimation(_Slide& slide); // anew, for other values; the numbers start as before
HRESULT applyDynamicNumAnimSeqType(_Slide& slide, NumberStart start);
