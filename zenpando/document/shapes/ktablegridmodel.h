// What the rows of a table are for, judged by its merged cells: a first row in one piece is a title; the row after it
// heads the columns, or the next one when that row has merged cells.
#pragma once

#include "host/base/result.h"

#include <vector>

class Shape;

class KTableGridModel
{
public:
    HRESULT build(Shape* table); // E_FAIL without a table; the model is empty then

    int rowCount() const { return int(m_cells.size()); }
    int columnCount() const { return m_cells.empty() ? 0 : int(m_cells.front().size()); }

    // Rows and columns count from 1.
    int headerRowIndex() const { return m_headerRow; } // -1 without one
    bool hasTitleRow() const { return m_hasTitle; }
    bool hasTwoLevelHeader() const; // rows stand above the head that are no title, or there is no head
    bool spansColumns(int row, int column) const;
    bool spansRows(int row, int column) const;

private:
    struct Cell {
        int rows = 1;
        int columns = 1;
    };
    const Cell& cell(int row, int column) const; // outside of the table: a single one
    bool hasMergedCells(int row) const;

    std::vector<std::vector<Cell>> m_cells;
    int m_headerRow = -1;
    bool m_hasTitle = false;
};
