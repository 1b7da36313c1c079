/*
 * Recolours a chart in two passes over its series and points. The first resets them to automatic
 * colours and, if there are picked greys to spare, paints the others in accents, noting in a map
 * which former colour got which. The second uses that map to give faint tints among the greys a
 * pale shade of the accent of their hue. A chart whose colours are all automatic or the theme's
 * skips both passes and only takes the colours of the page.
 */
#include "zenpando/fulltext/engine/commands/chart_accents.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/engine/huecolormap.h"

#include "host/document/shape.h"
#include "host/drawing/charts/chartelements.h"

#include <QColor>

#include <algorithm>
#include <map>
#include <optional>
#include <vector>

using chart::Element;
using drawing::Color;
using drawing::Fill;

namespace
{

bool isOfTheme(const Fill& fill)
{
    return fill.kind() == drawing::FillType::Solid && fill.color().isScheme();
}

bool isPickedGrey(const Element& series)
{
    const Fill fill = series.mainFill().value_or(Fill());
    return fill.kind() == drawing::FillType::Solid && !fill.color().isScheme() &&
           BEAUTIFYDOCUMENT::isMiddleGrey(fill.color().toRgb());
}

// A tint that is nearly grey goes with the strong colour of its hue.
std::optional<Fill> tintBeside(const Element& series, const std::map<QRgb, Fill>& given)
{
    // Reads mainFill() unchecked, so it is only for series that isPickedGrey() has accepted.
    constexpr int nearHue = 20;
    const QRgb color = series.mainFill()->color().toRgb();
    const double tint = BEAUTIFYDOCUMENT::tintLike(QColor(color));
    for (const auto& [former, fill] : given)
        if (theme_color::isFaintTint(color) && BEAUTIFYDOCUMENT::hueDistance(former, color) <= nearHue) {
            Color pale = fill.color();
            pale.setBrightness(tint);
            return Fill::solid(pale);
        }
    return {};
}

void reset(Element& series, bool isOfLines)
{
    // Without a line fill only the markers show. Setting the line here could make it appear, so
    // paint() leaves it out as well.
    const bool showsOnlyMarkers = isOfLines && !series.lineFill();
    if (!showsOnlyMarkers)
        series.setLineFill({});
    series.setFill({});
    if (series.hasMarker()) {
        series.setFill({}, chart::Aspect::Marker);
        series.setLineFill({}, chart::Aspect::Marker);
    }
}

void paint(Element& series, const Fill& fill, bool isOfLines)
{
    if (!isOfLines)
        series.setFill(fill);
    else if (series.lineFill())
        series.setLineFill(fill);
    if (series.hasMarker()) {
        series.setFill(fill, chart::Aspect::Marker);
        series.setLineFill(fill, chart::Aspect::Marker);
    }
}

} // namespace

void giveAccentsToChart(Shape& shape)
{
    constexpr int colourfulStyle = 10, accents = 6;
    chart::Chart chart(shape);
    const chart::Kind kind = chart.mainType();
    const bool isOfLines = kind == chart::Kind::Line || kind == chart::Kind::Scatter;
    const bool isRound = kind == chart::Kind::Pie || kind == chart::Kind::Doughnut;
    std::vector<Element> series = chart.elements();
    std::erase_if(series, [](const Element& element) { return element.type() != chart::ElementType::Series; });
    // This holds for a chart without series, too.
    if (std::ranges::all_of(series, [](const Element& one) { return !one.mainFill() || isOfTheme(*one.mainFill()); })) {
        chart.takeColorsOfPage();
        return;
    }
    const bool keepsGreys = std::ranges::any_of(series, isPickedGrey);
    std::map<QRgb, Fill> given; // by their former colours
    for (Element& one : series) {
        if (keepsGreys && isPickedGrey(one))
            continue;
        const std::optional<Fill> former = one.mainFill();
        reset(one, isOfLines);
        // A negative point stands for the whole series rather than a slice. It would use up an
        // accent that nobody sees.
        const bool isUnseen = isRound && one.point() < 0; // below its slices
        if (!keepsGreys || !former || isUnseen)
            continue; // automatic ones count the greys, too
        // The size is taken before the insertion: the first colour gets Accent1, the seventh 6 % 6
        // = 0 and so Accent1 again. A former colour that is in the map already keeps its accent,
        // so equal ones stay equal.
        const Color next(Color::SchemeColor(Color::Accent1 + int(given.size()) % accents));
        paint(one, given.try_emplace(former->color().base().toRgb(), Fill::solid(next)).first->second, isOfLines);
    }
    // Needs the finished map, as a tint may come before the strong series that it belongs to.
    for (Element& one : series)
        if (const std::optional<Fill> tint = keepsGreys && isPickedGrey(one) ? tintBeside(one, given) : std::nullopt)
            paint(one, *tint, isOfLines);
    chart.takeColorsOfPage();
    chart.setStyle(colourfulStyle);
}
