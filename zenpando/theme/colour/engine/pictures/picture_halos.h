// A white glow around what is painted of a picture, for a dark ground in which its outline sinks. Where most of the
// picture is solid it looks better than paper behind all of it; thin lines and letters would drown in it.
#pragma once

#include <QImage>

class Shape;

namespace theme_color
{

bool suitsHalo(const Shape& picture, const QImage& pixels); // that it has, or would have; in ARGB32
bool isOutlineSeen(const QImage& thing, QRgb ground);       // nearly all around, without a halo
bool isBoxInShadow(const QImage& picture);                  // as a window on a screen, which is seen by what it shows
void layHalo(Shape& picture);
bool hasHalo(Shape& picture); // a glow that somebody else gave it is none
void takeHaloAway(Shape& picture);

} // namespace theme_color
