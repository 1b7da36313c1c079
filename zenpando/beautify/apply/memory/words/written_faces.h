// Texts that have the face of their theme, but written by hand: they would stay in it beside all that change.
#pragma once

#include "host/base/result.h"

#include <vector>

class _Slide;
struct SlideInLook;

// Before the theme of these slides gets other faces, inside the caller's step. Where most is written by hand, the faces
// stay as they are, one beside the other.
HRESULT nameWrittenFaces(const std::vector<_Slide*>& slides);

// Once a deck has another look, inside the caller's step. Signs of Chinese and the like follow it where they were in
// the face that headlines or texts of the deck usually had; those in another one go on standing out.
HRESULT followLookInUsualFaces(const std::vector<SlideInLook>& slides);
