#include "host/drawing/contrast.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace drawing
{

float relativeLuminance(QRgb rgb)
{
    static const std::array<double, 256> linear = [] {
        std::array<double, 256> values{};
        for (size_t i = 0; i < values.size(); ++i) {
            const double share = double(i) / 255;
            values[i] = share < 0.03928 ? share / 12.92 : std::pow((share + 0.055) / 1.055, 2.4);
        }
        return values;
    }();
    return float(0.2126 * linear[size_t(qRed(rgb))] + 0.7152 * linear[size_t(qGreen(rgb))] +
                 0.0722 * linear[size_t(qBlue(rgb))]);
}

float contrast(QRgb one, QRgb other)
{
    constexpr float flare = 0.05f;
    const float ratio = (relativeLuminance(one) + flare) / (relativeLuminance(other) + flare);
    return std::max(ratio, 1 / ratio);
}

QRgb blended(QRgb color, QRgb ground)
{
    const int share = qAlpha(color);
    const auto mixed = [share](int above, int below) { return (above * share + below * (255 - share) + 127) / 255; };
    return qRgb(mixed(qRed(color), qRed(ground)), mixed(qGreen(color), qGreen(ground)),
                mixed(qBlue(color), qBlue(ground)));
}

} // namespace drawing
