// Slides that state a ground and colours of their own, though these are what they have anyway: they may have come from
// another deck that looked the same.
#pragma once

#include "host/base/result.h"

class _Slide;

// Before a design comes, with which it would stay alone. Inside the caller's step; S_FALSE where the slide states
// something else, or nothing.
HRESULT dropStatedGround(_Slide& slide);
