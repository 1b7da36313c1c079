/*
 * Orders the schemes and reduces a set of points to a grid. Near coordinates are gathered into
 * columns and rows, and each point then leaves its number in the cell where its lines cross, so
 * that two arrangements can be compared whatever their distances.
 */
#include "zenpando/beautify/identify/schemes/scheme.h"

#include <algorithm>

namespace identify::layout
{

namespace
{

// The columns or the rows of the points, ascending.
std::vector<double> linesOf(const Points& points, qreal (QPointF::*place)() const, GridSignature::AreClose areClose)
{
    std::vector<double> lines;
    for (const QPointF& point : points)
        if (std::ranges::none_of(lines, [&](double line) { return areClose(line, (point.*place)()); }))
            lines.push_back((point.*place)());
    std::ranges::sort(lines);
    return lines;
}

int lastCloseLine(const std::vector<double>& lines, double place, GridSignature::AreClose areClose)
{
    // Searched from the end, so a place close to two lines goes to the later: 105 goes to 110, not
    // to 100.
    int line = int(lines.size()) - 1;
    while (line >= 0 && !areClose(lines[size_t(line)], place))
        --line;
    return line;
}

} // namespace

bool schemeBefore(const Scheme& a, const Scheme& b)
{
    if (a.itemCount != b.itemCount)
        return a.itemCount < b.itemCount;
    return std::abs(a.scale - b.scale) > diagram::negligible ? a.scale > b.scale : a.name < b.name;
}

bool GridSignature::areInLine(double a, double b)
{
    constexpr double tolerance = 8;
    return std::abs(a - b) < tolerance;
}

GridSignature::GridSignature(const Points& points, AreClose areClose)
{
    const std::vector<double> columns = linesOf(points, &QPointF::x, areClose);
    const std::vector<double> rows = linesOf(points, &QPointF::y, areClose);
    m_columns = int(columns.size());
    m_rows = int(rows.size());
    m_cells.resize(columns.size() * rows.size());
    for (size_t i = 0; i < points.size(); ++i) {
        const int column = lastCloseLine(columns, points[i].x(), areClose);
        const int row = lastCloseLine(rows, points[i].y(), areClose);
        // Numbers start at 1 because 0 marks an empty cell. Of two points in one cell, the later
        // stays.
        if (column >= 0 && row >= 0)
            m_cells[size_t(column * m_rows + row)] = int(i) + 1;
    }
}

} // namespace identify::layout
