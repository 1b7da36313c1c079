// The table inside a shape. Rows and columns count from 1, cell blocks from 0 with their ends left out.
#pragma once

#include "host/base/result.h"

#include <pugixml.hpp>

#include <QRectF>

#include <functional>
#include <vector>

class Shape;

struct CellBlock {
    int firstRow = 0;
    int endRow = 0;
    int firstColumn = 0;
    int endColumn = 0;

    bool isEmpty() const { return firstRow >= endRow || firstColumn >= endColumn; }
    bool operator==(const CellBlock&) const = default;
};

class Table
{
public:
    explicit Table(Shape& shape);

    Shape& shape() const { return m_shape; }
    int rowCount() const;
    int columnCount() const;
    int hasHeaderRow() const; // -1 / 0

    // A cell as a shape: it has text, fill and a frame, but no tags. Cheap. Null outside the table.
    Shape* cell(int row, int column) const;
    // The area a merged cell takes; the same from each cell it covers.
    CellBlock mergeArea(int row, int column) const;
    CellBlock selectedCells() const;               // that with the caret; empty when none are selected
    void setSelectedCells(const CellBlock& block); // no edit

    // Points. 0 or less is refused. A row is never lower than its text.
    float columnWidth(int column) const;
    HRESULT setColumnWidth(int column, float points);
    float rowHeight(int row) const;
    HRESULT setRowHeight(int row, float points);
    // Changes of many cells as one edit: the rows are fitted once, at its end.
    HRESULT editCells(const std::function<HRESULT()>& edit);
    // The same for each cell that begins in the block. An empty block is no edit; one beyond the table is refused.
    HRESULT editCells(const CellBlock& block, const std::function<HRESULT(Shape& cell)>& edit);
    // Called after text in the table has changed: rows grow to what they need.
    HRESULT fitRows(int firstRow = 1, int lastRow = -1);

    // New rows or columns beside one that exists and whose look they take. Merged cells that reach over the place grow.
    enum Side { Before, After };
    HRESULT insertRows(int beside, Side side, int count = 1);
    HRESULT insertColumns(int beside, Side side, int count = 1);
    // From 0, ends left out. What a merged cell says stays as long as a part of it does. Not all of them can go.
    HRESULT deleteRows(int first, int end);
    HRESULT deleteColumns(int first, int end);
    // Single cells again, which look like the merged one; its text stays in the first.
    HRESULT split(int row, int column);
    HRESULT removeStyle();                     // cells then look as they say themselves
    HRESULT changeStyle(const QByteArray& id); // to another one that every program knows

    pugi::xml_node node() const;                        // a:tbl
    pugi::xml_node cellNode(int row, int column) const; // a:tc; null outside the table
    static int numberOf(pugi::xml_node node);           // of an a:tr in its table, or an a:tc in its row

    // EMU, from the table's top-left corner.
    QSizeF size() const;
    QSizeF shownSize() const;                     // as it is painted: files may state less than the texts need
    QRectF shownFrame(int row, int column) const; // the same of a cell, in points on the page
    QRectF rectangleOf(const CellBlock& block) const;
    QRectF cellRectangle(int row, int column) const; // of the whole merged area
    QRectF cellRectangle(pugi::xml_node cell) const;
    void resize(const QSizeF& size); // stands inside the caller's edit

private:
    // Rows and columns as they stand in the tree, found once after each edit.
    struct Grid {
        quint64 revision = 0;
        std::vector<pugi::xml_node> rows;
        std::vector<std::vector<pugi::xml_node>> cells;
        std::vector<pugi::xml_node> columns;
        std::vector<long long> rowEdges; // EMU; one more than rows
        std::vector<long long> columnEdges;
    };
    const Grid& grid() const;
    long long neededHeight(pugi::xml_node cell) const;
    std::vector<long long> fittedHeights(int first, int end) const; // of all rows; those in between are high enough
    const std::vector<long long>& shownEdges() const;
    std::vector<CellBlock> mergedAreas() const;
    void writeArea(const CellBlock& area); // which cells are one
    void moveContent(pugi::xml_node from, pugi::xml_node to);
    void empty(pugi::xml_node cell);
    void writeFrame();
    void scale(pugi::xml_node parent, const char* child, const char* attribute, double factor);

    Shape& m_shape;
    bool m_fitsLater = false; // while many cells change
    CellBlock m_selected;
    mutable Grid m_grid;
    mutable std::pair<quint64, std::vector<long long>> m_shownEdges; // of rows, at a revision
};
