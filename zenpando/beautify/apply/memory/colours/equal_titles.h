// The titles of a deck have one colour. Each slide alone would take the one that suits its own things.
#pragma once

#include "host/base/result.h"

#include <vector>

struct SlideInLook;

// Those that were alike before are so again: in the colour that most of them have now, where it can be read. Inside the
// caller's step; S_FALSE where there is none to change.
HRESULT keepTitlesAlike(const std::vector<SlideInLook>& slides);
