// Boards for chess and other games: many equal fields in two colours by turns.
#pragma once

#include "zenpando/beautify/apply/memory/colours/kept_looks.h"

#include <vector>

namespace colored
{

// As they are seen, with the pieces, marks and arrows on them, which are read against these fields.
KeptLooks boardsAmong(const std::vector<Thing>& things, const drawing::SchemeColorInterpreter& theme);

} // namespace colored
