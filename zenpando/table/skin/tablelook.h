// How the cells of a table look: fills, texts and lines. Skins work it out here, and it goes into the document as one
// edit. It starts with white cells, grey texts and no lines.
//
// Rows and columns count from 0. Blocks may reach out of the table; what lies outside is left out.
#pragma once

#include "host/document/table.h"
#include "host/drawing/outline.h"

#include <QRgb>

class TableLook
{
public:
    static constexpr QRgb white = 0xFFFFFF;
    static constexpr QRgb textGrey = 0x404040;

    explicit TableLook(const Table& table);

    int rowCount() const { return m_rows; }
    int columnCount() const { return m_columns; }
    CellBlock all() const { return {0, m_rows, 0, m_columns}; }
    CellBlock mergeArea(int row, int column) const { return m_areas[row * m_columns + column]; }

    // Colours are 0xRRGGBB.
    void fill(const CellBlock& cells, QRgb color);
    void clearFill(const CellBlock& cells); // the text has the theme's colour then
    void setTextColor(const CellBlock& cells, QRgb color);
    void setBold(const CellBlock& cells, bool bold); // else texts stay as heavy as they are

    // As the host numbers the borders of a block of cells.
    enum Border : int { Top = 1, Left, Bottom, Right, InnerHorizontal = 7, InnerVertical };
    struct Line {
        drawing::DashType dash;
        double weight; // points
        QRgb color;

        bool operator==(const Line&) const = default;
    };
    void setBorder(const CellBlock& cells, Border border, const Line& line) { draw(cells, border, line); }
    void hideBorder(const CellBlock& cells, Border border) { draw(cells, border, std::nullopt); }
    void hideDiagonals(const CellBlock& cells); // all others keep theirs

    HRESULT writeTo(Table& table) const; // of the same rows and columns

private:
    struct Cell {
        std::optional<QRgb> fill = white;
        QRgb text = textGrey;
        std::optional<bool> bold;
        bool hidesDiagonals = false;
    };
    using Lines = std::vector<std::optional<Line>>;

    template<class Change>
    void forEach(const CellBlock& cells, const Change& change);
    void draw(const CellBlock& cells, Border border, const std::optional<Line>& line);
    std::optional<Line>& horizontal(int line, int column) { return m_horizontal[line * m_columns + column]; }
    std::optional<Line>& vertical(int row, int line) { return m_vertical[row * (m_columns + 1) + line]; }
    HRESULT writeCell(Shape& shape, int row, int column) const;
    std::optional<Line> edgeOf(const CellBlock& area, Border border) const;
    HRESULT writeBorders(Shape& shape, const CellBlock& area, bool withDiagonals) const;

    int m_rows;
    int m_columns;
    std::vector<CellBlock> m_areas;
    std::vector<Cell> m_cells;
    Lines m_horizontal; // above each row, and below the last
    Lines m_vertical;
};
