// Drawings in a few plain colours of which one would sink, such as the dark blue ring in a chain of bright ones. It
// gets lighter in its own hue, and the others stay. Black parts of a figure are seen by what is around them.
#pragma once

#include <QImage>

namespace theme_color
{

QImage withoutSunkInks(const QImage& drawing, QRgb ground); // null for other pictures, and where nothing sinks

} // namespace theme_color
