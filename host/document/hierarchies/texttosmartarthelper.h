// Makes a hierarchy of the levels of a text: boxes of their own, which connectors join, in one group.
#pragma once

#include "host/base/result.h"

class Shape;

namespace texttosmartarthelper
{

// The key names one of the forms in the folder "quarxart". The group stands where the text stood, in place of it, with
// its words, their look and their links. E_FAIL, and nothing changes, for another key, for a shape without words, and
// where letters would be smaller than 10 points.
HRESULT textToSmartArtByShape(Shape& shape, int key);

} // namespace texttosmartarthelper
