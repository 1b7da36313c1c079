// The user's pictures that a feature of the service's answer arranges, once they stand on the template's slide.
#pragma once

#include "zenpando/beautify/apply/applystate.h"

// Collages and creative crops. A crop that fails leaves its picture as it is.
HRESULT arrangePlacedPictures(const ApplyState& state);
