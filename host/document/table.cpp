#include "host/document/table.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/shapeframe.h"
#include "host/document/shapenode.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>
#include <cmath>

namespace
{

constexpr double emuPerPoint = 12700;
constexpr double emuPerTwip = 635;

pugi::xml_node childAt(pugi::xml_node parent, const char* name, int number)
{
    pugi::xml_node child = number >= 1 ? parent.child(name) : pugi::xml_node();
    while (child && --number > 0)
        child = child.next_sibling(name);
    return child;
}

int count(pugi::xml_node parent, const char* name)
{
    const auto children = parent.children(name);
    return int(std::distance(children.begin(), children.end()));
}

long long length(pugi::xml_node node, const char* name)
{
    return std::max(0LL, node.attribute(name).as_llong());
}

long long sum(pugi::xml_node parent, const char* child, const char* attribute)
{
    long long total = 0;
    for (pugi::xml_node one : parent.children(child))
        total += length(one, attribute);
    return total;
}

int spanOf(pugi::xml_node cell, const char* name)
{
    return std::max(1, cell.attribute(name).as_int(1));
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

pugi::xml_node Table::node() const
{
    return m_shape.isFree() ? pugi::xml_node() : shapenode::table(m_shape.node());
}

int Table::rowCount() const
{
    return count(node(), "a:tr");
}

int Table::columnCount() const
{
    return count(node().child("a:tblGrid"), "a:gridCol");
}

int Table::hasHeaderRow() const
{
    return triState(node().child("a:tblPr").attribute("firstRow").as_bool());
}

pugi::xml_node Table::cellNode(int row, int column) const
{
    return childAt(childAt(node(), "a:tr", row), "a:tc", column);
}

Shape* Table::cell(int row, int column) const
{
    const pugi::xml_node cell = cellNode(row, column);
    return cell ? Shape::of(m_shape.page(), cell) : nullptr;
}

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
    return {row - 1, std::min(row - 1 + spanOf(cell, "rowSpan"), rowCount()), column - 1,
            std::min(column - 1 + spanOf(cell, "gridSpan"), columnCount())};
}

CellBlock Table::selectedCells() const
{
    // Rows and columns may have gone since.
    const CellBlock block{m_selected.firstRow, std::min(m_selected.endRow, rowCount()), m_selected.firstColumn,
                          std::min(m_selected.endColumn, columnCount())};
    return block.isEmpty() ? CellBlock() : block;
}

void Table::setSelectedCells(const CellBlock& block)
{
    m_selected = block.firstRow < 0 || block.firstColumn < 0 ? CellBlock() : block;
}

// --- measures ---

QSizeF Table::size() const
{
    return QSizeF(sum(node().child("a:tblGrid"), "a:gridCol", "w"), sum(node(), "a:tr", "h"));
}

QRectF Table::cellRectangle(int row, int column) const
{
    const CellBlock area = mergeArea(row, column);
    if (area.isEmpty())
        return {};
    double left = 0;
    double width = 0;
    int position = 0;
    for (pugi::xml_node one : node().child("a:tblGrid").children("a:gridCol")) {
        if (position < area.firstColumn)
            left += length(one, "w");
        else if (position < area.endColumn)
            width += length(one, "w");
        ++position;
    }
    double top = 0;
    double height = 0;
    position = 0;
    for (pugi::xml_node one : node().children("a:tr")) {
        if (position < area.firstRow)
            top += length(one, "h");
        else if (position < area.endRow)
            height += length(one, "h");
        ++position;
    }
    return {left, top, width, height};
}

QRectF Table::cellRectangle(pugi::xml_node cell) const
{
    int column = 1;
    for (pugi::xml_node one = cell.previous_sibling("a:tc"); one; one = one.previous_sibling("a:tc"))
        ++column;
    int row = 1;
    for (pugi::xml_node one = cell.parent().previous_sibling("a:tr"); one; one = one.previous_sibling("a:tr"))
        ++row;
    return cellRectangle(row, column);
}

float Table::columnWidth(int column) const
{
    return float(length(childAt(node().child("a:tblGrid"), "a:gridCol", column), "w") / emuPerPoint);
}

float Table::rowHeight(int row) const
{
    return float(length(childAt(node(), "a:tr", row), "h") / emuPerPoint);
}

// --- edits ---

HRESULT Table::setColumnWidth(int column, float points)
{
    const pugi::xml_node grid = childAt(node().child("a:tblGrid"), "a:gridCol", column);
    if (!node())
        return E_FAIL;
    if (!grid || !(points > 0) || !std::isfinite(points))
        return E_INVALIDARG;
    if (points == columnWidth(column))
        return S_OK;
    return m_shape.presentation().transactionTool().change([&] {
        m_shape.journal().setAttribute(grid, "w", std::llround(double(points) * emuPerPoint));
        return fitRows();
    });
}

HRESULT Table::setRowHeight(int row, float points)
{
    const pugi::xml_node line = childAt(node(), "a:tr", row);
    if (!node())
        return E_FAIL;
    if (!line || !(points > 0) || !std::isfinite(points))
        return E_INVALIDARG;
    if (points == rowHeight(row))
        return S_OK;
    return m_shape.presentation().transactionTool().change([&] {
        m_shape.journal().setAttribute(line, "h", std::llround(double(points) * emuPerPoint));
        return fitRows(row, row);
    });
}

HRESULT Table::fitRows(int firstRow, int lastRow)
{
    if (!node())
        return E_FAIL;
    return m_shape.presentation().transactionTool().change([&] {
        package::Journal& journal = m_shape.journal();
        const int rows = rowCount();
        const int columns = columnCount();
        const int last = lastRow < 0 ? rows : std::min(lastRow, rows);
        for (int row = std::max(1, firstRow); row <= last; ++row) {
            const pugi::xml_node line = childAt(node(), "a:tr", row);
            long long needed = length(line, "h");
            for (int column = 1; column <= columns; ++column) {
                const pugi::xml_node cell = cellNode(row, column);
                // Cells that reach over several rows don't make a single one higher.
                if (!cell || spanOf(cell, "rowSpan") > 1 || isMerged(cell, "vMerge") || isMerged(cell, "hMerge"))
                    continue;
                needed = std::max(needed, neededHeight(cell));
            }
            journal.setAttribute(line, "h", needed);
        }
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
    const long long margins =
        properties.attribute("marT").as_llong(usualMargin) + properties.attribute("marB").as_llong(usualMargin);
    return std::llround(body->textRectangle().height() * emuPerTwip) + margins;
}

void Table::writeFrame()
{
    const drawing::Placement old = drawing::readTransform(shapenode::transform(m_shape.node()));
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
        const long long side = std::max(1LL, std::llround(exact) - written);
        m_shape.journal().setAttribute(one, attribute, side);
        written += side;
    }
}

void Table::resize(const QSizeF& wanted)
{
    const QSizeF old = size();
    if (old.width() > 0 && wanted.width() > 0 && wanted.width() != old.width())
        scale(node().child("a:tblGrid"), "a:gridCol", "w", wanted.width() / old.width());
    if (old.height() > 0 && wanted.height() > 0 && wanted.height() != old.height())
        scale(node(), "a:tr", "h", wanted.height() / old.height());
    if (wanted != old)
        fitRows();
}
