/*
 * Draws one table on a grid that it measures first. The constructor sums column widths and row
 * heights into edge positions, rows growing to fit their text, and later steps take their
 * rectangles from those edges. Painting gathers the borders of all cells into one map, where
 * neighbours compete for each shared piece, then lays down background, fills, text, the surviving
 * borders and the diagonals. What a cell states itself goes before what the table's style says.
 * The painter object lives for one call, so grid and borders are made anew each time.
 */
#include "host/drawing/tablepainter.h"

#include "host/document/shape.h"
#include "host/drawing/fillpainter.h"
#include "host/drawing/shapepainter.h"
#include "host/drawing/strokepainter.h"
#include "host/drawing/tablegraphic.h"
#include "host/drawing/tablestyle.h"
#include "host/text/textframe.h"
#include "host/text/textlayout.h"

#include <cmath>
#include <map>
#include <tuple>

namespace drawing
{

namespace
{

using objtable::CellEdge;

constexpr double twipsPerPoint = 20;
constexpr int mostTexts = 10'000; // of one table: each keeps its layout, and no page can show more

class TablePainter
{
public:
    TablePainter(QPainter& painter, objtable::TableGraphic& table, const IThemeAgent& agent)
        : m_painter(painter)
        , m_table(table)
        , m_style(table.table())
        , m_agent(agent)
        , m_interpreter(agent.interpreter())
    {
        measureGrid();
    }

    void paint(bool withText)
    {
        // Must be complete before paintBorders: the last cell visited may still replace a piece
        // that an earlier one put there.
        forEachCell([this](const Cell& cell) { collectBorders(cell); });
        if (const std::optional<Fill> background = m_style.background(m_agent))
            paintArea(wholeRectangle(), *background);
        forEachCell([this](const Cell& cell) { paintCellFill(cell); });
        if (withText)
            forEachCell([this](const Cell& cell) { paintCellText(cell); });
        // After all the fills, or the fill of a cell could cover the part of a line that reaches
        // into it.
        paintBorders();
        forEachCell([this](const Cell& cell) { paintDiagonals(cell); });
    }

private:
    struct Cell {
        int row; // from 0
        int column;
        CellBlock block;
        QRectF rectangle;
        pugi::xml_node properties; // "a:tcPr"
    };

    // The piece of a border that belongs to one row or column; two neighbours share it.
    struct Place {
        // The order of these members is the sort order of the map: paintBorders counts on the
        // pieces of one grid line following each other by position.
        bool horizontal;
        int line; // number of the grid line
        int position;
        auto operator<=>(const Place&) const = default;
    };
    struct Border {
        Outline line;
        bool isOwn; // written at the cell; the table's style only comes after it
    };

    template<class Visitor>
    void forEachCell(const Visitor& visit) const
    {
        for (int row = 0; row < m_table.rowCount(); ++row) {
            for (int column = 0; column < m_table.columnCount(); ++column) {
                const CellBlock block = m_table.table().mergeArea(row + 1, column + 1);
                if (block.firstRow != row || block.firstColumn != column)
                    continue; // covered by a merged one
                const pugi::xml_node node = m_table.table().cellNode(row + 1, column + 1);
                visit(Cell{row, column, block, rectangleOf(block), node.child("a:tcPr")});
            }
        }
    }

    QRectF rectangleOf(const CellBlock& block) const
    {
        // Edge n is where row or column n starts, and block ends are exclusive, so they name the
        // far edges directly: columns 1 and 2 have first 1 and end 3, and lie between edges 1 and
        // 3.
        return QRectF(QPointF(m_columnEdges[block.firstColumn], m_rowEdges[block.firstRow]),
                      QPointF(m_columnEdges[block.endColumn], m_rowEdges[block.endRow]));
    }

    QRectF wholeRectangle() const { return rectangleOf({0, m_table.rowCount(), 0, m_table.columnCount()}); }

    const package::Part* part() const { return m_table.table().shape().part(); }

    // Neighbours meet on whole pixels: the page would shine through between two soft edges.
    QRectF onWholePixels(const QRectF& rectangle) const
    {
        const QTransform toDevice = m_painter.combinedTransform();
        // Under rotation or shear the sides do not run along the pixels, and without an inverse
        // there is no way back to painter units.
        if (toDevice.type() > QTransform::TxScale || !toDevice.isInvertible())
            return rectangle;
        const QRectF device = toDevice.mapRect(rectangle);
        // Edges are rounded, not sizes: a side that two cells share at 20.6 lands on 21 for both,
        // with neither gap nor overlap.
        const QPointF topLeft(std::round(device.left()), std::round(device.top()));
        const QPointF bottomRight(std::round(device.right()), std::round(device.bottom()));
        return toDevice.inverted().mapRect(QRectF(topLeft, bottomRight));
    }

    void paintArea(const QRectF& rectangle, const Fill& fill) const
    {
        FillArea area;
        area.bounds = onWholePixels(rectangle);
        area.path.addRect(area.bounds);
        const PainterStateGuard guard(m_painter);
        paintFill(m_painter, area, fill, m_interpreter);
    }

    void paintCellFill(const Cell& cell) const
    {
        if (const pugi::xml_node own = Fill::elementIn(cell.properties)) {
            paintArea(cell.rectangle, Fill::fromElement(own, part()));
            return;
        }
        if (const std::optional<Fill> fill = m_style.fill(cell.row + 1, cell.column + 1, m_agent))
            paintArea(cell.rectangle, *fill);
    }

    void paintCellText(const Cell& cell) const
    {
        const text::TextBody* body = bodyOf(cell.row, cell.column);
        if (!body || !body->hasText())
            return;
        const text::TextLayout& layout = body->layout();
        const PainterStateGuard guard(m_painter);
        m_painter.translate(cell.rectangle.topLeft());
        // The row may have grown since the text was placed in it.
        const double more = cell.rectangle.height() - m_table.cellRectangle(cell.row, cell.column).height();
        const int anchor = TextFrame(const_cast<text::TextBody*>(body)).anchor();
        // The layout is already anchored in the table's own rectangle, so only the growth is
        // added: 400 twips more move middle text by 200 and bottom text by 400.
        if (!layout.isVertical() && anchor != AnchorTop)
            m_painter.translate(0, anchor == AnchorMiddle ? more / 2 : more);
        layout.paint(m_painter, m_agent);
    }

    text::TextBody* bodyOf(int row, int column) const
    {
        // The limit cuts whole rows, as the column is not counted: with 10 columns, row 999 starts
        // at 9990 and is shown, row 1000 is not. Cells past it have no text for measuring either,
        // so they do not make a row grow.
        const bool isShown = row * m_table.columnCount() < mostTexts;
        const AbstractShape* shape = isShown ? m_table.cell(row, column) : nullptr;
        return shape ? shape->textBody() : nullptr;
    }

    // Files may state less than the text of a row needs.
    double heightOf(int row) const
    {
        double height = m_table.table().rowHeight(row + 1) * twipsPerPoint;
        for (int column = 0; column < m_table.columnCount(); ++column) {
            // What a cell over several rows lacks, the last of them gets.
            const CellBlock block = m_table.table().mergeArea(row + 1, column + 1);
            // Each block is measured once, in its last row and first column.
            if (block.endRow != row + 1 || block.firstColumn != column)
                continue;
            // The last edge so far is the top of this row. If a text over two rows needs 900 twips
            // and the first row has 400, this one must have at least 900 - 400 = 500, even if the
            // file says 300.
            const double above = m_rowEdges.last() - m_rowEdges[block.firstRow];
            height = std::max(height, textHeight(block.firstRow, column) - above);
        }
        return height;
    }

    double textHeight(int row, int column) const
    {
        text::TextBody* body = bodyOf(row, column);
        // Zero asks for no growth, so the stated height stands.
        if (!body || body->layout().isVertical())
            return 0;
        const TextFrame frame(body);
        const double margins = (frame.marginTop() + frame.marginBottom()) * twipsPerPoint;
        return body->layout().textRectangle().height() + margins;
    }

    void collectBorders(const Cell& cell)
    {
        const CellBlock& block = cell.block;
        const std::tuple<CellEdge, const char*> edges[] = {{CellEdge::Left, "a:lnL"},
                                                           {CellEdge::Right, "a:lnR"},
                                                           {CellEdge::Top, "a:lnT"},
                                                           {CellEdge::Bottom, "a:lnB"}};
        for (const auto& [edge, name] : edges) {
            const pugi::xml_node own = cell.properties.child(name);
            // A line element without a fill element counts as not written, and the style decides.
            const bool isOwn = own && Fill::elementIn(own);
            const std::optional<Outline> line =
                isOwn ? Outline::fromElement(own, part()) : m_style.border(block, edge, m_agent);
            if (!line)
                continue;
            const bool horizontal = edge == CellEdge::Top || edge == CellEdge::Bottom;
            const int gridLine = edge == CellEdge::Left    ? block.firstColumn
                                 : edge == CellEdge::Right ? block.endColumn
                                 : edge == CellEdge::Top   ? block.firstRow
                                                           : block.endRow;
            const int first = horizontal ? block.firstColumn : block.firstRow;
            const int end = horizontal ? block.endColumn : block.endRow;
            // One entry for each row or column crossed, so that neighbours of different spans
            // still meet: a top edge over columns 1 and 2 is stored at positions 1 and 2.
            for (int position = first; position < end; ++position)
                keepStronger({horizontal, gridLine, position}, {*line, isOwn});
        }
    }

    void keepStronger(const Place& place, const Border& border)
    {
        const auto [known, isNew] = m_borders.try_emplace(place, border);
        if (isNew)
            return;
        const auto strength = [](const Border& one) {
            // Compared from left to right: own before style, visible before invisible, then the
            // wider. An invisible line written at a cell therefore beats a visible one from the
            // style and removes it.
            return std::make_tuple(one.isOwn, one.line.isVisible(), one.line.isVisible() ? one.line.width() : 0);
        };
        // Strictly stronger, so on a tie the cell visited first keeps the piece.
        if (strength(border) > strength(known->second))
            known->second = border;
    }

    // Pieces that look the same are one line, without joints.
    void paintBorders() const
    {
        for (auto first = m_borders.begin(); first != m_borders.end();) {
            auto next = std::next(first);
            int end = first->first.position + 1;
            // The run grows while the next entry is the very next position on the same grid line
            // and looks alike. Equal pieces at 0, 1 and 3 give two lines, from edge 0 to 2 and
            // from 3 to 4.
            for (; next != m_borders.end() && next->first == Place{first->first.horizontal, first->first.line, end} &&
                   next->second.line == first->second.line;
                 ++next)
                ++end;
            // Invisible pieces stay in the map until here because they had to win over visible
            // ones.
            if (first->second.line.isVisible())
                paintBorder(first->first, end, first->second.line);
            first = next;
        }
    }

    void paintBorder(const Place& place, int end, const Outline& line) const
    {
        const QVector<double>& along = place.horizontal ? m_columnEdges : m_rowEdges;
        const double across = (place.horizontal ? m_rowEdges : m_columnEdges)[place.line];
        const auto point = [&](int position) {
            return place.horizontal ? QPointF(along[position], across) : QPointF(across, along[position]);
        };
        QPainterPath path(point(place.position));
        path.lineTo(point(end));
        paintOutline(m_painter, path, line, m_interpreter);
    }

    void measureGrid()
    {
        // Both lists start with 0 and have one entry more than there are columns or rows, so the
        // end of the last block is still a valid index.
        m_columnEdges = {0};
        for (int column = 1; column <= m_table.columnCount(); ++column)
            m_columnEdges.append(m_columnEdges.last() + m_table.table().columnWidth(column) * twipsPerPoint);
        m_rowEdges = {0};
        // From top to bottom, since heightOf reads the edges of the rows above.
        for (int row = 0; row < m_table.rowCount(); ++row)
            m_rowEdges.append(m_rowEdges.last() + heightOf(row));
    }

    void paintDiagonals(const Cell& cell) const
    {
        // Diagonals come from the cell's own properties alone; the style is not asked.
        const auto paintLine = [&](const char* name, const QPointF& from, const QPointF& to) {
            const pugi::xml_node node = cell.properties.child(name);
            if (!node)
                return;
            QPainterPath path(from);
            path.lineTo(to);
            const Outline line = Outline::fromElement(node, part());
            if (line.isVisible())
                paintOutline(m_painter, path, line, m_interpreter);
        };
        paintLine("a:lnTlToBr", cell.rectangle.topLeft(), cell.rectangle.bottomRight());
        paintLine("a:lnBlToTr", cell.rectangle.bottomLeft(), cell.rectangle.topRight());
    }

    QPainter& m_painter;
    objtable::TableGraphic& m_table;
    objtable::TableStyle m_style;
    const IThemeAgent& m_agent;
    SchemeColorInterpreter m_interpreter;
    std::map<Place, Border> m_borders;
    QVector<double> m_columnEdges;
    QVector<double> m_rowEdges;
};

} // namespace

void paintTable(QPainter& painter, const AbstractShape& shape, const IThemeAgent& agent,
                const KDrawingEnvParam& environment)
{
    // A shape without a table is left unpainted.
    if (objtable::TableGraphic* table = shape.getGraphicData())
        TablePainter(painter, *table, agent).paint(environment.paintsText);
}

} // namespace drawing
