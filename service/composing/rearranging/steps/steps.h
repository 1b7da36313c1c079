// Steps that are joined, as on a timeline, get equal panels for their words and fill the free height.
#pragma once

#include "service/composing/tidying/drawing.h"

// False, and nothing has changed, where there are none or the page has no room for that.
bool laySteps(Drawing& drawing, Heights& heights);
