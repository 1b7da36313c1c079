#include "zenpando/fulltext/engine/commands/color_rebinding.h"

#include "host/document/design.h"
#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/charts/chartelements.h"
#include "zenpando/document/shapes/shape_format.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"
#include "zenpando/theme/colour/color_values.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::FillType;
using theme_color::Accent1;

namespace
{

void resetChart(Shape& shape)
{
    constexpr int colourfulStyle = 10;
    chart::Chart chart(shape);
    const bool isOfLines = chart.mainType() == chart::Kind::Line || chart.mainType() == chart::Kind::Scatter;
    for (chart::Element& element : chart.elements()) {
        if (element.type() != chart::ElementType::Series)
            continue;
        const bool showsOnlyMarkers = isOfLines && !element.lineFill();
        if (!showsOnlyMarkers)
            element.setLineFill({});
        element.setFill({});
        if (element.hasMarker()) {
            element.setFill({}, chart::Aspect::Marker);
            element.setLineFill({}, chart::Aspect::Marker);
        }
    }
    chart.removeChartThemeAgent();
    chart.setStyle(colourfulStyle);
}

// Greys stay: as accents they would shout. So does what is bound already to one of several equal accents.
int accentFor(const drawing::Fill& fill, const QColor& color, const QList<QColor>& colors)
{
    constexpr int leastChroma = 24;
    const auto [least, most] = std::minmax({color.red(), color.green(), color.blue()});
    const int position = color.isValid() && most - least >= leastChroma ? colors.indexOf(color) : -1;
    const int present = fill.kind() == FillType::Solid ? theme_color::themeIndexOf(fill.color()) : 0;
    const bool isBound = theme_color::isAccent(present) && colors.value(present - Accent1) == color;
    return position < 0 || isBound ? theme_color::NoThemeColor : Accent1 + position;
}

// Words in the colour of the drawings go on sharing it.
void rebindTexts(Shape& shape, const QList<QColor>& colors)
{
    TextRuns changed;
    for (TextRun& run : textRunsOf(shape)) {
        const bool isPicked =
            run.isOwn && run.fill.kind() == FillType::Solid && !run.fill.color().isScheme() && !run.showsLinkColor;
        const int accent = isPicked ? accentFor(run.fill, run.fill.color().toQColor(), colors) : 0;
        if (!accent)
            continue;
        run.fill = drawing::Fill::solid(Color(Color::SchemeColor(drawing::slotOfThemeIndex(accent))));
        changed.push_back(run);
    }
    setTextFills(shape, changed);
}

void rebindShape(Shape& shape, const QList<QColor>& colors)
{
    if (shape.hasChart())
        return resetChart(shape);
    if (const int fill = accentFor(shape.fill(), shapeFillColor(&shape), colors))
        setFillThemeColor(&shape, fill);
    if (const int line = accentFor(shape.line().fill().value_or(drawing::Fill()), shapeLineColor(&shape), colors))
        setLineThemeColor(&shape, line);
    if (shape.drawing().hasText())
        rebindTexts(shape, colors);
    for (Shape* member : shape.groupItems())
        rebindShape(*member, colors);
}

void rebindShapes(SlideBase& page, const QList<QColor>& colors)
{
    for (Shape* shape : page.shapes().range())
        rebindShape(*shape, colors);
}

// The frontmost plain shape that covers nearly all of the page; null without one.
Shape* coveringShape(SlideBase& page)
{
    constexpr double leastShare = 0.85;
    const QSizeF size = page.size();
    Shape* covering = nullptr;
    for (Shape* shape : page.shapes().range()) {
        const bool covers = double(shape->width()) * shape->height() >= leastShare * size.width() * size.height();
        if (shape->type() == ShapeType::AutoShape && covers && shapeFillColor(shape).isValid())
            covering = shape;
    }
    return covering;
}

// The page's ground and what covers it take one dark and one light colour of the theme. Pictures and gradients stay,
// and a plain ground is the theme's business.
void contrastGround(SlideBase& page)
{
    constexpr int darkest = 50;
    Shape* background = page.background().item(1);
    const drawing::Fill ground = background ? background->fill() : drawing::Fill();
    if (ground.kind() != FillType::Solid && ground.kind() != FillType::Pattern)
        return;
    const auto setGround = [&](Color::SchemeColor color) {
        if (ground.kind() == FillType::Pattern)
            background->fillFormat().setForeColor(Color(color));
    };
    const drawing::SchemeColorInterpreter theme = page.themeAgent().interpreter();
    const int lightness = ground.color().toQColor(&theme).lightness();
    Shape* covering = coveringShape(page);
    if (!covering)
        return setGround(lightness <= darkest ? Color::Dark2 : Color::Light2);
    const int above = shapeFillColor(covering).lightness();
    const bool isDarker = above < lightness || (above == lightness && above <= darkest);
    setFillThemeColor(covering, isDarker ? theme_color::Dark2 : theme_color::Light2);
    setGround(isDarker ? Color::Light2 : Color::Dark2);
}

} // namespace

void rebindSlideColors(KxFullBeautifyController& controller, _Slide& slide)
{
    const KxDirtyDocument* copy = controller.workingCopy();
    _Master* master = slide.master();
    if (!copy || !master)
        return;
    const QList<QColor> colors = controller.colors().masterColors(copy->sourceMasterOf(master->id()));
    if (colors.isEmpty())
        return;
    contrastGround(slide);
    if (CustomLayout* layout = slide.layout();
        layout && controller.colors().markLayoutTreated(master->id(), layout->id()))
        contrastGround(*layout);
    if (controller.colors().markMasterRebound(master->id())) {
        for (CustomLayout* layout : master->layouts())
            rebindShapes(*layout, colors);
        rebindShapes(*master, colors);
    }
    rebindShapes(slide, colors);
}
