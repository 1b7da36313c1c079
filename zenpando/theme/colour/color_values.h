// What all tools of this room say about single colours.
#pragma once

#include "host/drawing/fill.h"

#include <array>

namespace theme_color
{

enum ThemeIndex : int {
    NoThemeColor = 0,
    Dark1,
    Light1,
    Dark2,
    Light2,
    Accent1,
    Accent2,
    Accent3,
    Accent4,
    Accent5,
    Accent6,
    Link,
    FollowedLink,
    Text1,
    Background1,
    Text2,
    Background2
};

constexpr bool isThemeIndex(int index)
{
    return index >= Dark1 && index <= Background2;
}

constexpr bool isAccent(int index)
{
    return index >= Accent1 && index <= Accent6;
}

constexpr bool isNearlyZero(double value)
{
    return value >= -0.00001 && value <= 0.00001;
}

int themeIndexOf(const drawing::Color& color);
// Transparency and all other changes of the colour stay. So does all of it when the index is no theme colour.
drawing::Color withThemeIndex(const drawing::Color& color, int index, double brightness);

// The five lighter and darker ones that a palette offers for a colour, from the lightest.
const std::array<float, 5>& shadeBrightnessTable(QRgb rgb);

QVector<drawing::GradientStop> sortedStops(const drawing::Fill& fill); // by position

} // namespace theme_color
