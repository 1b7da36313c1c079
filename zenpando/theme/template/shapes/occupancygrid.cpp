/*
 * Divides an area into cells of one size and counts for each how many rectangles cover it. One
 * conversion from a rectangle to cells serves both the counting and the comparison limited to
 * rectangles, so both clip in the same way. Two grids are compared cell by cell at the same column
 * and row.
 */
#include "zenpando/theme/template/shapes/occupancygrid.h"

#include <algorithm>
#include <cmath>

OccupancyGrid::OccupancyGrid(const QSizeF& cell, const QRectF& area)
    : m_cell(cell)
{
    // Such a grid stays without cells: adding does nothing, and count() gives -1 everywhere.
    if (cell.isEmpty() || area.width() < 0 || area.height() < 0)
        return;
    // The extra cell takes what starts right on the far edge: 100 by cells of 10 gives 11 columns.
    m_columns = int(area.width() / cell.width()) + 1;
    m_rows = int(area.height() / cell.height()) + 1;
    m_counts.resize(size_t(m_columns) * m_rows);
}

QRect OccupancyGrid::cellsOf(const QRectF& rect) const
{
    // Also keeps the divisions below from a cell size of zero. The loops of the callers don't run
    // over an empty QRect.
    if (m_counts.empty())
        return {};
    // Start and length are rounded apart, so a rectangle off the raster gets no extra cell: from
    // 5, 10.5 long, with cells of 10, gives first 0 and end 2. Clamping comes before the cast,
    // because a huge double doesn't fit an int.
    const auto span = [](double start, double length, double cell, int limit) {
        const double first = std::trunc(start / cell);
        const auto within = [limit](double place) { return int(std::clamp<double>(place, 0, limit)); };
        return std::pair(within(first), within(first + std::ceil(length / cell)));
    };
    const auto [left, right] = span(rect.x(), rect.width(), m_cell.width(), m_columns);
    const auto [top, bottom] = span(rect.y(), rect.height(), m_cell.height(), m_rows);
    // The ends are exclusive here, but QRect's right() and bottom() name the last cell, hence the
    // <= in the loops.
    return {left, top, right - left, bottom - top};
}

void OccupancyGrid::addRect(const QRectF& rect)
{
    const QRect cells = cellsOf(rect);
    // Counts lie column after column; count() must use the same index.
    for (int column = cells.left(); column <= cells.right(); ++column)
        for (int row = cells.top(); row <= cells.bottom(); ++row)
            ++m_counts[size_t(m_rows) * column + row];
}

int OccupancyGrid::count(int column, int row) const
{
    const bool isInside = column >= 0 && column < m_columns && row >= 0 && row < m_rows;
    return isInside ? m_counts[size_t(m_rows) * column + row] : -1;
}

double OccupancyGrid::similarity(const OccupancyGrid& a, const OccupancyGrid& b)
{
    int equal = 0;
    for (int column = 0; column < a.m_columns; ++column)
        for (int row = 0; row < a.m_rows; ++row)
            equal += a.count(column, row) == b.count(column, row);
    // Dividing by the larger grid makes surplus cells count as different, whichever grid has them.
    // The test for zero also avoids 0 / 0 for two empty grids.
    return equal == 0 ? 0 : double(equal) / double(std::max(a.m_counts.size(), b.m_counts.size()));
}

double OccupancyGrid::similarityOverRects(const OccupancyGrid& a, const OccupancyGrid& b,
                                          const std::vector<QRectF>& rects)
{
    if (rects.empty() || a.m_counts.empty() || b.m_counts.empty())
        return similarity(a, b);
    int visited = 0;
    int equal = 0;
    // A cell under several of the rectangles is weighed once for each.
    for (const QRectF& rect : rects) {
        const QRect cells = a.cellsOf(rect);
        for (int column = cells.left(); column <= cells.right(); ++column)
            for (int row = cells.top(); row <= cells.bottom(); ++row, ++visited)
                equal += a.count(column, row) == b.count(column, row);
    }
    // Rectangles that touch no cell show no difference.
    return visited == 0 ? 1 : double(equal) / visited;
}
