// From hue, saturation and lightness back to red, green and blue. Cheap enough for every pixel of a picture.
#pragma once

#include <algorithm>

constexpr float thirdOfCircle = 1.0F / 3;

// One channel; t is the hue, moved by a third of the circle for red and blue.
inline float hueToChannel(float p, float q, float t)
{
    if (t < 0)
        t += 1;
    if (t > 1)
        t -= 1;
    if (6 * t < 1)
        return p + (q - p) * 6 * t;
    if (2 * t < 1)
        return q;
    return 3 * t < 2 ? p + (q - p) * (2.0F / 3 - t) * 6 : p;
}

struct RgbChannels {
    int red = 0;
    int green = 0;
    int blue = 0;
};

// The hue runs from 0 to 1 around the circle; the others are kept between 0 and 1.
inline RgbChannels rgbOfHsl(float hue, double saturation, double lightness)
{
    saturation = std::clamp(saturation, 0.0, 1.0);
    lightness = std::clamp(lightness, 0.0, 1.0);
    if (saturation <= 0) {
        const int grey = int(lightness * 255);
        return {grey, grey, grey};
    }
    if (hue < 0)
        hue += 1;
    if (hue > 1)
        hue -= 1;
    const auto q = float(lightness < 0.5 ? lightness * (1 + saturation)
                                         : lightness + saturation - lightness * saturation);
    const auto p = float(2 * lightness - q);
    return {int(hueToChannel(p, q, hue + thirdOfCircle) * 255), int(hueToChannel(p, q, hue) * 255),
            int(hueToChannel(p, q, hue - thirdOfCircle) * 255)};
}
