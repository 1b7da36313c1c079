// Covers and ends that keep their own arrangement often have their title in a plain box. It takes the letters and the
// colour that titles have in the new look, where it had those of the former titles.
#pragma once

#include "host/base/result.h"

#include <vector>

struct SlideInLook;

// Inside the caller's step; S_FALSE where there is none to change.
HRESULT dressTitlesInBoxes(const std::vector<SlideInLook>& slides);
