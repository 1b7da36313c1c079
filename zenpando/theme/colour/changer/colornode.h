// A theme colour or one of the five shades that a palette offers for it. A colour keeps its place in the palette from
// one scheme to the next, also where the new one is so much lighter or darker that its shades are made otherwise.
#pragma once

#include <QColor>
#include <QVector>

#include <optional>

namespace theme_color
{

struct ColorNode {
    QRgb base = 0;
    int themeIndex = 0;  // 1 to 12
    int shadeNumber = 0; // 0 the colour itself, else 1 to 5

    float brightness() const;
    QColor color() const;
    ColorNode shade(int number) const { return {base, themeIndex, number}; }
    ColorNode nearestShade(float brightness) const;
    std::optional<ColorNode> neighbourShade(bool darker) const;
};

// Text 1 to background 2 stand for the scheme's first four colours. None for what is no theme colour.
std::optional<ColorNode> colorNodeOf(const QVector<QColor>& scheme, int index);

} // namespace theme_color
