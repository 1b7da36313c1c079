// The plain ground that a picture was drawn on, and the picture without it.
#pragma once

#include "host/drawing/blip.h"

#include <QImage>

#include <optional>

class Shape;

namespace theme_color
{

constexpr int noise = 10; // between the channels of one colour, in files that lose details

// Its program made nothing but its white clear, as if the page were its paper.
bool hasClearedWhite(const drawing::Blip& picture);

QImage wholeImage(const drawing::PictureAtom& picture); // large enough if its file has lines and areas
QImage ofSeenPixels(const QImage& picture);             // with no more than can be seen, and as large in points
QImage pixelsOf(const Shape& picture);  // as large as can be seen; null for what has other colours than its file
QImage pixelsOfLogo(const Shape& logo); // drawn if its file has lines and areas
bool showPixels(Shape& picture, const QImage& turned); // see takeFormerDrawingBack

// Behind a picture before it was changed for another one, so that further ones are met as if they were the first.
void noteFirstGround(Shape& picture, QRgb ground);
std::optional<QRgb> takeFirstGround(Shape& picture); // which is forgotten

// Null when more than a few pixels of its rim have another one.
std::optional<QRgb> colorOfRim(const QImage& picture, double leastShare = 1);
// On which this part of it stands. Another drawing may run into its frame.
QRgb colorAround(const QImage& picture, const QRect& part);
// Specks and hairlines of a logo, without stronger ink beside them, would glare on a dark page. Pale areas stay whole.
enum class Pale { IsOpaque, IsThinInk };
QImage withoutColor(const QImage& picture, QRgb color, Pale pale = Pale::IsOpaque);
QImage thinInksOn(QRgb color, const QImage& picture); // they look alike there, and mix with any other ground
drawing::PictureAtomPtr pictureWithoutColorAround(const QImage& picture, QRgb color); // it stays where ink encloses it
QImage on(QRgb ground, const QImage& inks);
QImage onWhite(const QImage& inks);

} // namespace theme_color
