// Drawings on the very colour of their page, from which their own ground couldn't be told. On another page it becomes
// clear, and where that has turned from dark to light or the other way round, their inks turn as well.
#pragma once

#include <QColor>
#include <QImage>

class Shape;

namespace theme_color
{

// Null is any colour. False when it had another ground, or parts of it would be lost. See takeFormerDrawingBack.
bool clearMeltedGround(Shape& drawing, const QRgb* formerGround, QRgb ground);

// Of one in black ink on ivory or a light grey, which is as glaring on a dark page as white. Its inks turn light.
bool clearPalePaper(Shape& drawing, QRgb ground);

// Of a photo or a drawing in colours, which stay as they are.
bool clearWhiteAround(Shape& drawing, QRgb ground);
bool clearWhiteAroundThing(Shape& picture, QRgb ground); // of one alone
bool clearWhiteFringe(Shape& picture, QRgb ground);      // where a program has made nothing but pure white clear
QImage cutOutOfWhite(Shape& picture); // though parts of it may sink in the page; null where its edge isn't sharp

} // namespace theme_color
