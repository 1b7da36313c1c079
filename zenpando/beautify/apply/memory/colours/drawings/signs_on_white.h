// White plates with a red edge and something black on them, as signs of danger are, and the white label on which such a
// sign stands.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

namespace colored
{

Things signsOnWhite(const std::vector<Thing>& things, const Dress& dress, const QSizeF& page); // with all on them

} // namespace colored
