// Slides that state a ground and colours of their own, though these are what they have anyway: they may have come from
// another deck that looked the same.
#pragma once

#include "host/base/result.h"

#include <vector>

class _Slide;

// Before a design comes, with which it would stay alone. Inside the caller's step; S_FALSE where the slide states
// something else, or nothing.
HRESULT dropStatedGround(_Slide& slide);

// Light pictures that several slides have for grounds of their own are the look of their deck, not of a slide. Once
// others have taken a dark design, it would have two. Inside the caller's step.
HRESULT dropLightGroundsInTheDark(const std::vector<_Slide*>& slides);
