// How much of a page pictures and colours take.
#pragma once

#include "host/drawing/pictureatom.h"

#include <QImage>

class Shape;
class _Slide;

namespace drawing
{
class AbstractShape;
class Fill;
} // namespace drawing

namespace page_shares
{

constexpr QSize smallPage(32, 18); // in which shares of colours are told

drawing::PictureAtomPtr
pictureOf(const drawing::AbstractShape& shape); // or of its fill, in the colours that it had first
drawing::PictureAtomPtr groundPictureOf(_Slide& slide);
bool hasPageOfItsOwn(_Slide& slide); // a picture that no layout or master has

// A ground of paper, cloth or a gradient is none, nor is an ornament that can be seen through.
bool isPhoto(const drawing::PictureAtom& picture);
bool isPhotoOrDrawing(const drawing::PictureAtom& picture);    // on white paper, which clear ink was made for
bool isTexture(const drawing::Fill& fill, const QSizeF& room); // of a picture that is there again and again
double shareOfPage(Shape& shape);                              // as far as it is seen

double shareOf(const QImage& seen, bool (*isMeant)(QRgb pixel));
bool isLight(QRgb pixel);
bool isDark(QRgb pixel);
bool isMostlyDark(const QImage& seen);
double brightnessOf(_Slide& slide); // of most of it, of 255

struct ColorShare {
    QRgb color;
    double share; // of the picture
};
ColorShare mostFrequent(const QImage& art, int darkest = 0); // of 255

// What is to be seen on the page, in pixels.
struct Ornaments {
    int edges = 0; // gradients have none
    int area = 0;  // unlike most of the page
};
Ornaments ornamentsOn(_Slide& slide, bool countsOwnShapes);
// Its bands, cards or backdrop have gone, and the new look has next to nothing for them.
bool areOrnamentsLost(const Ornaments& before, const Ornaments& present);

} // namespace page_shares
