/*
 * Changes the letters' size in text boxes with drawings and checks that the words next to these
 * keep their height or their distances. Two tests go through changeLook with SlideMemory::Fonts,
 * the other one calls TypedGaps itself.
 */
#include "zenpando/beautify/apply/memory/words/typed_gaps.h"

#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

// Smaller letters let the last line rise, so space is added; larger ones push it down, so space
// has to be taken away. Ten lines above it grow by about a point each, more than the 4 points
// before "Pears", so the blank lines have to give some too.
TEST(TypedGaps, wordsBelowAPictureStayBelowIt)
{
    const TestRuntime runtime;
    testApplication();
    for (const float size : {22, 25}) {
        Deck made = deck().slide(LayoutBlank).textBox("Apples" + QString("\r").repeated(10) + "Pears");
        const TextRange words = made.at(20, 20, 400, 400).lastShape().textFrame().textRange();
        words.font().setSize(24);
        words.paragraphFormat().setSpaceBefore(4);
        const auto middle = [&] {
            const TextRange last = words.paragraph(words.paragraphCount());
            return last.boundTop() + last.boundHeight() / 2;
        };
        const double former = middle();
        // Ends 20 points above the middle of the last line, and so covers most of the blank lines.
        made.picture(plainImage(Qt::darkGreen)).at(30, 70, 300, former - 90);

        const auto change = [&] { return words.font().setSize(size); };
        ASSERT_EQ(made.tool().change([&] { return changeLook({&made.on(1)}, SlideMemory::Fonts, change); }), S_OK);
        // Somewhat more than the one point that keep leaves uncorrected.
        EXPECT_NEAR(middle(), former, 1.5) << size;
    }
}

// Half a line is 12 points at size 24, but 11 at 22 and 12.5 at 25. The space is read after the
// change of size and written back in points.
TEST(TypedGaps, stayWhereTheSpaceBetweenParagraphsCountsLines)
{
    const TestRuntime runtime;
    testApplication();
    for (const float size : {22, 25}) {
        Deck made = deck().slide(LayoutBlank).textBox("Apples\r\r\r\rPears").at(20, 20, 400, 400);
        const TextRange words = made.lastShape().textFrame().textRange();
        words.font().setSize(24);
        words.paragraphFormat().setRuleBefore(true);
        words.paragraphFormat().setSpaceBefore(0.5f);
        made.picture(plainImage(Qt::darkGreen)).at(30, 70, 300, 120);
        const auto middle = [&] { return words.paragraph(5).boundTop() + words.paragraph(5).boundHeight() / 2; };
        const double former = middle();
        // Made once the picture is there and while the letters still have their old size.
        const TypedGaps gaps(made.on(1));
        ASSERT_EQ(made.tool().change([&] {
            words.font().setSize(size);
            gaps.keep(made.on(1));
            return S_OK;
        }),
                  S_OK);
        EXPECT_NEAR(middle(), former, 1.5) << size;
    }
}

// The first paragraph wraps at size 24 and needs less height at 18, which would draw the others up
// and away from their drawings.
TEST(TypedGaps, pointsStayBesideTheirDrawings)
{
    const TestRuntime runtime;
    testApplication();
    for (const int anchor : {AnchorTop, AnchorMiddle}) {
        Deck made = deck().slide(LayoutBlank).textBox("Apples from the old tree behind the barn\r\rPears\r\rPlums");
        const TextFrame frame = made.at(400, 60, 260, 300).lastShape().textFrame();
        // Keeps the letters from being scaled to the box, which would blur the change of size.
        made.lastShape().textFrame().setAutoSize(FitNone);
        made.lastShape().textFrame().setAnchor(anchor);
        const TextRange words = frame.textRange();
        words.font().setSize(24);
        const auto topOf = [&](int paragraph) { return words.paragraph(paragraph).boundTop(); };
        // Paragraphs 2 and 4 are blank. The drawings end at 300, left of the text box at 400, so
        // they stand beside the words.
        for (const int point : {1, 3, 5})
            made.shape().at(100, topOf(point), 200, 26).fill(accent(1));
        const float pears = topOf(3) - topOf(1), plums = topOf(5) - topOf(1);

        const auto change = [&] { return words.font().setSize(18); };
        ASSERT_EQ(made.tool().change([&] { return changeLook({&made.on(1)}, SlideMemory::Fonts, change); }), S_OK);
        // Distances from the first paragraph are compared instead of heights, as text anchored to
        // its middle moves as a whole when it gets shorter.
        EXPECT_NEAR(topOf(3) - topOf(1), pears, 3) << anchor;
        EXPECT_NEAR(topOf(5) - topOf(1), plums, 3) << anchor;
    }
}
