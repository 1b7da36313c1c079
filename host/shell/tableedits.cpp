/*
 * Inserts or deletes rows and columns at the selected cells of a table. selectedCells() finds the
 * table and its block of cells, change() turns the block into a call of the table, and editTable()
 * wraps that in a named step. Blocks count from 0 and exclude their end, while insertions name the
 * row or column beside them from 1.
 */
#include "host/shell/tableedits.h"

#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/document/table.h"
#include "host/runtime/language.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxview.h"
#include "host/shell/slideeditor.h"
#include "host/shell/useredit.h"

#include <algorithm>

namespace
{

struct SelectedCells {
    Table* table = nullptr;
    CellBlock cells;
};

// Exactly one shape must be selected and it must be a table. Otherwise the table is null, which
// callers have to check.
SelectedCells selectedCells(KxMainWindow& window)
{
    _Presentation* presentation = window.activePresentation();
    if (!presentation || !window.getActiveView())
        return {};
    const ShapeRange shapes = presentation->selection().shapes();
    Table* table = shapes.count() == 1 ? shapes.item(1)->table() : nullptr;
    if (!table)
        return {};
    return {table, table->selectedCells()};
}

const char* nameOf(TableEdit edit)
{
    // In the order of TableEdit, whose value is the index; a new entry there needs its name at the
    // same place here.
    constexpr const char* names[] = {"Insert Rows Above",           "Insert Rows Below", "Insert Columns to the Left",
                                     "Insert Columns to the Right", "Delete Rows",       "Delete Columns"};
    return names[int(edit)];
}

// More columns make a table wider, but not wider than the page.
HRESULT insertColumns(Table& table, int beside, Table::Side side, int count)
{
    Shape& shape = table.shape();
    const double page = shape.page().size().width();
    // Taken before the insertion, so a table that already reached beyond the page keeps its right
    // edge. With a page of 960 and a table from 100 to 800 that grows to 1000, the width is set
    // back to 960 - 100 = 860.
    const double right = std::max(page, shape.frame().right());
    const HRESULT code = table.insertColumns(beside, side, count);
    return failed(code) || shape.frame().right() <= right ? code : shape.setWidth(float(right - shape.left()));
}

HRESULT change(Table& table, const CellBlock& cells, TableEdit edit)
{
    // As many are inserted as are selected. For the second and third row, firstRow is 1 and endRow
    // is 3: two rows go before row 2 or after row 3.
    const int rows = cells.endRow - cells.firstRow;
    const int columns = cells.endColumn - cells.firstColumn;
    switch (edit) {
    case TableEdit::RowsAbove:
        return table.insertRows(cells.firstRow + 1, Table::Before, rows);
    case TableEdit::RowsBelow:
        return table.insertRows(cells.endRow, Table::After, rows);
    case TableEdit::ColumnsLeft:
        return insertColumns(table, cells.firstColumn + 1, Table::Before, columns);
    case TableEdit::ColumnsRight:
        return insertColumns(table, cells.endColumn, Table::After, columns);
    case TableEdit::DeleteRows:
        // A table can't be left without rows, so deleting all of them removes the whole shape.
        // Columns are treated alike.
        return rows == table.rowCount() ? table.shape().remove() : table.deleteRows(cells.firstRow, cells.endRow);
    case TableEdit::DeleteColumns:
        return columns == table.columnCount() ? table.shape().remove()
                                              : table.deleteColumns(cells.firstColumn, cells.endColumn);
    }
    return E_INVALIDARG;
}

} // namespace

bool canEditTable(KxMainWindow& window)
{
    return !selectedCells(window).cells.isEmpty();
}

void editTable(KxMainWindow& window, TableEdit edit)
{
    const auto [table, cells] = selectedCells(window);
    if (!table || cells.isEmpty())
        return;
    // Typing is ended before editByUser() checks whether the document is free and opens its own
    // step. The view exists, as selectedCells() found a table.
    window.getActiveView()->editor().endTyping();
    editByUser(table->shape().presentation(), ovrt::kCachedTr("pando_pandouil", nameOf(edit), nameOf(edit)),
               [&, &table = *table, &cells = cells] { return change(table, cells, edit); });
}
