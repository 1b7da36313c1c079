// The sheets of a design, on which its words stand: a notepad, a card as large as the page. Under a dark look they turn
// dark, too, or the slide would stay light.
#pragma once

#include "host/base/result.h"

class SlideBase;

namespace drawing
{
class Fill;
}

HRESULT darkenSheets(SlideBase& page); // a slide, or a layout or master with art; inside the caller's step

// Panels and covering patches in the very colour of the page can't be seen, and have to follow it into a light look.
// To be called before the page's ground changes, for all that is drawn on it. White goes with any page.
HRESULT joinGround(SlideBase& page, const drawing::Fill& ground);
