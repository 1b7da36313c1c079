// The white within an O or a Q of a name, once the white around it is clear.
#pragma once

#include "zenpando/theme/colour/engine/pictures/pixel_masks.h"

#include <QImage>

namespace theme_color
{

// Of parts in one ink, with strokes as thin as those of letters and not much more white than ink. Others have white of
// their own, as a coat or the sign on a badge.
Mask whiteWithinLetters(const QImage& figure); // cut out of white; in ARGB32

} // namespace theme_color
