// Carousels whose pictures move on side by side.
#pragma once

#include "zenpando/effects/flashpicture/frames/flashpictureframe.h"

// All effects of the carousel anew. They stand where the old ones stood.
HRESULT rebuildFrameAnimations(const Carousel& carousel, int times);
