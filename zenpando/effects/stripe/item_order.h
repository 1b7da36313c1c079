// The order in which items come that a person has picked: as they are read.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

// From left to right or from the top down where they stand in line, else outwards from their middle and around it.
void orderItemGroups(std::vector<BEAUTIFYDOCUMENT::DrawingShapes>& items);
