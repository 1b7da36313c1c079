/*
 * Builds small tables on a fresh slide, edits their rows and columns, and compares the outcome
 * with a short text picture. numbered() marks each cell with its place, merge() joins cells by
 * writing their attributes through the journal instead of the table's own methods, and drawn()
 * reads the texts back by way of mergeArea(). Stripes are tested in the same way, with a letter
 * hidden in each row's colour. The remaining tests cover refused arguments and the heights of rows
 * under a merged cell.
 */
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/table.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

namespace
{

// Expects single cells, as it adds marks and spans but clears none.
void merge(Table& table, const CellBlock& area)
{
    Shape& shape = table.shape();
    shape.presentation().transactionTool().change([&] {
        for (int row = area.firstRow; row < area.endRow; ++row)
            for (int column = area.firstColumn; column < area.endColumn; ++column) {
                const pugi::xml_node cell = table.cellNode(row + 1, column + 1);
                const auto write = [&](const char* name, long long value) {
                    shape.journal().setAttribute(cell, name, value);
                };
                // Rows and columns are decided apart, so the first cell can get both spans and the
                // last one both merge marks.
                if (row > area.firstRow)
                    write("vMerge", 1);
                else if (area.endRow - row > 1)
                    write("rowSpan", area.endRow - row);
                if (column > area.firstColumn)
                    write("hMerge", 1);
                else if (area.endColumn - column > 1)
                    write("gridSpan", area.endColumn - column);
            }
        return S_OK;
    });
}

// Each cell says where it stood: "11" is the first. The cells of an area say what its first one does.
Table& numbered(Deck& deck, int rows, int columns)
{
    Table& table =
        *deck.on(1).shapes().addTable(rows, columns, 50, 50, float(columns * 100), float(rows * 40))->table();
    // The marks stay different up to nine columns: row 1, column 11 would say 21, like row 2,
    // column 1.
    for (int row = 1; row <= rows; ++row)
        for (int column = 1; column <= columns; ++column)
            table.cell(row, column)->textFrame().textRange().setText(QString::number(row * 10 + column));
    return table;
}

// Rows are parted by slashes and cells by blanks; a cell without text shows as two underscores, so
// that new cells can be seen.
QString drawn(const Table& table)
{
    QStringList rows;
    for (int row = 1; row <= table.rowCount(); ++row) {
        QStringList cells;
        for (int column = 1; column <= table.columnCount(); ++column) {
            // Each cell is drawn through its area, so a lost or wrong merge mark changes the
            // picture even when no text has moved.
            const CellBlock area = table.mergeArea(row, column);
            const QString text = table.cell(area.firstRow + 1, area.firstColumn + 1)->textFrame().textRange().text();
            cells.append(text.isEmpty() ? QStringLiteral("__") : text);
        }
        rows.append(cells.join(' '));
    }
    return rows.join('/');
}

} // namespace

// Each case gets a new 4 by 4 table, so that no edit builds on another.
TEST(TableGrid, keepsMergedCellsWhole)
{
    const struct {
        const char* name;
        std::function<HRESULT(Table&)> edit;
        const char* now; // 22 takes the four cells in the middle
    } cases[] = {
        {"above the area", [](Table& one) { return one.insertRows(2, Table::Before); },
         "11 12 13 14/__ __ __ __/21 22 22 24/31 22 22 34/41 42 43 44"},
        {"through the area", [](Table& one) { return one.insertRows(2, Table::After, 2); },
         "11 12 13 14/21 22 22 24/__ 22 22 __/__ 22 22 __/31 22 22 34/41 42 43 44"},
        {"at the end", [](Table& one) { return one.insertRows(4, Table::After); },
         "11 12 13 14/21 22 22 24/31 22 22 34/41 42 43 44/__ __ __ __"},
        {"a column through it", [](Table& one) { return one.insertColumns(3, Table::Before); },
         "11 12 __ 13 14/21 22 22 22 24/31 22 22 22 34/41 42 __ 43 44"},
        {"a column after it", [](Table& one) { return one.insertColumns(3, Table::After); },
         "11 12 13 __ 14/21 22 22 __ 24/31 22 22 __ 34/41 42 43 __ 44"},
        {"its first row goes", [](Table& one) { return one.deleteRows(0, 2); }, "31 22 22 34/41 42 43 44"},
        {"its last row goes", [](Table& one) { return one.deleteRows(2, 3); }, "11 12 13 14/21 22 22 24/41 42 43 44"},
        {"its first column goes", [](Table& one) { return one.deleteColumns(1, 2); },
         "11 13 14/21 22 24/31 22 34/41 43 44"},
        {"all of it goes", [](Table& one) { return one.deleteRows(1, 3); }, "11 12 13 14/41 42 43 44"},
        {"it is split", [](Table& one) { return one.split(3, 3); }, "11 12 13 14/21 22 __ 24/31 __ __ 34/41 42 43 44"},
    };
    for (const auto& one : cases) {
        Deck deck = ::deck().slide();
        Table& table = numbered(deck, 4, 4);
        // The covered cells are emptied before the merge. If one of them were no longer covered,
        // the picture would show underscores in place of 22.
        for (const auto& [row, column] : {std::pair(2, 3), {3, 2}, {3, 3}})
            table.cell(row, column)->textFrame().textRange().setText({});
        merge(table, {1, 3, 1, 3});
        const QString before = drawn(table);
        // Opened after the table is merged, so that the undo below takes back the edit alone and
        // leaves the area.
        deck.tool().begin();
        ASSERT_EQ(one.edit(table), S_OK) << one.name;
        deck.tool().commit(QStringLiteral("edit"));
        EXPECT_EQ(drawn(table).toStdString(), one.now) << one.name;
        // The table's size is in EMU and the shape's height in points. They agree only if the
        // frame was written after the rows were fitted.
        EXPECT_NEAR(table.shape().height(), table.size().height() / 12700, 0.1) << one.name;
        deck.tool().undo();
        EXPECT_EQ(drawn(table), before) << one.name;
    }
}

TEST(TableGrid, stripesGoOnTakingTurns)
{
    // Without its third row h a b a b is left as h a a b, and the last two must be painted anew to
    // give h a b a. In h a x a a only three rows take turns, so the others keep their looks when
    // one goes.
    const struct {
        const char* before; // a letter for the look of each row
        std::function<HRESULT(Table&)> edit;
        const char* now;
    } cases[] = {
        {"habab", [](Table& one) { return one.deleteRows(2, 3); }, "haba"},
        {"hababt", [](Table& one) { return one.deleteRows(1, 2); }, "habat"},
        {"habab", [](Table& one) { return one.deleteRows(0, 1); }, "abab"},
        {"habab", [](Table& one) { return one.insertRows(3, Table::After); }, "hababa"},
        {"haxaa", [](Table& one) { return one.deleteRows(1, 2); }, "hxaa"},
    };
    for (const auto& [before, edit, now] : cases) {
        Deck deck = ::deck().slide();
        const QString looks = QString::fromLatin1(before);
        Table& table = numbered(deck, looks.size(), 2);
        // The blue part of the fill is the code of the row's letter, 97 for a, which lets qBlue()
        // turn the colour back into the letter below.
        for (int row = 1; row <= table.rowCount(); ++row)
            for (int column = 1; column <= 2; ++column)
                table.cell(row, column)->setFill(
                    drawing::Fill::solid(drawing::Color::fromRgb(qRgb(0, 0, looks[row - 1].unicode()))));

        deck.tool().begin();
        ASSERT_EQ(edit(table), S_OK);
        deck.tool().commit(QStringLiteral("edit"));

        QString after;
        for (int row = 1; row <= table.rowCount(); ++row)
            after += QChar(qBlue(table.cell(row, 2)->fill().color().getRgb()));
        EXPECT_EQ(after, now) << before;
    }
}

TEST(TableGrid, refusesWhatIsNotThere)
{
    Deck deck = ::deck().slide();
    Table& table = numbered(deck, 2, 2);
    EXPECT_EQ(table.deleteRows(0, 2), E_INVALIDARG); // a table has at least one
    // Here the end is beyond the two rows, while the range above is inside the table but would
    // leave none.
    EXPECT_EQ(table.deleteRows(1, 3), E_INVALIDARG);
    EXPECT_EQ(table.deleteRows(1, 1), S_OK);
    EXPECT_EQ(table.insertColumns(3, Table::Before), E_INVALIDARG);
    // Would make the edit fail if it were called for a cell, so S_OK for the empty block shows
    // that none was visited.
    const auto fails = [](Shape&) { return E_FAIL; };
    EXPECT_EQ(table.editCells({0, 3, 0, 1}, fails), E_INVALIDARG);
    EXPECT_EQ(table.editCells({1, 1, 0, 1}, fails), S_OK);
    // Neither the refused calls nor the empty ones may have left a trace.
    EXPECT_EQ(drawn(table), QStringLiteral("11 12/21 22"));
}

TEST(TableGrid, rowsHoldWhatACellOverSeveralOfThemSays)
{
    Deck deck = ::deck().slide();
    Table& table = numbered(deck, 3, 2);
    // Joins the first two rows in the first column; the second column keeps single cells.
    merge(table, {0, 2, 0, 1});
    const float first = table.rowHeight(1);
    const float third = table.rowHeight(3);
    // Eight paragraphs, more than the two rows can hold at their present heights.
    table.cell(1, 1)->textFrame().textRange().setText(QStringLiteral("a\rb\rc\rd\re\rf\rg\rh"));
    EXPECT_EQ(table.rowHeight(1), first);
    // The second row is the last of the area and takes all that is lacking. The first is measured
    // by its single cell in column 2 alone, and the third is outside the area.
    EXPECT_GT(table.rowHeight(2), 100);
    EXPECT_EQ(table.rowHeight(3), third);
}
