// Works out how a table looks its best in a room: letters, margins, widths of columns. The document is only read; what
// was worked out goes into it at the end, as one edit. Lengths are points.
#pragma once

#include "host/document/table.h"
#include "zenpando/document/shapes/ktablegridmodel.h"
#include "zenpando/table/fit/celltext.h"

#include <functional>

// What differs between the ways in which tables are fitted.
struct TableFitRules {
    bool keepsWeight = false;     // of the letters; else only the head is bold
    QString face;                 // that the whole table takes; empty: each text keeps its own
    int rowsThatGrow = 6;         // a table with more of them takes some of the room that is left
    double growth = 0.5;          // so much of it
    std::function<bool()> goesOn; // asked between the passes; false gives up
    // For tables that came with a design. Their widths are judged by the kinds of letters, in any face.
    bool isOfDesign = false;
    std::optional<QSizeF> natural; // a room hardly larger than this takes the smallest good letters at once
};

class TableFitter
{
public:
    TableFitter(Table& table, const KTableGridModel& grid, const TableFitRules& rules);

    bool fitIntoTarget(const QSizeF& room); // false when it was given up
    QSizeF size() const;                    // that the table will have
    // With the smallest letters that are taken gladly, for a room of that width.
    QSizeF smallestGoodSize(double room);

    HRESULT writeTo(const QRectF& room) const; // in its middle

private:
    struct Cell {
        CellText text;
        CellBlock area;
    };
    struct Margins {
        double side = 0;
        double edge = 0; // above and below
    };
    static const Margins tightMargins[4]; // for letters of each class
    enum Direction { Across, Down };

    bool isHead(int row) const { return row < m_headerEnd; }
    static bool isWide(const Cell& cell) { return cell.area.endColumn - cell.area.firstColumn > 1; }
    const Cell* cellAt(int row, int column) const; // that begins there
    const Cell* headOf(int column) const;          // null when it reaches over several
    template<class Visit>
    void forContent(int column, const Visit& visit) const; // cells of that column alone, below the head
    CellLook lookOf(const Cell& cell) const;
    double textWidth(const Cell& cell) const; // in one line
    double innerWidth(const Cell& cell) const;

    void pickBaseSizes();
    void fitColumnsToHead();
    void narrowLongHeadColumns();
    void squeeze();
    void shareSpareWidth();
    void widenThreeLineHeads();
    void growTowardsTarget();
    std::vector<double> leastWidths() const;
    double width() const;
    double height() const;
    std::vector<double> neededHeights() const;
    bool isWiderThanTarget() const;
    bool isTallerThanTarget() const;
    bool isTooLarge(Direction direction) const;
    void take(double size, const Margins& margins, Direction direction);
    bool shrinkFont(Direction direction, bool keepsGoodSize);
    void shrinkMargins(Direction direction);
    bool shrink(Direction direction);
    void takeBack(double largest);
    void widenMargins();
    int alignmentOf(const Cell& cell, const std::vector<bool>& readsFromLeft) const;
    bool columnNeedsLeftAlign(int column) const;
    HRESULT writeCell(const Cell& cell, int alignment) const;

    Table& m_table;
    const TableFitRules m_rules;
    const int m_rows;
    const int m_columns;
    const int m_headerEnd;
    std::vector<Cell> m_cells;
    std::vector<int> m_starts; // by place in the grid: the cell that begins there, or -1
    int m_textAmount = 0;

    double m_largeBaseSize = 0;
    double m_smallBaseSize = 0;
    double m_sizeStep = 1;
    double m_contentSize = 0; // of the content; the head is larger
    Margins m_margins;
    std::vector<double> m_widths;
    std::vector<double> m_heights; // at the end
    QSizeF m_target;
};
