// What belongs together when a diagram is animated: the shapes of each of its items.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/base/result.h"

#include <vector>

// One list for each item, by the diagrams' order among the shapes and the items' numbers. Shapes that are no part of an
// item are left out.
std::vector<BEAUTIFYDOCUMENT::DrawingShapes> shapesByItems(const BEAUTIFYDOCUMENT::DrawingShapes& shapes);

// Each item as one shape: those with several become groups. Inside the caller's step. E_FAIL when one can't.
HRESULT groupItems(const std::vector<BEAUTIFYDOCUMENT::DrawingShapes>& items, BEAUTIFYDOCUMENT::DrawingShapes* groups);
