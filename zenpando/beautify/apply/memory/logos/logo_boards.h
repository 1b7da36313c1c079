// The disc or card that is drawn under a logo belongs to it, and so does what the logo hangs on.
#pragma once

#include "zenpando/document/pictures/drawn_logos.h"

#include <vector>

class Shape;
class _Slide;

std::vector<const Shape*> logosOnBoard(const Shape& board); // none for any other shape

// All as one picture. Without one where the logo stands on the page itself, on a band or a panel.
BEAUTIFYDOCUMENT::PaintedLogo paintWithBoard(drawing::AbstractShape& logo, _Slide& slide);

// The cap of a lamp is no logo by itself.
bool belongsToPicture(const BEAUTIFYDOCUMENT::DrawnLogo& drawn, SlideBase& page);
