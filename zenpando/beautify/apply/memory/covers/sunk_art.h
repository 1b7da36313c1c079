// A sun that a look has drawn at the foot of a cover.
#pragma once

#include "zenpando/beautify/apply/memory/words/regained_sizes.h"

// It sinks a little where many lines need its room to be as large as they were, or to stand in groups as they did.
// Inside the caller's step. Says whether it did.
bool sinkArtBelowWords(const TextSizes& sizes, _Slide& former, _Slide& now);
