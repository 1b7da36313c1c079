// The user's clipboard: shapes travel as a small presentation, beside a picture and their text for other programs.
#pragma once

#include "host/base/result.h"
#include "host/document/shaperange.h"
#include "host/document/slide.h"

class SlideBase;

namespace text
{
class TextBody;
}

namespace clipboard {

enum Content { Nothing, Text, Objects, Slides };
Content content();

HRESULT copy(const ShapeRange& shapes);
HRESULT copy(const SlideRange& slides);
// Letters and lists keep the formats that they have of their own.
void copyText(const text::TextBody& body, int start, int length);
HRESULT pasteText(text::TextBody& body, int position);
// Shapes, else pictures, else text as a text box. 1: there was nothing that fits.
HRESULT paste(SlideBase& page, ShapeRange* pasted);
// After the current slide; they are selected then. 1: the clipboard holds none.
HRESULT pasteSlides(_Presentation& presentation);

} // namespace clipboard
