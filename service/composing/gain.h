// How much larger a slide shows what was there already: its letters and its pictures.
#pragma once

#include "service/reading/slidecontent.h"

// A logarithm: on the average, without the headline's.
double growthOfLetters(const SlideContent& before, const SlideContent& after);

// With that of each picture that is still there.
double gainOf(const SlideContent& before, const SlideContent& after);

// The longest text stood beside the largest picture, and now stands at its other side.
bool changesSides(const SlideContent& before, const SlideContent& after);
