// A band across a slide with a logo on it: without the band, the logo would float between the title and the text.
#pragma once

#include "host/base/result.h"

class Shape;
class _Slide;

const Shape* bandUnder(const Shape& logo); // on the same page; null for none
bool bearsLogoAlone(const Shape& band);    // and no words

// A look that has no band there, or an agenda that is laid out anew: the logo goes in line with the title, unless it is
// at the edge of the page. Inside the caller's step.
void levelLogosWithoutBands(_Slide& former, _Slide& now);

// Under white logos, where the colour of a look is too light for them. They would get a dark sheet there. Inside the
// caller's step.
HRESULT darkenBandsOfLogos(_Slide& slide);
