/*
 * Recolours a table in two passes over its cells. The first gives fills and borders their colours
 * by a hue map built from this table's own cells, and remembers which cells were refilled and
 * which had text in the shade of their old fill. The table is then added to context.picture, and
 * the second pass fits each cell's text to the ground it now has. Text can't be done in the first
 * pass, because a cell that lets its ground through is sampled from that picture.
 */
#include "zenpando/theme/colour/engine/unit_colors.h"

#include "zenpando/theme/colour/engine/updatethemecolor.h"

#include "host/document/shape.h"

#include <QColor>
#include <QScopedValueRollback>

#include <algorithm>

namespace theme_color
{

namespace
{

// Answers whether the cell has a new fill.
bool changeCellLook(ChangeThemeColorContext& context, CellFillAgent& cell)
{
    UpdateThemeColor update(context, cell);
    const bool hasNewFill = cell.hasOwnFill() && update.byHueMap(FillPart::Shape);
    using enum CellBorder;
    // addressBorder chooses the border that the next two calls on the cell refer to, so it has to
    // come first. New borders don't count in the answer, which is about the fill.
    for (const CellBorder border : {Left, Top, DiagonalDown, DiagonalUp, Right, Bottom}) {
        cell.addressBorder(border);
        if (cell.hasOwnBorder())
            update.byHueMap(FillPart::Line);
    }
    return hasNewFill;
}

// Coloured by hand, and without a light cell.
bool isDark(const SchemeColorInterpreterEx& scheme, const std::vector<CellFillAgent>& cells)
{
    // Lightness is the mean of the largest and smallest channel. 0x26264A has (74 + 38) / 510 =
    // 0.22 and passes; 0xB0104A has 0.38, and a single such cell makes the answer false.
    constexpr double lightest = 0.35;
    return std::ranges::all_of(cells, [&](const CellFillAgent& cell) {
        const std::optional<drawing::Fill> fill = cell.getForeFill();
        return cell.hasOwnFill() && fill && fill->kind() == drawing::FillType::Solid &&
               QColor(fill->color().toRgb(scheme)).lightnessF() <= lightest;
    });
}

// On a dark page it would be a glaring slab in plain accents. Each shade stays as dark as it was.
void keepDark(const SchemeColorInterpreterEx& scheme, HueToIndex& hues)
{
    for (auto hue = hues.begin(); hue != hues.end(); ++hue)
        *hue = asDark(scheme, hue.key(), hue->index);
}

} // namespace

void changeTableColor(ChangeThemeColorContext& context, Shape& shape)
{
    writeColorLog("ChangeThemeColorImpl::ChangeTableColorImpl::operator ()", "start table processing");
    if (context.params.applyType != UpdateThemeColorParams::FromTag || !shape.table())
        return;
    std::vector<CellFillAgent> cells = CellFillAgent::cellsOf(*shape.table());
    // The old map's themeIndexes are read before the new map takes its place. The old map comes
    // back when the function ends, so keepDark changes nothing beyond this table.
    const QScopedValueRollback scope(context.hueMap,
                                     buildCellHueMap(context.schemeColors, cells, context.hueMap.themeIndexes));
    if (context.schemeColors.isDarkBackground() && isDark(context.schemeColors, cells))
        keepDark(context.schemeColors, context.hueMap.hueToIndex);
    // Both sets hold addresses of elements of cells, so that vector must not grow or be reordered
    // from here on.
    QSet<const CellFillAgent*> refilled;     // their texts' colours were chosen for another ground
    QSet<const CellFillAgent*> withItsShade; // and those of these follow the new one
    for (CellFillAgent& cell : cells) {
        // Read before changeCellLook replaces it, as the shade of the text is judged by the old
        // fill.
        const drawing::Fill former = cell.getForeFill().value_or(drawing::Fill());
        if (context.hueMap.hueToIndex.isEmpty() || !changeCellLook(context, cell))
            continue;
        refilled.insert(&cell);
        const QRgb ground = former.kind() == drawing::FillType::Solid ? former.color().toRgb(context.schemeColors) : 0;
        // A refilled cell without text passes too, as there is no run to fail.
        if (std::ranges::all_of(cell.textRuns(), [&](const TextRun& run) { return areInShadeOf(ground, run); }))
            withItsShade.insert(&cell);
    }

    context.picture.addCover(shape);
    for (CellFillAgent& cell : cells) {
        const Ground ground = [&] {
            const drawing::Fill fill = cell.getForeFill().value_or(drawing::Fill());
            return FillSummary(fill).hidesGround() ? toColorClusters(colorsOfFill(context.schemeColors, fill))
                                                   : context.picture.sampleArea(cell.rectangle());
        };
        const TextRuns runs = cell.textRuns();
        UpdateThemeColor update(context, cell);
        // Text is kept, and merely made readable, if its runs are coloured by hand, unseen or
        // links. One run of another kind, or text in the shade of the old fill, sends the cell to
        // toTextColor. Refilled cells are held to minimumContrast, as their ground is new.
        if (!withItsShade.contains(&cell) && std::ranges::all_of(runs, [](const TextRun& run) {
                return run.isOwn || !run.isVisible || run.showsLinkColor;
            }))
            update.keepTextReadable(ground, refilled.contains(&cell) ? minimumContrast(FillPart::Text)
                                                                     : drawing::visibleContrast);
        else
            update.toTextColor(ground, false);
    }
}

} // namespace theme_color
