// The colours that a master or a layout gives, level by level, to the texts that follow it.
#pragma once

#include "host/base/result.h"
#include "host/drawing/color.h"

#include <functional>

class SlideBase;

// Of the master's text styles and of the placeholders. Each plain colour goes through the function, which answers the
// one that is to stand there; gradients and levels that say nothing stay.
HRESULT changeTextLevelColors(SlideBase& page, const std::function<drawing::Color(const drawing::Color&)>& change);
