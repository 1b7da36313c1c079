// How much larger a slide shows what was there already: its letters and its pictures.
#pragma once

#include "service/reading/slidecontent.h"

// How much larger letters are on the average, as a logarithm. The headline doesn't count.
double growthOfLetters(const SlideContent& before, const SlideContent& after);

// The same, with the growth of each picture that is still there.
double gainOf(const SlideContent& before, const SlideContent& after);

// The longest text stood beside the largest picture, and now stands at its other side.
bool changesSides(const SlideContent& before, const SlideContent& after);
bool leavesSide(const SlideContent& before, const SlideContent& after); // it stands above the picture, or below it
