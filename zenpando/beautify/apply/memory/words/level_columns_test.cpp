/*
 * Checks that columns stay equal in size and begin level, and that columns which differed before
 * or still match are left alone. Each test builds two text boxes side by side, takes a
 * LevelColumns from them and looks at sizes or line counts after keep(). The last one also returns
 * the lent margins, and so covers their note as well.
 */
#include "zenpando/beautify/apply/memory/words/level_columns.h"

#include "zenpando/beautify/apply/memory/words/lent_margins.h"
#include "zenpando/beautify/identify/schemes/item_operations.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(LevelColumns, followTheSmallestOfTheirRowUnlessTheyDifferedBefore)
{
    const TestRuntime runtime;
    testApplication();
    // With 24 and 32 points the texts form no row, so scaling the first to 18 leaves the second at
    // 32. With 24 and 24 both end at 18.
    for (const bool wereAlike : {true, false}) {
        Deck made =
            deck().slide().textBox("Bees\rFly").at(60, 200, 300, 200).textBox("Ants\rWalk").at(400, 200, 300, 200);
        const auto sizeOf = [&](int number) { return made.shape(1, number).textFrame().textRange().font().size(); };
        made.shape(1, 1).textFrame().textRange().font().setSize(24);
        made.shape(1, 2).textFrame().textRange().font().setSize(wereAlike ? 24 : 32);
        const LevelColumns before(made.on(1));

        identify::layout::scaleShapeFonts(made.shape(1, 1), 0.75);
        before.keep(made.on(1));

        EXPECT_FLOAT_EQ(sizeOf(1), 18);
        EXPECT_FLOAT_EQ(sizeOf(2), wereAlike ? 18 : 32);
    }
}

TEST(LevelColumns, thatAreStillAlikeKeepTheirLettersThoughTheirLinesAreCloser)
{
    Deck made = deck().slide().textBox("Bees\rFly").at(60, 200, 300, 200).textBox("Ants\rWalk").at(400, 200, 300, 200);
    for (const int number : {1, 2})
        made.shape(1, number).textFrame().setAutoSize(FitShrinkText);
    // Both get the same reduction above zero. If makeAlike() went on past its first check, its
    // steps would shrink the letters of both.
    ASSERT_EQ(made.tool().change([&] {
        for (const int number : {1, 2})
            made.on(1).journal().setAttribute(
                made.shape(1, number).node().child("p:txBody").child("a:bodyPr").child("a:normAutofit"),
                "lnSpcReduction", 10000);
        return S_OK;
    }),
              S_OK);
    const auto sizeOf = [&](int number) { return made.shape(1, number).textFrame().textRange().font().size(); };
    const float size = sizeOf(1);

    LevelColumns(made.on(1)).keep(made.on(1));

    for (const int number : {1, 2})
        EXPECT_FLOAT_EQ(sizeOf(number), size);
}

TEST(LevelColumns, beginSideBySideThoughOneWouldNeedALineLess)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck()
                    .slide()
                    .textBox("1:50\rGround floor empty")
                    .at(60, 200, 110, 100)
                    .textBox("4:10\rRegisters\rread out")
                    .at(400, 200, 110, 100);
    // keepFirstLines() asks for bottom anchors, and without autofit the sizes stay as they are
    // set.
    for (const int number : {1, 2}) {
        made.shape(1, number).textFrame().setAutoSize(FitNone);
        made.shape(1, number).textFrame().setAnchor(AnchorBottom);
        made.shape(1, number).textFrame().textRange().font().setSize(14);
    }
    const auto linesOf = [&](int number) { return made.shape(1, number).textFrame().textRange().lineCount(); };
    const float margin = made.shape(1, 1).textFrame().marginLeft();
    ASSERT_EQ(linesOf(1), 3);
    ASSERT_EQ(linesOf(2), 3);
    const LevelColumns before(made.on(1));
    for (const int number : {1, 2})
        made.shape(1, number).textFrame().textRange().font().setSize(11);
    // The three paragraphs opposite cannot take fewer than three lines, so the second box still
    // has its former count and is the reason to break the first one again.
    ASSERT_EQ(linesOf(1), 2);

    before.keep(made.on(1));
    EXPECT_EQ(linesOf(1), 3);

    returnLentMargins(made.on(1));
    EXPECT_EQ(linesOf(1), 2);
    EXPECT_FLOAT_EQ(made.shape(1, 1).textFrame().marginLeft(), margin);
}
