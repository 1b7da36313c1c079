// Photos of a cover or an end. Its new look has a place for one, in proportions of its own.
#pragma once

#include "host/base/result.h"

class _Slide;

// Inside the caller's step: what would be cut off, or come to light, is as before, within the new place.
HRESULT regainCrops(_Slide& former, _Slide& now);
