/*
 * Reads and replaces the colours of a fill according to its kind. Kinds other than solid, pattern
 * and gradient give no colours and pass through withColors unchanged. colorsOf and withColors
 * handle colours as the fill stores them, while plainColor and opaqueColor resolve them against a
 * theme.
 */
#include "zenpando/document/shapes/fill_colors.h"

#include "host/drawing/scheme.h"

namespace BEAUTIFYDOCUMENT
{

std::vector<drawing::Color> colorsOf(const drawing::Fill& fill)
{
    std::vector<drawing::Color> colors;
    if (fill.kind() == drawing::FillType::Solid || fill.kind() == drawing::FillType::Pattern)
        colors.push_back(fill.color());
    if (fill.kind() == drawing::FillType::Pattern)
        colors.push_back(fill.backgroundColor());
    if (fill.kind() == drawing::FillType::Gradient)
        for (const drawing::GradientStop& stop : fill.stops())
            colors.push_back(stop.color);
    return colors;
}

std::optional<QRgb> plainColor(const drawing::Fill& fill, const drawing::SchemeColorInterpreter& theme)
{
    return fill.kind() == drawing::FillType::Solid ? std::optional(fill.color().toRgb(theme)) : std::nullopt;
}

std::optional<QRgb> opaqueColor(const drawing::Fill& fill, const drawing::SchemeColorInterpreter& theme)
{
    // Transparency above 0 gives no colour, even for a solid fill.
    return fill.transparency() <= 0 ? plainColor(fill, theme) : std::nullopt;
}

// Works on its own copy, which is handed back. For a pattern, next is asked about the background
// before the foreground, the reverse of the order in colorsOf; that matters to a callback that
// keeps count.
drawing::Fill withColors(drawing::Fill fill, const std::function<drawing::Color(const drawing::Color&)>& next)
{
    if (fill.kind() == drawing::FillType::Gradient) {
        QVector<drawing::GradientStop> stops = fill.stops();
        for (drawing::GradientStop& stop : stops)
            stop.color = next(stop.color);
        fill.setStops(stops);
        return fill;
    }
    if (fill.kind() == drawing::FillType::Pattern)
        fill.setBackgroundColor(next(fill.backgroundColor()));
    if (fill.kind() == drawing::FillType::Solid || fill.kind() == drawing::FillType::Pattern)
        fill.setColor(next(fill.color()));
    return fill;
}

} // namespace BEAUTIFYDOCUMENT
