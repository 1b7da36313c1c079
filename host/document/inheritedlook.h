// Lets a placeholder look again as its layout says.
#pragma once

#include "host/base/result.h"

class Shape;

// Its own fill, line, effects, text frame and the formats of its text go. What the words mean stays: levels, links,
// raised and lowered letters, emphasis of single words; and so does its frame. E_FAIL for other shapes.
HRESULT dropOwnLook(Shape& placeholder);
