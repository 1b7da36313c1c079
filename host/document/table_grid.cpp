// Rows and columns that come and go. Merged cells are noted before and written anew after.
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/table.h"
#include "host/drawing/fill.h"
#include "host/package/journal.h"
#include "host/text/textbody.h"

#include <algorithm>
#include <array>
#include <optional>

namespace
{

constexpr int mostLines = 1000; // rows or columns that a file may hold to be opened again

// Where a grid line stands after the lines from "first" to "end" have gone.
int without(int first, int end, int line)
{
    return line <= first ? line : std::max(first, line - (end - first));
}

// An area grows when lines come inside of it, and moves when they come before it.
void makeRoom(int& first, int& end, int at, int count)
{
    // An area from 1 to 3 becomes 1 to 5 for two lines at 2, and 2 to 4 for one line at 1. A line
    // at 3 leaves it as it is: lines at its border never widen it.
    first += first >= at ? count : 0;
    end += end > at ? count : 0;
}

// What the cells of a row say of their fills themselves.
using RowFills = std::vector<std::optional<drawing::Fill>>;

// Counts the row from 0. Each column has an entry, with nothing in it where a cell is missing or
// states no fill, so rows can be compared whole and write() can index by column.
RowFills fillsOf(const Table& table, int row)
{
    RowFills fills;
    for (int column = 1; column <= table.columnCount(); ++column) {
        const pugi::xml_node fill = drawing::Fill::elementIn(table.cellNode(row + 1, column).child("a:tcPr"));
        fills.push_back(fill ? std::optional(drawing::Fill::fromElement(fill, table.shape().page().part()))
                             : std::nullopt);
    }
    return fills;
}

// Rows that take turns with two looks of their own. They go on doing so when some come or go. One that stands out
// between two others is no stripe: its look belongs to what it says.
struct Stripes {
    // Rows from 0, end left out; both are 0 when no stripes were found.
    int first = 0;
    int end = 0;
    // The first look belongs to row first and the second to the one below, so a row's look is
    // found by its distance from first, modulo 2.
    std::array<RowFills, 2> fills;
};

Stripes stripesAround(const Table& table, int row)
{
    // The pair that starts at the row is tried first, then the one that ends with it, because the
    // last stripe has no partner below.
    for (const int start : {row, row - 1}) {
        if (start < 0 || start + 2 > table.rowCount())
            continue;
        Stripes stripes{start, start + 2, {fillsOf(table, start), fillsOf(table, start + 1)}};
        // Two rows that look the same do not take turns.
        if (stripes.fills[0] == stripes.fills[1])
            continue;
        while (stripes.end < table.rowCount() &&
               fillsOf(table, stripes.end) == stripes.fills[(stripes.end - stripes.first) % 2])
            ++stripes.end;
        // The row above first must have the second look. Once it is taken in, the looks change
        // places, so that the first one again belongs to row first.
        while (stripes.first > 0 && fillsOf(table, stripes.first - 1) == stripes.fills[1]) {
            --stripes.first;
            std::swap(stripes.fills[0], stripes.fills[1]);
        }
        // Four rows are the least. In the looks h a b a b the last four are stripes, while in h a
        // x a a the three rows a x a are too few and x keeps its own look.
        if (stripes.end - stripes.first > 3)
            return stripes;
    }
    return {};
}

void write(const Stripes& stripes, Table& table)
{
    Shape& shape = table.shape();
    for (int row = stripes.first; row < stripes.end; ++row)
        for (int column = 0; column < table.columnCount(); ++column) {
            const pugi::xml_node cell = table.cellNode(row + 1, column + 1);
            if (!cell)
                continue;
            // Indexes the noted fills by the present columns, so the number of columns must be the
            // same as when they were read.
            if (const auto& fill = stripes.fills[(row - stripes.first) % 2][column])
                fill->writeTo(shape.journal(), *shape.page().part(), shape.journal().ensure(cell, "a:tcPr"));
            else if (const pugi::xml_node own = drawing::Fill::elementIn(cell.child("a:tcPr")))
                shape.journal().remove(own);
        }
}

} // namespace

// Gives numbers and not nodes, so that callers can shift the areas along with the lines and write
// them after the tree has changed.
std::vector<CellBlock> Table::mergedAreas() const
{
    std::vector<CellBlock> areas;
    for (int row = 0; row < rowCount(); ++row)
        for (int column = 0; column < columnCount(); ++column) {
            const CellBlock area = mergeArea(row + 1, column + 1);
            // An area is met from each cell it covers and kept just at its first.
            const bool begins = area.firstRow == row && area.firstColumn == column;
            if (begins && (area.endRow - row > 1 || area.endColumn - column > 1))
                areas.push_back(area);
        }
    return areas;
}

// Sets all four attributes of each cell, so it parts cells as well as joins them: an area of one
// cell clears every mark. In a 2 by 2 area the first cell gets both spans, the one to its right
// rowSpan and hMerge, the one below gridSpan and vMerge, and the last both merge marks.
void Table::writeArea(const CellBlock& area)
{
    package::Journal& journal = m_shape.journal();
    const auto write = [&journal](pugi::xml_node cell, const char* name, int value, int usual) {
        if (value == usual)
            journal.removeAttribute(cell, name);
        else
            journal.setAttribute(cell, name, static_cast<long long>(value));
    };
    for (int row = area.firstRow; row < area.endRow; ++row)
        for (int column = area.firstColumn; column < area.endColumn; ++column) {
            const pugi::xml_node cell = cellNode(row + 1, column + 1);
            if (!cell)
                continue; // some files leave cells out
            const bool isTop = row == area.firstRow;
            const bool isLeft = column == area.firstColumn;
            write(cell, "rowSpan", isTop ? area.endRow - area.firstRow : 1, 1);
            write(cell, "gridSpan", isLeft ? area.endColumn - area.firstColumn : 1, 1);
            write(cell, "hMerge", isLeft ? 0 : 1, 0);
            write(cell, "vMerge", isTop ? 0 : 1, 0);
        }
}

void Table::moveContent(pugi::xml_node from, pugi::xml_node to)
{
    package::Journal& journal = m_shape.journal();
    // Each copy goes in front of the first child, so the properties come first in this list to end
    // up behind the text.
    for (const char* name : {"a:tcPr", "a:txBody"}) {
        journal.removeChildren(to, {name});
        if (from.child(name))
            journal.insertCopy(to, from.child(name), to.first_child());
    }
}

// The next letters will look like those that stood there, but lead nowhere.
void Table::empty(pugi::xml_node cell)
{
    if (text::TextBody* body = Shape::of(m_shape.page(), cell)->textFrame().body())
        body->remove(0, -1);
    for (pugi::xml_node paragraph : cell.child("a:txBody").children("a:p"))
        m_shape.journal().removeChildren(paragraph.child("a:endParaRPr"), {"a:hlinkClick", "a:hlinkMouseOver"});
}

// Stripes and areas are noted from the old table before the first copy goes in. The copies then
// lose their texts and marks, and last come the areas and the fills, both at their new rows.
HRESULT Table::insertRows(int beside, Side side, int count)
{
    if (!node())
        return E_FAIL;
    if (beside < 1 || beside > rowCount() || count < 1 || rowCount() + count > mostLines)
        return E_INVALIDARG;
    return editCells([&] {
        // The place of the first new row, from 0: beside 2 gives 1 for Before and 2 for After.
        const int at = side == After ? beside : beside - 1;
        const pugi::xml_node model = grid().rows[beside - 1];
        const pugi::xml_node before = side == After ? model.next_sibling() : model;
        Stripes stripes = stripesAround(*this, beside - 1);
        std::vector<CellBlock> areas = mergedAreas();
        std::vector<CellBlock> repeated; // cells that are merged inside the model's row are so in its copies
        for (CellBlock& area : areas) {
            // The model row is inside the area. If the area also goes on across the new place, it
            // grows by makeRoom(); otherwise the copies only repeat its width. For an area in rows
            // 1 to 3, new rows before row 2 stand at 1, outside of it, and each joins the same
            // columns by itself.
            const bool touches = area.firstRow < beside && area.endRow >= beside;
            const bool reachesOver = area.firstRow < at && area.endRow > at;
            if (touches && !reachesOver)
                repeated.push_back(area);
            makeRoom(area.firstRow, area.endRow, at, count);
        }
        for (int i = 0; i < count; ++i) {
            const pugi::xml_node row = m_shape.journal().insertCopy(node(), model, before);
            m_shape.journal().removeChildren(row, {"a:extLst"}); // it names the row
            for (pugi::xml_node cell : row.children("a:tc"))
                empty(cell);
        }
        for (int row = at; row < at + count; ++row) {
            // Copies still carry the spans and marks of the model, so their cells are made single
            // first. Merges inside the row come next and areas that reach over it last, as later
            // writes replace earlier ones.
            for (int column = 0; column < columnCount(); ++column)
                writeArea({row, row + 1, column, column + 1});
            for (const CellBlock& area : repeated)
                writeArea({row, row + 1, area.firstColumn, area.endColumn});
        }
        for (const CellBlock& area : areas)
            writeArea(area);
        // An end of 0 means no stripes and must stay so, or write() would index looks that were
        // never filled. Otherwise the new rows join in: h a b a b with one row after the third
        // becomes h a b a b a.
        stripes.end += stripes.end > 0 ? count : 0;
        write(stripes, *this);
        return S_OK;
    });
}

// A new column has the width of its model, so the table gets wider; the fitting at the end of
// editCells() passes that on to the shape's frame.
HRESULT Table::insertColumns(int beside, Side side, int count)
{
    if (!node())
        return E_FAIL;
    if (beside < 1 || beside > columnCount() || count < 1 || columnCount() + count > mostLines)
        return E_INVALIDARG;
    return editCells([&] {
        package::Journal& journal = m_shape.journal();
        const int at = side == After ? beside : beside - 1;
        std::vector<CellBlock> areas = mergedAreas();
        std::vector<CellBlock> repeated;
        for (CellBlock& area : areas) {
            // The same choice as for rows: an area that ends at the new place does not grow, but
            // its height is repeated in each new column.
            const bool touches = area.firstColumn < beside && area.endColumn >= beside;
            const bool reachesOver = area.firstColumn < at && area.endColumn > at;
            if (touches && !reachesOver)
                repeated.push_back(area);
            makeRoom(area.firstColumn, area.endColumn, at, count);
        }
        // The nodes are gathered before the first copy, because cellNode() counts by position and
        // would then find other cells. Rows too short to reach the column give none.
        std::vector<pugi::xml_node> models{grid().columns[beside - 1]};
        for (int row = 1; row <= rowCount(); ++row)
            if (const pugi::xml_node cell = cellNode(row, beside))
                models.push_back(cell);
        for (const pugi::xml_node model : models)
            for (int i = 0; i < count; ++i) {
                const pugi::xml_node copy =
                    journal.insertCopy(model.parent(), model, side == After ? model.next_sibling() : model);
                journal.removeChildren(copy, {"a:extLst"});
                // The first model is the a:gridCol, which holds a width and no text.
                if (model != models.front())
                    empty(copy);
            }
        for (int column = at; column < at + count; ++column) {
            for (int row = 0; row < rowCount(); ++row)
                writeArea({row, row + 1, column, column + 1});
            // One column wide each, so that new columns beside a merged area are not joined with
            // each other.
            for (const CellBlock& area : repeated)
                writeArea({area.firstRow, area.endRow, column, column + 1});
        }
        for (const CellBlock& area : areas)
            writeArea(area);
        return S_OK;
    });
}

HRESULT Table::deleteRows(int first, int end)
{
    if (!node())
        return E_FAIL;
    // Asked before the range, so equal numbers are no edit wherever they lie.
    if (first == end)
        return S_OK;
    if (first < 0 || end > rowCount() || first > end || end - first == rowCount())
        return E_INVALIDARG;
    return editCells([&] {
        Stripes stripes = stripesAround(*this, first);
        // The start needs no shift, as stripes found around the row never begin after it. In h a b
        // a b t without its second row, the end goes from 5 to 4 and the three rows after h are
        // painted a b a.
        stripes.end = without(first, end, stripes.end);
        std::vector<CellBlock> areas = mergedAreas();
        for (CellBlock& area : areas) {
            // The area begins in a row that goes but reaches beyond, so its content goes to the
            // first row that stays. This uses the old numbers and must come before the shift
            // below. For rows 1 to 3 with first 0 and end 2, row 3 receives it and the area
            // becomes 0 to 1.
            if (area.firstRow >= first && area.firstRow < end && area.endRow > end)
                moveContent(cellNode(area.firstRow + 1, area.firstColumn + 1), cellNode(end + 1, area.firstColumn + 1));
            area.firstRow = without(first, end, area.firstRow);
            area.endRow = without(first, end, area.endRow);
        }
        // A copy, since each removal changes the rows that grid() would give.
        const std::vector<pugi::xml_node> rows = grid().rows;
        for (int row = first; row < end; ++row)
            m_shape.journal().remove(rows[row]);
        // What is left of an area gets shorter spans, and cells that were covered and now come
        // first lose their marks.
        for (const CellBlock& area : areas)
            writeArea(area);
        write(stripes, *this);
        return S_OK;
    });
}

HRESULT Table::deleteColumns(int first, int end)
{
    if (!node())
        return E_FAIL;
    if (first == end)
        return S_OK;
    if (first < 0 || end > columnCount() || first > end || end - first == columnCount())
        return E_INVALIDARG;
    return editCells([&] {
        std::vector<CellBlock> areas = mergedAreas();
        for (CellBlock& area : areas) {
            // As with rows, an area that loses its first columns hands its content to the first
            // one that stays, while the old numbers still hold.
            if (area.firstColumn >= first && area.firstColumn < end && area.endColumn > end)
                moveContent(cellNode(area.firstRow + 1, area.firstColumn + 1), cellNode(area.firstRow + 1, end + 1));
            area.firstColumn = without(first, end, area.firstColumn);
            area.endColumn = without(first, end, area.endColumn);
        }
        // All nodes are found before one is removed, because the cells behind it would move up and
        // cellNode() would give the wrong ones.
        std::vector<pugi::xml_node> gone;
        for (int column = first; column < end; ++column) {
            gone.push_back(grid().columns[column]);
            for (int row = 1; row <= rowCount(); ++row)
                if (const pugi::xml_node cell = cellNode(row, column + 1))
                    gone.push_back(cell);
        }
        for (pugi::xml_node one : gone)
            m_shape.journal().remove(one);
        for (const CellBlock& area : areas)
            writeArea(area);
        return S_OK;
    });
}

// Any cell of the area can be named, since mergeArea() leads to the same block from each.
HRESULT Table::split(int row, int column)
{
    if (!node())
        return E_FAIL;
    const CellBlock area = mergeArea(row, column);
    if (area.isEmpty())
        return E_INVALIDARG;
    return editCells([&] {
        const pugi::xml_node merged = cellNode(area.firstRow + 1, area.firstColumn + 1);
        for (int r = area.firstRow; r < area.endRow; ++r)
            for (int c = area.firstColumn; c < area.endColumn; ++c) {
                writeArea({r, r + 1, c, c + 1});
                const pugi::xml_node cell = cellNode(r + 1, c + 1);
                // When the merged cell has no properties, the others keep what they have.
                if (cell == merged || !cell || !merged.child("a:tcPr"))
                    continue;
                m_shape.journal().removeChildren(cell, {"a:tcPr"});
                // Put right behind the text, so that the properties keep their place after it.
                m_shape.journal().insertCopy(cell, merged.child("a:tcPr"), cell.child("a:txBody").next_sibling());
            }
        return S_OK;
    });
}

HRESULT Table::removeStyle()
{
    if (!node())
        return E_FAIL;
    return editCells([&] {
        // Takes away both a style named by its id and one written out in the table. editCells()
        // then fits the rows to the new look.
        m_shape.journal().removeChildren(node().child("a:tblPr"), {"a:tableStyleId", "a:tableStyle"});
        return S_OK;
    });
}

HRESULT Table::changeStyle(const QByteArray& id)
{
    // Just a table that already names a style can change it; one without, or no table at all, ends
    // here with E_FAIL.
    const pugi::xml_node present = node().child("a:tblPr").child("a:tableStyleId");
    if (!present)
        return E_FAIL;
    return editCells([&] {
        m_shape.journal().setText(present, id.toStdString());
        return S_OK;
    });
}
