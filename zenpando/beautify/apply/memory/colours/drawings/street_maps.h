// Maps of streets, which are grey bars that cross each other.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

namespace colored
{

bool areStreets(const Thing& one, const Thing& other); // of which one crosses the other

// Blue and green areas between the streets, with their names: whatever these are, they are water and woods.
Things landOnMaps(const std::vector<Thing>& things, const Dress& dress);

} // namespace colored
