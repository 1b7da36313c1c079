// Works out the arrangements of a diagram: its own progression continued, grids, two staggered rows; or, where
// decorations hold the items in their places, only fewer of them. It needs no document.
#pragma once

#include "zenpando/beautify/identify/model/diagram.h"
#include "zenpando/beautify/identify/schemes/scheme.h"

namespace identify::layout
{

// Appends those for one count of items that fit into the region and can still be read, each form once, the largest
// first. The rectangles of the sections must be those around their whole shapes. False when there is none.
bool generate(const diagram::Diagram& diagram, size_t itemCount, const QRectF& region, Schemes& schemes);

Points sectionCorners(const diagram::Diagram& diagram);

} // namespace identify::layout
