/*
 * Sets up a slide with one or two tables, changes their letters or the spacing of the lines inside
 * a step of the deck's tool, and checks what comes out: the foot of a table, the size of its
 * letters, the lines of its head, the place of a note below. Most tests hand the change to
 * changeLook; one works with SlideMemory itself and adds the fonts halfway.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/document/shapes/shape_text.h"

#include "host/document/design.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/package/journal.h"
#include "host/package/nodes.h"
#include "host/package/package.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(SlideMemory, aTableInWiderLettersStaysOnItsPageWithWholeWords)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    constexpr int rows = 8;
    Shape& shape = *made.on(1).shapes().addTable(rows, 2, 60, 260, 190, 270);
    Table& table = *shape.table();
    for (int row = 1; row <= rows; ++row)
        for (int column = 1; column <= 2; ++column) {
            TextRange words = table.cell(row, column)->textFrame().textRange();
            words.setText(column == 1 ? "Skin thickness" : "Importance");
            words.font().setSize(11);
        }
    // Eight rows of 30 make 240, so from 260 the table reaches about 500. That leaves 40 above the
    // limit of 540: rows that grew by more than 5 each would pass it.
    for (int row = 1; row <= rows; ++row)
        table.setRowHeight(row, 30);
    const auto footOf = [&] { return table.shownFrame(rows, 1).bottom(); };
    ASSERT_LT(footOf(), 540);

    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Fonts, [&] {
            for (int row = 1; row <= rows; ++row)
                for (int column = 1; column <= 2; ++column)
                    table.cell(row, column)->textFrame().textRange().font().setSize(15);
            return S_OK;
        });
    }),
              S_OK);

    EXPECT_LE(footOf(), 540);
    EXPECT_EQ(BEAUTIFYDOCUMENT::brokenWordCount(*table.cell(1, 2)), 0);
}

TEST(SlideMemory, aNoteClearBelowATableKeepsItsAirWhereThereIsRoom)
{
    const TestRuntime runtime;
    testApplication();
    // From 100 there is plenty of room below the note. From 440 the table ends at 450 or lower,
    // and the note, 6 below it and 30 high, at 486 or lower.
    for (const double top : {100.0, 440.0}) {
        Deck made = deck().slide();
        // A height of 10 is too little for two lines of 20 points, so the row is as high as its
        // words and grows with their spacing.
        Table& table = *made.on(1).shapes().addTable(1, 1, 60, float(top), 300, 10)->table();
        TextRange words = table.cell(1, 1)->textFrame().textRange();
        words.setText("Apples\rPears");
        words.font().setSize(20);
        const double foot = table.shownFrame(1, 1).bottom();
        const Shape& note = made.textBox("From our own trees").at(60, float(foot + 6), 300, 30).lastShape();
        const float before = note.top();
        const Shape& number = made.textBox("2 / 10").at(860, 510, 80, 30).lastShape();
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Fonts,
                              [&] { return words.paragraphFormat().setSpaceWithin(1.15f); });
        }),
                  S_OK);
        const double way = table.shownFrame(1, 1).bottom() - foot;
        ASSERT_GT(way, 3);
        // If the table grows by 7, the note goes down by 7 in the first round. In the second one
        // it stays where it was.
        EXPECT_NEAR(note.top(), before + (top < 200 ? way : 0), 0.5);
        EXPECT_EQ(number.top(), 510);
    }
}

TEST(SlideMemory, aNoteBelowTwoTablesGoesDownAsFarAsBothGrow)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    std::vector<Table*> tables;
    constexpr double gap = 8;
    double foot = 80;
    for (int number = 0; number < 2; ++number) {
        tables.push_back(made.on(1).shapes().addTable(1, 1, 60, float(foot + gap), 300, 10)->table());
        TextRange words = tables.back()->cell(1, 1)->textFrame().textRange();
        words.setText("Apples\rPears");
        words.font().setSize(20);
        foot = tables.back()->shownFrame(1, 1).bottom();
    }
    const Shape& note = made.textBox("From our own trees").at(60, float(foot + gap), 300, 30).lastShape();
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Fonts, [&] {
            for (const Table* table : tables)
                table->cell(1, 1)->textFrame().textRange().paragraphFormat().setSpaceWithin(1.15f);
            return S_OK;
        });
    }),
              S_OK);
    // The former foot plus the gap is where the note began. The second table now reaches below
    // that, so a note that had stayed would be covered.
    ASSERT_GT(tables[1]->shownFrame(1, 1).bottom(), foot + gap);
    // The second table is pushed down by the first and grows as well: 5 and 5 put its foot 10
    // lower, and the note follows by 10 to keep its gap of 8.
    EXPECT_NEAR(note.top(), tables[1]->shownFrame(1, 1).bottom() + gap, 0.5);
}

TEST(SlideMemory, aTableWhoseLinesMoveApartStaysAboveItsNote)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    Table& table = *made.on(1).shapes().addTable(2, 1, 60, 100, 300, 60)->table();
    const auto wordsIn = [&](int row) { return table.cell(row, 1)->textFrame().textRange(); };
    for (const int row : {1, 2})
        wordsIn(row).setText("Apples\rPears");
    const double foot = table.shownFrame(2, 1).bottom();
    const float size = wordsIn(1).font().size();
    // Its frame begins 5 points above the foot of the table, so there is no air left to grow into.
    made.textBox("From our own trees").at(60, foot - 5, 300, 30);

    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Fonts, [&] {
            for (const int row : {1, 2})
                wordsIn(row).paragraphFormat().setSpaceWithin(1.3F);
            return S_OK;
        });
    }),
              S_OK);

    EXPECT_NEAR(table.shownFrame(2, 1).bottom(), foot, 1);
    // The foot is back within a point though the letters have kept their size: it is the spacing
    // that has given way.
    EXPECT_EQ(wordsIn(1).font().size(), size);
}

TEST(SlideMemory, lettersOfATableShareOneSizeWhereADesignHasReachedSomeOfThem)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    const Table& table = *made.on(1).shapes().addTable(1, 2, 60, 100, 400, 60)->table();
    const auto wordsIn = [&](int column) { return table.cell(1, column)->textFrame().textRange(); };
    for (const int column : {1, 2})
        wordsIn(column).setText("Apples");
    const float size = wordsIn(1).font().size();
    for (const float own : {size + 1, size}) // else it is left to the master
        wordsIn(2).font().setSize(own);

    ASSERT_EQ(made.tool().change([&] {
        SlideMemory before(made.on(1), SlideMemory::Colors | SlideMemory::Design);
        package::Journal& journal = made.presentation().journal();
        const pugi::xml_node main = made.presentation().package().mainPart()->root();
        const pugi::xml_node styles = made.designs().item(1)->master().node().child("p:txStyles");
        journal.removeChildren(main, {"p:defaultTextStyle"});
        journal.removeChildren(styles, {"p:otherStyle"});
        // The size is in hundredths of a point, so this is 13. The first cell has none of its own
        // and takes it; the second keeps what was written into it.
        journal.insertXml(journal.ensure(styles, "p:otherStyle"), "<a:lvl1pPr><a:defRPr sz=\"1300\"/></a:lvl1pPr>");
        EXPECT_EQ(wordsIn(1).font().size(), 13);
        // By now the two cells differ, so the fonts added here can't show that they were alike.
        // That has to come from the memory made before the change.
        before.add(SlideMemory::Fonts);
        return before.settle();
    }),
              S_OK);

    EXPECT_EQ(wordsIn(1).font().size(), wordsIn(2).font().size());
    EXPECT_GE(wordsIn(1).font().size(), size);
}

TEST(SlideMemory, theHeadOfATableStaysOnItsLineInWiderLetters)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    const Table& table = *made.on(1).shapes().addTable(2, 2, 60, 100, 300, 60)->table();
    const auto wordsIn = [&](int row, int column) { return table.cell(row, column)->textFrame().textRange(); };
    for (const int row : {1, 2})
        for (const int column : {1, 2}) {
            wordsIn(row, column).setText(row == 1 && column == 2 ? "While you react" : "Speed");
            wordsIn(row, column).font().setSize(16);
        }
    // Searches for the largest size, in steps of a half, that keeps the words on one line. If they
    // first break at 18.5, the head begins with 18 and the change below asks for 19.
    float widest = 16;
    while (wordsIn(1, 2).lineCount() == 1)
        wordsIn(1, 2).font().setSize(widest += 0.5F);
    wordsIn(1, 2).font().setSize(widest - 0.5F);
    wordsIn(1, 1).font().setSize(widest - 0.5F);
    ASSERT_EQ(wordsIn(1, 2).lineCount(), 1);

    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Fonts, [&] {
            for (const int column : {1, 2})
                wordsIn(1, column).font().setSize(widest + 0.5F);
            return S_OK;
        });
    }),
              S_OK);

    EXPECT_EQ(wordsIn(1, 2).lineCount(), 1);
    EXPECT_EQ(wordsIn(1, 1).font().size(), wordsIn(1, 2).font().size());
    EXPECT_EQ(wordsIn(2, 1).font().size(), 16);
}

TEST(SlideMemory, aTableWhoseRowLacksACellTakesOtherLetters)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    Shape& shape = *made.on(1).shapes().addTable(2, 2, 60, 420, 190, 60);
    TextRange words = shape.table()->cell(1, 1)->textFrame().textRange();
    words.setText("Skin thickness");
    // Takes the last cell out of the second row, while the first still has two. Whatever goes
    // through rows and columns gets null for this place and has to bear it.
    made.presentation().journal().remove(package::findNamed(shape.node(), "a:tc").back());
    ASSERT_EQ(shape.table()->cell(2, 2), nullptr);

    EXPECT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Fonts, [&] {
            words.font().setSize(60);
            return S_OK;
        });
    }),
              S_OK);
    // Less than the 60 asked for: the table has been fitted in spite of the gap in its row.
    EXPECT_LT(words.font().size(), 60);
}
