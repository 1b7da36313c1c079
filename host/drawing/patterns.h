// The preset patterns of two colours. Numbers count from 1 in the format's order.
#pragma once

#include <QImage>

namespace drawing
{

int patternCount();
int patternOfName(const char* name); // "pct5", "dkHorz" ...; 0 when unknown
const char* nameOfPattern(int pattern);

// One tile: 8 x 8 pixels.
QImage patternTile(int pattern, QRgb fore, QRgb back);

} // namespace drawing
