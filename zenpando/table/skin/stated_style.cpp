/*
 * Moves a table's look from its style into its cells. For each cell that isn't covered by a merge,
 * readLook collects the fill, borders and run fonts that it shows; then, in one edit of the cells,
 * the style is removed and CellLook::write puts back what was collected. Reading has to be
 * finished before that, because the looks come from the style.
 */
#include "zenpando/table/skin/stated_style.h"

#include "host/document/cellborders.h"
#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/tablestyle.h"

namespace
{

struct RunLook {
    TextRange run;
    bool bold;
    bool italic;
    drawing::Color color;
};

// What a cell shows that it doesn't say itself.
struct CellLook {
    Shape* cell;
    std::optional<drawing::Fill> fill;
    std::vector<std::pair<CellBorder, drawing::Outline>> borders;
    objtable::CellTextStyle text;
    std::vector<RunLook> runs;

    HRESULT write() const;
};

CellLook readLook(const Table& table, const objtable::TableStyle& style, int row, int column)
{
    using objtable::CellEdge;
    const drawing::IThemeAgent& theme = table.shape().page().themeAgent();
    CellLook look{table.cell(row, column), {}, {}, style.text(row, column), {}};
    // A fill that the cell states itself is left alone. Otherwise the style's fill for this place
    // counts, and failing that the style's background for the whole table.
    if (!look.cell->drawing().hasFillProp()) {
        look.fill = style.fill(row, column, theme);
        if (!look.fill)
            look.fill = style.background(theme);
    }
    // Sides with a border of their own are skipped. The style is asked with the whole merged area,
    // so a cell over two rows gets the bottom line of the second.
    for (const auto& [border, edge] : {std::pair(CellBorder::Left, CellEdge::Left),
                                       {CellBorder::Top, CellEdge::Top},
                                       {CellBorder::Right, CellEdge::Right},
                                       {CellBorder::Bottom, CellEdge::Bottom}})
        if (!ownBorder(*look.cell, border))
            if (const auto line = style.border(table.mergeArea(row, column), edge, theme))
                look.borders.emplace_back(border, *line);
    const TextRange text = look.cell->textFrame().textRange();
    for (int number = 1; number <= text.runCount(); ++number) {
        const TextRange run = text.run(number);
        const Font font = run.font();
        // Taken run by run, since words in one cell can differ; one value for the cell would level
        // them.
        look.runs.push_back({run, font.bold() != 0, font.italic() != 0, font.color()});
    }
    return look;
}

HRESULT CellLook::write() const
{
    // The first failure is kept: every later write is skipped once the code has failed.
    HRESULT code = fill ? cell->setFill(*fill) : S_OK;
    for (const auto& [border, line] : borders)
        if (succeeded(code))
            code = setOwnBorder(*cell, border, line);
    for (const RunLook& run : runs) {
        Font font = run.run.font();
        // Bold, italic and colour are written only where the style has a say in them; otherwise
        // the run's font isn't touched.
        if (succeeded(code) && text.bold)
            code = font.setBold(run.bold);
        if (succeeded(code) && text.italic)
            code = font.setItalic(run.italic);
        if (succeeded(code) && text.color)
            code = font.setColor(run.color);
    }
    return code;
}

} // namespace

HRESULT stateTableStyle(Table& table)
{
    const objtable::TableStyle style(table);
    std::vector<CellLook> cells; // all are read before the first edit
    for (int row = 1; row <= table.rowCount(); ++row)
        for (int column = 1; column <= table.columnCount(); ++column) {
            // The area counts from 0, the loops from 1. Covered cells are passed over, as their
            // first cell speaks for the area.
            const CellBlock area = table.mergeArea(row, column);
            if (area.firstRow == row - 1 && area.firstColumn == column - 1 && table.cell(row, column))
                cells.push_back(readLook(table, style, row, column));
        }
    return table.editCells([&] {
        HRESULT code = table.removeStyle(); // first: what is shown already isn't written
        for (const CellLook& cell : cells)
            if (succeeded(code))
                code = cell.write();
        return code;
    });
}
