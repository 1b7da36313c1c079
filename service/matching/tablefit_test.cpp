/*
 * Checks that fitting a table leaves short names and bold words room on one line, although long
 * sentences in the neighbouring columns compete for the width.
 */
#include "service/matching/tablefit.h"

#include <gtest/gtest.h>

TEST(TableFit, leavesNamesAndBoldWordsWhole)
{
    SlideShape table;
    const QString sentence = "Longer words of a remark that may well take two or three lines of its cell";
    const QStringList names{"Stopped", "2 working days"};
    // Columns 0 and 2 hold the sentence; 1 and 3 hold the names, as `column / 2` gives 0 and 1.
    // Only column 1 sets the last field.
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 4; ++column)
            table.cells += TableCell{row, column, 1, 1, {column % 2 ? names[column / 2] : sentence}, column == 1};
    table.cellSize = 14;
    const Face face{"Liberation Sans", {}, false};
    Measure measure;
    const auto fit = fitTable(table, {{620, 300}, face}, measure);
    ASSERT_TRUE(fit);
    EXPECT_GE(fit->size, table.cellSize);
    const auto roomIn = [&](int column) { return fit->widths[column] - 2 * fit->padding.width(); };
    EXPECT_GT(roomIn(1), fit->size * measure.of(names[0], {face.latin, {}, true}).width());
    EXPECT_GT(roomIn(3), fit->size * measure.of(names[1], face).width());
}
