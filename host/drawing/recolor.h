#pragma once

#include "host/drawing/blip.h"

namespace drawing
{

// Applies the changes of colour in their order.
void recolor(QImage& image, const Blip& blip, const Color::InterpretingDelegation& theme);

} // namespace drawing
