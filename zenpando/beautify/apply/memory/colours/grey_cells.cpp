#include "zenpando/beautify/apply/memory/colours/grey_cells.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/cellborders.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/scheme.h"

#include <QStringList>

#include <functional>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;

namespace
{

const QString pickedGreys = QStringLiteral("pickedGreys"); // of a table, where its cells have followed the page

bool isPageLight(_Slide& slide)
{
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    return drawing::relativeLuminance(Color(Color::Background1).toRgb(theme)) >
           drawing::relativeLuminance(Color(Color::Text1).toRgb(theme));
}

std::optional<QRgb> pickedGreyOf(const Fill& fill)
{
    constexpr int mostChroma = 19; // of 255: a bluish white is grey beside colours
    if (fill.kind() != drawing::FillType::Solid || fill.color().isScheme() || fill.transparency() > 0)
        return {};
    const QRgb color = fill.color().toRgb() | 0xFF000000;
    return chromaOf(color) <= mostChroma ? std::optional(color) : std::nullopt;
}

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
    const double fromWhite = 1 - qGray(grey) / 255.0;
    if (qGray(grey) >= light)
        return Fill::solid(shadeOf(Color::Background1, steps * fromWhite));
    return qGray(grey) <= dark ? std::optional(Fill::solid(shadeOf(Color::Background1, ofHeads * fromWhite)))
                               : std::nullopt;
}

std::optional<Fill> lineOnDark(QRgb grey)
{
    constexpr int dark = 128; // of 255
    return qGray(grey) < dark ? Fill::solid(shadeOf(Color::Text1, -qGray(grey) / 255.0)) : fillOnDark(grey);
}

using Change = std::function<std::optional<Fill>(const Fill& present, bool isLine)>;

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
            if (failed(code) || !next)
                continue;
            line->setFill(*next);
            code = setOwnBorder(cell, side, *line);
        }
        return code;
    });
}

HRESULT forEachTable(_Slide& slide, const std::function<HRESULT(Shape&, Table&)>& visit)
{
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (Table* table = leaf->api().table())
            if (const HRESULT code = visit(leaf->api(), *table); failed(code))
                return code;
    return S_OK;
}

// Pale colours stay as pale, and white goes with them: stripes in light and dark would be worse than a light table.
bool isLightByGreys(Table& table, const drawing::SchemeColorInterpreter& theme)
{
    constexpr float pale = 1.6f; // contrast to white
    bool hasLightCells = false;
    for (const theme_color::CellFillAgent& cell : theme_color::CellFillAgent::cellsOf(table)) {
        const std::optional<Fill> fill = cell.getForeFill();
        if (!fill || fill->kind() != drawing::FillType::Solid || fill->transparency() > 0 ||
            drawing::contrast(fill->color().toRgb(theme), 0xFFFFFFFF) >= pale)
            continue;
        if (!cell.hasOwnFill() || !pickedGreyOf(*fill))
            return false;
        hasLightCells = true;
    }
    return hasLightCells;
}

} // namespace

GreyCells::GreyCells(_Slide& slide)
    : m_wasLight(isPageLight(slide))
{
    forEachTable(slide, [&](Shape& shape, Table&) {
        if (shape.tags().contains(pickedGreys))
            m_following.insert(shape.id());
        return S_OK;
    });
}

HRESULT GreyCells::follow(_Slide& slide) const
{
    if (isPageLight(slide))
        return S_OK;
    return forEachTable(slide, [&](Shape& shape, Table& table) {
        const bool hasOwnColors = shape.tags().contains(TagKey::tableSkin); // for each theme
        if (hasOwnColors || !(m_wasLight || m_following.contains(shape.id())) ||
            !isLightByGreys(table, slide.themeAgent().interpreter()))
            return S_OK;
        QStringList greys;
        const HRESULT code = changeCells(table, [&](const Fill& present, bool isLine) {
            const std::optional<QRgb> grey = pickedGreyOf(present);
            const std::optional<Fill> next = !grey ? std::nullopt : isLine ? lineOnDark(*grey) : fillOnDark(*grey);
            if (const QString name = next ? QColor(*grey).name() : QString(); next && !greys.contains(name))
                greys << name;
            return next;
        });
        return failed(code) || greys.isEmpty() ? code : shape.tags().add(pickedGreys, greys.join(' '));
    });
}

HRESULT GreyCells::giveBack(_Slide& slide)
{
    return forEachTable(slide, [](Shape& shape, Table& table) {
        if (!shape.tags().contains(pickedGreys))
            return S_OK;
        const QStringList greys = shape.tags().value(pickedGreys).split(' ');
        const HRESULT code = changeCells(table, [&](const Fill& present, bool isLine) -> std::optional<Fill> {
            for (const QString& name : greys) {
                const QRgb grey = QColor(name).rgb();
                if (present == (isLine ? lineOnDark(grey) : fillOnDark(grey)))
                    return Fill::solid(Color::fromRgb(grey));
            }
            return {};
        });
        return failed(code) ? code : shape.tags().remove(pickedGreys);
    });
}
