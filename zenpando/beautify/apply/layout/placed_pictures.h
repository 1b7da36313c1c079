// The user's pictures and tables that a feature of the service's answer arranges, once they stand on the template's
// slide.
#pragma once

#include "zenpando/beautify/apply/applystate.h"

// Collages, carousels, creative crops, looks of tables. What fails leaves its picture or table as it is; but for
// collages.
HRESULT arrangePlacedObjects(const ApplyState& state);
