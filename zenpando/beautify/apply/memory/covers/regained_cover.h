#pragma once

#include "host/base/result.h"

class _Slide;

// The few words of a cover or an end have their sizes, lines and gaps again, and what stands beside them its place, as
// far as the new look has room. Inside the caller's step.
HRESULT regainCover(_Slide& former, _Slide& now);
