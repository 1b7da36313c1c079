// Covers and ends with a large photo, and a few words on the bare page beside it.
#pragma once

#include "host/base/result.h"

class _Slide;

bool hasWordsBesidePhoto(_Slide& slide);

// The strip is all that such a page can show of a light look: it takes a strong colour from it. Inside the caller's
// step.
HRESULT colorStrip(_Slide& slide);

// The same once the slide has taken the look, where its photo hides all art of a white page.
HRESULT colorBareStrip(_Slide& slide);
