// Logos that come from a page of another colour. On a dark page their dark inks become light, each in its own hue, and
// the ground on which they melted into a bar or page becomes clear. On a light page it is the other way round. Other
// inks stay as they are.
#pragma once

#include <QColor>

class Shape;

namespace theme_color
{

// Photos lose by it. What was drawn into a page is none, however finely.
enum class Shades { MayBePhoto, AreDrawn };

// False when parts of the logo would be lost. See takeFormerDrawingBack. White paper around it goes.
bool turnLogoLight(Shape& logo, QRgb formerGround, QRgb ground, Shades shades = Shades::MayBePhoto);
bool turnLogoDark(Shape& logo, QRgb formerGround, QRgb ground); // one that is see-through
bool clearGroundOfLogo(Shape& logo, QRgb ground);
bool meltsInto(const Shape& logo, QRgb ground);

// White or black is the end. In its own hue, no further than it needs for this contrast.
QRgb inkTowards(QRgb end, QRgb ink, QRgb ground, float wanted);

} // namespace theme_color
