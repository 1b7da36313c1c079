/*
 * Recolours a chart in the order in which its parts depend on each other: the frame's line, then
 * series and other elements by a hue map made for this chart, then pale paper on a dark page, and
 * the texts at the end. Texts need the new fills, because their ground is built up from the slide,
 * the chart's area and whatever lies under the words. The slide's hue map is swapped out meanwhile
 * and comes back when the work is done.
 */
#include "zenpando/theme/colour/engine/unit_colors.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/theme/colour/engine/updatethemecolor.h"

#include "host/document/shape.h"
#include "host/drawing/contrast.h"

#include <QScopedValueRollback>

using chart::ElementType;

namespace theme_color
{

namespace
{

bool isTarget(chart::Kind kind, const QSet<int>& targetChartTypes)
{
    static const QHash<int, chart::Kind> kinds{{UpdateThemeColorParams::BarChart, chart::Kind::Bar},
                                               {UpdateThemeColorParams::ColumnChart, chart::Kind::Column},
                                               {UpdateThemeColorParams::LineChart, chart::Kind::Line},
                                               {UpdateThemeColorParams::PieChart, chart::Kind::Pie}};
    // No wish means that any chart will do. A code that isn't in the table matches no chart.
    return targetChartTypes.isEmpty() ||
           std::ranges::any_of(targetChartTypes, [&](int code) { return kinds.contains(code) && kinds[code] == kind; });
}

void changeElementLook(ChangeThemeColorContext& context, chart::Element& element, chart::Aspect aspect)
{
    ChartShapeAgent agent(element, aspect);
    UpdateThemeColor update(context, agent);
    update.byHueMap(FillPart::Shape);
    update.byHueMap(FillPart::Line);
}

// What is seen where the fill lies over the ground.
ColorClusters seenOver(const SchemeColorInterpreterEx& scheme, const std::optional<drawing::Fill>& fill,
                       const ColorClusters& ground)
{
    const ColorDataList colors = fill ? colorsOfFill(scheme, *fill) : ColorDataList();
    // Without a fill the ground shows as it is.
    if (colors.empty())
        return ground;
    if (FillSummary(*fill).hidesGround())
        return toColorClusters(colors);
    ColorClusters seen;
    for (const ColorData& color : colors) {
        for (const ColorCluster& below : ground) {
            // An alpha of 102 is 0.4 of 255, so the transparency is 0.6. Two colours over three
            // clusters give six blends, each with the weight of the cluster below it.
            const float transparency = 1 - float(qAlpha(color.rgba)) / 255;
            const QColor blend = BEAUTIFYDOCUMENT::blendOverBackground(transparency, color.rgba, below.color);
            seen.push_back(ColorCluster::of(blend.rgb(), below.count));
        }
    }
    return seen;
}

void changeChartTexts(ChangeThemeColorContext& context, Shape& shape)
{
    const SchemeColorInterpreterEx& scheme = context.schemeColors;
    // Sampled once for both rounds, as the slide behind the chart doesn't change while its texts
    // do.
    const ColorClusters slide = context.picture.sampleShapeColors(shape);
    // The labels of points follow those of their series, so they are read when those have their new colour.
    for (const bool ofPoints : {false, true}) {
        // Read anew in each round, so that the second one sees what the first has written. The
        // fill of the first element counts as the area under the whole chart.
        std::vector<chart::Element> elements = chart::Chart(shape).elements();
        const ColorClusters area = seenOver(scheme, elements.front().fill(), slide);
        for (chart::Element& element : elements) {
            if ((element.point() >= 0) != ofPoints)
                continue;
            ChartShapeAgent agent(element);
            // The ground is put together from the back: slide, area, what the element stands on,
            // and its own fill on top.
            UpdateThemeColor(context, agent)
                .toTextColor([&] { return seenOver(scheme, element.fill(), seenOver(scheme, element.ground(), area)); },
                             false);
        }
    }
}

// Its white paper melted into the page, and pale grey on it was hardly darker. In the dark both would shine.
void turnPaperDark(const SchemeColorInterpreterEx& scheme, chart::Element& element)
{
    constexpr float pale = 1.8f, nearlyWhite = 1.1f;
    constexpr double raised = 0.1; // what was darker than the page becomes lighter than it
    const bool isPaper = element.type() == ElementType::ChartArea || element.type() == ElementType::PlotArea ||
                         element.type() == ElementType::Legend;
    const std::optional<drawing::Fill> fill = isPaper ? element.fill() : std::nullopt;
    if (!fill || fill->kind() != drawing::FillType::Solid)
        return;
    // Judged as if it were opaque; its transparency is carried over to the new colour below.
    const QRgb color = fill->color().toRgb(scheme) | 0xFF000000;
    const float contrast = drawing::contrast(color, 0xFFFFFFFF);
    if (BEAUTIFYDOCUMENT::isColored(color) || contrast > pale)
        return;
    drawing::Color dark(drawing::Color::Background1);
    dark.setTransparency(fill->color().transparency());
    // White has a contrast of 1 and becomes the plain page colour. A grey of D9D9D9 has about 1.4,
    // so it turns into the raised tone.
    if (contrast > nearlyWhite)
        dark.setBrightness(raised);
    element.setFill(drawing::Fill::solid(dark), chart::Aspect::Own);
}

} // namespace

void changeChartColor(ChangeThemeColorContext& context, Shape& shape)
{
    writeColorLog("ChangeThemeColorImpl::ChangeChartColorImpl::operator ()", "start chart processing");
    chart::Chart chart(shape);
    if (context.params.applyType != UpdateThemeColorParams::FromTag || chart.isNull())
        return;
    std::vector<chart::Element> elements = chart.elements();
    // The frame's line follows the slide even if the chart's type isn't wanted.
    ChartShapeAgent frame(elements.front());
    UpdateThemeColor(context, frame).byHueMap(FillPart::Line);
    // The type is asked first, so a chart that isn't wanted keeps its own theme.
    if (!isTarget(chart.mainType(), context.params.targetChartTypes) || failed(chart.removeChartThemeAgent()))
        return;

    // The map is built from the colours that the points have now, thus before the loop below
    // changes them.
    const QScopedValueRollback scope(context.hueMap, buildChartHueMap(context.schemeColors,
                                                                      chart.elements(chart::Chart::Points::OneByOne),
                                                                      context.hueMap.themeIndexes));
    for (chart::Element& element : elements) {
        if (element.type() != ElementType::ChartArea)
            changeElementLook(context, element, chart::Aspect::Own);
        if (element.hasMarker())
            changeElementLook(context, element, chart::Aspect::Marker);
    }
    // After the loop, which may have given the paper another fill, and before the texts, which
    // must be read on the final paper.
    if (context.schemeColors.isDarkBackground())
        for (chart::Element& element : elements)
            turnPaperDark(context.schemeColors, element);
    changeChartTexts(context, shape);
}

} // namespace theme_color
