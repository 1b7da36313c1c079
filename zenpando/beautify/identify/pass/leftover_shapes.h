// Shapes that are part of no series, but lie on a diagram, belong to it.
#pragma once

#include "zenpando/beautify/identify/model/diagram.h"

namespace identify::diagram
{

// Sections take out of the pool the texts inside them and the small shapes on their shapes.
void absorbFreeShapes(Diagram& diagram, ShapeList& pool);
// What has no text and lies in just one section goes to that; what else lies on the diagram becomes its own.
void attachFreeShapes(const ShapeList& all, Diagram& diagram);

} // namespace identify::diagram
