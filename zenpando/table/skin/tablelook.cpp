/*
 * Collects how a table shall look and then writes it to the table as one edit. The constructor
 * takes the size and the merged areas; the setters then change only arrays in memory, one for
 * cells and two for the lines between them. writeTo() finds the cells and hands each to
 * writeCell(), which reads colours from the first cell of its merged area and borders from the
 * pieces along that area's edge. Merges made after construction aren't noticed, so a look should
 * be built and written without changes to the table between.
 */
#include "zenpando/table/skin/tablelook.h"

#include "host/document/cellborders.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"

#include <algorithm>
#include <cmath>

using drawing::Color;
using drawing::Fill;
using drawing::Outline;

// Lines belong to the grid and not to cells, so there is one more of them than rows or columns. A
// table of 3 rows and 4 columns has (3 + 1) * 4 = 16 horizontal pieces and 3 * (4 + 1) = 15
// vertical ones.
TableLook::TableLook(const Table& table)
    : m_rows(table.rowCount())
    , m_columns(table.columnCount())
    , m_cells(m_rows * m_columns)
    , m_horizontal((m_rows + 1) * m_columns)
    , m_vertical(m_rows * (m_columns + 1))
{
    // The table counts from 1, this class from 0. The areas are stored row by row, so the one of
    // row 0 and column 0 comes first.
    for (int row = 1; row <= m_rows; ++row)
        for (int column = 1; column <= m_columns; ++column)
            m_areas.push_back(table.mergeArea(row, column));
}

// Visits the places of the block that lie in the table. Places under a merged cell have entries of
// their own, which may be set but aren't read when the cell is written.
template<class Change>
void TableLook::forEach(const CellBlock& cells, const Change& change)
{
    for (int row = std::max(0, cells.firstRow); row < std::min(cells.endRow, m_rows); ++row)
        for (int column = std::max(0, cells.firstColumn); column < std::min(cells.endColumn, m_columns); ++column)
            change(m_cells[row * m_columns + column]);
}

void TableLook::fill(const CellBlock& cells, QRgb color)
{
    forEach(cells, [color](Cell& cell) { cell.fill = color; });
}

void TableLook::clearFill(const CellBlock& cells)
{
    forEach(cells, [](Cell& cell) { cell.fill.reset(); });
}

void TableLook::setTextColor(const CellBlock& cells, QRgb color)
{
    forEach(cells, [color](Cell& cell) { cell.text = color; });
}

void TableLook::setBold(const CellBlock& cells, bool bold)
{
    forEach(cells, [bold](Cell& cell) { cell.bold = bold; });
}

void TableLook::hideDiagonals(const CellBlock& cells)
{
    forEach(cells, [](Cell& cell) { cell.hidesDiagonals = true; });
}

// Sets the pieces of one border, or removes them if there is no line. Neighbours share an edge:
// the bottom of row 1 and the top of row 2 are the same entries, so the later call wins.
void TableLook::draw(const CellBlock& cells, Border border, const std::optional<Line>& line)
{
    // A block that reaches out of the table is cut first, so its outer border lands on the table's
    // own edge.
    const CellBlock block{std::max(0, cells.firstRow), std::min(cells.endRow, m_rows), std::max(0, cells.firstColumn),
                          std::min(cells.endColumn, m_columns)};
    // An empty block still has a first row and column, and without this check its borders would be
    // drawn there.
    if (block.isEmpty())
        return;
    const auto rowLine = [&](int number) {
        for (int column = block.firstColumn; column < block.endColumn; ++column)
            horizontal(number, column) = line;
    };
    const auto columnLine = [&](int number) {
        for (int row = block.firstRow; row < block.endRow; ++row)
            vertical(row, number) = line;
    };
    switch (border) {
    case Top:
        return rowLine(block.firstRow);
    case Bottom:
        return rowLine(block.endRow);
    case Left:
        return columnLine(block.firstColumn);
    case Right:
        return columnLine(block.endColumn);
    case InnerHorizontal:
        for (int number = block.firstRow + 1; number < block.endRow; ++number)
            rowLine(number);
        return;
    case InnerVertical:
        for (int number = block.firstColumn + 1; number < block.endColumn; ++number)
            columnLine(number);
        return;
    }
}

HRESULT TableLook::writeTo(Table& table) const
{
    // The arrays are indexed with the stored size, so a table that has gained or lost rows or
    // columns is refused before anything is changed.
    if (table.rowCount() != m_rows || table.columnCount() != m_columns)
        return E_INVALIDARG;
    std::vector<Shape*> cells; // all are found before the first edit
    for (int row = 1; row <= m_rows; ++row)
        for (int column = 1; column <= m_columns; ++column)
            cells.push_back(table.cell(row, column));
    return table.editCells([&] {
        // The list is in row order, so place 7 in a table of 4 columns is row 1, column 3. Places
        // without a cell are skipped, and the first failure ends the loop and is returned.
        for (int i = 0; i < int(cells.size()); ++i)
            if (const HRESULT code = cells[i] ? writeCell(*cells[i], i / m_columns, i % m_columns) : S_OK; failed(code))
                return code;
        return S_OK;
    });
}

HRESULT TableLook::writeCell(Shape& shape, int row, int column) const
{
    const CellBlock& area = m_areas[row * m_columns + column];
    // All places of a merged area take the values of its first cell. A colour set only on another
    // place of the area has no effect.
    const Cell& cell = m_cells[area.firstRow * m_columns + area.firstColumn];
    if (const HRESULT code = shape.setFill(cell.fill ? Fill::solid(Color::fromRgb(*cell.fill)) : Fill()); failed(code))
        return code;
    if (const HRESULT code = writeBorders(shape, area, cell.hidesDiagonals); failed(code))
        return code;
    if (row != area.firstRow || column != area.firstColumn)
        return S_OK; // nobody sees its text
    Font font = shape.textFrame().textRange().font();
    // The chosen text colour suits the chosen fill. Without a fill the background is unknown, so
    // the theme's text colour is used and cell.text is ignored.
    const HRESULT code = font.setColor(cell.fill ? Color::fromRgb(cell.text) : Color(Color::Text1));
    // The weight is written only if the colour went well and a skin has set it; otherwise the text
    // keeps its own.
    return failed(code) || !cell.bold ? code : font.setBold(*cell.bold);
}

// Where the pieces along a merged cell differ, the cells beside it state them.
std::optional<TableLook::Line> TableLook::edgeOf(const CellBlock& area, Border border) const
{
    std::vector<std::optional<Line>> pieces;
    const int row = border == Top ? area.firstRow : area.endRow;
    const int column = border == Left ? area.firstColumn : area.endColumn;
    if (border == Top || border == Bottom)
        for (int i = area.firstColumn; i < area.endColumn; ++i)
            pieces.push_back(m_horizontal[row * m_columns + i]);
    else
        for (int i = area.firstRow; i < area.endRow; ++i)
            pieces.push_back(m_vertical[i * (m_columns + 1) + column]);
    // An area covers at least its own cell, so there is a first piece to compare with. If a cell
    // over two columns has a line under one and none under the other, the result is no line.
    const bool areEqual = std::ranges::all_of(pieces, [&](const auto& piece) { return piece == pieces.front(); });
    return areEqual ? pieces.front() : std::nullopt;
}

// Writes all four sides, also those without a line, so borders from before don't remain. Widths go
// from points to EMU: 2.25 points are 28575.
HRESULT TableLook::writeBorders(Shape& shape, const CellBlock& area, bool withDiagonals) const
{
    constexpr double emuPerPoint = 12700;
    const auto write = [&shape](CellBorder border, const std::optional<Line>& line) {
        Outline outline;
        outline.setFill(line ? Fill::solid(Color::fromRgb(line->color)) : Fill());
        if (line) {
            outline.setDashType(line->dash);
            outline.setWidth(int(std::lround(line->weight * emuPerPoint)));
        }
        return setOwnBorder(shape, border, outline);
    };
    // The cast works only as long as the numbers of Border agree with those of the host's
    // CellBorder.
    for (const Border border : {Top, Left, Bottom, Right})
        if (const HRESULT code = write(CellBorder(int(border)), edgeOf(area, border)); failed(code))
            return code;
    // Diagonals are left alone unless the look hides them.
    if (!withDiagonals)
        return S_OK;
    const HRESULT code = write(CellBorder::DiagonalDown, {});
    return failed(code) ? code : write(CellBorder::DiagonalUp, {});
}
