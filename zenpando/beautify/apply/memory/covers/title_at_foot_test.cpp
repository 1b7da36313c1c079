/*
 * Compares a former closing slide, with its title at the foot, to three slides in a new look. The
 * title must go down with the rule when the way is free, and stay when a picture is in the way or
 * the lines stand below it.
 */
#include "zenpando/beautify/apply/memory/covers/title_at_foot.h"

#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using BEAUTIFYDOCUMENT::shapeWordBounds;

TEST(TitleAtFoot, goesBackThereWithItsLinesAndTheRuleOfTheLook)
{
    const TestRuntime runtime;
    testApplication();
    const auto end = [](double titleTop, double linesTop) {
        Deck made = deck().slide(LayoutObject);
        const QRectF frames[] = {{60, titleTop, 800, 60}, {60, linesTop, 300, 60}};
        const char* words[] = {"See you there", "On Saturday at ten, at the stall by the river"};
        for (int number : {1, 2}) {
            Shape& text = made.shape(1, number);
            text.textFrame().textRange().setText(words[number - 1]);
            text.textFrame().textRange().font().setSize(number == 1 ? 40 : 18);
            text.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
            text.setFrame(frames[number - 1]);
        }
        return made;
    };
    // The title starts at 180 and its former place at 380, hence a way of about 200. The picture
    // from 350 to 500 lies across that way. Lines at 250 are lower than the title, so it is no
    // title at the foot any more.
    const struct {
        double linesTop;
        bool hasPhotoBelow, goesDown;
    } cases[] = {{100, false, true}, {100, true, false}, {250, false, false}};
    for (const auto& one : cases) {
        const Deck former = end(380, 300), now = end(180, one.linesTop);
        Shape* rule = now.on(1).shapes().addShape("rect", 60, 255, 50, 3);
        if (one.hasPhotoBelow)
            now.on(1).shapes().addShape("rect", 60, 350, 800, 150);

        // The comma drops the missing result of the call and hands S_OK to the step, which would
        // otherwise have nothing to return.
        ASSERT_EQ(now.tool().change([&] { return lowerTitleToFoot(former.on(1), now.on(1)), S_OK; }), S_OK);

        const double way = now.shape(1, 1).top() - 180;
        // The way is measured on the words and not on their frames, hence the wide tolerance.
        EXPECT_NEAR(way, one.goesDown ? 200 : 0, 15) << one.linesTop;
        EXPECT_NEAR(rule->top() - 255, way, 0.1);
        if (one.goesDown)
            EXPECT_LT(shapeWordBounds(now.shape(1, 2)).bottom(), shapeWordBounds(now.shape(1, 1)).top());
    }
}
