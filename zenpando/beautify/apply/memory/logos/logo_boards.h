// The disc or card that is drawn under a logo belongs to it, and so does what the logo hangs on.
#pragma once

#include "zenpando/document/pictures/drawn_logos.h"

class Shape;
class _Slide;

const Shape* logoOnBoard(const Shape& board); // null for any other shape

// All as one picture. Without one where the logo stands on the page itself, on a band or a panel.
BEAUTIFYDOCUMENT::PaintedLogo paintWithBoard(drawing::AbstractShape& logo, _Slide& slide);

// The cap of a lamp is no logo by itself.
bool belongsToPicture(const BEAUTIFYDOCUMENT::DrawnLogo& drawn, SlideBase& page);
