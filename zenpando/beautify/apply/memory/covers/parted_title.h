// Some write a whole cover into its title: below an empty line follow names, a place and a date in smaller letters. A
// look has a place for each, and would squeeze all of it into the one for a title.
#pragma once

#include "host/base/result.h"

class _Slide;

// Inside the caller's step: the smaller lines go below the title. S_FALSE where it has none.
HRESULT partTitle(_Slide& former, _Slide& now);
