// Pictures of a few plain shapes that say something by their colours: a cloud of rounds, a flag, a sign on a blue disc.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include <vector>

class _Slide;

namespace colored
{

Things cloudsOf(const std::vector<Thing>& things, _Slide& slide);
// With names on its parts, and the sky above them. In a diagram a cloud stands beside equal boxes.
Things landscapeOf(const std::vector<Thing>& things, const Dress& dress, _Slide& slide);
// Long blue waves, with their names. In a deck that is dressed in blue they may be its ornament.
Things riversOf(const std::vector<Thing>& things, const Dress& dress, _Slide& slide);
Things flagsOf(const std::vector<Thing>& things, _Slide& slide);
// What must be worn or done, with the white things on it. In a deck that is itself dressed in blue it may be an icon.
Things orderingSignsOf(const std::vector<Thing>& things, const Dress& dress, _Slide& slide);

} // namespace colored
