#include "service/schemes/lab.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace
{

using Triple = std::array<double, 3>;

constexpr Triple white{0.95047, 1, 1.08883};
constexpr double bend = 6.0 / 29;
constexpr double radian = std::numbers::pi / 180;

double linear(double part)
{
    return part <= 0.04045 ? part / 12.92 : std::pow((part + 0.055) / 1.055, 2.4);
}

double encoded(double part)
{
    return part <= 0.0031308 ? part * 12.92 : 1.055 * std::pow(part, 1 / 2.4) - 0.055;
}

double root(double value)
{
    return value > bend * bend * bend ? std::cbrt(value) : value / (3 * bend * bend) + 4.0 / 29;
}

double cube(double value)
{
    return value > bend ? value * value * value : 3 * bend * bend * (value - 4.0 / 29);
}

Triple linearRgb(const Lab& lab)
{
    const double y = (lab.lightness + 16) / 116;
    const double X = white[0] * cube(y + lab.a / 500), Y = cube(y), Z = white[2] * cube(y - lab.b / 200);
    return {3.2404542 * X - 1.5371385 * Y - 0.4985314 * Z, -0.9692660 * X + 1.8760108 * Y + 0.0415560 * Z,
            0.0556434 * X - 0.2040259 * Y + 1.0572252 * Z};
}

bool isOnScreens(const Triple& rgb)
{
    return std::ranges::all_of(rgb, [](double part) { return part > -0.0005 && part < 1.0005; });
}

} // namespace

Lab Lab::of(const QColor& color)
{
    const double r = linear(color.redF()), g = linear(color.greenF()), b = linear(color.blueF());
    const double x = root((0.4124564 * r + 0.3575761 * g + 0.1804375 * b) / white[0]);
    const double y = root(0.2126729 * r + 0.7151522 * g + 0.0721750 * b);
    const double z = root((0.0193339 * r + 0.1191920 * g + 0.9503041 * b) / white[2]);
    return {116 * y - 16, 500 * (x - y), 200 * (y - z)};
}

Lab Lab::polar(double lightness, double chroma, double hue)
{
    return {lightness, chroma * std::cos(hue * radian), chroma * std::sin(hue * radian)};
}

double Lab::chroma() const
{
    return std::hypot(a, b);
}

double Lab::hue() const
{
    const double degrees = std::atan2(b, a) / radian;
    return degrees < 0 ? degrees + 360 : degrees;
}

double Lab::distanceTo(const Lab& other) const
{
    return std::hypot(lightness - other.lightness, a - other.a, b - other.b);
}

QColor Lab::color() const
{
    double least = 0, most = 1; // shares of the chroma
    while (!isOnScreens(linearRgb({lightness, a * most, b * most})) && most - least > 0.004) {
        const double middle = (least + most) / 2;
        (isOnScreens(linearRgb({lightness, a * middle, b * middle})) ? least : most) = middle;
        if (most - least <= 0.004)
            most = least;
    }
    const Triple rgb = linearRgb({lightness, a * most, b * most});
    const auto part = [&rgb](int at) { return int(std::lround(255 * encoded(std::clamp(rgb[at], 0.0, 1.0)))); };
    return {part(0), part(1), part(2)};
}
