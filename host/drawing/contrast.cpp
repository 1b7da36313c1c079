/*
 * Measures how far two colours stand apart, by luminance ratio or by perceived distance, and mixes
 * a transparent colour with its ground. Both measures first turn channel values into shares of
 * light through one shared table, and both ignore alpha, so a transparent colour has to go through
 * blended first.
 */
#include "host/drawing/contrast.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace drawing
{

// Of the light that a screen gives for each value of a channel.
static const std::array<double, 256>& linearShares()
{
    // Built once, at the first call, to spare a pow for each channel later.
    static const std::array<double, 256> shares = [] {
        std::array<double, 256> values{};
        for (size_t i = 0; i < values.size(); ++i) {
            const double share = double(i) / 255;
            values[i] = share < 0.03928 ? share / 12.92 : std::pow((share + 0.055) / 1.055, 2.4);
        }
        return values;
    }();
    return shares;
}

float relativeLuminance(QRgb rgb)
{
    const std::array<double, 256>& linear = linearShares();
    return float(0.2126 * linear[size_t(qRed(rgb))] + 0.7152 * linear[size_t(qGreen(rgb))] +
                 0.0722 * linear[size_t(qBlue(rgb))]);
}

float contrast(QRgb one, QRgb other)
{
    constexpr float flare = 0.05f;
    // The flare keeps the divisor above zero: white on black gives 1.05 / 0.05 = 21.
    const float ratio = (relativeLuminance(one) + flare) / (relativeLuminance(other) + flare);
    return std::max(ratio, 1 / ratio);
}

float difference(QRgb one, QRgb other)
{
    const auto seen = [](QRgb rgb) { // lightness, green to red, blue to yellow
        const std::array<double, 256>& linear = linearShares();
        const double r = linear[size_t(qRed(rgb))], g = linear[size_t(qGreen(rgb))], b = linear[size_t(qBlue(rgb))];
        // Each row of weights sums to 1, so white gives lightness 1 and no hue, and greys differ
        // in lightness alone.
        const double l = std::cbrt(0.41222 * r + 0.53633 * g + 0.05145 * b);
        const double m = std::cbrt(0.21190 * r + 0.68070 * g + 0.10740 * b);
        const double s = std::cbrt(0.08830 * r + 0.28172 * g + 0.62998 * b);
        return std::array{0.21045 * l + 0.79362 * m - 0.00407 * s, 1.97800 * l - 2.42859 * m + 0.45059 * s,
                          0.02590 * l + 0.78277 * m - 0.80867 * s};
    };
    const auto a = seen(one), b = seen(other);
    return float(std::hypot(a[0] - b[0], a[1] - b[1], a[2] - b[2]));
}

QRgb blended(QRgb color, QRgb ground)
{
    const int share = qAlpha(color);
    // Adding 127 rounds to the nearest value instead of down.
    const auto mixed = [share](int above, int below) { return (above * share + below * (255 - share) + 127) / 255; };
    return qRgb(mixed(qRed(color), qRed(ground)), mixed(qGreen(color), qGreen(ground)),
                mixed(qBlue(color), qBlue(ground)));
}

} // namespace drawing
