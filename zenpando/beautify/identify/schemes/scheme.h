// Another arrangement of a diagram's items, perhaps with more or fewer of them. All in points.
#pragma once

#include "zenpando/beautify/identify/model/rect_measures.h"

#include <QString>

namespace identify::layout
{

using diagram::Points;

struct Scheme {
    Points points;    // the top left corner of each item
    double scale = 1; // of every item
    // Sections, from 0. Each counts in the diagram as the changes before it have left it; a duplicate becomes the last.
    std::vector<size_t> duplicateIndexes;
    std::vector<size_t> removeIndexes;
    size_t itemCount = 0;
    QString name;           // "4-13": the count, how it was made, and its form
    bool reposition = true; // false: items only go, and there are no points
};

using Schemes = std::vector<Scheme>;

bool schemeBefore(const Scheme& a, const Scheme& b); // fewer items, else larger ones, else by name

// Which point stands in which column and row, whatever the distances are.
class GridSignature
{
public:
    using AreClose = bool (*)(double a, double b);
    static bool areInLine(double a, double b);

    explicit GridSignature(const Points& points, AreClose areClose = areInLine);

    int columnCount() const { return m_columns; }
    int rowCount() const { return m_rows; }
    int at(int column, int row) const { return m_cells[size_t(column * m_rows + row)]; } // from 1; 0: none stands there
    bool operator==(const GridSignature&) const = default;

private:
    int m_columns = 0;
    int m_rows = 0;
    std::vector<int> m_cells;
};

} // namespace identify::layout
