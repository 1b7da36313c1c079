#include "zenpando/fulltext/engine/commands/color_rebinding.h"

#include "host/document/design.h"
#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/charts/chartelements.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_format.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"
#include "zenpando/theme/colour/color_values.h"
#include "zenpando/theme/colour/engine/huecolormap.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::FillType;
using theme_color::Accent1;
using theme_color::CellFillAgent;
using theme_color::HueShade;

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

// Greys stay: as accents they would shout. So does what is bound already to one of several equal accents. A shade of
// one of the colours takes the same accent.
HueShade accentFor(const drawing::Fill& fill, const QColor& color, const QList<QColor>& colors)
{
    constexpr int leastChroma = 24;
    const int present = fill.kind() == FillType::Solid ? theme_color::themeIndexOf(fill.color()) : 0;
    const bool isBound = theme_color::isAccent(present) && colors.value(present - Accent1) == color;
    if (!color.isValid() || chromaOf(color.rgb()) < leastChroma || isBound)
        return {};
    if (const int position = colors.indexOf(color); position >= 0)
        return {Accent1 + position};
    const auto head = std::ranges::find_if(
        colors, [&](const QColor& one) { return MasterColors::areShades(one.rgb(), color.rgb()); });
    return head == colors.end() || fill.color().isScheme()
               ? HueShade()
               : HueShade{Accent1 + int(head - colors.begin()),
                          theme_color::brightnessBeside(head->rgb(), color.rgb())};
}

drawing::Fill inShade(const drawing::Fill& fill, const HueShade& shade)
{
    Color color(Color::SchemeColor(drawing::slotOfThemeIndex(shade.index)));
    color.setBrightness(shade.brightness);
    color.setTransparency(fill.transparency());
    return drawing::Fill::solid(color);
}

// Words in the colour of the drawings go on sharing it.
void rebindTexts(Shape& shape, const QList<QColor>& colors)
{
    TextRuns changed;
    for (TextRun& run : textRunsOf(shape)) {
        const bool isPicked =
            run.isOwn && run.fill.kind() == FillType::Solid && !run.fill.color().isScheme() && !run.showsLinkColor;
        const HueShade accent = isPicked ? accentFor(run.fill, run.fill.color().toQColor(), colors) : HueShade();
        if (!accent.index)
            continue;
        run.fill = inShade(run.fill, accent);
        changed.push_back(run);
    }
    setTextFills(shape, changed);
}

void rebindTable(Table& table, const QList<QColor>& colors)
{
    for (CellFillAgent& cell : CellFillAgent::cellsOf(table)) {
        const drawing::Fill fill = cell.getForeFill().value_or(drawing::Fill());
        if (!cell.hasOwnFill() || fill.kind() != FillType::Solid || fill.color().isScheme())
            continue;
        if (const HueShade accent = accentFor(fill, fill.color().toQColor(), colors); accent.index)
            cell.setForeFill(inShade(fill, accent));
    }
}

void rebindShape(Shape& shape, const QList<QColor>& colors)
{
    if (shape.hasChart())
        return resetChart(shape);
    if (Table* table = shape.table())
        return rebindTable(*table, colors);
    if (const HueShade fill = accentFor(shape.fill(), shapeFillColor(&shape), colors); fill.index)
        setFillThemeColor(&shape, fill.index, fill.brightness);
    if (const HueShade line = accentFor(shape.line().fill().value_or(drawing::Fill()), shapeLineColor(&shape), colors);
        line.index)
        setLineThemeColor(&shape, line.index, line.brightness);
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

// An animal or a tree of many outlines, no plain ornament.
bool isDrawnPicture(const Shape& shape)
{
    constexpr long fewest = 8;
    const ShapeRange parts = shape.groupItems();
    return std::ranges::count_if(parts, [](const Shape* part) {
               const std::optional<drawing::Geometry2D> form = part->drawing().geometry();
               return form && form->isCustom() && !part->drawing().hasText();
           }) >= fewest;
}

// Drawn pictures stay, and so does what stands around them in shades of their colour: a meadow, trees.
void rebindArt(SlideBase& page, const QList<QColor>& colors)
{
    std::vector<QRgb> ofPictures;
    for (const Shape* shape : page.shapes().range())
        if (isDrawnPicture(*shape))
            for (Shape* part : shape->groupItems())
                if (const QColor color = shapeFillColor(part); color.isValid())
                    ofPictures.push_back(color.rgb());
    const auto belongsToPicture = [&](const QColor& color) {
        return color.isValid() && std::ranges::any_of(ofPictures, [&](QRgb one) {
                   return one == color.rgb() || theme_color::areOfOneFamily(one, color.rgb());
               });
    };
    for (drawing::AbstractShape* leaf : collectSlideShapes(page.shapes(), Collect::Leaves))
        if (!belongsToPicture(shapeFillColor(&leaf->api())))
            rebindShape(leaf->api(), colors);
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
            rebindArt(*layout, colors);
        rebindArt(*master, colors);
    }
    rebindShapes(slide, colors);
}
