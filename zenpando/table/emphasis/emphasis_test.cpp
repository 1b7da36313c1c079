/*
 * Checks the emphasis of table rows and columns from outside: each test builds a deck with one
 * table whose cells hold their own position as text, sets emphases through KTableEmphasizeSet, and
 * then looks at the copies lying on the page. Since a cell reads "3.1" for row 3, column 1, the
 * text of a copy tells which cells it was made from. Geometry, undo, line breaks, tags and the
 * text going both ways are covered.
 */
#include "zenpando/table/emphasis/ktableemphasizeset.h"

#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/table/editing/table_tags.h"

#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"

#include <gtest/gtest.h>

namespace
{

// Every cell says where it stands.
Shape& addTable(Deck& made, int rows = 5, int columns = 4)
{
    Shape* shape = made.on(1).shapes().addTable(rows, columns, 60, 60, 600, 200);
    for (int row = 1; row <= rows; ++row)
        for (int column = 1; column <= columns; ++column)
            shape->table()->cell(row, column)->textFrame().textRange().setText(QString("%1.%2").arg(row).arg(column));
    return *shape;
}

// Null when the table has no copy of that kind; tests that dereference the result at once rely on
// setEmphasis having succeeded before.
Shape* copyOf(Shape& table, const char* kind)
{
    return KTableAbstractEmphasize::kindFor(kind).findEmphasisCopy(table);
}

TextRange textAt(Shape& table, int row, int column)
{
    return table.table()->cell(row, column)->textFrame().textRange();
}

} // namespace

TEST(TableEmphasis, liesCentredOverItsCellsAndGoesByOneUndo)
{
    const TestRuntime runtime;
    Deck made = deck().slide();
    Shape& table = addTable(made);
    const QByteArray before = made.saved();
    // Styles 1 to 3 belong to rows and 4 to 6 to columns. Index 2 is the second row below the
    // head, so row 3 of the table, but plainly column 2 for columns.
    for (int style = 1; style <= 6; ++style) {
        SCOPED_TRACE(style);
        const char* kind = style <= 3 ? "horizontal" : "vertical";
        ASSERT_TRUE(KTableEmphasizeSet::setEmphasis(&table, kind, {2, style}));
        Shape* copy = copyOf(table, kind);
        ASSERT_TRUE(copy);
        // Blocks count from 0 and leave out their end: {2, 3, 0, 4} is row 3 with all four
        // columns, {0, 5, 1, 2} is column 2 with all five rows.
        const CellBlock cells = style <= 3 ? CellBlock{2, 3, 0, 4} : CellBlock{0, 5, 1, 2};
        const QRectF covered = table.table()->rectangleOf(cells);
        // The rectangle of the cells is in EMU and relative to the table; 12700 of them make a
        // point, the unit of the frame.
        const QPointF middle = covered.center() / 12700 + table.frame().topLeft();
        EXPECT_NEAR(copy->frame().center().x(), middle.x(), 0.6);
        EXPECT_NEAR(copy->frame().center().y(), middle.y(), 0.6);
        EXPECT_EQ(textAt(*copy, 1, 1).text(), style <= 3 ? "3.1" : "1.2");
        EXPECT_EQ(copy->tags().count(), 2);
        EXPECT_EQ(copy->zOrderPosition(), table.zOrderPosition() + 1);
        EXPECT_EQ(made.tool().undo(), S_OK);
        // One undo has to take back the copy and the tags of the table together, so the next round
        // starts from the same deck.
        EXPECT_EQ(partsOf(made.saved()), partsOf(before));
    }
    EXPECT_FALSE(KTableEmphasizeSet::setEmphasis(&table, "vertical", {2, 1})); // a style of rows
    // One row is too few, whatever the style.
    EXPECT_FALSE(KTableEmphasizeSet::setEmphasis(&addTable(made, 1, 4), "vertical", {1, 4}));
}

TEST(TableEmphasis, keepsWordsWholeThatJustHadRoom)
{
    const TestRuntime runtime;
    Deck made = deck().slide();
    Shape& table = addTable(made);
    Shape& cell = *table.table()->cell(3, 1);
    cell.textFrame().textRange().setText("Persuasion");
    const auto lines = [](const Shape& one) { return one.drawing().textBody()->layout().lineCount(); };
    float size = 10;
    // The loop ends at the first size that breaks the word, so one less is the largest that still
    // fits on a line. The copy has to keep the word on one line as well.
    while (lines(cell) == 1)
        cell.textFrame().textRange().font().setSize(++size);
    cell.textFrame().textRange().font().setSize(size - 1);
    ASSERT_TRUE(KTableEmphasizeSet::setEmphasis(&table, "horizontal", {2, 3}));
    EXPECT_EQ(lines(*copyOf(table, "horizontal")->table()->cell(1, 1)), 1);
}

TEST(TableEmphasis, hidesNoWordsOfTheCellsAround)
{
    const TestRuntime runtime;
    Deck made = deck().slide();
    Shape& table = addTable(made);
    // Without margins the words reach the edges of their cells, where an enlarged copy would cover
    // them first.
    table.table()->editCells({0, 5, 0, 4}, [](Shape& cell) { return cell.textFrame().setMargins(0, 0, 0, 0); });
    for (const auto& [kind, style] : {std::pair("horizontal", 2), {"vertical", 5}}) {
        ASSERT_TRUE(KTableEmphasizeSet::setEmphasis(&table, kind, {2, style}));
        const QRectF copy = copyOf(table, kind)->frame();
        // Row 3 or column 2 is lifted out; the cells looked at stand above and below the row, and
        // left and right of the column.
        for (const auto& [row, column] : {std::pair(2, 1), {4, 1}, {4, 3}})
            EXPECT_FALSE(copy.intersects(BEAUTIFYDOCUMENT::boundsOf(textAt(table, row, column))))
                << kind << row << column;
    }
}

TEST(TableEmphasis, isOneForEachKindAndForgottenWithItsCopy)
{
    const TestRuntime runtime;
    Deck made = deck().slide();
    Shape& table = addTable(made);
    // The second emphasis of the same kind replaces the first: index 3 is row 4, hence "4.2"
    // below, and one copy of each kind remains.
    for (const TableEmphasis emphasis : {TableEmphasis{1, 1}, {3, 2}})
        ASSERT_TRUE(KTableEmphasizeSet::setEmphasis(&table, "horizontal", emphasis));
    ASSERT_TRUE(KTableEmphasizeSet::setEmphasis(&table, "vertical", {9, 4})); // beyond the table: the last
    EXPECT_EQ(countEmphasisCopies(table), 2);
    EXPECT_EQ(textAt(*copyOf(table, "horizontal"), 1, 2).text(), "4.2");
    EXPECT_EQ(textAt(*copyOf(table, "vertical"), 1, 1).text(), "1.4");

    // Removing the shape directly leaves the tags of the table behind; reapplyAll has to notice
    // that and drop them, while the vertical copy goes on showing the column it showed before.
    copyOf(table, "horizontal")->remove();
    table.table()->insertColumns(1, Table::Before);
    ASSERT_TRUE(KTableEmphasizeSet::reapplyAll(&table));
    EXPECT_FALSE(table.tags().contains(TagKey::tableEmphasisRow));
    EXPECT_EQ(textAt(*copyOf(table, "vertical"), 1, 1).text(), "1.4");
    EXPECT_EQ(KTableEmphasizeSet::emphasisInfo(table, "vertical").style, 4);
    ASSERT_TRUE(KTableEmphasizeSet::clearEmphasis(&table, "vertical"));
    EXPECT_EQ(countEmphasisCopies(table), 0);
}

TEST(TableEmphasis, hasTheWordsOfItsTableAndTheOtherWayRound)
{
    const TestRuntime runtime;
    Deck made = deck().slide();
    Shape& table = addTable(made);
    ASSERT_TRUE(KTableEmphasizeSet::setEmphasis(&table, "horizontal", {1, 1}));
    // Its duplicate is called the same, and has no copy of its own.
    Shape* twin = table.duplicate();
    Shape* copy = copyOf(table, "horizontal");
    ASSERT_TRUE(copy);
    EXPECT_FALSE(copyOf(*twin, "horizontal"));

    textAt(table, 2, 2).setText("Raised beds");
    textAt(table, 2, 2).characters(7, 4).font().setItalic(true);
    // For a table the former texts play no part, so an empty list will do.
    ASSERT_TRUE(KTableEmphasizeSet::syncText(table, {}));
    EXPECT_EQ(textAt(*copy, 1, 2).text(), "Raised beds");

    const QStringList former = KTableEmphasizeSet::textsOfCopy(*copy);
    // Changed after the former texts were read, while the copy still says "2.3" as it did then.
    // Nothing may be written back over this cell.
    textAt(table, 2, 3).setText("changed otherwise");
    textAt(*copy, 1, 2).setText("Raised flower beds");
    ASSERT_TRUE(KTableEmphasizeSet::syncText(*copy, former));
    EXPECT_EQ(textAt(table, 2, 2).text(), "Raised flower beds");
    // "flower " puts seven characters in front of the italic ones, which therefore start at 14
    // instead of 7.
    EXPECT_EQ(textAt(table, 2, 2).characters(14, 4).font().italic(), -1); // only what differs was replaced
    EXPECT_EQ(textAt(table, 2, 3).text(), "changed otherwise");
    EXPECT_EQ(textAt(*twin, 2, 2).text(), "2.2");
}
