/*
 * Checks on real tables how the grid judges rows and spans. merge writes the marks of merged cells
 * straight into the XML of the table, the model is built after that, and its answers are compared
 * with the expected ones. Within a test the tables share the first slide of one new presentation.
 */
#include "zenpando/document/shapes/ktablegridmodel.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/table.h"
#include "host/package/journal.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

namespace
{

// Row and column of the top left cell, counted from 1, then the size of the area.
struct Merged {
    int row, column, rows, columns;
};

void merge(Shape& shape, const Merged& area)
{
    shape.presentation().transactionTool().change([&] {
        package::Journal& journal = shape.presentation().journal();
        for (int row = 0; row < area.rows; ++row)
            for (int column = 0; column < area.columns; ++column) {
                // The first column of the area carries gridSpan and the others hMerge; rows do
                // likewise with rowSpan and vMerge. For {2, 2, 2, 2} the cell (2, 3) gets hMerge
                // and a rowSpan of 2, and (3, 3) gets both hMerge and vMerge.
                const pugi::xml_node cell = shape.table()->cellNode(area.row + row, area.column + column);
                if (column > 0)
                    journal.setAttribute(cell, "hMerge", "1");
                else if (area.columns > 1)
                    journal.setAttribute(cell, "gridSpan", area.columns);
                if (row > 0)
                    journal.setAttribute(cell, "vMerge", "1");
                else if (area.rows > 1)
                    journal.setAttribute(cell, "rowSpan", area.rows);
            }
        return S_OK;
    });
}

} // namespace

TEST(TableGrid, rowsAreJudgedByTheirMergedCells)
{
    testApplication();
    const std::unique_ptr<_Presentation> document = _Presentation::create();
    // The tables have 3 columns, so {1, 1, 1, 3} makes a title while {1, 1, 1, 2} only groups
    // columns. A header of -1 means no head, and twoLevels is true then.
    const struct {
        const char* what;
        int rows;
        std::vector<Merged> merged;
        bool title;
        int header;
        bool twoLevels;
    } cases[] = {
        {"plain", 4, {}, false, 1, false},
        {"title above the head", 4, {{1, 1, 1, 3}}, true, 2, false},
        {"two rows of groups", 4, {{1, 1, 1, 2}, {2, 2, 1, 2}}, false, 2, true},
        {"groups above the head", 4, {{1, 2, 1, 2}}, false, 2, true},
        {"groups below a title", 4, {{1, 1, 1, 3}, {2, 1, 1, 2}}, true, 3, true},
        {"title and one row", 2, {{1, 1, 1, 3}}, true, -1, true},
        {"one row", 1, {}, false, -1, true},
    };
    for (const auto& one : cases) {
        Shape* table = document->slides().item(1)->shapes().addTable(one.rows, 3, 0, 0, 300, 100);
        for (const Merged& area : one.merged)
            merge(*table, area);
        KTableGridModel grid;
        // Ends the test on failure, as the model would be empty and the checks below would say
        // nothing.
        ASSERT_EQ(grid.build(table), S_OK) << one.what;
        EXPECT_EQ(grid.hasTitleRow(), one.title) << one.what;
        EXPECT_EQ(grid.headerRowIndex(), one.header) << one.what;
        EXPECT_EQ(grid.hasTwoLevelHeader(), one.twoLevels) << one.what;
    }
}

TEST(TableGrid, everyCellOfAnAreaKnowsItsSpan)
{
    testApplication();
    const std::unique_ptr<_Presentation> document = _Presentation::create();
    Shapes& shapes = document->slides().item(1)->shapes();
    Shape* table = shapes.addTable(3, 3, 0, 0, 300, 100);
    merge(*table, {2, 2, 2, 2});
    KTableGridModel grid;
    grid.build(table);
    // The area covers rows and columns 2 to 3. Its last corner still tells the full span, not only
    // the cell that carries the text.
    EXPECT_TRUE(grid.spansColumns(3, 3));
    EXPECT_TRUE(grid.spansRows(2, 3));
    EXPECT_FALSE(grid.spansRows(1, 1));
    // Row 4 lies outside of the table and counts as a single cell.
    EXPECT_FALSE(grid.spansRows(4, 1));
    // The same grid held 3 rows before; a failed build has to leave none of them.
    EXPECT_EQ(grid.build(shapes.addTextBox(0, 0, 9, 9)), E_FAIL);
    EXPECT_EQ(grid.rowCount(), 0);
}
