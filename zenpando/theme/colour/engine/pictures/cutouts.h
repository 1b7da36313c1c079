#pragma once

#include "zenpando/theme/colour/engine/pictures/pixel_masks.h"

#include <QImage>

namespace theme_color
{

// White from the rim on, and light grey that is reached from it without a sharp edge. In ARGB32.
Mask softSurroundingsOf(const QImage& picture);

// A thing that was photographed or drawn on white, with a white line around it in place of its ground and the soft
// shadow there: on a dark page even its dark edges are seen. Null for words, for logos and for what ends softly.
QImage cutOutOfWhite(const QImage& picture);

} // namespace theme_color
