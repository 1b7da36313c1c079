// Texts that have the face of their theme, but written by hand: they would stay in it beside all that change.
#pragma once

#include "host/base/result.h"

#include <vector>

class _Slide;

// Before the theme of these slides gets other faces, inside the caller's step. Where most is written by hand, the faces
// stay as they are, one beside the other.
HRESULT nameWrittenFaces(const std::vector<_Slide*>& slides);
