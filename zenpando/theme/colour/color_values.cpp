/*
 * Converts colours to theme indexes and back, and supplies the palette shades and ordered gradient
 * stops that go with them. The functions keep no state and return new values, except for the shade
 * table, which is a reference to constant data.
 */
#include "zenpando/theme/colour/color_values.h"

#include <algorithm>

using drawing::Color;

namespace theme_color
{

int themeIndexOf(const Color& color)
{
    return color.isScheme() ? drawing::themeIndexOfSlot(color.getScheme()) : NoThemeColor;
}

Color withThemeIndex(const Color& color, int index, double brightness)
{
    if (!isThemeIndex(index))
        return color;
    Color result(Color::SchemeColor(drawing::slotOfThemeIndex(index)));
    // The transforms are copied first, so that a new brightness is set on top of them. A
    // brightness that is not finite, or within 0.00001 of the present one, leaves them alone.
    for (const drawing::ColorTransform& transform : color.transforms())
        result.addTransform(transform.kind, transform.value);
    if (std::isfinite(brightness) && !isNearlyZero(brightness - color.brightness()))
        result.setBrightness(std::clamp(brightness, -1.0, 1.0));
    return result;
}

const std::array<float, 5>& shadeBrightnessTable(QRgb rgb)
{
    struct LightnessClass {
        int darkest;
        std::array<float, 5> brightnesses;
    };
    static constexpr LightnessClass classes[] = {
        {255, {-0.05f, -0.15f, -0.25f, -0.35f, -0.5f}}, {204, {-0.1f, -0.25f, -0.5f, -0.75f, -0.9f}},
        {51, {0.8f, 0.6f, 0.4f, -0.25f, -0.5f}},        {1, {0.9f, 0.75f, 0.5f, 0.25f, 0.1f}},
        {0, {0.5f, 0.35f, 0.25f, 0.15f, 0.05f}},
    };
    const int lightness = QColor(rgb).lightness();
    // The classes run from light to dark and the first match wins: lightness 230 takes the row of
    // 204, 128 that of 51. The last row starts at 0, so there is always a match to dereference.
    return std::ranges::find_if(classes, [&](const LightnessClass& one) { return lightness >= one.darkest; })
        ->brightnesses;
}

QVector<drawing::GradientStop> sortedStops(const drawing::Fill& fill)
{
    QVector<drawing::GradientStop> stops = fill.stops();
    // Stable, because two stops at one position form a hard edge whose sides must not be swapped.
    std::ranges::stable_sort(stops, {}, &drawing::GradientStop::position);
    return stops;
}

} // namespace theme_color
