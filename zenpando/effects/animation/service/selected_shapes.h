// What is selected in the active window, as animations ask for it.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/base/result.h"

HRESULT selectedDrawingShapes(BEAUTIFYDOCUMENT::DrawingShapes* out); // top-level ones, in the order of the selection
bool hasSelectedShapes();
bool canAnimateSelection(); // there is one, and all of it can be animated
