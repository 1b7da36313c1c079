// Whether colours stand out from each other, judged by how light they are.
#pragma once

#include <QColor>

#include <functional>
#include <optional>

namespace BEAUTIFYDOCUMENT
{

float colorLuminance(const QColor& color); // 0 black to 255 white
bool isDarkColor(const QColor& color);
bool takesLightWords(QRgb ground); // white ones are clearer on it than black ones
bool isNearlySameColor(const QColor& a, const QColor& b);
bool isTextColorTooClose(const QColor& text, const QColor& background); // too little contrast to be read

// Of 255, between channels.
int chromaOf(QRgb color);
int weakestChannel(QRgb color);              // what is nearly white has none that is weak
bool isColored(QRgb color);                  // no grey, nor nearly so
int differenceBetween(QRgb one, QRgb other); // where it is largest

// The brightness that makes a strong colour about as pale as this one; 0 when it isn't pale.
double tintLike(const QColor& pale);

// For a strong yellow on a light ground: its own darker shades are a dull olive, those of amber still shine. The
// lightest that is clear there.
std::optional<QRgb> amberFor(QRgb yellow, const std::function<bool(QRgb)>& isClear);
// On the way to that, and not darker than it must be.
std::optional<QRgb> nearestAmber(QRgb yellow, const std::function<bool(QRgb)>& isClear);

QColor blendOverBackground(float transparency, const QColor& color, const QColor& background); // opaque

// Of the automation side's 0x00BBGGRR.
QColor colorFromRgbValue(int value);
QString colorNameFromRgbValue(int value); // "#rrggbb"

} // namespace BEAUTIFYDOCUMENT
