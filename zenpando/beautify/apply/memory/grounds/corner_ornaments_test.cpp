/*
 * Moves a slide with two squares of its own to another layout, with a third square of the old
 * layout completing their row in the lower right corner. The cases vary what the new layout has
 * and whether words stand beside the squares.
 */
#include "zenpando/beautify/apply/memory/other_layout_test.h"

#include "host/document/shape.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(CornerOrnaments, ofASlideGoWithThoseOfItsLayoutButNotWithoutThemNorBesideWords)
{
    const TestRuntime runtime;
    testApplication();
    const struct {
        const char* what;
        bool otherHasThem, hasWords, othersGo, go;
    } cases[] = {{"rest of a group", false, false, false, true},
                 {"whole group", true, false, false, false},
                 {"whole group, without that of another corner", true, false, true, false},
                 {"colours with their names", false, true, false, false}};
    for (const auto& [what, otherHasThem, hasWords, othersGo, go] : cases) {
        auto [made, slide, other] = slideWithOtherLayout();
        slide.layout()->shapes().addShape("rect", 914, 500, 15, 15);
        if (otherHasThem)
            other.shapes().addShape("rect", 914, 500, 15, 15);
        // Three squares in the upper left corner that only the old layout has. They form a group
        // without any part of the slide, so their loss must not matter.
        for (const float left : {20, 48, 76})
            if (othersGo)
                slide.layout()->shapes().addShape("rect", left, 10, 15, 15);
        for (const float left : {858, 886})
            made.shape().at(left, 500, 15, 15).fill(accent(1));
        made.textBox("Wheat").at(hasWords ? 800 : 100, 495, 70, 25);

        ASSERT_EQ(moveTo(other, slide), S_OK);

        // Only the text box is left if the squares go; otherwise there are both squares and the
        // text box.
        EXPECT_EQ(slide.shapes().count(), go ? 1 : 3) << what;
    }
}
