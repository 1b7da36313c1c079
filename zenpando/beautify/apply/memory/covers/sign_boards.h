// A "?" or "!" stands on a diamond or disc that its layout has drawn, and would be small and alone without.
#pragma once

#include "host/base/result.h"

class _Slide;

HRESULT bringSignBoards(_Slide& former, _Slide& now); // inside the caller's step
