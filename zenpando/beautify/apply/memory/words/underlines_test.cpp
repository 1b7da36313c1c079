/*
 * Checks both kinds of remembered lines on small decks. The first test changes a font through
 * changeLook and looks at the line's width; the second calls the constructor and keep directly,
 * with a move of the heading between them.
 */
#include "zenpando/beautify/apply/memory/words/underlines.h"

#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(Underlines, endWithTheirHeadingInWiderLettersIfTheyDidSo)
{
    const TestRuntime runtime;
    testApplication();
    for (const float missing : {0, 40}) {
        Deck made = deck().slide().textBox("Who eats whom in the garden?").at(60, 30, 700, 44);
        Shape& heading = made.lastShape();
        const TextRange words = heading.textFrame().textRange();
        words.font().setName("Carlito");
        words.font().setSize(26);
        const auto rightOfWords = [&] { return float(BEAUTIFYDOCUMENT::shapeWordBounds(heading).right()); };
        // The line starts where the words do, behind the margin of the box, as the left ends are
        // compared as well.
        const float left = heading.left() + heading.textFrame().marginLeft(), length = rightOfWords() - left - missing;
        const Shape& line = made.shape().at(left, 72, length, 3).lastShape();

        ASSERT_EQ(
            changeLook({&made.on(1)}, SlideMemory::Fonts, [&] { return words.font().setName("Liberation Sans"); }),
            S_OK);

        // Shows that the new face really is wider; otherwise the full line would pass without
        // having been changed.
        EXPECT_GT(rightOfWords(), left + length + 5);
        EXPECT_NEAR(line.width(), missing == 0 ? rightOfWords() - left : length, 0.1);
    }
}

TEST(Underlines, dontRunThroughTheLettersOfAHeadingInSeveralLines)
{
    const TestRuntime runtime;
    testApplication();
    for (const float way : {6, -6}) {
        Deck made = deck().slide().textBox("GARDEN\rFrom seed to table").at(60, 100, 700, 140);
        Shape& heading = made.lastShape();
        heading.textFrame().textRange().font().setSize(50);
        const Shape& line = made.shape().at(60, 157, 300, 0).lastShape();

        const Underlines before(made.on(1));
        heading.setTop(heading.top() + way);
        before.keep(made.on(1));

        // Moved down by 6, the heading takes the line along to 163. Moved up by 6, it leaves the
        // line at 157, as keep doesn't raise lines.
        EXPECT_NEAR(line.top(), way > 0 ? 157 + way : 157, 0.1);
    }
}
