// Carousels whose pictures lie over each other.
#pragma once

#include "zenpando/effects/flashpicture/frames/flashpictureframe.h"

HRESULT setStackRepeatTimes(const Carousel& carousel, int times);
