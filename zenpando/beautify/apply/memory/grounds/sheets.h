// The sheets of a design, on which its words stand: a notepad, a card as large as the page. Under a dark look they turn
// dark, too, or the slide would stay light.
#pragma once

#include "host/base/result.h"

class SlideBase;

HRESULT darkenSheets(SlideBase& page); // a slide, or a layout or master with art; inside the caller's step
