/*
 * Reads and edits the a:tbl tree of a shape through lists of its nodes that are found anew when
 * the shape's revision changes. Measures come from running sums of widths and heights in EMU, kept
 * with those lists. Edits write through the journal inside a transaction and lead to fitRows(),
 * which raises rows to what their texts need and then gives the shape's frame the table's size.
 * While editCells() runs, m_fitsLater makes inner calls of fitRows() return at once, so that a
 * batch is measured at its end. What is painted is worked out apart from what is stored.
 */
#include "host/document/table.h"

#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/document/shapeframe.h"
#include "host/document/shapenode.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/text/textbody.h"

#include <QScopedValueRollback>

#include <algorithm>
#include <cmath>
#include <limits>
#include <numeric>

namespace
{

constexpr double emuPerPoint = 12700;
constexpr double emuPerTwip = 635;
constexpr float largestSide = 200000; // points

// A missing, unreadable or negative value gives 0, and a larger one than an int holds is cut to
// 2147483647, so that sums over many rows stay far inside long long.
long long length(pugi::xml_node node, const char* name)
{
    constexpr long long longest = std::numeric_limits<int>::max(); // files may state anything
    return std::clamp(node.attribute(name).as_llong(), 0LL, longest);
}

// Without the attribute a cell spans 1, and 0 or less counts as 1 too, so a span alone never makes
// an area empty.
int spanOf(pugi::xml_node cell, const char* name)
{
    constexpr int most = 1000; // no opened table has more rows or columns
    return std::clamp(cell.attribute(name).as_int(1), 1, most);
}

bool isMerged(pugi::xml_node cell, const char* name)
{
    return cell.attribute(name).as_bool();
}

} // namespace

Table::Table(Shape& shape)
    : m_shape(shape)
{
}

// Null for a free shape. A null node has no children, so readers then find no rows or columns, and
// edits such as setRowHeight() answer E_FAIL.
pugi::xml_node Table::node() const
{
    return m_shape.isFree() ? pugi::xml_node() : shapenode::table(m_shape.node());
}

// The object stays the same but its lists are replaced by the first call after an edit. Code that
// writes while it walks over rows or columns therefore copies the list first, as fitRows() does.
const Table::Grid& Table::grid() const
{
    const quint64 revision = m_shape.isFree() ? 0 : m_shape.revision();
    if (m_grid.revision == revision)
        return m_grid;
    // A whole new Grid also drops the old nodes, which the loops below would otherwise add to.
    m_grid = {revision};
    // Column i lies between edges i and i + 1: widths of 100 and 200 give the edges 0, 100 and
    // 300.
    m_grid.columnEdges.push_back(0);
    for (pugi::xml_node column : node().child("a:tblGrid").children("a:gridCol")) {
        m_grid.columns.push_back(column);
        m_grid.columnEdges.push_back(m_grid.columnEdges.back() + length(column, "w"));
    }
    m_grid.rowEdges.push_back(0);
    for (pugi::xml_node row : node().children("a:tr")) {
        m_grid.rows.push_back(row);
        m_grid.rowEdges.push_back(m_grid.rowEdges.back() + length(row, "h"));
        const auto cells = row.children("a:tc");
        m_grid.cells.emplace_back(cells.begin(), cells.end());
    }
    return m_grid;
}

int Table::rowCount() const
{
    return int(grid().rows.size());
}

int Table::columnCount() const
{
    return int(grid().columns.size());
}

int Table::hasHeaderRow() const
{
    return triState(node().child("a:tblPr").attribute("firstRow").as_bool());
}

// The column is held against the row's own cells and not against columnCount(), because a row may
// hold fewer cells than the grid has columns.
pugi::xml_node Table::cellNode(int row, int column) const
{
    if (row < 1 || row > rowCount() || column < 1)
        return {};
    const std::vector<pugi::xml_node>& cells = grid().cells[row - 1];
    return column <= int(cells.size()) ? cells[column - 1] : pugi::xml_node();
}

Shape* Table::cell(int row, int column) const
{
    const pugi::xml_node cell = cellNode(row, column);
    return cell ? Shape::of(m_shape.page(), cell) : nullptr;
}

// Takes numbers from 1 and gives a block from 0. With rowSpan 2 and gridSpan 2 at row 2, column 2
// of a 4 by 4 table, a question for row 3, column 3 goes up to row 2, left to column 2, and gives
// rows 1 to 3 and columns 1 to 3, ends left out. A walk that meets a missing cell stops there,
// since null reads as not merged.
CellBlock Table::mergeArea(int row, int column) const
{
    pugi::xml_node cell = cellNode(row, column);
    if (!cell)
        return {};
    // Covered cells lead up and left to the one that the area belongs to.
    while (row > 1 && isMerged(cell, "vMerge"))
        cell = cellNode(--row, column);
    while (column > 1 && isMerged(cell, "hMerge"))
        cell = cellNode(row, --column);
    // Spans are cut at the table's edge: a rowSpan of 5 in row 3 of 4 ends at 4. A cell to the
    // right of the last grid column gives an empty block.
    return {row - 1, std::min(row - 1 + spanOf(cell, "rowSpan"), rowCount()), column - 1,
            std::min(column - 1 + spanOf(cell, "gridSpan"), columnCount())};
}

CellBlock Table::selectedCells() const
{
    // A caret in a cell of this very table wins over the stored block; the cell's grandparent is
    // compared with node() because the caret may be in another table.
    if (const Shape* typed = m_shape.isFree() ? nullptr : m_shape.presentation().selection().state().textShape;
        typed && typed->isCell() && typed->node().parent().parent() == node())
        return mergeArea(numberOf(typed->node().parent()), numberOf(typed->node()));
    // Rows and columns may have gone since.
    const CellBlock block{m_selected.firstRow, std::min(m_selected.endRow, rowCount()), m_selected.firstColumn,
                          std::min(m_selected.endColumn, columnCount())};
    // A block for rows 2 to 4 in a table that now has two rows is cut to 2 to 2 and counts as no
    // selection.
    return block.isEmpty() ? CellBlock() : block;
}

void Table::setSelectedCells(const CellBlock& block)
{
    // The ends are not checked here, since selectedCells() cuts them at each reading.
    m_selected = block.firstRow < 0 || block.firstColumn < 0 ? CellBlock() : block;
}

// --- measures ---

QSizeF Table::size() const
{
    // Without a table node the edge lists may hold nothing, so back() must not be reached then.
    return node() ? QSizeF(grid().columnEdges.back(), grid().rowEdges.back()) : QSizeF(0, 0);
}

QRectF Table::rectangleOf(const CellBlock& block) const
{
    // This check keeps the block's ends inside the edge lists, which they index directly below.
    if (block.isEmpty() || block.firstRow < 0 || block.firstColumn < 0 || block.endRow > rowCount() ||
        block.endColumn > columnCount())
        return {};
    const std::vector<long long>& x = grid().columnEdges;
    const std::vector<long long>& y = grid().rowEdges;
    return QRectF(QPointF(x[block.firstColumn], y[block.firstRow]), QPointF(x[block.endColumn], y[block.endRow]));
}

QRectF Table::cellRectangle(int row, int column) const
{
    return rectangleOf(mergeArea(row, column));
}

QRectF Table::cellRectangle(pugi::xml_node cell) const
{
    return cellRectangle(numberOf(cell.parent()), numberOf(cell));
}

// Counts earlier siblings of the same name, so a:tblPr and a:tblGrid ahead of the first a:tr do
// not shift the number. The time it takes grows with the position.
int Table::numberOf(pugi::xml_node node)
{
    int number = 1;
    for (pugi::xml_node one = node.previous_sibling(node.name()); one; one = one.previous_sibling(node.name()))
        ++number;
    return number;
}

float Table::columnWidth(int column) const
{
    const bool exists = column >= 1 && column <= columnCount();
    return exists ? float(length(grid().columns[column - 1], "w") / emuPerPoint) : 0;
}

float Table::rowHeight(int row) const
{
    return row >= 1 && row <= rowCount() ? float(length(grid().rows[row - 1], "h") / emuPerPoint) : 0;
}

// --- edits ---

HRESULT Table::setColumnWidth(int column, float points)
{
    if (!node())
        return E_FAIL;
    // !(points > 0) also refuses NaN, which a test for points <= 0 would let through.
    if (column < 1 || column > columnCount() || !(points > 0) || points > largestSide)
        return E_INVALIDARG;
    // Both sides are floats as columnWidth() gives them, so a width that was read and is set again
    // makes no edit.
    if (points == columnWidth(column))
        return S_OK;
    return m_shape.presentation().transactionTool().change([&] {
        m_shape.journal().setAttribute(grid().columns[column - 1], "w", std::llround(double(points) * emuPerPoint));
        // Texts wrap differently at another width, so the rows are measured again.
        return fitRows();
    });
}

HRESULT Table::setRowHeight(int row, float points)
{
    if (!node())
        return E_FAIL;
    if (row < 1 || row > rowCount() || !(points > 0) || points > largestSide)
        return E_INVALIDARG;
    if (points == rowHeight(row))
        return S_OK;
    return m_shape.presentation().transactionTool().change([&] {
        m_shape.journal().setAttribute(grid().rows[row - 1], "h", std::llround(double(points) * emuPerPoint));
        // Measures this row and the cells over several rows that touch it. The row can end up
        // higher than asked, and lowering it can raise the last row of such a cell.
        return fitRows(row, row);
    });
}

HRESULT Table::editCells(const std::function<HRESULT()>& edit)
{
    if (!node())
        return E_FAIL;
    return m_shape.presentation().transactionTool().change([&] {
        HRESULT code = S_OK;
        {
            // The flag must fall back before fitRows() below, which would else return without
            // fitting. Inside another editCells() it falls back to true, so the outermost call
            // does the fitting.
            const QScopedValueRollback later(m_fitsLater, true);
            code = edit();
        }
        return failed(code) ? code : fitRows();
    });
}

HRESULT Table::editCells(const CellBlock& block, const std::function<HRESULT(Shape&)>& edit)
{
    if (!node())
        return E_FAIL;
    // Asked before the range, so an empty block is no error even when it lies beyond the table.
    if (block.isEmpty())
        return S_OK;
    if (block.firstRow < 0 || block.firstColumn < 0 || block.endRow > rowCount() || block.endColumn > columnCount())
        return E_INVALIDARG;
    std::vector<Shape*> cells; // all are found before the first edit
    for (int row = block.firstRow; row < block.endRow; ++row)
        for (int column = block.firstColumn; column < block.endColumn; ++column) {
            // A merged area gives one shape, at its first cell. An area that begins outside the
            // block is left out even where it reaches in.
            const CellBlock area = mergeArea(row + 1, column + 1);
            if (area.firstRow == row && area.firstColumn == column)
                cells.push_back(cell(row + 1, column + 1));
        }
    return editCells([&] {
        // The first failure ends the loop. A null can be in the list: in a first row without
        // cells, mergeArea() answers with the empty block at 0, 0, which passes the test above.
        for (Shape* one : cells)
            if (const HRESULT code = one ? edit(*one) : S_OK; failed(code))
                return code;
        return S_OK;
    });
}

// Works in two passes, because what a cell over several rows lacks is known only when the cells of
// single rows have set their heights. Stored heights are the start, so no row gets lower.
std::vector<long long> Table::fittedHeights(int first, int end) const
{
    std::vector<long long> heights;
    for (pugi::xml_node row : grid().rows)
        heights.push_back(length(row, "h"));
    std::vector<std::pair<pugi::xml_node, CellBlock>> tall;
    for (int row = 0; row < rowCount(); ++row) {
        const std::vector<pugi::xml_node>& cells = grid().cells[row];
        for (int column = 0; column < int(cells.size()); ++column) {
            const pugi::xml_node cell = cells[column];
            if (isMerged(cell, "vMerge") || isMerged(cell, "hMerge"))
                continue;
            if (spanOf(cell, "rowSpan") > 1)
                tall.emplace_back(cell, mergeArea(row + 1, column + 1));
            else if (row >= first && row < end)
                heights[row] = std::max(heights[row], neededHeight(cell));
        }
    }
    // What a cell over several rows lacks, the last of them gets.
    for (const auto& [cell, area] : tall) {
        // Rows are left alone by tall cells that have no row between first and end.
        if (area.firstRow >= end || area.endRow <= first)
            continue;
        const auto from = heights.begin() + area.firstRow;
        // With rows of 100 and 100 and a cell over both that needs 250, the room is 200 and the
        // second row becomes 150. A later tall cell already counts that growth.
        const long long room = std::accumulate(from, heights.begin() + area.endRow, 0LL);
        heights[area.endRow - 1] += std::max(0LL, neededHeight(cell) - room);
    }
    return heights;
}

// Measures all texts, so the result is kept until the revision changes. Nothing is written.
// Callers make sure of a table first: shownSize() by node(), shownFrame() by an area that is not
// empty.
const std::vector<long long>& Table::shownEdges() const
{
    if (m_shownEdges.first != m_shape.revision()) {
        const std::vector<long long> heights = fittedHeights(0, rowCount());
        std::vector<long long> edges{0};
        std::partial_sum(heights.begin(), heights.end(), std::back_inserter(edges));
        m_shownEdges = {m_shape.revision(), std::move(edges)};
    }
    return m_shownEdges.second;
}

QSizeF Table::shownSize() const
{
    return node() ? QSizeF(size().width(), shownEdges().back()) : QSizeF(0, 0);
}

QRectF Table::shownFrame(int row, int column) const
{
    const CellBlock area = mergeArea(row, column);
    if (area.isEmpty())
        return {};
    const std::vector<long long>& x = grid().columnEdges;
    const std::vector<long long>& y = shownEdges();
    // Edges are in EMU and the shape's frame in points, so the division comes before the shift.
    return QRectF(QPointF(x[area.firstColumn], y[area.firstRow]) / emuPerPoint,
                  QPointF(x[area.endColumn], y[area.endRow]) / emuPerPoint)
        .translated(m_shape.frame().topLeft());
}

// Both rows count from 1 and are included: 2 and 3 become first 1 and end 3. A negative lastRow
// stands for the last row of the table.
HRESULT Table::fitRows(int firstRow, int lastRow)
{
    if (!node())
        return E_FAIL;
    if (m_fitsLater)
        return S_OK;
    return m_shape.presentation().transactionTool().change([&] {
        const int first = std::max(1, firstRow) - 1;
        const int end = lastRow < 0 ? rowCount() : std::min(lastRow, rowCount());
        // All texts are measured before the first edit, which makes their layouts stale.
        const std::vector<long long> heights = fittedHeights(first, end);
        // A copy, so that it keeps matching the heights by index while the writes below change the
        // tree.
        const std::vector<pugi::xml_node> rows = grid().rows;
        // Runs over all rows and not just the asked ones, since a tall cell that touches them may
        // end further down.
        for (size_t row = 0; row < rows.size(); ++row)
            if (heights[row] != length(rows[row], "h"))
                m_shape.journal().setAttribute(rows[row], "h", heights[row]);
        // Needed even when no height changed, as a column may have got another width.
        writeFrame();
        return S_OK;
    });
}

long long Table::neededHeight(pugi::xml_node cell) const
{
    const Shape* shape = Shape::of(m_shape.page(), cell);
    const text::TextBody* body = shape->drawing().textBody();
    if (!body)
        return 0;
    const pugi::xml_node properties = cell.child("a:tcPr");
    constexpr long long usualMargin = 45720;
    const auto margin = [&](const char* name) {
        // A margin stated as 0 stays 0; just a missing one gets the usual value.
        return properties.attribute(name) ? length(properties, name) : usualMargin;
    };
    const long long margins = margin("marT") + margin("marB");
    // The text height comes in twips: 240 of them are 152400 EMU, and with two usual margins the
    // cell needs 243840.
    return std::llround(body->textRectangle().height() * emuPerTwip) + margins;
}

void Table::writeFrame()
{
    const drawing::Placement old = drawing::readTransform(shapenode::transform(m_shape.node()));
    // The top-left corner stays where it is, so a table grows to the right and downwards.
    const drawing::Placement now = drawing::Placement::of({old.rectangle().topLeft(), size()});
    if (now.size != old.size)
        shapeframe::writeInContainer(m_shape.journal(), m_shape.node(), now);
}

// Rounds the running total, so that the parts add up to the whole.
void Table::scale(pugi::xml_node parent, const char* child, const char* attribute, double factor)
{
    double exact = 0;
    long long written = 0;
    for (pugi::xml_node one : parent.children(child)) {
        exact += length(one, attribute) * factor;
        // Three sides of 10 at a factor of 0.25 become 3, 2 and 3, together 8 for an exact 7.5;
        // rounded one by one they would give 9. A side stays at least 1, so very small wholes can
        // be exceeded.
        const long long side = std::max(1LL, std::llround(exact) - written);
        m_shape.journal().setAttribute(one, attribute, side);
        written += side;
    }
}

// Each direction is scaled by itself, and just when both its old and wanted side are above 0,
// which also keeps the division from 0.
void Table::resize(const QSizeF& wanted)
{
    const QSizeF old = size();
    if (old.width() > 0 && wanted.width() > 0 && wanted.width() != old.width())
        scale(node().child("a:tblGrid"), "a:gridCol", "w", wanted.width() / old.width());
    if (old.height() > 0 && wanted.height() > 0 && wanted.height() != old.height())
        scale(node(), "a:tr", "h", wanted.height() / old.height());
    // Rows scaled below their text are raised again, so the table can end up higher than wanted;
    // the frame then gets the size that came out.
    if (wanted != old)
        fitRows();
}
