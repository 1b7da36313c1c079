// The disc or card that a layout has drawn under its logo belongs to it.
#pragma once

#include "zenpando/document/pictures/drawn_logos.h"

class _Slide;

// Both as one picture. Without one where the logo stands on the page itself, on a band or a panel.
BEAUTIFYDOCUMENT::PaintedLogo paintWithBoard(drawing::AbstractShape& logo, _Slide& slide);
