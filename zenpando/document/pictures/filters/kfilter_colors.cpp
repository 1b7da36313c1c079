#include "zenpando/document/pictures/filters/kfilter_colors.h"

#include "zenpando/document/pictures/hsl.h"

#include <algorithm>
#include <numeric>

HRESULT KFilter_Contrast::beginApply(QImage&, const QRect&)
{
    constexpr int most = 127;
    const int contrast = std::clamp(m_contrast, -most, most);
    Table table;
    if (contrast > 0) {
        const auto [low, high] = std::minmax({contrast, 255 - contrast});
        const double scale = high == low ? 0 : 255.0 / (high - low);
        const double offset = -low * scale;
        for (int i = 0; i < 256; ++i)
            table[i] = i >= high ? 255 : i <= low ? 0 : uchar(i * scale + offset);
    } else {
        const auto [low, high] = std::minmax({255 + contrast, -contrast});
        const double step = (high - low) / 255.0;
        for (int i = 0; i < 256; ++i)
            table[i] = uchar(low + i * step);
        table[255] = uchar(high);
    }
    m_redTable = m_greenTable = m_blueTable = table;
    std::iota(m_alphaTable.begin(), m_alphaTable.end(), uchar(0));
    return S_OK;
}

void KFilter_ColorMask::filterPixel(int&, int& red, int& green, int& blue) const
{
    const double share = qAlpha(m_color) / 256.0;
    const auto mixed = [share](int own, int mask) { return int(own * (1 - share) + mask * share); };
    red = mixed(red, qRed(m_color));
    green = mixed(green, qGreen(m_color));
    blue = mixed(blue, qBlue(m_color));
}

void KFilter_HueModifier::filterPixel(int&, int& red, int& green, int& blue) const
{
    const float r = red / 255.0F;
    const float g = green / 255.0F;
    const float b = blue / 255.0F;
    const float most = std::max({r, g, b});
    const float least = std::min({r, g, b});
    const float range = most - least;
    const float lightness = (most + least) * 0.5F;
    double hue = 0;
    float saturation = 0;
    if (range > 0) {
        saturation = range / (lightness <= 0.5F ? most + least : 2 - most - least);
        hue = most == r   ? (g - b) / 6 / range
              : most == g ? (b - r) / 6 / range + thirdOfCircle
                          : (r - g) / 6 / range + 2 * thirdOfCircle;
        hue += hue < 0 ? 1 : hue > 1 ? -1 : 0;
    }
    const RgbChannels changed = rgbOfHsl(float(m_relativeHue ? hue + m_hueShift : m_hueShift),
                                         saturation + m_saturationShift, lightness + m_lightnessShift);
    red = changed.red;
    green = changed.green;
    blue = changed.blue;
}
