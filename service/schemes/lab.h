// Colours by how they look: equal steps look equally large.
#pragma once

#include <QColor>

struct Lab {
    double lightness = 0; // 0 to 100
    double a = 0;         // green to red
    double b = 0;         // blue to yellow

    static Lab of(const QColor& color);
    static Lab polar(double lightness, double chroma, double hue); // in degrees: 40 red, 90 yellow, 150 green, 280 blue

    double chroma() const;
    double hue() const; // 0 to 360
    double distanceTo(const Lab& other) const;
    QColor color() const; // the nearest of the same hue and lightness that screens have
};
