// The one rule of how far a colour stands out from another, and how far it has to.
#pragma once

#include <QColor>

namespace drawing
{

// 1 not at all, 21 black on white. Both as the guidelines for accessible web content define them.
float relativeLuminance(QRgb rgb);
float contrast(QRgb one, QRgb other);
constexpr float readableContrast = 4.5f; // a text can be read from here on
constexpr float visibleContrast = 3;     // enough for large letters, shapes and lines
constexpr bool isLargeText(double points, bool isBold)
{
    return points >= (isBold ? 18 : 24);
}

// Of lightness and hue together, by equal steps for the eye: 0 the same, 1 black and white.
float difference(QRgb one, QRgb other);

QRgb blended(QRgb color, QRgb ground); // what is seen of a colour with transparency on an opaque ground

} // namespace drawing
