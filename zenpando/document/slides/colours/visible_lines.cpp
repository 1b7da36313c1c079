/*
 * Keeps the lines of tables and smart arts visible after colours have changed. For both, contrasts
 * are measured before the change with contrastsOfRules or faintestLine, and handed afterwards to
 * keepRules or keepLines, which recolour what has become too weak. Table lines are found by one
 * walk that serves both measuring and repairing, so a line has the same key both times.
 */
#include "zenpando/document/slides/colours/visible_lines.h"

#include "zenpando/document/slides/colours/showing_colors.h"

#include "host/document/cellborders.h"
#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/document/smartart.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/tablestyle.h"

#include <algorithm>
#include <map>

using drawing::Color;
using drawing::Fill;

namespace BEAUTIFYDOCUMENT::visible
{

// The lines between cells that show what lies behind the table.
template<class Visit>
static void forEachRule(const Table& table, Visit visit)
{
    using objtable::CellEdge;
    const objtable::TableStyle style(table);
    const drawing::IThemeAgent& theme = table.shape().page().themeAgent();
    for (int row = 1; row <= table.rowCount(); ++row)
        for (int column = 1; column <= table.columnCount(); ++column) {
            const CellBlock area = table.mergeArea(row, column);
            const Shape* cell = table.cell(row, column);
            // Passes over cells that are not the first of their merged area: with rows 1 and 2
            // merged, row 2 has firstRow 0 instead of 1. Filled cells are passed over too, as
            // nothing behind the table shows there. A fill property of the cell itself decides
            // alone; without one, the fill or the background of the style counts.
            if (!cell || area.firstRow != row - 1 || area.firstColumn != column - 1 ||
                (cell->drawing().hasFillProp()
                     ? bool(cell->drawing().ownFill())
                     : style.fill(row, column, theme).value_or(Fill()) || style.background(theme).value_or(Fill())))
                continue;
            for (const auto& [side, edge] : {std::pair(CellBorder::Top, CellEdge::Top),
                                             {CellBorder::Left, CellEdge::Left},
                                             {CellBorder::Bottom, CellEdge::Bottom},
                                             {CellBorder::Right, CellEdge::Right}}) {
                // A border set on the cell goes before that of the style. The line between two
                // cells can be visited twice, as the right side of one and the left side of the
                // other.
                const std::optional<drawing::Outline> own = ownBorder(*cell, side);
                const std::optional<drawing::Outline> line = own ? own : style.border(area, edge, theme);
                if (line && line->isVisible())
                    visit(ShapeContrasts::Rule{row, column, side}, *line);
            }
        }
}

ShapeContrasts::Rules contrastsOfRules(const Table& table, const Ground& ground, const ShapeReader& reader)
{
    ShapeContrasts::Rules contrasts;
    forEachRule(table, [&](const ShapeContrasts::Rule& rule, const drawing::Outline& line) {
        contrasts[rule] = contrastOf(*line.fill(), ground, reader.theme());
    });
    return contrasts;
}

HRESULT keepRules(Table& table, const ShapeContrasts::Rules& before, const Ground& ground, const ShapeReader& reader)
{
    constexpr float faint = 1.1f;
    std::map<ShapeContrasts::Rule, drawing::Outline> changed;
    forEachRule(table, [&](const ShapeContrasts::Rule& rule, drawing::Outline line) {
        const auto known = before.find(rule);
        const float former = known == before.end() ? 0 : known->second;
        // A line that was seen must still be seen, and a faint one from 1.1 upwards must reach
        // unseen. Below that, or when the line was not there before, the floor is 0 and the line
        // is left alone.
        const float least = former >= seen ? seen : former >= faint ? unseen : 0;
        if (contrastOf(*line.fill(), ground, reader.theme()) >= least)
            return;
        // The aim is the former contrast, capped at seen, so a faint line does not come out
        // stronger than it was.
        if (const auto color = colorThatShows(false, ground, reader, former, std::min(former, seen))) {
            line.setFill(recolored(*line.fill(), *color));
            // Collected first and written later, so the table does not change while its cells are
            // being visited, and one without weak lines is not edited at all.
            changed.emplace(rule, line);
        }
    });
    if (changed.empty())
        return S_OK;
    // The first border that fails ends the edit, and its code goes back to the caller.
    return table.editCells([&] {
        for (const auto& [rule, line] : changed)
            if (const HRESULT code = setOwnBorder(*table.cell(rule.row, rule.column), rule.side, line); failed(code))
                return code;
        return S_OK;
    });
}

float faintestLine(Shape& art, const ShapeReader& reader)
{
    float least = 0;
    // Used here just to visit the lines: the visitor returns no colour, so none is given to them.
    recolorSmartArtLines(art, [&](const QRectF& place, const Fill& fill) {
        const float contrast = contrastOf(fill, reader.groundAt(place), reader.theme());
        // Here 0 means that no line has come yet. Contrasts of 3, 1.5 and 2 leave 3, then 1.5,
        // then 1.5; an art without lines yields 0.
        least = least == 0 ? contrast : std::min(least, contrast);
        return std::optional<Color>();
    });
    return least;
}

void keepLines(Shape& art, float former, const ShapeReader& reader)
{
    // A former value of 0, from an art without lines, ends here too. Otherwise one weak line is
    // enough to go on.
    if (former < seen || faintestLine(art, reader) >= seen)
        return;
    recolorSmartArtLines(art, [&](const QRectF& place, const Fill& fill) {
        const Ground ground = reader.groundAt(place);
        // Lines that still show keep their colour, and so do those with no known ground to measure
        // against.
        return ground.empty() || contrastOf(fill, ground, reader.theme()) >= seen
                   ? std::nullopt
                   : colorThatShows(false, ground, reader, former, seen);
    });
}

} // namespace BEAUTIFYDOCUMENT::visible
