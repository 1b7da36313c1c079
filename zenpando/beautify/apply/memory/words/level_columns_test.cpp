#include "zenpando/beautify/apply/memory/words/level_columns.h"

#include "zenpando/beautify/identify/schemes/item_operations.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(LevelColumns, followTheSmallestOfTheirRowUnlessTheyDifferedBefore)
{
    const TestRuntime runtime;
    testApplication();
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
