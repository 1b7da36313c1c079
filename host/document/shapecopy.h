// Copies of shapes, between any two pages of any presentations.
#pragma once

#include "host/document/shaperange.h"

#include <vector>

// The sources stand in paint order; so do the copies, above everything on the page. Inside the caller's edit.
std::vector<Shape*> copyShapes(const std::vector<Shape*>& sources, SlideBase& page, ShapeRange::Look look);
