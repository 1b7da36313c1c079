// Page numbers, footers, labels and logos stood at one place on all slides. Each slide finds room for its own in
// another look, and their owner would see them jump from slide to slide.
#pragma once

#include "host/base/result.h"

#include <vector>

struct SlideBeforeAndNow;

// Once all else stands, inside the caller's step. Only a slide that has something else there differs from the others.
HRESULT keepPlacesInDeck(const std::vector<SlideBeforeAndNow>& slides);
