// A style on a text box, from the shapes of its file to the result. The box stays the shape that it is: a title remains
// the slide's title, with its effects and links.
#pragma once

#include "zenpando/textbox/styles/item_marks.h"

struct StyleRequest {
    QString templateId;
    QString guid; // new for each apply
    TextboxKind kind = TextboxKind::None;
    BeautifyTextRanges ranges;   // what was read in the text as it is now
    double fontSize = 0;         // points; 0: the box's own
    QString translation;         // for styles with a second line
    std::vector<IconFile> icons; // for styles with icons, one for each item
};

// Stands inside the caller's step. E_FAIL for a file that is no style, and when the icons don't go with the items.
HRESULT applyTemplateSlide(Shape& box, SlideBase& styleSlide, const StyleRequest& request);
