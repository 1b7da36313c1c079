// What stands below what, which tells what belongs together.
#pragma once

#include "service/composing/changes/harm.h"

// The ids of texts that stood in the middle below a box, as its label, and no longer do; of those below which a picture
// stood that now stands above them; and of marks that left their place on a picture.
QSet<int> textsLeft(const LaidOutSlide& before, const LaidOutSlide& after);

// A line right below the headline, which goes on with it, no longer does. `headline`: the id of its shape.
bool tearsHeadline(const PaintedLines& before, const PaintedLines& after, int headline);
