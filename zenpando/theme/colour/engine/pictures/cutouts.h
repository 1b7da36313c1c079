#pragma once

#include "zenpando/theme/colour/engine/pictures/pixel_masks.h"

#include <QImage>

namespace theme_color
{

// White from the rim on, and light grey that is reached from it without a sharp edge. In ARGB32.
Mask softSurroundingsOf(const QImage& picture);

// It was photographed or drawn there. Neither words nor logos, nor what ends softly.
bool isThingOnWhite(const QImage& picture);

// Of a bust, or half a car, on white: cut out of it, it would look broken off where the picture ends.
bool isCroppedPhoto(const QImage& picture);

// A bar along a whole edge, as at the head of a program's window: its white ends where the bar does.
bool hasBarAtEdge(const QImage& picture);

} // namespace theme_color
