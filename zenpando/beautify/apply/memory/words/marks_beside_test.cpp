/*
 * Puts a bar before a title and a dot far to its right, changes the layout through changeLook, and
 * expects both to be level with the title's words afterwards, whether the title has kept its place
 * or moved. The looks differ in where their title stands, how wide the bar is, and whether a sheet
 * lies around it all.
 */
#include "zenpando/beautify/apply/memory/other_layout_test.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using BEAUTIFYDOCUMENT::shapeWordBounds;

TEST(MarksBeside, aBarStaysLevelWithItsTitle)
{
    const TestRuntime runtime;
    testApplication();
    struct Look {
        int touches;
        double top;  // of its titles
        double band; // its height, at the edge of the page
        bool staysInPlace;
        float width = 12; // of the bar, which may reach below the first letters
        bool hasSheet = false;
    };
    constexpr double before = 28;
    // The title stood at 28. In the fourth look it goes down to 50, as a band of 38 would reach
    // into its former place. In the last one the change touches places, and it takes the 14 of the
    // look.
    for (const Look& look : {Look{SlideMemory::Design, 14, 0, true},
                             {SlideMemory::Design, 14, 0, true, 60},
                             {SlideMemory::Design, 14, 0, true, 12, true},
                             {SlideMemory::Design, 50, 38, false},
                             {SlideMemory::Places, 14, 0, false}}) {
        auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
        slide.layout()->shapes().item(1)->setFrame({66, before, 800, 60});
        other.shapes().item(1)->setFrame({66, look.top, 800, 60});
        if (look.band > 0)
            other.shapes().addShape("rect", 0, 0, 960, float(look.band));
        Shape& title = *slide.shapes().item(1);
        title.textFrame().textRange().setText("Harvest");
        title.textFrame().textRange().font().setSize(32);
        title.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
        const auto middle = [&] { return shapeWordBounds(title).center().y(); };
        const double formerMiddle = middle();
        // This sheet holds the words entirely. Were it taken for a part of the cluster, bar and
        // sheet would be judged as one large mark.
        if (look.hasSheet)
            made.shape().at(30, 10, 900, 500);
        // From 48 a width of 12 ends at 60, before the frame at 66. A width of 60 ends at 108,
        // below the first letters. The two take different ways through marksBeside.
        const Shape& bar = made.shape().at(48, float(formerMiddle) - 25, look.width, 50).lastShape();
        // Too far away to be a mark by itself. It belongs to the row because its middle is that of
        // the bar.
        const Shape& dot = made.shape().at(600, float(formerMiddle) - 3, 6, 6).lastShape(); // on one line with it

        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors | look.touches, [&] { return slide.setLayoutOnly(other); });
        }),
                  S_OK);

        EXPECT_NEAR(bar.frame().center().y(), middle(), 1) << look.band;
        EXPECT_NEAR(dot.frame().center().y(), bar.frame().center().y(), 0.1) << look.band;
        EXPECT_EQ(std::abs(middle() - formerMiddle) < 1, look.staysInPlace) << look.band;
    }
}
