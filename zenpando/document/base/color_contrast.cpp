/*
 * Judges and picks colours by arithmetic on their channels. The weighted sum of colorLuminance
 * decides which colours are dark and whether text is too close to its background, while the spread
 * between channels tells colours from greys. The search for an amber leaves the question of what
 * is clear to the caller's isClear, and nearestAmber starts from the end point that amberFor
 * finds. Nothing is kept between calls.
 */
#include "zenpando/document/base/color_contrast.h"

#include "host/drawing/color.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <cmath>

namespace BEAUTIFYDOCUMENT
{

float colorLuminance(const QColor& color)
{
    return float(0.299 * color.red() + 0.587 * color.green() + 0.114 * color.blue());
}

bool isDarkColor(const QColor& color)
{
    // The limit itself is still dark. Pure green, at about 150, is dark; pure yellow, at about
    // 226, is not.
    constexpr float lightestDark = 176;
    return colorLuminance(color) <= lightestDark;
}

bool takesLightWords(QRgb ground)
{
    return drawing::contrast(ground, 0xFFFFFFFF) > drawing::contrast(ground, 0xFF000000);
}

bool isNearlySameColor(const QColor& a, const QColor& b)
{
    constexpr int tolerance = 5;
    return std::abs(a.red() - b.red()) <= tolerance && std::abs(a.green() - b.green()) <= tolerance &&
           std::abs(a.blue() - b.blue()) <= tolerance;
}

// The band depends on the ground. On a grey of 120, text of grey 240 is lighter by 120 and passes
// the narrow band, while black, darker by the same 120, falls within the wide one and is too
// close.
bool isTextColorTooClose(const QColor& text, const QColor& background)
{
    constexpr float narrowBand = 112;
    constexpr float wideBand = 128;
    constexpr float veryDark = 96;
    const float ground = colorLuminance(background);
    const float lighterBy = colorLuminance(text) - ground;
    if (!isDarkColor(background))
        return std::abs(lighterBy) < narrowBand;
    // White passes on every dark ground, even on a grey of 170, where it is lighter by only 85.
    if (text == QColor(Qt::white))
        return false;
    if (ground < veryDark || lighterBy < 0)
        return std::abs(lighterBy) <= wideBand;
    return lighterBy < narrowBand;
}

int chromaOf(QRgb color)
{
    const auto [least, most] = std::minmax({qRed(color), qGreen(color), qBlue(color)});
    return most - least;
}

int weakestChannel(QRgb color)
{
    return std::min({qRed(color), qGreen(color), qBlue(color)});
}

bool isColored(QRgb color)
{
    constexpr int leastChroma = 40;
    return chromaOf(color) >= leastChroma;
}

int differenceBetween(QRgb one, QRgb other)
{
    return std::max({std::abs(qRed(one) - qRed(other)), std::abs(qGreen(one) - qGreen(other)),
                     std::abs(qBlue(one) - qBlue(other))});
}

double tintLike(const QColor& pale)
{
    constexpr int leastPale = 190, veryPale = 217;
    return pale.lightness() >= veryPale ? 0.8 : pale.lightness() >= leastPale ? 0.6 : 0;
}

std::optional<QRgb> amberFor(QRgb yellow, const std::function<bool(QRgb)>& isClear)
{
    constexpr int firstYellow = 36, lastYellow = 62, amber = 30; // degrees
    constexpr int strong = 128, vivid = 235;                     // of 255
    const int hue = QColor(yellow).hslHue();
    // The chroma test also turns away greys, which have no hue. Pure yellow passes with chroma 255
    // and hue 60.
    if (chromaOf(yellow) < strong || hue < firstYellow || hue > lastYellow)
        return {};
    // Goes down from the yellow's own lightness in single steps, so the first clear shade is the
    // lightest. If none is clear the result is empty.
    for (int lightness = QColor(yellow).lightness(); lightness > 0; --lightness)
        if (const QRgb shade = QColor::fromHsl(amber, vivid, lightness).rgb(); isClear(shade))
            return shade;
    return {};
}

std::optional<QRgb> nearestAmber(QRgb yellow, const std::function<bool(QRgb)>& isClear)
{
    constexpr int step = 2; // degrees
    const std::optional<QRgb> amber = amberFor(yellow, isClear);
    const QColor own(yellow);
    // Turns the hue towards amber but keeps saturation and lightness. Without an amber the loop
    // doesn't run and the result stays empty; if no hue on the way is clear, the darker amber is
    // the answer.
    for (int hue = own.hslHue(); amber && hue > QColor(*amber).hslHue(); hue -= step)
        if (const QRgb shade = QColor::fromHsl(hue, own.hslSaturation(), own.lightness()).rgb(); isClear(shade))
            return shade;
    return amber;
}

QColor blendOverBackground(float transparency, const QColor& color, const QColor& background)
{
    const auto blend = [transparency](int over, int under) {
        const float distance = float(std::abs(over - under));
        // Measured down from the larger value, so the share depends on which side that is. At
        // transparency 0.25, 200 over 100 gives 200 - 25 = 175, and 100 over 200 gives 200 - 75 =
        // 125.
        return int(float(std::max(over, under)) - distance * (over < under ? 1 - transparency : transparency));
    };
    return QColor(blend(color.red(), background.red()), blend(color.green(), background.green()),
                  blend(color.blue(), background.blue()));
}

QColor colorFromRgbValue(int value)
{
    return QColor(drawing::rgbOfAutomation(value));
}

QString colorNameFromRgbValue(int value)
{
    return colorFromRgbValue(value).name();
}

} // namespace BEAUTIFYDOCUMENT
