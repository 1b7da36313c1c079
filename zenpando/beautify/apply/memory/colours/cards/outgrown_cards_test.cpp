/*
 * Changes the colours of slides built in memory and compares where boxes end with where their
 * words end. Each test lets words reach below a box, makes the change through changeLook, and then
 * reads the frames. In the first two tests, runs without a change and runs with something in the
 * way show when a box must keep its height.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;
using drawing::Fill;

TEST(OutgrownCards, holdAllTheirWordsWhereNoColourIsReadOnThemAndBelow)
{
    const TestRuntime runtime;
    testApplication();
    enum Below { Nothing, OtherWords };
    // The card grows only in the first row: the page turns dark and nothing lies below. Without a
    // change, or with other words right under the card, it must not reach the end of the list.
    for (const auto& [isDark, below, grows] :
         {std::tuple(true, Nothing, true), {false, Nothing, false}, {true, OtherWords, false}}) {
        Deck made = deck().slide();
        Shape& card = made.shape().at(100, 100, 200, 80).text("").fill(Color::fromRgb(0xFF9FC0E0)).lastShape();
        Shape& beside = made.shape().at(400, 100, 200, 80).text("").fill(Color::fromRgb(0xFF9FC0E0)).lastShape();
        Shape& list = made.textBox("Apples\rPears\rPlums\rQuinces").at(110, 102, 180, 80).lastShape();
        list.textFrame().textRange().font().setSize(18);
        if (below == OtherWords)
            made.textBox("What the harvest of this year has brought").at(20, 182, 400, 30);
        // The card ends at 180, and 182 is where the other words begin. If the list ended higher,
        // the runs that expect no growth would have nothing to show.
        ASSERT_GT(BEAUTIFYDOCUMENT::shapeWordBounds(list).bottom(), 182);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
                return isDark ? made.on(1).setColorMapping(drawing::SchemeColorMapping::dark()) : S_OK;
            });
        }),
                  S_OK);
        EXPECT_EQ(card.frame().bottom() > BEAUTIFYDOCUMENT::shapeWordBounds(list).bottom(), grows) << isDark << below;
        // No words lie on this one, yet it must be as high as its like in all three runs.
        EXPECT_EQ(beside.height(), card.height());
    }
}

TEST(OutgrownCards, likeBoxesGrowToWordsThatLookOutIntoTheDarkOrTheseShrinkWhereThereIsNoRoom)
{
    const TestRuntime runtime;
    testApplication();
    for (const auto& [isDark, hasRoom] : {std::pair(true, true), {true, false}, {false, true}}) {
        Deck made = deck().slide();
        const auto addBox = [&](double left, const char* words) -> Shape& {
            Shape& box = made.textBox(words).at(left, 100, 120, 40).lastShape();
            box.setFill(Fill::solid(Color::fromRgb(0xFFFFCC99)));
            box.textFrame().setAutoSize(FitNone);
            // Set again once the fit is off, so that the height is 40 when the expectation below
            // compares with it.
            box.setFrame({left, 100, 120, 40});
            box.textFrame().textRange().font().setSize(18);
            return box;
        };
        Shape& outgrown = addBox(100, "Apples and pears from the garden");
        Shape& beside = addBox(300, "Plums");
        // Stands 5 points under the second box, not under the outgrown one. The two must stay
        // alike, so the neighbour's lack of room holds for both and the words shrink instead.
        if (!hasRoom)
            made.shape().at(300, 145, 120, 60).text("").fill(Color::fromRgb(0xFFFFCC99));
        ASSERT_GT(BEAUTIFYDOCUMENT::shapeWordBounds(outgrown).bottom(), 146);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
                return isDark ? made.on(1).setColorMapping(drawing::SchemeColorMapping::dark()) : S_OK;
            });
        }),
                  S_OK);
        EXPECT_EQ(BEAUTIFYDOCUMENT::shapeWordBounds(outgrown).bottom() <= outgrown.frame().bottom() + 1, isDark);
        EXPECT_EQ(outgrown.height() > 40, isDark && hasRoom);
        EXPECT_EQ(outgrown.textFrame().textRange().font().size() < 18, isDark && !hasRoom);
        EXPECT_EQ(beside.height(), outgrown.height());
        EXPECT_EQ(beside.textFrame().textRange().font().size(), outgrown.textFrame().textRange().font().size());
    }
}

TEST(OutgrownCards, aBandHoldsTheWholeLineOfCodeThatItMarks)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    Shape& code = made.textBox("lock.enter();\rcount();\rlock.leave();\r}").at(100, 100, 300, 120).lastShape();
    code.textFrame().textRange().font().setSize(18);
    const std::vector<QRectF> lines = BEAUTIFYDOCUMENT::seenLines(code.drawing());
    // Ends at the middle of the third line, so the band covers only its upper half.
    Shape& band = made.shape().at(100, 100, 300, lines[2].center().y() - 100).text("").lastShape();
    band.setFill(Fill::solid(Color::fromRgb(0xFFFFCC99)));
    // Made after the code, it would otherwise lie in front of the words.
    band.zOrder(Shape::ToBack);
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors,
                          [&] { return made.on(1).setColorMapping(drawing::SchemeColorMapping::dark()); });
    }),
              S_OK);
    // The lines were measured before the change, so the band must reach the place where the third
    // one stood.
    EXPECT_NEAR(band.frame().bottom(), lines[2].bottom(), 1);
}
