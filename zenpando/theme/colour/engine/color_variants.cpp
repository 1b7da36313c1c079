/*
 * Measures colours to choose theme colours and brightness levels. An accent is matched by colour
 * distance, a level by the contrast of its shade with the clusters of a ground, and a gradient is
 * reduced to one colour by counting its stops. BrightnessVariants fixes the order of its levels
 * when it is made, and that order decides which one its searches return.
 */
#include "zenpando/theme/colour/engine/color_variants.h"

#include <algorithm>
#include <cmath>

namespace theme_color
{

namespace
{

// Sums squares, with red, green and blue counted double. Greys 100 and 120 give 2 * 3 * 400 + 400
// = 2800, near enough for ThemeColorMatch; 100 and 125 give 4375, which is too far.
int distanceOf(const QColor& a, const QColor& b)
{
    const auto square = [](int value) { return value * value; };
    return 2 * (square(a.red() - b.red()) + square(a.green() - b.green()) + square(a.blue() - b.blue())) +
           square(a.hslHue() - b.hslHue()) + square(a.hslSaturation() - b.hslSaturation()) +
           square(a.lightness() - b.lightness());
}

struct ColorStopStats {
    int themeIndex;
    QRgb hueKey;
    int count = 0;
};

// Those with the most stops first, else in the order of their first stops.
std::vector<ColorStopStats> countStops(const SchemeColorInterpreterEx& scheme, const ColorDataList& stops)
{
    std::vector<ColorStopStats> entries;
    for (const ColorData& stop : stops) {
        const QRgb hue = hueKey(scheme, stop);
        // Stops of one theme colour share an entry whatever their hue keys, plain ones only when
        // the keys are equal.
        const auto known = std::ranges::find_if(entries, [&](const ColorStopStats& entry) {
            return entry.themeIndex == stop.themeIndex && (stop.themeIndex != NoThemeColor || entry.hueKey == hue);
        });
        ++(known == entries.end() ? entries.emplace_back(stop.themeIndex, hue) : *known).count;
    }
    std::ranges::stable_sort(entries, std::greater(), &ColorStopStats::count);
    return entries;
}

} // namespace

int ThemeColorHelper::ThemeColorMatch(const QColor& color, const SchemeColorInterpreterEx& scheme)
{
    constexpr int farthest = 4095;
    const auto log = [](const QString& parameters) {
        writeColorLog("ThemeColorHelper::ThemeColorMatch", "match theme color", parameters);
    };
    // The first accent within the limit wins, even when a later one is nearer.
    for (int index = Accent1; index <= Accent6; ++index) {
        if (const QColor accent(scheme.rgbOfIndex(index)); distanceOf(color, accent) <= farthest) {
            log(QStringLiteral("color: %1, themeColor: %2, index: %3").arg(color.name(), accent.name()).arg(index));
            return index;
        }
    }
    log(QStringLiteral("color: %1, index: 0").arg(color.name()));
    return NoThemeColor;
}

QString describeColorHead(const ColorData& color)
{
    return QStringLiteral("rgb: %1, index: %2, brightness: %3, hueOffset: %4")
        .arg(QColor(color.rgba).name())
        .arg(color.themeIndex)
        .arg(color.brightness)
        .arg(color.hueShift);
}

BrightnessVariants::BrightnessVariants(const ColorData& source, bool darker, bool startAtZero)
    : m_rgb(source.rgba)
{
    const std::array<float, 5>& shades = shadeBrightnessTable(m_rgb);
    m_levels = {0};
    m_levels.insert(m_levels.end(), shades.begin(), shades.end());
    if (startAtZero)
        return;
    const float own = source.brightness;
    // The colour's own level goes out with the other side and is put back once, so that the sort
    // sets it first. With 0.4 as its own and 0, 0.6 and -0.25 besides, darker leaves 0.4, 0,
    // -0.25.
    std::erase_if(m_levels, [&](float level) { return darker ? level >= own : level <= own; });
    m_levels.push_back(own);
    std::ranges::sort(m_levels, {}, [&](float level) { return std::abs(level - own); });
}

std::optional<float> BrightnessVariants::firstPassingLevel(const ColorClusters& ground, float threshold) const
{
    for (const float level : m_levels) {
        const QRgb shade = drawing::withBrightness(m_rgb, level);
        // An empty ground passes at once, with the first level.
        if (std::ranges::all_of(ground, [&](auto& part) { return drawing::contrast(part.color, shade) >= threshold; }))
            return level;
    }
    return {};
}

float BrightnessVariants::closestLevel(const ColorClusters& ground, float threshold) const
{
    // The list is never empty, as min needs, and a tie goes to the earlier level. At threshold 3,
    // contrast 2 on a part of count 1 and 2.5 on one of count 4 miss 1 + 2 = 3.
    return std::ranges::min(m_levels, {}, [&](float level) {
        const QRgb shade = drawing::withBrightness(m_rgb, level);
        double missing = 0;
        for (const ColorCluster& part : ground)
            missing += std::max(0.f, threshold - drawing::contrast(part.color, shade)) * double(part.count);
        return missing;
    });
}

float lightnessOf(QRgb rgb)
{
    const double y = drawing::relativeLuminance(rgb);
    // CIE lightness, linear near black: luminance 0.18 gives about 49.5, luminance 1 gives 100.
    return float(116 * (y > 0.008856 ? std::cbrt(y) : 7.787037 * y + 0.137931) - 16);
}

ColorData dominantFillColor(const SchemeColorInterpreterEx& scheme, const drawing::Fill& fill)
{
    if (fill.kind() == drawing::FillType::Solid) {
        ColorData color = makeColorData(scheme, fill.color(), true);
        if (color.themeIndex != NoThemeColor)
            color.rgba = scheme.rgbOfIndex(color.themeIndex);
        color.rgba = hueKey(scheme, color);
        return color;
    }
    const std::vector<ColorStopStats> entries = countStops(scheme, colorsOfFill(scheme, fill));
    if (entries.empty())
        return {};
    // Entries are sorted by count, so both searches find the most frequent of their kind. A plain
    // colour needs strictly more stops to win: three beat two, two against two lose.
    const auto middle = std::ranges::find_if(
        entries, [](auto& entry) { return entry.themeIndex >= Dark2 && entry.themeIndex <= Background1; });
    const auto plain = std::ranges::find(entries, NoThemeColor, &ColorStopStats::themeIndex);
    const bool plainWins = plain != entries.end() && (middle == entries.end() || plain->count > middle->count);
    const ColorStopStats& best = plainWins ? *plain : middle != entries.end() ? *middle : entries.front();
    return {.rgba = best.hueKey, .themeIndex = best.themeIndex};
}

bool ModeColorInterpreter::isLightText(const ColorData& color) const
{
    const int index = color.themeIndex;
    // A theme colour is judged by its index alone, whatever its shade; only a plain one is
    // measured.
    return index == NoThemeColor ? isLight(color.rgba)
                                 : index == Light1 || index == Light2 || index == lightTextIndex() ||
                                       index == (m_isDark ? Text2 : Background2);
}

} // namespace theme_color
