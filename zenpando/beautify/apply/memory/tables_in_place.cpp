#include "zenpando/beautify/apply/memory/tables_in_place.h"

#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

static constexpr double tolerance = 2; // points

TablesInPlace::TablesInPlace(_Slide& slide)
{
    for (Shape* shape : slide.shapes().range())
        if (const Table* table = shape->table())
            m_tables.insert(shape->id(), rowsOf(*table));
}

TablesInPlace::Rows TablesInPlace::rowsOf(const Table& table)
{
    Rows rows{{}, table.shownFrame(1, 1).united(table.shownFrame(table.rowCount(), table.columnCount())), 0};
    for (int row = 1; row <= table.rowCount(); ++row) {
        rows.heights.push_back(table.rowHeight(row));
        for (int column = 1; column <= table.columnCount(); ++column)
            if (const Shape* cell = table.cell(row, column)) // some files have rows with fewer cells
                rows.brokenWords += brokenWordCount(*cell);
    }
    return rows;
}

HRESULT TablesInPlace::shrink(Table& table, const Rows& before)
{
    constexpr double step = 0.95;
    constexpr int mostSteps = 6;
    const CellBlock all{0, table.rowCount(), 0, table.columnCount()};
    for (int number = 0; number < mostSteps; ++number) {
        const Rows now = rowsOf(table);
        if (now.frame.height() <= before.frame.height() + tolerance && now.brokenWords <= before.brokenWords)
            return S_OK;
        HRESULT code = table.editCells(all, [](Shape& cell) {
            identify::layout::scaleShapeFonts(cell, step);
            return S_OK;
        });
        for (int row = 1; row <= int(before.heights.size()) && !failed(code); ++row)
            code = table.setRowHeight(row, before.heights[size_t(row - 1)]);
        if (failed(code))
            return code;
    }
    return S_OK;
}

HRESULT TablesInPlace::keep(_Slide& slide) const
{
    for (Shape* shape : slide.shapes().range()) {
        const auto before = m_tables.find(shape->id());
        Table* table = shape->table();
        if (!table || before == m_tables.end() || table->rowCount() != int(before->heights.size()))
            continue;
        const Rows now = rowsOf(*table);
        const auto isReached = [&](Shape* other) {
            const double top = seenFrame(*other).top();
            return other != shape && seenFrame(*other).intersects(now.frame) &&
                   top >= before->frame.bottom() - tolerance;
        };
        const bool hasGrown = now.frame.height() > before->frame.height() + tolerance;
        const bool isInTheWay = now.frame.bottom() > std::max(slide.size().height(), before->frame.bottom()) ||
                                std::ranges::any_of(slide.shapes().range(), isReached);
        if ((hasGrown && isInTheWay) || now.brokenWords > before->brokenWords)
            if (const HRESULT code = shrink(*table, *before); failed(code))
                return code;
    }
    return S_OK;
}
