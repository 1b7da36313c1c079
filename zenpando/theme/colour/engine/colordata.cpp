/*
 * Turns the document's colours into ColorData and back, and measures them against a ground.
 * SchemeColorInterpreterEx fills a table of the theme's colours and their shades once, when it is
 * made; makeColorData, makeStopColorData and hueKey use it to trace a shown colour to its theme
 * colour. Grounds are passed on as clusters, whose counts set the weight of a colour in means and
 * contrasts.
 */
#include "zenpando/theme/colour/engine/colordata.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/shared_colors.h"

#include "host/runtime/kxloggerlite.h"

using drawing::Color;

namespace theme_color
{

namespace
{

constexpr int fileUnitsPerDegree = 60000;

constexpr int leastChroma = 16; // texts that come from web pages are often in a black that isn't quite black

ColorData asStated(const SchemeColorInterpreterEx& scheme, const Color& color)
{
    return {color.toRgb(scheme), color.base().toRgb(scheme), themeIndexOf(color), float(color.brightness())};
}

} // namespace

ColorCluster ColorCluster::of(QRgb color, int count)
{
    return {color, count, qRed(color) * count, qGreen(color) * count, qBlue(color) * count};
}

// Only the count and the sums grow; "color" stays as it was, so the merged colour has to be read
// from mean().
void ColorCluster::add(const ColorCluster& other)
{
    count += other.count;
    red += other.red;
    green += other.green;
    blue += other.blue;
}

QRgb ColorCluster::mean() const
{
    return count > 0 ? qRgb(red / count, green / count, blue / count) : qRgb(0, 0, 0);
}

SchemeColorInterpreterEx::SchemeColorInterpreterEx(const drawing::SchemeColorInterpreter& interpreter)
    : m_interpreter(interpreter)
{
    // Inserting replaces an equal key, so when two theme colours share a shade, the later index
    // owns it. Keys leave out alpha, which lets translucent colours be found too.
    for (int index = Dark1; index <= FollowedLink; ++index) {
        const QRgb base = rgbOfIndex(index);
        m_variants.insert(base & RGB_MASK, {base, base, index, 0});
        for (const float brightness : shadeBrightnessTable(base)) {
            const QRgb shade = drawing::withBrightness(base, brightness);
            m_variants.insert(shade & RGB_MASK, {shade, base, index, brightness});
        }
    }
}

QRgb SchemeColorInterpreterEx::rgbOfIndex(int index) const
{
    return schemeColor(drawing::slotOfThemeIndex(isThemeIndex(index) ? index : Accent1)).toRgb();
}

// The pointer leads into the table, which does not change after construction; it must not outlive
// this object.
const ColorData* SchemeColorInterpreterEx::find(QRgb rgb) const
{
    const auto found = m_variants.find(rgb & RGB_MASK);
    return found == m_variants.end() ? nullptr : &*found;
}

bool SchemeColorInterpreterEx::isDarkBackground() const
{
    // Compares with the theme's two dark colours, not with a lightness: a dark background that
    // equals neither does not count as dark.
    const QRgb background = rgbOfIndex(Background1);
    return background == rgbOfIndex(Dark1) || background == rgbOfIndex(Dark2);
}

ColorData makeColorData(const SchemeColorInterpreterEx& scheme, const Color& color, bool keepIndex)
{
    const ColorData stated = asStated(scheme, color);
    const ColorData* variant = scheme.find(stated.rgba);
    // Theme colours below Text1 stay as stated. Those from Text1 on keep their index but take base
    // and brightness from the palette. A plain colour takes these two as well, and the index only
    // with keepIndex.
    if (!variant || (color.isScheme() && stated.themeIndex < Text1))
        return stated;
    const int index = color.isScheme() ? stated.themeIndex : keepIndex ? variant->themeIndex : NoThemeColor;
    return {stated.rgba, variant->baseRgb, index, variant->brightness};
}

ColorDataList makeStopColorData(const SchemeColorInterpreterEx& scheme, const drawing::Fill& gradient, bool keepIndex)
{
    ColorDataList stops;
    for (const drawing::GradientStop& stop : sortedStops(gradient)) {
        ColorData& data = stops.emplace_back(asStated(scheme, stop.color));
        data.position = float(stop.position);
        // Unlike in makeColorData, a plain stop takes over nothing but the index, and without
        // keepIndex only from an unshaded theme colour.
        const ColorData* variant = stop.color.isScheme() ? nullptr : scheme.find(data.rgba);
        if (variant && (keepIndex || isNearlyZero(variant->brightness)))
            data.themeIndex = variant->themeIndex;
    }
    return stops;
}

ColorDataList colorsOfFill(const SchemeColorInterpreterEx& scheme, const drawing::Fill& fill)
{
    if (fill.kind() == drawing::FillType::Solid)
        return {makeColorData(scheme, fill.color(), true)};
    return fill.kind() == drawing::FillType::Gradient ? makeStopColorData(scheme, fill, true) : ColorDataList();
}

Color toDrawingColor(const ColorData& data)
{
    Color color = Color::fromRgb(data.rgba);
    if (isThemeIndex(data.themeIndex))
        color.setScheme(drawing::slotOfThemeIndex(data.themeIndex));
    color.setBrightness(data.brightness);
    // Alpha is opacity, so it is turned round: 255 gives 0, 128 about 0.498.
    color.setTransparency(1 - qAlpha(data.rgba) / 255.0);
    // A shift of 30 degrees is stored as 1800000.
    if (data.hueShift != 0)
        color.addTransform(drawing::ColorTransform::HueOffset, data.hueShift * fileUnitsPerDegree);
    return color;
}

ColorClusters toColorClusters(const ColorDataList& colors)
{
    ColorClusters clusters;
    for (const ColorData& color : colors)
        clusters.push_back(ColorCluster::of(color.rgba));
    return clusters;
}

QRgb hueKey(const SchemeColorInterpreterEx& scheme, const ColorData& color)
{
    if (!BEAUTIFYDOCUMENT::hasHue(color.baseRgb, leastChroma))
        return 0;
    // The palette's index goes before the colour's own. All shades of an accent or link then end
    // in its unshaded colour, which is their common key. 0 can't clash with a real hue, as black
    // has none.
    const ColorData* variant = scheme.find(color.rgba);
    const int index = variant ? variant->themeIndex : color.themeIndex;
    if (index == NoThemeColor)
        return color.baseRgb & RGB_MASK;
    if (index < Accent1 || index > FollowedLink)
        return 0;
    const QRgb accent = scheme.rgbOfIndex(index);
    return BEAUTIFYDOCUMENT::hasHue(accent, leastChroma) ? accent & RGB_MASK : 0;
}

QRgb hueKeyOfText(const SchemeColorInterpreterEx& scheme, const ColorData& color)
{
    // An accent is not asked whether it looks coloured, so a muted one can still have a key.
    const bool isPlain = !isAccent(color.themeIndex) && !BEAUTIFYDOCUMENT::isColored(color.rgba);
    return isPlain ? 0 : hueKey(scheme, color);
}

float weightedContrast(QRgb rgb, const ColorClusters& ground)
{
    double sum = 0;
    double weights = 0;
    for (const ColorCluster& cluster : ground) {
        // Squared counts: contrast 5 on a count of 3 and 1 on a count of 1 give (45 + 1) / 10 =
        // 4.6, where plain counts would give 4. An empty ground gives 0.
        const double weight = double(cluster.count) * cluster.count;
        sum += weight * drawing::contrast(cluster.color, rgb);
        weights += weight;
    }
    return weights > 0 ? float(sum / weights) : 0;
}

QRgb meanColor(const ColorClusters& clusters)
{
    ColorCluster all;
    for (const ColorCluster& cluster : clusters)
        all.add(cluster);
    return all.mean();
}

float minimumContrast(FillPart part)
{
    // Has to come before isTextPart, which is true for Text as well and would give it the lower
    // limit of diagram texts.
    if (part == FillPart::Text)
        return drawing::readableContrast;
    return isTextPart(part) ? 1.5f : drawing::visibleContrast;
}

void writeColorLog(const char* function, const char* message, const QString& parameters)
{
    QString line = QStringLiteral("func: theme_color::%1, feature: changethemecolor, msg: %2")
                       .arg(QLatin1String(function), QLatin1String(message));
    // Appended after arg() has run, so that a "%1" in the parameters is left alone.
    if (!parameters.isEmpty())
        line += QLatin1String(", params: ") + parameters;
    KxLoggerLite::writeInfo(QStringLiteral("zenability"), line);
}

} // namespace theme_color
