/*
 * Finds the frequent colours of an image, judges which suit a theme and spreads one colour into a
 * palette. Pixels are counted in 64 coarse bins whose means become weighted colours; these turn
 * into tones, are calmed, rid of skin and sorted into preferred and fallback. If none passes, a
 * second round shifts the remaining tones into the accepted range. Random numbers come from a
 * generator made anew for each call, so the same input and seed give the same result.
 */
#include "zenpando/picture/common/picture_colors.h"

#include "zenpando/document/pictures/hsl.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace
{

// All from 0 to 255, the hue around the whole circle.
struct Tone {
    int hue = 0;
    int saturation = 0;
    int lightness = 0;
    double weight = 0;
};

bool isIn(int value, int first, int last)
{
    return value >= first && value <= last;
}

// The circle has six sections of 255 steps, divided by 6 at the end, so red is 0, green 85 and
// blue 170. Where red leads and green is below blue, a full turn is added to keep the result from
// being negative: (200, 0, 100) gives (-127 + 1530) / 6 = 233. The highest result is 254.
int hueOf(int red, int green, int blue)
{
    constexpr int sixth = 255;
    const auto [least, most] = std::minmax({red, green, blue});
    const int range = most - least;
    if (range == 0)
        return 0;
    if (most == red)
        return ((green - blue) * sixth / range + (green < blue ? 6 * sixth : 0)) / 6;
    if (most == green)
        return ((blue - red) * sixth / range + 2 * sixth) / 6;
    return ((red - green) * sixth / range + 4 * sixth) / 6;
}

int lightnessOf(int red, int green, int blue)
{
    return (std::max({red, green, blue}) + std::min({red, green, blue})) / 2;
}

Tone toneOf(const WeightedColor& color)
{
    const int red = qRed(color.color);
    const int green = qGreen(color.color);
    const int blue = qBlue(color.color);
    const auto [least, most] = std::minmax({red, green, blue});
    Tone tone{hueOf(red, green, blue), 0, lightnessOf(red, green, blue), color.weight};
    // Greys keep 0, which also spares black and white a division by zero. (200, 30, 30) has
    // lightness 115 and saturation 170 * 255 / 230 = 188.
    if (most != least)
        tone.saturation = (most - least) * 255 / (tone.lightness <= 127 ? most + least : 510 - most - least);
    return tone;
}

QColor colorOf(const Tone& tone)
{
    const RgbChannels channels = rgbOfHsl(tone.hue / 255.0F, tone.saturation / 255.0, tone.lightness / 255.0);
    return QColor(channels.red, channels.green, channels.blue);
}

// Colours that scream are toned down a little, each time by another bit.
void calm(Tone& tone, QRandomGenerator& random)
{
    const int hue = tone.hue;
    const int saturation = tone.saturation;
    const int lightness = tone.lightness;
    // Each new range ends below the saturation that led to it, so calming only lowers: 190 or more
    // becomes 180 to 188 in the first case. A saturation of 255 lies outside the bounds and passes
    // unchanged.
    const auto replace = [&](int least, int range) { tone.saturation = least + int(random.bounded(range)); };
    if ((isIn(hue, 40, 99) || isIn(hue, 165, 184)) && isIn(saturation, 190, 254) && isIn(lightness, 90, 194))
        replace(180, 9);
    else if (isIn(hue, 200, 214) && isIn(saturation, 205, 254) && isIn(lightness, 115, 179))
        replace(190, 14);
    else if ((isIn(hue, 245, 254) || isIn(hue, 0, 9)) && isIn(saturation, 180, 254) && isIn(lightness, 115, 179))
        replace(165, 14);
    else if (isIn(saturation, 215, 254) && isIn(lightness, 115, 164))
        replace(190, 24);
}

bool isSkin(const Tone& tone)
{
    const auto has = [&tone](int leastSaturation, int mostSaturation, int leastLightness, int mostLightness) {
        return isIn(tone.saturation, leastSaturation, mostSaturation) &&
               isIn(tone.lightness, leastLightness, mostLightness);
    };
    return isIn(tone.hue, 5, 29) &&
           (has(75, 99, 115, 189) || has(101, 139, 115, 229) || has(141, 179, 165, 229) || has(206, 254, 190, 229));
}

bool isAccentOf(const Tone& tone, bool isVivid)
{
    if (isVivid)
        return (tone.saturation >= 150 && isIn(tone.lightness, 165, 190)) ||
               (isIn(tone.saturation, 140, 205) && isIn(tone.lightness, 115, 164));
    return (isIn(tone.saturation, 75, 125) && isIn(tone.lightness, 115, 165)) ||
           (isIn(tone.saturation, 126, 155) && isIn(tone.lightness, 175, 205));
}

constexpr int leastSaturation = 65;
constexpr int leastLightness = 90;
constexpr int mostLightness = 205;

// The random bit goes inward, so the result stays within the limits: lightness 35 becomes 90 to
// 94, and 230 becomes 201 to 205.
void bringIntoRange(Tone& tone, QRandomGenerator& random)
{
    constexpr int range = 5;
    if (tone.saturation < leastSaturation)
        tone.saturation = leastSaturation + int(random.bounded(range));
    if (tone.lightness < leastLightness)
        tone.lightness = leastLightness + int(random.bounded(range));
    else if (tone.lightness > mostLightness)
        tone.lightness = mostLightness - int(random.bounded(range));
}

} // namespace

std::vector<WeightedColor> dominantColorsOfImage(const QImage& image)
{
    struct Bin {
        quint64 red = 0;
        quint64 green = 0;
        quint64 blue = 0;
        quint64 count = 0;
    };
    constexpr size_t most = 15;
    std::array<Bin, 64> bins; // four levels each of brightness, hue and lightness
    const QImage pixels = image.convertToFormat(QImage::Format_ARGB32);
    for (int y = 0; y < pixels.height(); ++y) {
        const auto* line = reinterpret_cast<const QRgb*>(pixels.constScanLine(y));
        for (int x = 0; x < pixels.width(); ++x) {
            // Fully transparent pixels don't count; partly transparent ones count as much as
            // opaque ones.
            if (qAlpha(line[x]) == 0)
                continue;
            const int red = qRed(line[x]);
            const int green = qGreen(line[x]);
            const int blue = qBlue(line[x]);
            const int luma = int(green * 0.7152 + red * 0.2126 + blue * 0.0722);
            // Each value is at most 255, so a shift by 6 leaves 0 to 3 and the index ends at 3 *
            // 16 + 3 * 4 + 3 = 63. (10, 120, 200) has luma 102, hue 145 and lightness 105, which
            // is bin 16 + 8 + 1 = 25.
            Bin& bin =
                bins[(luma >> 6) * 16 + (hueOf(red, green, blue) >> 6) * 4 + (lightnessOf(red, green, blue) >> 6)];
            bin.red += red;
            bin.green += green;
            bin.blue += blue;
            ++bin.count;
        }
    }
    // Stable, so that bins of equal count keep their order. The empty ones end up last, which lets
    // the loop below stop at the first.
    std::ranges::stable_sort(bins, std::ranges::greater(), &Bin::count);
    std::vector<WeightedColor> colors;
    quint64 total = 0;
    for (const Bin& bin : bins) {
        if (bin.count == 0 || colors.size() == most)
            break;
        // Counts only the bins that are returned, so that the weights add up to 1.
        total += bin.count;
        colors.push_back(
            {qRgb(int(bin.red / bin.count), int(bin.green / bin.count), int(bin.blue / bin.count)), double(bin.count)});
    }
    for (WeightedColor& color : colors)
        color.weight /= double(total);
    return colors;
}

ThemeColorCandidates pickThemeColorsFromImage(const QImage& image, quint32 seed)
{
    constexpr double vividSaturation = 100;
    QRandomGenerator random(seed);
    std::vector<Tone> tones;
    for (const WeightedColor& color : dominantColorsOfImage(image))
        tones.push_back(toneOf(color));
    // Measured before calming and with skin included: it tells whether the picture as a whole is
    // vivid, which picks the bounds in isAccentOf.
    double saturation = 0;
    for (const Tone& tone : tones)
        saturation += tone.saturation * tone.weight;
    for (Tone& tone : tones)
        calm(tone, random);
    std::erase_if(tones, isSkin);

    ThemeColorCandidates found;
    for (const Tone& tone : tones)
        if (tone.saturation >= leastSaturation && isIn(tone.lightness, leastLightness, mostLightness))
            (isAccentOf(tone, saturation > vividSaturation) ? found.preferred : found.fallback).append(colorOf(tone));
    if (!found.preferred.isEmpty() || !found.fallback.isEmpty())
        return found;

    constexpr int greyish = 25;
    for (Tone tone : tones) {
        // Near-greys and hues around skin are given up; the rest may be too dark, too pale or too
        // dull. (10, 20, 60) comes back with lightness 90 to 94.
        if (isIn(tone.hue, 5, 35) || tone.saturation < greyish)
            continue;
        bringIntoRange(tone, random);
        if (!isSkin(tone))
            found.fallback.append(colorOf(tone));
    }
    return found;
}

QVector<QColor> paletteFromColor(const QColor& color, quint32 seed)
{
    constexpr int steps = 5;
    constexpr int nextHue = 120;
    QRandomGenerator random(seed);
    const int hue = color.hslHue();
    const auto companion = [&](int saturationRange, int leastLightness, int lightnessRange) {
        const int saturation = 30 + int(random.bounded(saturationRange));
        return QColor::fromHsl(hue, saturation, leastLightness + int(random.bounded(lightnessRange)));
    };
    QVector<QColor> palette;
    palette.append(companion(60, 50, 120));
    palette.append(companion(90, 220, 20));
    // A grey has hue -1 and saturation 0, so its target is the same grey.
    const QColor target = QColor::fromHsl((hue + nextHue) % 360, color.hslSaturation(), color.lightness());
    // Step 0 is the colour itself and step 5 the target; from 20 to 120, step 2 gives 60.
    for (int i = 0; i <= steps; ++i) {
        const auto between = [i](int from, int to) { return int(from + i * (to - from) / double(steps)); };
        palette.append(QColor(between(color.red(), target.red()), between(color.green(), target.green()),
                              between(color.blue(), target.blue())));
    }
    return palette;
}
