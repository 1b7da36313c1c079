// Before a slide gets other colours: what was given the main colours of its deck by hand follows the theme from then
// on, so that the new colours reach it.
#pragma once

class KxFullBeautifyController;
class _Slide;

// Also on the slide's layout and master, each once in a job. Charts forget the colours of their series. Pictures stay.
void rebindSlideColors(KxFullBeautifyController& controller, _Slide& slide);
