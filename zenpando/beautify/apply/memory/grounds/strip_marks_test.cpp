/*
 * Moves a slide to another layout and back and checks that a small shape drawn on a strip of the
 * first layout goes and returns with it.
 */
#include "zenpando/beautify/apply/memory/other_layout_test.h"
#include "zenpando/document/shapes/page_art.h"

#include "host/document/shape.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using BEAUTIFYDOCUMENT::isShown;

TEST(StripMarks, goWithTheirStripAndComeBackWithIt)
{
    const TestRuntime runtime;
    testApplication();
    // On a page 960 points wide, 36 is under the limit of 48 for a strip and 120 is above it. The
    // car lies within the rectangle in both rounds, so only the width decides whether it is
    // hidden.
    for (const double width : {36, 120}) {
        const auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
        CustomLayout& former = *slide.layout();
        former.shapes().addShape("rect", 0, 0, width, 540);
        Shape* car = slide.shapes().addShape("rect", 6, 300, 20, 40);
        ASSERT_EQ(moveTo(other, slide), S_OK);
        EXPECT_EQ(isShown(*car), width > 100);
        ASSERT_EQ(moveTo(former, slide), S_OK);
        EXPECT_TRUE(isShown(*car));
    }
}
