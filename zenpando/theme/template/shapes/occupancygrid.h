// How many rectangles cover each cell of an area. Pages with like grids are laid out alike.
#pragma once

#include <QRectF>

#include <vector>

class OccupancyGrid
{
public:
    OccupancyGrid(const QSizeF& cell, const QRectF& area);

    // From the cell of its top-left corner on, as many whole cells as its size needs.
    void addRect(const QRectF& rect);
    int count(int column, int row) const; // -1 outside

    // The share of cells with equal counts, from 0 to 1: of all, or of those under the rectangles.
    static double similarity(const OccupancyGrid& a, const OccupancyGrid& b);
    static double similarityOverRects(const OccupancyGrid& a, const OccupancyGrid& b, const std::vector<QRectF>& rects);

private:
    QRect cellsOf(const QRectF& rect) const;

    QSizeF m_cell;
    int m_columns = 0;
    int m_rows = 0;
    std::vector<int> m_counts;
};
