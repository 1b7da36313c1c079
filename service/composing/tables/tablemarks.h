// Cells that somebody has shaded to say something: sums, a state, the column that counts. All other shading is a
// table's dress: of its head, of all rows alike or of every other one.
#pragma once

#include "service/package/theme.h"

#include <vector>

class TableMarks
{
public:
    TableMarks() = default;
    // The first rows are its head.
    TableMarks(const std::vector<pugi::xml_node>& rows, size_t heads, const Theme& theme);

    QColor fillAt(size_t row, size_t cell) const; // invalid where nothing is marked
    bool speak() const { return m_speak; }        // stripes among them would say something, too

private:
    std::vector<std::vector<QColor>> m_fills;
    bool m_speak = false;
};
