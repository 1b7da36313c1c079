// A phone, a badge or a round photo that was saved in a box of its page's colour.
#pragma once

#include <QImage>

namespace theme_color
{

// Null unless the colour of its rim ends sharply all around one whole thing: a night sky or a shadow doesn't.
QImage withoutSurroundings(const QImage& picture, QRgb colorOfRim);

// A picture in a box: null unless that is all there is within the white.
QImage withoutWhiteMargin(const QImage& picture);

// Equal ones on two sides, with which a program made it fit. Even a pale sky ends there. Null where there are none.
QImage withoutWhiteBands(const QImage& picture);

// As a figure or a chart has it, and a picture that fills its frame has not.
bool isFigureOnWhite(const QImage& drawing);

// What has its colour within what is drawn stays. Null where there is little around it, or where it ends softly.
QImage withoutPaperAround(const QImage& drawing, QRgb paper);
QImage withoutWhiteAround(const QImage& drawing);
QImage withoutWhiteInLetters(const QImage& figure); // that was cut out; null where it has none
QImage withoutWhiteFringe(const QImage& picture);   // however the rest ends

} // namespace theme_color
