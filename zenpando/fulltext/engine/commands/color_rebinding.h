// Before a slide gets other colours: what was given the main colours of its deck by hand follows the theme from then
// on, so that the new colours reach it.
#pragma once

#include "host/base/result.h"

#include <QColor>

class KxFullBeautifyController;
class _Slide;

// Also on the slide's layout and master, each once in a job. Charts forget the colours of their series. Pictures stay.
// Large areas in a slate or the like follow the dark colour that the coming theme has for texts and grounds, if given,
// and so does what has the colour of such a band on the former slide. Cards on a coloured picture go on matching that.
HRESULT rebindSlideColors(KxFullBeautifyController& controller, _Slide& slide, const QColor& dark = {},
                          _Slide* former = nullptr);
