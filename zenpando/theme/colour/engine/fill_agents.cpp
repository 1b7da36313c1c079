/*
 * Three kinds of coloured things answer to one set of calls here. Plain shapes and chart elements
 * are read and written straight through. A table cell copies its fill, text runs, frame and style
 * borders when it is made, and answers from those copies, while its own borders are still read
 * from the cell. Getters give no value where nothing may be recoloured, so a caller must test
 * before it uses a fill.
 */
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "zenpando/theme/colour/color_values.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/tablestyle.h"

#include <algorithm>

using drawing::Fill;

namespace theme_color
{

FillSummary::FillSummary(const Fill& fill)
    : fillKind(automationTypeOf(fill))
{
    if (fillKind != FillFormatType::Gradient) {
        transparency = float(fill.transparency());
        return;
    }
    // The largest value counts, so one clear stop is enough to let the ground through: stops of 0
    // and 0.4 give 0.4, and hidesGround is false.
    for (const drawing::GradientStop& stop : fill.stops())
        transparency = std::max(transparency, float(stop.color.transparency()));
}

bool FillSummary::isInvisible() const
{
    return hasColors() && isNearlyZero(transparency - 1);
}

QRectF readShapeBounds(const Shape& shape)
{
    // A level line has a height of 0, which Qt takes for an empty rectangle; half a point more to
    // the right and below prevents that.
    return shape.frame().adjusted(0, 0, 0.5, 0.5);
}

std::optional<Fill> IShapeFillAgent::getTextFill() const
{
    for (const TextRun& run : textRuns())
        if (run.isVisible && FillSummary(run.fill).hasColors())
            return run.fill;
    return {};
}

std::optional<Fill> ShapeFillAgent::getForeFill() const
{
    const drawing::AbstractShape& shape = m_shape.drawing();
    // A fill of its own or a style is enough to make a placeholder count; with neither, its look
    // is the layout's.
    if (shape.showsBackground() || (shape.isPlaceholder() && !shape.hasFillProp() && !shape.hasStyle()))
        return {};
    return shape.fill();
}

std::optional<Fill> ShapeFillAgent::getLineFill() const
{
    const drawing::AbstractShape& shape = m_shape.drawing();
    if (shape.isPlaceholder() && !shape.hasOutlineProp() && !shape.hasStyle())
        return {};
    return shape.outline().fill();
}

TextRuns ShapeFillAgent::textRuns() const
{
    return BEAUTIFYDOCUMENT::textRunsOf(m_shape);
}

void ShapeFillAgent::setForeFill(const Fill& fill)
{
    m_shape.setFill(fill);
}

void ShapeFillAgent::setOutline(const Fill& fill)
{
    // Only the fill is exchanged, and the rest of the outline is set again as it was read.
    drawing::Outline line = m_shape.line();
    line.setFill(fill);
    m_shape.setLine(line);
}

QString ShapeFillAgent::text() const
{
    return m_shape.drawing().hasText() ? m_shape.drawing().textBody()->text() : QString();
}

void ShapeFillAgent::setTextFills(const TextRuns& changed)
{
    BEAUTIFYDOCUMENT::setTextFills(m_shape, changed);
}

std::vector<CellFillAgent> CellFillAgent::cellsOf(Table& table)
{
    const objtable::TableStyle style(table);
    std::vector<CellFillAgent> cells;
    for (int row = 1; row <= table.rowCount(); ++row) {
        for (int column = 1; column <= table.columnCount(); ++column) {
            const CellBlock area = table.mergeArea(row, column);
            // Rows and columns count from 1, but a merge area from 0: cell (2, 3) is taken if its
            // area begins at (1, 2). The other cells of a merged area fail this test.
            if (!area.isEmpty() && area.firstRow == row - 1 && area.firstColumn == column - 1)
                cells.push_back(CellFillAgent(table, style, row, column));
        }
    }
    return cells;
}

// The runs are read with the base class named, since the override would return m_runs, which is
// just being made.
CellFillAgent::CellFillAgent(Table& table, const objtable::TableStyle& style, int row, int column)
    : ShapeFillAgent(*table.cell(row, column))
    , m_runs(ShapeFillAgent::textRuns())
    , m_rectangle(table.shownFrame(row, column))
    , m_hasOwnFill(m_shape.drawing().hasFillProp())
    , m_row(row)
    , m_column(column)
{
    using objtable::CellEdge;
    const drawing::IThemeAgent& theme = m_shape.page().themeAgent();
    // The cell's own fill comes first, then the style's for this place, then the background of the
    // whole table.
    m_fill = m_hasOwnFill ? m_shape.drawing().ownFill() : style.fill(row, column, theme);
    if (!m_fill)
        m_fill = style.background(theme);
    for (const auto& [border, edge] : {std::pair(CellBorder::Left, CellEdge::Left),
                                       {CellBorder::Top, CellEdge::Top},
                                       {CellBorder::Right, CellEdge::Right},
                                       {CellBorder::Bottom, CellEdge::Bottom}})
        if (const auto line = style.border(table.mergeArea(row, column), edge, theme); line && line->isVisible())
            m_styleBorders[border] = *line->fill();
}

std::optional<Fill> CellFillAgent::getLineFill() const
{
    // A border set on the cell itself wins over the style's. Diagonals have no style entry, so
    // they count only where the cell has its own.
    if (const std::optional<drawing::Outline> own = ownBorder(m_shape, m_border))
        return own->fill();
    const auto styled = m_styleBorders.find(m_border);
    return styled == m_styleBorders.end() ? std::nullopt : std::optional(styled->second);
}

void CellFillAgent::setForeFill(const Fill& fill)
{
    // A fill that comes from the style is not overwritten. The copy changes only after a
    // successful write, so getForeFill goes on telling what is shown.
    if (m_hasOwnFill && succeeded(m_shape.setFill(fill)))
        m_fill = fill;
}

void CellFillAgent::setOutline(const Fill& fill)
{
    if (std::optional<drawing::Outline> line = ownBorder(m_shape, m_border)) {
        line->setFill(fill);
        setOwnBorder(m_shape, m_border, *line);
    }
}

TextRuns ChartShapeAgent::textRuns() const
{
    if (!m_element.textFill())
        return {};
    return {{.fill = *m_element.textFill(), .isOwn = m_element.hasOwnTextFill(), .isVisible = true}};
}

void ChartShapeAgent::setTextFills(const TextRuns& changed)
{
    if (!changed.empty())
        m_element.setTextFill(changed.front().fill);
}

} // namespace theme_color
