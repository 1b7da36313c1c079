/*
 * Lays out small tables with fitTable and checks the widths, the size and the broken lines that
 * come back. Measured widths are in letters, so the tests multiply them by a size before they
 * compare them with points.
 */
#include "service/matching/fitting/tablefit.h"

#include <gtest/gtest.h>

TEST(TableFit, leavesNamesAndBoldWordsWhole)
{
    SlideShape table;
    const QString sentence = "Longer words of a remark that may well take two or three lines of its cell";
    // Columns 1 and 3 hold the names, columns 0 and 2 the sentence that has to give way.
    const QStringList names{"Stopped", "2 working days"};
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

TEST(TableFit, leavesHeadingsWholeInTheirOwnFace)
{
    SlideShape table;
    const QString heading = "Players", wide = "Liberation Mono";
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 4; ++column)
            table.cells += TableCell{row, column, 1, 1, {row == 0 ? heading : "1"}, false, row == 0 ? wide : ""};
    table.cellSize = 12;
    Measure measure;
    // The last value is keepsFaces; without it the headings would be measured in Liberation Sans
    // and could be wider than their columns.
    const auto fit = fitTable(table, {{300, 300}, {"Liberation Sans", {}}, 1, 1, true}, measure);
    ASSERT_TRUE(fit);
    for (const double width : fit->widths)
        EXPECT_GE(width - 2 * fit->padding.width(), fit->size * measure.of(heading, {wide, {}, true}).width());
}

TEST(TableFit, keepsColumnsAlikeThatSomebodyHasMadeSo)
{
    SlideShape table;
    const QStringList week{"9:45", "Gym", "Painting and crafts", "Forest"};
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 4; ++column)
            table.cells += TableCell{row, column, 1, 1, {week[column]}};
    table.cellSize = 14;
    table.columnWidths = {60, 150, 150, 150};
    Measure measure;
    const TableWish wish{{400, 300}, {"Liberation Sans", {}, false}};
    // Takes table by reference, so the later calls see the changed columnWidths.
    const auto widthsOf = [&] { return fitTable(table, wish, measure)->widths; };
    const QVector<double> alike = widthsOf();
    EXPECT_DOUBLE_EQ(alike[1], alike[2]);
    EXPECT_DOUBLE_EQ(alike[1], alike[3]);
    EXPECT_LT(alike[0], alike[1]);

    // Four equal widths make no group, so the columns follow their texts again and Gym gets less
    // than the longer text beside it.
    table.columnWidths = {150, 150, 150, 150}; // as every new table has them
    EXPECT_LT(widthsOf()[1], widthsOf()[2]);
}

TEST(TableFit, breaksNoCellForTheLastPoints)
{
    constexpr double whole = 19, largest = 20; // letters
    SlideShape table;
    const QString name = "Two people", longest = "Four people with both of their cars";
    for (int row = 0; row < 5; ++row)
        for (int column = 0; column < 3; ++column)
            table.cells += TableCell{row, column, 1, 1, {row == 3 && column == 1 ? longest : name}};
    table.cellSize = 12;
    const Face face{"Liberation Sans", {}, false};
    Measure measure;
    // The room is made for letters of 19 points: 1.1 letters are the padding at both sides of a
    // column, and the 5 points cover the one point that each of the three columns gets on top. The
    // first fit is at most 24 points, and 0.78 of that is 18.7, so unbroken texts at 19 are still
    // accepted.
    const double words = measure.of(longest, face).width() + 2 * measure.of(name, {face.latin, {}, true}).width();
    const auto fit = fitTable(table, {{whole * (words + 3 * 1.1) + 5, 400}, face}, measure);
    ASSERT_TRUE(fit);
    EXPECT_LT(fit->size, largest);
    EXPECT_GT(fit->size, whole - 1);
    EXPECT_EQ(fit->broken, 0);
}
