// Tables whose cells are the darker the higher their numbers are, in shades of one colour. With other shades, some of
// them would say what others said, and a key below the table would lie.
#pragma once

#include "zenpando/beautify/apply/memory/colours/kept_looks.h"

#include <vector>

namespace colored
{

// Their cells and the samples of their keys, as they are seen. White ones turn with the page.
KeptLooks heatMapsAmong(const std::vector<Thing>& things, const drawing::SchemeColorInterpreter& theme);

} // namespace colored
