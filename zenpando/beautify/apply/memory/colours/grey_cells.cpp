/*
 * Lets table cells with greys picked by hand follow a page that turns dark or light, and can give
 * them back. GreyCells notes before the change how the page and the grounds of its tables look;
 * follow() compares that with the new look, swaps greys for shades of theme colours and, on a dark
 * page, darkens pale tints. What was replaced is written into tags of the table's shape, from
 * which giveBack() works without the object. Both ways share the same grey functions, so these
 * must give the same result each time.
 */
#include "zenpando/beautify/apply/memory/colours/grey_cells.h"

#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/beautify/apply/memory/colours/speaking/answer_colors.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/theme/colour/engine/fill_agents.h"
#include "zenpando/theme/colour/engine/huecolormap.h"

#include "host/document/cellborders.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/elements.h"
#include "host/drawing/scheme.h"

#include <QStringList>

#include <algorithm>
#include <functional>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;

namespace
{

// Of a table, where its cells have followed the page.
const QString pickedGreys = QStringLiteral("pickedGreys"), pickedDarks = QStringLiteral("pickedDarks");
// The number is the cell's position in cellsOf(), so darkening and giving back have to walk the
// cells in the same order.
const QString pickedTint = QStringLiteral("pickedTint"); // with the cell's number

// Judged by the theme's two colours alone; a picture or a fill of the slide has no say here, but
// it has in isGroundDark().
bool isPageLight(_Slide& slide)
{
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    return drawing::relativeLuminance(Color(Color::Background1).toRgb(theme)) >
           drawing::relativeLuminance(Color(Color::Text1).toRgb(theme));
}

// A ground that can't be told counts as white, so such a table is taken as standing on light.
bool isGroundDark(const Shape& table)
{
    const SlideGrounds grounds(table.page(), SlideGrounds::PageAlone);
    return isDarkColor(grounds.behind(table.frame()).value_or(Qt::white));
}

// Theme colours are left out since they follow by themselves. This also keeps a cell from being
// turned twice, as the shades put in its place are theme colours.
std::optional<QRgb> pickedGreyOf(const Fill& fill)
{
    constexpr int mostChroma = 19; // of 255: a bluish white is grey beside colours
    if (fill.kind() != drawing::FillType::Solid || fill.color().isScheme() || fill.transparency() > 0)
        return {};
    const QRgb color = fill.color().toRgb() | 0xFF000000;
    return chromaOf(color) <= mostChroma ? std::optional(color) : std::nullopt;
}

// Tied to the theme and not a fixed RGB, so the cell goes along with later changes of the scheme.
Color shadeOf(Color::SchemeColor color, double brightness)
{
    Color shade(color);
    shade.setBrightness(brightness);
    return shade;
}

// As far from the page as it was from white. A dark head goes on bearing white letters; greys between can be seen on
// both.
std::optional<Fill> fillOnDark(QRgb grey)
{
    constexpr int light = 160, dark = 100; // of 255
    constexpr double steps = 0.6, ofHeads = 0.25;
    // F2F2F2 has a grey of 242, which is 0.051 from white and gives a brightness of 0.031; white
    // itself becomes the plain page. A head in 404040, 0.749 from white, gets 0.187. Greys from
    // 101 to 159 give nothing and stay.
    const double fromWhite = 1 - qGray(grey) / 255.0;
    if (qGray(grey) >= light)
        return Fill::solid(shadeOf(Color::Background1, steps * fromWhite));
    return qGray(grey) <= dark ? std::optional(Fill::solid(shadeOf(Color::Background1, ofHeads * fromWhite)))
                               : std::nullopt;
}

// Dark lines turn into the text colour: black takes it in full, a grey of 64 with a brightness of
// -0.25. From 128 on they go by the rule for fills, so 128 to 159 stay.
std::optional<Fill> lineOnDark(QRgb grey)
{
    constexpr int dark = 128; // of 255
    return qGray(grey) < dark ? Fill::solid(shadeOf(Color::Text1, -qGray(grey) / 255.0)) : fillOnDark(grey);
}

// The same the other way round; only cells that were nearly as dark as their page.
std::optional<Fill> fillOnLight(QRgb grey)
{
    constexpr int dark = 100; // of 255
    constexpr double steps = 0.6;
    // Black becomes the plain page, a grey of 51 gets a brightness of -0.12, and all above 100
    // stay.
    return qGray(grey) <= dark ? std::optional(Fill::solid(shadeOf(Color::Background1, -steps * qGray(grey) / 255.0)))
                               : std::nullopt;
}

// White becomes the full text colour, a grey of 204 gets 0.2. Those from 101 to 128 stay as they
// are.
std::optional<Fill> lineOnLight(QRgb grey)
{
    constexpr int light = 128; // of 255
    return qGray(grey) > light ? Fill::solid(shadeOf(Color::Text1, 1 - qGray(grey) / 255.0)) : fillOnLight(grey);
}

// One direction: the tag that notes it and its two rules. The tag is a reference, so its string
// has to live as long; here all are constants of the file.
struct Turn {
    const QString& tag;
    std::optional<Fill> (*fill)(QRgb grey);
    std::optional<Fill> (*line)(QRgb grey);
};
const Turn toDark{pickedGreys, fillOnDark, lineOnDark}, toLight{pickedDarks, fillOnLight, lineOnLight};

using Change = std::function<std::optional<Fill>(const Fill& present, bool isLine)>;

// Offers each cell's own fill and its visible own borders to the change; an empty answer leaves
// them alone. What comes from the table's style is never offered.
HRESULT changeCells(Table& table, const Change& change)
{
    return table.editCells({0, table.rowCount(), 0, table.columnCount()}, [&](Shape& cell) -> HRESULT {
        HRESULT code = S_OK;
        if (const std::optional<Fill> next =
                cell.drawing().hasFillProp() ? change(cell.drawing().ownFill(), false) : std::nullopt)
            code = cell.setFill(*next);
        for (const CellBorder side : {CellBorder::Top, CellBorder::Left, CellBorder::Bottom, CellBorder::Right}) {
            std::optional<drawing::Outline> line = ownBorder(cell, side);
            const std::optional<Fill> next =
                line && line->isVisible() ? change(*line->fill(), true) : std::optional<Fill>();
            // After a failure the other sides of the cell are left, and its code is handed back.
            if (failed(code) || !next)
                continue;
            line->setFill(*next);
            code = setOwnBorder(cell, side, *line);
        }
        return code;
    });
}

// The first failure ends the walk, so tables after it are not visited.
HRESULT forEachTable(_Slide& slide, const std::function<HRESULT(Shape&, Table&)>& visit)
{
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (Table* table = leaf->api().table())
            if (const HRESULT code = visit(leaf->api(), *table); failed(code))
                return code;
    return S_OK;
}

// Those of a style are the theme's.
bool isOfPickedCells(Table& table, const drawing::SchemeColorInterpreter& theme, QRgb page)
{
    // On white, D9D9D9 has a contrast of 1.41 and is looked at, BFBFBF with 1.84 is passed over.
    constexpr float nearby = 1.6f; // contrast to a white or black page
    bool hasGreys = false;
    for (const theme_color::CellFillAgent& cell : theme_color::CellFillAgent::cellsOf(table)) {
        const std::optional<Fill> fill = cell.getForeFill();
        if (!fill || fill->kind() != drawing::FillType::Solid || fill->transparency() > 0 ||
            drawing::contrast(fill->color().toRgb(theme), page) >= nearby)
            continue;
        // One cell near the page's colour that has its fill from the style rules out the whole
        // table, even beside picked greys.
        if (!cell.hasOwnFill())
            return false;
        hasGreys |= pickedGreyOf(*fill).has_value();
    }
    return hasGreys;
}

// Cells without any ground show the page, and go dark with it.
bool isSeenThrough(Table& table)
{
    // Three clear cells of twelve are just enough.
    constexpr double many = 0.25;
    const std::vector<theme_color::CellFillAgent> cells = theme_color::CellFillAgent::cellsOf(table);
    const auto isClear = [](const theme_color::CellFillAgent& cell) {
        const std::optional<Fill> fill = cell.getForeFill();
        return !fill || fill->kind() == drawing::FillType::None;
    };
    return double(std::ranges::count_if(cells, isClear)) >= many * double(cells.size());
}

bool hasPaleRed(Table& table, const drawing::SchemeColorInterpreter& theme)
{
    return std::ranges::any_of(theme_color::CellFillAgent::cellsOf(table), [&](const auto& cell) {
        const std::optional<colored::Paint> paint = colored::paintOf(cell.getForeFill(), theme);
        return paint && colored::isPaleRedOrOrange(paint->color);
    });
}

HRESULT turnGreys(Shape& shape, const Turn& way, const drawing::SchemeColorInterpreter& theme)
{
    QStringList greys;
    // Asked before any cell changes, as the answer depends on all of them together.
    const bool isBesideRed = hasPaleRed(*shape.table(), theme);
    const HRESULT code = changeCells(*shape.table(), [&](const Fill& present, bool isLine) {
        const std::optional<QRgb> grey = pickedGreyOf(present);
        // Beside a pale red a greenish grey speaks as its counterpart, so it is not turned into a
        // shade of the page. Lines have no such meaning.
        const bool isGreen = grey && !isLine && isBesideRed && colored::isHintOfGreen(*grey);
        const std::optional<Fill> next = !grey || isGreen ? std::nullopt : isLine ? way.line(*grey) : way.fill(*grey);
        // Each grey is noted once, by name, however many cells or borders have it. giveBack()
        // finds the cells by their shade, so no positions are needed.
        if (const QString name = next ? QColor(*grey).name() : QString(); next && !greys.contains(name))
            greys << name;
        return next;
    });
    // A table without any turned grey gets no tag, and giveBack() passes over it.
    return failed(code) || greys.isEmpty() ? code : shape.tags().add(way.tag, greys.join(' '));
}

// Beside the others, pale colours would glare. They stay as near to the page as they were, and none is the loudest.
HRESULT darkenTints(Shape& shape, const drawing::SchemeColorInterpreter& theme)
{
    constexpr double darkest = -0.9, step = 0.05, loudest = 0.6; // saturation: pale, a rose and a grey green are alike
    constexpr float leastApart = 1.4f;
    const QRgb page = Color(Color::Background1).toRgb(theme);
    std::vector<theme_color::CellFillAgent> cells = theme_color::CellFillAgent::cellsOf(*shape.table());
    for (size_t number = 0; number < cells.size(); ++number) {
        const std::optional<Fill> fill = cells[number].getForeFill();
        // Cells that have their fill from the style are left out, as are colours too dark to
        // glare.
        if (!fill || !cells[number].hasOwnFill() || fill->kind() != drawing::FillType::Solid ||
            !theme_color::isAsLightAsTint(fill->color().toRgb(theme)))
            continue;
        // A tint that had a contrast of 1.2 to white gets at least 1.4 to the page, so it can
        // still be told from it; one that had 1.8 keeps that.
        const float apart = std::max(leastApart, drawing::contrast(fill->color().toRgb(theme), 0xFFFFFFFF));
        Color shade = fill->color();
        // A saturation of 0.9 is scaled by 0.6 / 0.9, to two thirds; paler ones stay.
        if (const double saturation = QColor(shade.toRgb(theme)).hslSaturationF(); saturation > loudest)
            shade.setTransform(drawing::ColorTransform::SaturationModulate, drawing::whole * loudest / saturation);
        // From the darkest upwards, so the first shade that is far enough from the page is also
        // the darkest that will do. If none is, the last one tried is used, close to the lightness
        // of the tint.
        for (double brightness = darkest; brightness < 0; brightness += step) {
            shade.setBrightness(brightness);
            if (drawing::contrast(shade.toRgb(theme), page) >= apart)
                break;
        }
        cells[number].setForeFill(Fill::solid(shade));
        HRESULT code = noteOwnColors(shape.tags(), pickedTint + QString::number(number), Fill::solid(shade), *fill);
        // giveBack() looks for this tag before it asks for any tints, so a table with tints alone
        // needs it as well, with no greys in it.
        if (!failed(code) && !shape.tags().contains(pickedGreys))
            code = shape.tags().add(pickedGreys, {});
        if (failed(code))
            return code;
    }
    return S_OK;
}

// Goes through all cells, as the tags and not the cells tell which were darkened; a cell without a
// fill is compared as an empty one.
HRESULT giveTintsBack(Shape& shape)
{
    std::vector<theme_color::CellFillAgent> cells = theme_color::CellFillAgent::cellsOf(*shape.table());
    for (size_t number = 0; number < cells.size(); ++number) {
        const HRESULT code = takeOwnColors(shape.tags(), pickedTint + QString::number(number),
                                           cells[number].getForeFill().value_or(Fill()), [&](const Fill& own) {
                                               cells[number].setForeFill(own);
                                               return S_OK;
                                           });
        if (failed(code))
            return code;
    }
    return S_OK;
}

} // namespace

// Has to be made while the slide still has its former look, as follow() can't find out later what
// was dark then. Tables are known by the ids of their shapes.
GreyCells::GreyCells(_Slide& slide)
    : m_wasLight(isPageLight(slide))
{
    forEachTable(slide, [&](Shape& shape, Table&) {
        if (isGroundDark(shape))
            m_onDark.insert(shape.id());
        if (shape.tags().contains(pickedGreys))
            m_following.insert(shape.id());
        return S_OK;
    });
}

HRESULT GreyCells::follow(_Slide& slide) const
{
    const bool isLight = isPageLight(slide);
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    return forEachTable(slide, [&](Shape& shape, Table& table) {
        const bool hasOwnColors = shape.tags().contains(TagKey::tableSkin); // for each theme
        // On a light page only tables turn that stood on dark and no longer do. On a dark one all
        // turn if the page was light; if it was dark already, only those that had followed it
        // before.
        const bool turns = isLight ? m_onDark.contains(shape.id()) && !isGroundDark(shape)
                                   : m_wasLight || m_following.contains(shape.id());
        if (hasOwnColors || !turns)
            return S_OK;
        HRESULT code = S_OK;
        // Compared with the page that the greys were picked for: white if it is dark now, black if
        // it is light.
        if (isOfPickedCells(table, theme, isLight ? 0xFF000000 : 0xFFFFFFFF))
            code = turnGreys(shape, isLight ? toLight : toDark, theme);
        else if (isLight || !isSeenThrough(table) ||
                 (m_onDark.contains(shape.id()) && !m_following.contains(shape.id()))) // they shone before
            return S_OK;
        // Tints come after the greys, and only on a dark page.
        return failed(code) || isLight ? code : darkenTints(shape, theme);
    });
}

// The shade of each noted grey is worked out again and compared with the present fill or line. A
// cell that got another colour since matches none and keeps it.
HRESULT GreyCells::giveBack(_Slide& slide)
{
    return forEachTable(slide, [](Shape& shape, Table& table) {
        for (const Turn& turn : {toDark, toLight}) {
            if (!shape.tags().contains(turn.tag))
                continue;
            const QStringList greys = shape.tags().value(turn.tag).split(' ', Qt::SkipEmptyParts);
            HRESULT code = changeCells(table, [&](const Fill& present, bool isLine) -> std::optional<Fill> {
                for (const QString& name : greys) {
                    const QRgb grey = QColor(name).rgb();
                    if (present == (isLine ? turn.line(grey) : turn.fill(grey)))
                        return Fill::solid(Color::fromRgb(grey));
                }
                return {};
            });
            // Only once the cells have their greys again; after a failure the tag remains, and
            // with it the knowledge of what was there.
            if (!failed(code))
                code = shape.tags().remove(turn.tag);
            if (!failed(code))
                code = giveTintsBack(shape);
            if (failed(code))
                return code;
        }
        return S_OK;
    });
}
