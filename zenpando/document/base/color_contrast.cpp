#include "zenpando/document/base/color_contrast.h"

#include <cmath>

namespace BEAUTIFYDOCUMENT
{

float colorLuminance(const QColor& color)
{
    return float(0.299 * color.red() + 0.587 * color.green() + 0.114 * color.blue());
}

bool isDarkColor(const QColor& color)
{
    constexpr float lightestDark = 176;
    return colorLuminance(color) <= lightestDark;
}

bool isNearlySameColor(const QColor& a, const QColor& b)
{
    constexpr int tolerance = 5;
    return std::abs(a.red() - b.red()) <= tolerance && std::abs(a.green() - b.green()) <= tolerance &&
           std::abs(a.blue() - b.blue()) <= tolerance;
}

bool isTextColorTooClose(const QColor& text, const QColor& background)
{
    constexpr float narrowBand = 112;
    constexpr float wideBand = 128;
    constexpr float veryDark = 96;
    const float ground = colorLuminance(background);
    const float lighterBy = colorLuminance(text) - ground;
    if (!isDarkColor(background))
        return std::abs(lighterBy) < narrowBand;
    if (text == QColor(Qt::white))
        return false;
    if (ground < veryDark || lighterBy < 0)
        return std::abs(lighterBy) <= wideBand;
    return lighterBy < narrowBand;
}

} // namespace BEAUTIFYDOCUMENT
