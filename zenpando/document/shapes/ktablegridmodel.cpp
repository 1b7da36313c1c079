/*
 * Reads the merged cells of a table into a grid of spans and judges the first rows by it. build
 * has to run before the questions: it clears the model, stores for each cell the size of the area
 * it belongs to, and derives title and head from that. Later answers come from this grid and not
 * from the table, so a changed table needs a new build.
 */
#include "zenpando/document/shapes/ktablegridmodel.h"

#include "host/document/shape.h"
#include "host/document/table.h"

#include <algorithm>

HRESULT KTableGridModel::build(Shape* shape)
{
    *this = {};
    const Table* table = shape ? shape->table() : nullptr;
    if (!table || table->rowCount() < 1 || table->columnCount() < 1)
        return E_FAIL;
    for (int row = 1; row <= table->rowCount(); ++row) {
        std::vector<Cell>& cells = m_cells.emplace_back();
        for (int column = 1; column <= table->columnCount(); ++column) {
            const CellBlock area = table->mergeArea(row, column);
            // The ends lie one past the area, so a single cell gives 1 by 1.
            cells.push_back({area.endRow - area.firstRow, area.endColumn - area.firstColumn});
        }
    }
    m_hasTitle = cell(1, 1).columns == columnCount();
    const int first = m_hasTitle ? 2 : 1;
    // At least one row must follow the first candidate, so first + 1 exists. In a table of 4 rows
    // with a title and merged cells in row 2, the head is row 3; that row isn't examined for
    // merged cells itself.
    if (rowCount() > first)
        m_headerRow = hasMergedCells(first) ? first + 1 : first;
    return S_OK;
}

bool KTableGridModel::hasMergedCells(int row) const
{
    const auto isMerged = [](const Cell& cell) { return cell.rows != 1 || cell.columns != 1; };
    // The row isn't checked here: the caller must pass one that exists.
    return std::any_of(m_cells[row - 1].begin(), m_cells[row - 1].end(), isMerged);
}

bool KTableGridModel::hasTwoLevelHeader() const
{
    // The -1 of a missing head differs from both numbers, so it gives true, as does an empty
    // model.
    return m_headerRow != (m_hasTitle ? 2 : 1);
}

const KTableGridModel::Cell& KTableGridModel::cell(int row, int column) const
{
    static const Cell single;
    const bool isInside = row >= 1 && row <= rowCount() && column >= 1 && column <= columnCount();
    return isInside ? m_cells[row - 1][column - 1] : single;
}

bool KTableGridModel::spansColumns(int row, int column) const
{
    return cell(row, column).columns > 1;
}

bool KTableGridModel::spansRows(int row, int column) const
{
    return cell(row, column).rows > 1;
}
