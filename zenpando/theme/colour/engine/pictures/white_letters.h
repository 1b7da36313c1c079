#pragma once

#include <QImage>

namespace theme_color
{

// White letters on the buttons and boxes of a drawing, which would become holes in them when its white turns clear.
// They stay white where they are read better so.
void keepWhiteLetters(const QImage& drawing, QImage& turned, QRgb ground); // on white; as large

} // namespace theme_color
