// The user's clipboard: shapes travel as a small presentation, beside a picture and their text for other programs.
#pragma once

#include "host/base/result.h"
#include "host/document/shaperange.h"
#include "host/document/slide.h"

class SlideBase;

namespace clipboard {

bool hasContent();
HRESULT copy(const ShapeRange& shapes);
HRESULT copy(const SlideRange& slides);
// Shapes, else a picture, else text as a text box. 1: there was nothing that fits.
HRESULT paste(SlideBase& page, ShapeRange* pasted);
// Slides after the one with this number. 1: the clipboard holds none.
HRESULT paste(_Presentation& presentation, int after, SlideRange* pasted);

} // namespace clipboard
