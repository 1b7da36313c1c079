// What is drawn on a panel, without its ground. Lighter and darker tones of the ground, and all that can be seen
// through, go with the colour that the panel takes.
#pragma once

#include <QImage>

namespace theme_color
{

QImage artOnPanel(const QImage& picture, QRgb ground);

} // namespace theme_color
