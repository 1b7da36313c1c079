// Titles that somebody has moved by blank lines around their words.
#pragma once

#include "service/package/slidefile.h"

// Where they have made the letters shrink, these lines go. False when there are none.
bool dropBlankLinesOfTitle(const SlideFile& slide);
