/*
 * Checks how tall a filled text box is after changeLook has changed the size of its letters. Both
 * tests make a box that grows with its words, take its height at 24 points and then run the change
 * inside a step of the deck's tool. The first asks what another shape just below does to the
 * height, the second what becomes of spare room below the words.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(EvenBoxes, keepTheirHeightBesideOthersInAnyLetters)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasOthers : {true, false}) {
        Deck made = deck().slide(LayoutBlank).textBox("Apples from the old tree").at(60, 60, 200, 40).fill(accent(1));
        Shape& box = made.lastShape();
        ASSERT_EQ(box.textFrame().setAutoSize(FitGrowShape), S_OK);
        const TextRange words = box.textFrame().textRange();
        words.font().setSize(24);
        const QRectF former = box.frame();
        if (hasOthers)
            made.shape().at(60, float(former.bottom()) + 10, 200, 100).fill(accent(1));

        for (const float size : {12, 24}) {
            const auto change = [&] { return words.font().setSize(size); };
            ASSERT_EQ(made.tool().change([&] { return changeLook({&made.on(1)}, SlideMemory::Fonts, change); }), S_OK);
            // Only smaller letters on a slide without others may let the box shrink. At 12 points
            // with a neighbour, and at 24 in both rounds, the height stays within a point.
            EXPECT_EQ(std::abs(box.height() - former.height()) < 1, hasOthers || size == 24) << size;
            EXPECT_FLOAT_EQ(box.top(), float(former.top()));
        }
    }
}

TEST(EvenBoxes, keepTheAirBelowTheirWordsInOtherLetters)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutBlank).textBox("Apples from the old tree").at(60, 60, 200, 40).fill(accent(1));
    Shape& box = made.lastShape();
    const TextRange words = box.textFrame().textRange();
    words.font().setSize(24);
    box.textFrame().setAutoSize(FitGrowShape);
    const float needed = box.height();
    ASSERT_EQ(made.tool().change([&] {
        const pugi::xml_node size = box.node().child("p:spPr").child("a:xfrm").child("a:ext");
        // The file holds lengths in EMU, 12700 to a point, so this makes the box 60 points taller
        // than its words were measured to need.
        const int height = int(12700 * (needed + 60)); // as another program has written it
        made.on(1).journal().setAttribute(size, "cy", std::to_string(height));
        return S_OK;
    }),
              S_OK);
    ASSERT_NEAR(box.height(), needed + 60, 1);

    const auto change = [&] { return words.font().setSize(12); };
    ASSERT_EQ(made.tool().change([&] { return changeLook({&made.on(1)}, SlideMemory::Fonts, change); }), S_OK);

    EXPECT_LT(box.height(), needed + 50);
    EXPECT_NEAR(box.height() - BEAUTIFYDOCUMENT::shapeWordBounds(box).height(), 60 + 7.2, 1);
}
