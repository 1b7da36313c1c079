#pragma once

#include <QColor>

class Shape;

namespace theme_color
{

// The black tyres of a red bicycle, or the handle of a pan: parts of a drawing in colours that a dark page swallows get
// lighter inks. A dark outline stays, and so does what lies within other parts.
QImage withSunkPartsLight(const QImage& drawing, QRgb formerGround, QRgb ground);
void lightenSunkParts(Shape& drawing, QRgb formerGround, QRgb ground);

} // namespace theme_color
