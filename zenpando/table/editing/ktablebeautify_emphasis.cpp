// Rows and columns that are lifted out of the current table, and what is selected in it.
#include "zenpando/table/editing/ktablebeautify.h"

#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/runtime/language.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/shapes/ktablegridmodel.h"
#include "zenpando/table/editing/table_tags.h"
#include "zenpando/table/emphasis/ktableemphasizeset.h"
#include "zenpando/theme/colorsfonts/change_font.h"

using namespace BEAUTIFYDOCUMENT;

// Gives the end of the selection counted from the head row: with headerRowIndex() 1 and an endRow
// of 4, row is 3. A selection that ends with the head row gives 0, and the answer is false.
bool KTableBeautify::getSelectedRow(int* row) const
{
    Shape* selected = getFirstSelectedShape();
    Shape* table = currentTable();
    KTableGridModel grid;
    // A shape that carries the emphasizedTable tag is refused before the grid is built. On these
    // early failures row is not written.
    if (!selected || !selected->tags().value(TagKey::emphasizedTable).isEmpty() || failed(grid.build(table)))
        return false;
    *row = 0;
    if (grid.headerRowIndex() < 1 || !selected->table())
        return false;
    *row = selected->table()->selectedCells().endRow - grid.headerRowIndex();
    return *row > 0;
}

bool KTableBeautify::getSelectedCellRange(CellBlock* cells) const
{
    const Shape* table = currentTable();
    if (table)
        *cells = table->table()->selectedCells();
    return table;
}

bool KTableBeautify::getTableInfo(int* bodyRows, int* columns, int* row, int* column) const
{
    const std::optional<KTableEmphasizeSet::Offer> offer = KTableEmphasizeSet::tableInfo(currentTable());
    if (!offer)
        return false;
    *bodyRows = offer->bodyRows;
    *columns = offer->columns;
    *row = offer->row;
    *column = offer->column;
    return true;
}

bool KTableBeautify::getEmphasizeInfo(int* style, int* row, int* rowCount) const
{
    KTableGridModel grid;
    // The grid is built only for a caller that wants the count. With 6 rows and headerRowIndex() 1
    // the count is 5; without a head row it is 0.
    if (rowCount && failed(grid.build(currentTable())))
        return false;
    if (rowCount)
        *rowCount = grid.headerRowIndex() < 1 ? 0 : grid.rowCount() - grid.headerRowIndex();
    // The overload with a type takes index before style, this one style before row, so the two
    // change places here.
    return getEmphasizeInfo(QString(), row, style);
}

bool KTableBeautify::getEmphasizeInfo(const QString& type, int* index, int* style) const
{
    Shape* table = currentTable();
    if (!table)
        return false;
    const TableEmphasis emphasis = KTableEmphasizeSet::emphasisInfo(*table, type);
    *index = emphasis.index;
    *style = emphasis.style;
    return true;
}

bool KTableBeautify::setEmphasize(int index, int style, const QString& type)
{
    // Input is finished before currentTable() is asked, so the table is the one that stands
    // afterwards. The other setters keep this order.
    finishInput();
    return KTableEmphasizeSet::setEmphasis(currentTable(), type, {index, style});
}

bool KTableBeautify::clearEmphasize(const QString& type)
{
    finishInput();
    return KTableEmphasizeSet::clearEmphasis(currentTable(), type);
}

bool KTableBeautify::setEmphasizeColor(const QString& color)
{
    finishInput();
    return KTableEmphasizeSet::setEmphasisColor(currentTable(), color);
}

bool KTableBeautify::syncEmphasize()
{
    return KTableEmphasizeSet::reapplyAll(currentTable());
}

bool KTableBeautify::applyFont(const QString& name)
{
    Shape* table = getFirstSelectedShape();
    const Selection* selection = getSelection();
    if (!table || !table->table() || !selection || name.isEmpty())
        return false;
    const CellBlock cells = table->table()->selectedCells();
    const std::optional<TextRange> text = selection->textRange();
    // The ends lie one past the last cell, so a difference of 1 means a single row or column.
    const bool isOneCell = cells.endRow - cells.firstRow == 1 && cells.endColumn - cells.firstColumn == 1;
    // A mere caret in one cell stands for the whole table. Three marked characters in it, or a
    // text range over several cells, stand for that text alone.
    const bool changesText = text && (text->length() > 0 || !isOneCell);
    const QString step =
        ovrt::kCachedTr("zenpando_translate", "full beautify change font", "ZenPando_FullBeautify_ChangeFont");
    return succeeded(inStep(table->presentation(), step, [&] {
        if (!changesText)
            return changeTableFont({}, *table, name, name);
        // If the first name fails, its code ends the step and the second is not tried.
        const HRESULT code = text->font().setName(name);
        return failed(code) ? code : text->font().setEastAsianName(name);
    }));
}
