// An item that differs from the others in some way, in its title's length or in where the title is written, is still
// one when it stands where the next of the row has its place.
#pragma once

#include "zenpando/beautify/identify/model/diagram.h"

namespace identify::diagram
{

void takeMissedItems(Diagram& diagram, const ShapeList& all);

} // namespace identify::diagram
