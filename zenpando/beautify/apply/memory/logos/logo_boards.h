// The disc or card that a layout has drawn under its logo belongs to it, and so does what the logo hangs on.
#pragma once

#include "zenpando/document/pictures/drawn_logos.h"

class _Slide;

// All as one picture. Without one where the logo stands on the page itself, on a band or a panel.
BEAUTIFYDOCUMENT::PaintedLogo paintWithBoard(drawing::AbstractShape& logo, _Slide& slide);

// The cap of a lamp is no logo by itself.
bool belongsToPicture(const BEAUTIFYDOCUMENT::DrawnLogo& drawn, SlideBase& page);
