// White cards behind pictures that have white paper of their own: on another colour it would be a box around them.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

class _Slide;

namespace colored
{

Things cardsOfPictures(const std::vector<Thing>& things, _Slide& slide); // and the others like them

} // namespace colored
