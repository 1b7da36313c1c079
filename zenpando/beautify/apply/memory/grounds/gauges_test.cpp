/*
 * Moves a slide to another layout and back: with bars on the layout's battery case, with bars and
 * words written afterwards, and with no bars at all. The counts tell that case and pole come along
 * as two shapes, while the layout's long rule and its disc stay behind.
 */
#include "zenpando/beautify/apply/memory/other_layout_test.h"

#include "host/document/shape.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

// The case of a battery with its pole, and what of the layout has nothing to do with them.
TEST(Gauges, comeAlongWithTheMarksOnThemAndGoWhereTheLayoutHasThem)
{
    const TestRuntime runtime;
    testApplication();
    for (const auto& [hasBars, hasWords] : {std::pair(true, false), {true, true}, {false, false}}) {
        const auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
        CustomLayout& former = *slide.layout();
        former.shapes().addShape("rect", 800, 50, 100, 30);
        former.shapes().addShape("rect", 900, 58, 6, 14);
        former.shapes().addShape("rect", 50, 110, 860, 2);
        former.shapes().addShape("ellipse", 900, 490, 20, 20);
        slide.shapes().addShape("ellipse", 900, 490, 20, 20);
        for (int bar = 0; hasBars && bar < 3; ++bar)
            slide.shapes().addShape("rect", float(804 + 9 * bar), 54, 7, 22);
        const int own = slide.shapes().count();
        ASSERT_EQ(moveTo(other, slide), S_OK);
        EXPECT_EQ(slide.shapes().count(), own + (hasBars ? 2 : 0));
        // Item 1 is the lowest shape, and copies are sent to the back, so the words land on one of
        // them.
        if (hasWords)
            slide.shapes().item(1)->textFrame().textRange().setText("60 %");
        ASSERT_EQ(moveTo(former, slide), S_OK);
        EXPECT_EQ(slide.shapes().count(), own + (hasWords ? 1 : 0)) << "what the user has written stays";
    }
}
