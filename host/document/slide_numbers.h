// The numbers that slides show, which need not begin with 1.
#pragma once

#include "host/base/result.h"

class _Presentation;
class _Slide;

int shownNumber(const _Slide& slide); // 0 once the slide is gone
HRESULT setFirstNumber(_Presentation& presentation, int number);
