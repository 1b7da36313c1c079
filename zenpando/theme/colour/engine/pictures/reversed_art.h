// Ornaments that were drawn for a white page: pale triangles and hatching, in greys and shades of one hue. On a dark
// page what was hardly seen would be hard white shards, and what was black would sink.
#pragma once

#include <QImage>

namespace theme_color
{

// Light is dark then, each in its own hue, and white is as dark as this ground. Null for other pictures.
QImage reversedArt(const QImage& picture, QRgb ground);

} // namespace theme_color
