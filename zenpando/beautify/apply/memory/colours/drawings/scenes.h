// A map, a pitch, the plan of a room: things stand here and there on a ground of their own, as on a picture, or white
// lines run all across it. Such a drawing keeps all its colours, whatever page comes around it. Cards and icons on a
// panel stand in rows and columns.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include <vector>

namespace colored
{

// The ground comes first, then all that is on it, and the samples of a key beside it.
std::vector<Things> scenesAmong(const std::vector<Thing>& things, const Dress& dress, const QSizeF& page);

// The blade that goes on from a wooden handle, which keeps its colour. What bears words is a card.
Things greysBeside(const Things& kept, const std::vector<Thing>& content, const std::vector<Thing>& things);

} // namespace colored
