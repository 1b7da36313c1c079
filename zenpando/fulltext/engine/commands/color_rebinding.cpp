#include "zenpando/fulltext/engine/commands/color_rebinding.h"

#include "host/document/cellborders.h"
#include "host/document/design.h"
#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/elements.h"
#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/pictures/drawn_logos.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_format.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/colours/area_contrasts.h"
#include "zenpando/document/slides/colours/color_names.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/fulltext/engine/commands/chart_accents.h"
#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"
#include "zenpando/theme/colour/color_values.h"
#include "zenpando/theme/colour/engine/huecolormap.h"

#include <algorithm>
#include <cmath>
#include <map>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::FillType;
using theme_color::Accent1;
using theme_color::CellFillAgent;
using theme_color::HueShade;
using theme_color::isAsLightAsTint;

namespace
{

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
    if (signalOfWords(color.rgb()) == Signal::Red) // it warns, whatever else is reddish
        return {};
    const auto head = std::ranges::find_if(
        colors, [&](const QColor& one) { return MasterColors::areShades(one.rgb(), color.rgb()); });
    return head == colors.end() || fill.color().isScheme()
               ? HueShade()
               : HueShade{Accent1 + int(head - colors.begin()),
                          theme_color::brightnessBeside(head->rgb(), color.rgb())};
}

// Of pale stripes and cards beside one of the colours.
HueShade tintFor(const QColor& color, const QList<QColor>& colors)
{
    constexpr int leastChroma = 10, nearHue = 20;
    constexpr double darkest = 0.85;
    if (chromaOf(color.rgb()) < leastChroma || color.lightnessF() < darkest)
        return {};
    const auto head = std::ranges::find_if(colors, [&](const QColor& one) {
        return isColored(one.rgb()) && hueDistance(one.rgb(), color.rgb()) <= nearHue;
    });
    return head == colors.end() ? HueShade()
                                : HueShade{Accent1 + int(head - colors.begin()), float(color.lightnessF())};
}

HueShade shadeFor(const drawing::Fill& fill, const QColor& color, const QList<QColor>& colors)
{
    const HueShade accent = accentFor(fill, color, colors);
    const bool isPicked = fill.kind() == FillType::Solid && !fill.color().isScheme();
    return accent.index || !isPicked ? accent : tintFor(color, colors);
}

drawing::Fill inShade(const drawing::Fill& fill, const HueShade& shade)
{
    Color color(Color::SchemeColor(drawing::slotOfThemeIndex(shade.index)));
    color.setBrightness(shade.brightness);
    color.setTransparency(fill.transparency());
    return drawing::Fill::solid(color);
}

// A calm light colour doesn't shout in the light shade of a strong one.
Color calm(Color shade, const QColor& former)
{
    if (former.isValid() && shade.brightness() > 0)
        shade.addTransform(drawing::ColorTransform::SaturationModulate,
                           int(std::lround(drawing::whole * former.hslSaturationF())));
    return shade;
}

HueShade accentForWords(const drawing::Fill& fill, const QList<QColor>& colors)
{
    const QColor color = fill.color().toQColor();
    const auto band =
        std::ranges::find_if(colors, [&](const QColor& one) { return MasterColors::goWith(color.rgb(), one.rgb()); });
    return colors.contains(color) || band == colors.end() || signalOfWords(color.rgb()) == Signal::Red
               ? accentFor(fill, color, colors)
               : HueShade{Accent1 + int(band - colors.begin()),
                          theme_color::brightnessBeside(band->rgb(), color.rgb())};
}

// Words in the colour of the drawings go on sharing it.
void rebindTexts(Shape& shape, const QList<QColor>& colors)
{
    TextRuns changed;
    for (TextRun& run : textRunsOf(shape)) {
        const bool isPicked =
            run.isOwn && run.fill.kind() == FillType::Solid && !run.fill.color().isScheme() && !run.showsLinkColor;
        const HueShade accent = isPicked ? accentForWords(run.fill, colors) : HueShade();
        if (!accent.index)
            continue;
        run.fill = inShade(run.fill, accent);
        changed.push_back(run);
    }
    setTextFills(shape, changed);
}

// Lines or dots in a band keep the step to the colour that they lie on.
void rebindPattern(Shape& shape, const QList<QColor>& colors)
{
    const drawing::Fill fill = shape.fill();
    if (fill.kind() != FillType::Pattern || fill.color().isScheme() || fill.backgroundColor().isScheme())
        return;
    const HueShade accent =
        accentFor(drawing::Fill::solid(fill.backgroundColor()), fill.backgroundColor().toQColor(), colors);
    if (!accent.index)
        return;
    const auto light = [](const Color& color) { return std::sqrt(drawing::relativeLuminance(color.toRgb())); };
    shape.setFill(withColors(fill, [&](const Color& color) {
        Color named(Color::SchemeColor(drawing::slotOfThemeIndex(accent.index)));
        named.setBrightness(std::clamp(accent.brightness + light(color) - light(fill.backgroundColor()), -1.0f, 1.0f));
        named.setTransparency(color.transparency());
        return named;
    }));
}

constexpr int faintestBand = 10; // between the channels

struct TableHead {
    int accent = 0;
    QRgb color = 0;
};

// Nearly grey ones may have the hue of the head, too.
bool isBandBelow(const TableHead& head, QRgb color)
{
    constexpr int faintChroma = 6, nearHue = 20;
    return head.accent != 0 && isAsLightAsTint(color) &&
           (hasHue(color, faintestBand) ||
            (chromaOf(color) >= faintChroma && hueDistance(color, head.color) <= nearHue));
}

// Of a table with one strong colour and pale bands of one hue, which go with it. No accent for others.
TableHead headOfTable(const std::vector<drawing::Fill>& picked, const QList<QColor>& colors)
{
    constexpr int nearHue = 20;
    std::optional<QRgb> band;
    TableHead head;
    for (const drawing::Fill& fill : picked) {
        const QRgb color = fill.color().toRgb();
        if (!hasHue(color, faintestBand))
            continue;
        if (isAsLightAsTint(color)) {
            band = band.value_or(color);
            if (hueDistance(color, *band) > nearHue)
                return {};
            continue;
        }
        const int own = accentFor(fill, QColor(color), colors).index;
        if (own == 0 || (head.accent != 0 && own != head.accent))
            return {};
        head = {own, color};
    }
    return head;
}

void rebindTable(Table& table, const QList<QColor>& colors)
{
    std::vector<CellFillAgent> cells = CellFillAgent::cellsOf(table);
    std::vector<CellFillAgent*> changeable;
    std::vector<drawing::Fill> picked;
    for (CellFillAgent& cell : cells)
        if (const drawing::Fill fill = cell.getForeFill().value_or(drawing::Fill());
            cell.hasOwnFill() && fill.kind() == FillType::Solid && !fill.color().isScheme()) {
            changeable.push_back(&cell);
            picked.push_back(fill);
        }
    const TableHead head = headOfTable(picked, colors);
    for (size_t i = 0; i < picked.size(); ++i) {
        const QColor color = picked[i].color().toQColor();
        const HueShade accent = isBandBelow(head, color.rgb()) ? HueShade{head.accent, float(color.lightnessF())}
                                                               : shadeFor(picked[i], color, colors);
        if (accent.index)
            changeable[i]->setForeFill(drawing::Fill::solid(calm(inShade(picked[i], accent).color(), color)));
    }
    for (CellFillAgent& cell : cells) // a tan is as quiet in any look
        for (const CellBorder border : {CellBorder::Top, CellBorder::Left, CellBorder::Bottom, CellBorder::Right}) {
            cell.addressBorder(border);
            const drawing::Fill line = cell.getLineFill().value_or(drawing::Fill());
            if (!cell.hasOwnBorder() || line.kind() != FillType::Solid || line.color().isScheme() ||
                !isColored(line.color().toRgb()))
                continue;
            if (const HueShade accent = accentFor(line, line.color().toQColor(), colors); accent.index)
                cell.setOutline(inShade(line, accent));
        }
    for (int row = 1; row <= table.rowCount(); ++row)
        for (int column = 1; column <= table.columnCount(); ++column)
            if (Shape* cell = table.cell(row, column)) // some rows have fewer
                rebindTexts(*cell, colors);
}

// Arrows in the theme's colour for words are as plain as these, whatever hue it has.
bool isForWords(const drawing::Fill& fill)
{
    return fill.kind() == FillType::Solid && fill.color().getScheme() == Color::Text1;
}

void rebindShape(Shape& shape, const QList<QColor>& colors)
{
    if (shape.hasChart())
        return giveAccentsToChart(shape);
    if (Table* table = shape.table())
        return rebindTable(*table, colors);
    if (const HueShade fill = shadeFor(shape.fill(), shapeFillColor(&shape), colors); fill.index)
        setFillThemeColor(&shape, fill.index, fill.brightness);
    const drawing::Fill outline = shape.line().fill().value_or(drawing::Fill());
    if (const HueShade line = isForWords(outline) ? HueShade() : accentFor(outline, shapeLineColor(&shape), colors);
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

// Wood or a meadow, which stays as it is: cards and tables that match it do so, too.
bool isOnColoredPicture(_Slide& slide)
{
    constexpr int leastChroma = 24; // of dark wood
    const drawing::PictureAtomPtr picture = page_shares::groundPictureOf(slide);
    const QImage small = picture ? smallCopyOf(*picture) : QImage();
    return !small.isNull() &&
           chromaOf(small.scaled(1, 1, Qt::IgnoreAspectRatio, Qt::SmoothTransformation).pixel(0, 0)) >= leastChroma;
}

void rebindWords(_Slide& slide, const QList<QColor>& colors)
{
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->hasText() && !leaf->api().fill())
            rebindTexts(leaf->api(), colors);
}

void keepCalm(Shape& shape, const QColor& former)
{
    const drawing::Fill fill = shape.fill();
    if (fill.kind() == FillType::Solid && fill.color().brightness() > 0)
        shape.setFill(drawing::Fill::solid(calm(fill.color(), former)));
}

// A meadow with its trees is art as a plain band is. A logo drawn there keeps its colours. A theme that nobody has
// chosen may have no such contrasts as the colours that were picked.
void rebindArt(SlideBase& page, const QList<QColor>& colors)
{
    const TextContrasts before = hasOwnWords(page) ? TextContrasts(page) : TextContrasts();
    const QSet<int> ofLogos = partsOfDrawnLogos(page);
    for (drawing::AbstractShape* leaf : collectSlideShapes(page.shapes(), Collect::Leaves))
        if (!ofLogos.contains(leaf->id())) {
            const QColor former = shapeFillColor(&leaf->api());
            rebindShape(leaf->api(), colors);
            rebindPattern(leaf->api(), colors);
            keepCalm(leaf->api(), former);
        }
    if (!before.isNull())
        keepTextsReadable(page, before);
}

// A pitch or a meadow that goes on beyond its lines.
bool hasArtInColor(SlideBase& page, const QColor& color)
{
    return std::ranges::any_of(collectSlideShapes(page.shapes(), Collect::Leaves), [&](drawing::AbstractShape* leaf) {
        return !leaf->api().isPlaceholder() && shapeFillColor(&leaf->api()) == color;
    });
}

// A slate or a wine red for bands and pages. As an accent it would shout.
bool isDarkTone(const drawing::Fill& fill)
{
    constexpr int leastChroma = 24;
    constexpr float lightest = 0.1f;
    return fill.kind() == FillType::Solid && !fill.color().isScheme() &&
           chromaOf(fill.color().toRgb()) >= leastChroma && drawing::relativeLuminance(fill.color().toRgb()) < lightest;
}

// A slide's own ground in a very dark red or a pale green has stayed as it is: the browns and oranges on it do so, too,
// where blues would clash. Those that go keep their places.
QList<QColor> withoutHueOfGround(const QList<QColor>& colors, _Slide& slide, bool turnsDarkTones)
{
    constexpr int leastOfDark = 16, nearHue = 45; // an amber, too: shades of it are oranges
    const drawing::Fill ground =
        slide.followMasterBackground() == TriTrue ? drawing::Fill() : slide.background().item(1)->fill();
    const QRgb own = ground.color().toRgb();
    if (ground.kind() != FillType::Solid || ground.color().isScheme() || (turnsDarkTones && isDarkTone(ground)))
        return colors;
    QList<QColor> others = colors;
    for (QColor& color : others)
        if (areOfOneHue(own, color.rgb(), nearHue, isDarkColor(own) ? leastOfDark : leastHue))
            color = QColor();
    return others;
}

// A page that is all in one of the colours, which bands and titles elsewhere have too, or in the pale one of a panel.
// Few accents would bear the dark words of a yellow one, unless they are pale. To be asked before what is drawn on
// these pages changes.
void rebindGround(SlideBase& page, const std::vector<SlideBase*>& pages, const QList<QColor>& colors)
{
    constexpr float light = 0.5f, pale = 0.6f;
    Shape* ground = page.followMasterBackground() == TriTrue ? nullptr : page.background().item(1);
    const drawing::Fill fill = ground ? ground->fill() : drawing::Fill();
    if (fill.kind() != FillType::Solid || fill.color().isScheme())
        return;
    const QColor color = fill.color().toQColor();
    const auto hasArt = [&](SlideBase* one) {
        return (one == &page || !isDarkTone(fill)) && hasArtInColor(*one, color);
    };
    if (!shinesAsGround(color) && !std::ranges::any_of(pages, hasArt))
        return;
    HueShade accent = accentFor(fill, color, colors);
    if (drawing::relativeLuminance(color.rgb()) > light)
        accent.brightness = pale;
    if (accent.index)
        ground->setFill(inShade(fill, accent));
    else if (const HueShade tint = tintFor(color, colors); tint.index) {
        ground->setFill(inShade(fill, tint));
        keepCalm(*ground, color);
    }
}

// A bar along an edge is thin, and seen on every page.
bool isLargeOn(const SlideBase& page, const Shape& shape)
{
    constexpr double large = 0.03, whole = 0.9; // of the page
    const double width = shape.width() / page.size().width(), height = shape.height() / page.size().height();
    return width * height >= large || std::max(width, height) >= whole;
}

bool hasDarkBandIn(SlideBase& page, const QColor& color)
{
    return std::ranges::any_of(collectSlideShapes(page.shapes(), Collect::Leaves), [&](drawing::AbstractShape* leaf) {
        return !leaf->api().isPlaceholder() && isLargeOn(page, leaf->api()) && isDarkTone(leaf->api().fill()) &&
               shapeFillColor(&leaf->api()) == color;
    });
}

// Headings, steps and arrows in the tone of the bands around them go with these.
void followDarkBands(_Slide& slide, _Master& former)
{
    std::vector<SlideBase*> pages{&former};
    pages.insert(pages.end(), former.layouts().begin(), former.layouts().end());
    std::map<QRgb, bool> known;
    const auto isOfBands = [&](const drawing::Fill& fill) {
        if (!isDarkTone(fill))
            return false;
        const auto [tone, isNew] = known.try_emplace(fill.color().toRgb());
        if (isNew)
            tone->second = std::ranges::any_of(
                pages, [&](SlideBase* page) { return hasDarkBandIn(*page, QColor(fill.color().toRgb())); });
        return tone->second;
    };
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        if (shape.hasChart() || shape.table())
            continue;
        if (isOfBands(shape.fill()))
            setFillThemeColor(&shape, theme_color::Dark2);
        if (isOfBands(shape.line().fill().value_or(drawing::Fill())))
            setLineThemeColor(&shape, theme_color::Dark2, 0);
        TextRuns words = textRunsOf(shape);
        std::erase_if(words, [&](const TextRun& run) { return !run.isOwn || !isOfBands(run.fill); });
        for (TextRun& run : words)
            run.fill = inShade(run.fill, {theme_color::Dark2});
        setTextFills(shape, words);
    }
}

// What is left in such a tone takes the dark colour of the theme.
void rebindDarkTones(SlideBase& page)
{
    std::vector<Shape*> areas;
    if (page.followMasterBackground() != TriTrue)
        areas.push_back(page.background().item(1));
    for (drawing::AbstractShape* leaf : collectSlideShapes(page.shapes(), Collect::Leaves))
        if (page.kind() != PageKind::Slide && isLargeOn(page, leaf->api()))
            areas.push_back(&leaf->api());
    for (Shape* area : areas)
        if (const drawing::Fill fill = area->fill(); isDarkTone(fill))
            area->setFill(inShade(fill, {theme_color::Dark2}));
    for (drawing::AbstractShape* leaf : collectSlideShapes(page.shapes(), Collect::Leaves))
        if (Table* table = leaf->api().table())
            for (CellFillAgent& cell : CellFillAgent::cellsOf(*table))
                if (const drawing::Fill fill = cell.getForeFill().value_or(drawing::Fill());
                    cell.hasOwnFill() && isDarkTone(fill))
                    cell.setForeFill(inShade(fill, {theme_color::Dark2}));
}

using FilledShapes = std::vector<std::pair<Shape*, drawing::Fill>>;

struct NeutralAreas {
    FilledShapes greys;
    FilledShapes tints; // some may be of one of the greys
};

NeutralAreas neutralAreasOf(_Slide& slide)
{
    constexpr int leastChroma = 10;
    NeutralAreas areas;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const drawing::Fill fill = leaf->api().fill();
        const QColor color = fill.color().toQColor();
        if (fill.kind() != FillType::Solid || fill.color().isScheme() || chromaOf(color.rgb()) < leastChroma)
            continue;
        if (isMiddleGrey(color.rgb()))
            areas.greys.emplace_back(&leaf->api(), fill);
        else if (isAsLightAsTint(color.rgb()))
            areas.tints.emplace_back(&leaf->api(), fill);
    }
    return areas;
}

// A cream beside a taupe is a tint of this one rather than of an orange, and stays where the taupe does.
void keepTintsOfGreys(const NeutralAreas& former)
{
    constexpr int nearHue = 15;
    for (const auto& [shape, fill] : former.tints)
        if (std::ranges::any_of(former.greys, [tint = fill.color().toRgb()](const auto& grey) {
                return !grey.first->fill().color().isScheme() &&
                       hueDistance(grey.second.color().toRgb(), tint) <= nearHue;
            }))
            shape->setFill(fill);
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
    if (isMiddleGrey(shapeFillColor(covering).rgb()))
        return;
    const int above = shapeFillColor(covering).lightness();
    const bool isDarker = above < lightness || (above == lightness && above <= darkest);
    setFillThemeColor(covering, isDarker ? theme_color::Dark2 : theme_color::Light2);
    setGround(isDarker ? Color::Light2 : Color::Dark2);
}

} // namespace

HRESULT rebindSlideColors(KxFullBeautifyController& controller, _Slide& slide, const QColor& dark, _Slide* former)
{
    constexpr float darkest = 0.1f;
    const KxDirtyDocument* copy = controller.workingCopy();
    _Master* master = slide.master();
    if (!copy || !master)
        return S_OK;
    const QList<QColor> colors = controller.colors().masterColors(copy->sourceMasterOf(master->id()));
    if (colors.isEmpty())
        return S_OK;
    const bool isDark = dark.isValid() && drawing::relativeLuminance(dark.rgb()) < darkest;
    contrastGround(slide);
    if (CustomLayout* layout = slide.layout();
        layout && controller.colors().markLayoutTreated(master->id(), layout->id()))
        contrastGround(*layout);
    if (controller.colors().markMasterRebound(master->id())) {
        std::vector<SlideBase*> pages{master};
        pages.insert(pages.end(), master->layouts().begin(), master->layouts().end());
        std::vector<AreaContrasts> before;
        for (SlideBase* page : pages)
            before.emplace_back(*page);
        for (CustomLayout* layout : master->layouts())
            rebindGround(*layout, pages, colors);
        for (CustomLayout* layout : master->layouts()) {
            rebindArt(*layout, colors);
            if (isDark)
                rebindDarkTones(*layout);
        }
        rebindArt(*master, colors);
        if (isDark)
            rebindDarkTones(*master);
        for (const AreaContrasts& areas : before)
            if (const HRESULT code = areas.keep(); failed(code))
                return code;
    }
    rebindGround(slide, {&slide}, colors);
    if (isOnColoredPicture(slide)) {
        rebindWords(slide, colors);
        return S_OK;
    }
    const NeutralAreas neutral = neutralAreasOf(slide);
    rebindShapes(slide, withoutHueOfGround(colors, slide, isDark));
    keepTintsOfGreys(neutral);
    if (isDark) {
        rebindDarkTones(slide);
        if (former)
            followDarkBands(slide, *former->master());
    }
    return S_OK;
}
