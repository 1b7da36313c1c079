/*
 * Gives a slide a layout whose places are 10 to 20 points away from the former ones, and checks
 * when texts go there and when they keep what they had. The tests set up both layouts, fill the
 * slide and then call giveDesign. Each has a counterpart in which the reason to keep the former
 * look is missing.
 */
#include "zenpando/beautify/apply/memory/other_layout_test.h"

#include "host/document/shape.h"
#include "host/testing/testruntime.h"
#include "host/text/textframe.h"

#include <gtest/gtest.h>

#include <functional>

// The extra change runs within changeLook, before the layout is set, so it counts as part of the
// new look and not of the former one.
static HRESULT giveDesign(
    _Slide& slide, CustomLayout& layout, const std::function<void()>& change = [] {})
{
    return slide.presentation().transactionTool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors | SlideMemory::Design, [&] {
            change();
            return slide.setLayoutOnly(layout);
        });
    });
}

TEST(NearPlaces, listsSideBySideHaveTheirPointsApartOnlyWhereBothHaveRoom)
{
    const TestRuntime runtime;
    testApplication();
    constexpr float wide = 2, ofLook = 0.2F; // in heights of letters
    // Nine points of 20, with two heights of air before them, need about 9 * 60 = 540 and don't
    // fit into 300. Three need about 180. The other list has two points and would have room each
    // time, so with nine it must give way for its neighbour.
    for (const int pointsBeside : {3, 9}) {
        auto [made, slide, other] = slideWithOtherLayout(LayoutTwoObjects);
        const auto setGaps = [&slide = slide](float gap) {
            for (const int column : {2, 3}) {
                ParagraphFormat format = slide.shapes().item(column)->textFrame().textRange().paragraphFormat();
                format.setRuleBefore(true);
                format.setSpaceBefore(gap);
            }
        };
        for (const int column : {2, 3}) {
            const double left = column == 2 ? 60 : 480;
            slide.layout()->shapes().item(column)->setFrame({left, 140, 400, 300});
            other.shapes().item(column)->setFrame({left, 130, 400, 300});
            TextRange points = slide.shapes().item(column)->textFrame().textRange();
            // The last break is cut off, or an empty paragraph would follow the points.
            points.setText(QString("Pears\r").repeated(column == 2 ? 2 : pointsBeside).chopped(1));
            points.font().setSize(20);
        }
        setGaps(wide);
        // Here the new look brings its narrow gaps. Where both lists have room the wide ones must
        // come back.
        ASSERT_EQ(giveDesign(slide, other, [&] { setGaps(ofLook); }), S_OK);
        for (const int column : {2, 3})
            EXPECT_FLOAT_EQ(slide.shapes().item(column)->textFrame().textRange().paragraphFormat().spaceBefore(),
                            pointsBeside == 3 ? wide : ofLook)
                << column;
    }
}

TEST(NearPlaces, aTitleComesNoCloserToWhatIsDrawnBeforeItNorDoesTheListBelow)
{
    const TestRuntime runtime;
    testApplication();
    // The frames go from 66 to 54. A picture that ends at 58 would reach into the new frame, so
    // the former 66 is kept. One that ends at 30 leaves 24 points, and the new place is taken.
    for (const double drawn : {58, 30}) { // its right side
        auto [made, slide, other] = slideWithOtherLayout(LayoutObject);
        for (const auto& [layout, left] : {std::pair(slide.layout(), 66), {&other, 54}}) {
            layout->shapes().item(1)->setFrame({double(left), 30, 800, 70});
            layout->shapes().item(2)->setFrame({double(left), 140, 800, 300});
            // The words have to begin at the left side of their frame, as the distance to the
            // picture is measured from the words.
            for (const int number : {1, 2})
                layout->shapes().item(number)->textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
        }
        slide.shapes().item(1)->textFrame().textRange().setText("Harvest");
        slide.shapes().item(2)->textFrame().textRange().setText("Apples\rPears");
        made.picture(plainImage(Qt::yellow)).at(float(drawn) - 20, 30, 20, 70);
        ASSERT_EQ(giveDesign(slide, other), S_OK);
        // The list has begun in line with the title and must go wherever the title goes, though
        // the picture ends at 100, above it.
        for (const int number : {1, 2})
            EXPECT_EQ(slide.shapes().item(number)->left(), drawn == 58 ? 66 : 54) << number;
    }
}

TEST(NearPlaces, headingsSideBySideStayCloseAboveABox)
{
    const TestRuntime runtime;
    testApplication();
    constexpr float before = 130, ofLook = 110;
    for (const bool hasBox : {true, false}) {
        auto [made, slide, other] = slideWithOtherLayout(LayoutTwoObjects);
        for (const int column : {2, 3}) {
            const double left = column == 2 ? 60 : 480;
            slide.layout()->shapes().item(column)->setFrame({left, before, 400, 40});
            other.shapes().item(column)->setFrame({left, ofLook, 400, 40});
            TextRange heading = slide.shapes().item(column)->textFrame().textRange();
            heading.setText("Pears");
            heading.font().setSize(24);
        }
        // The box begins at 175, 5 points below the frames that end at 170, and lies below the
        // first heading only. The second one must keep its 130 as well, to stay level with the
        // first.
        if (hasBox)
            made.shape().at(60, before + 45, 400, 150).fill(accent(1));
        ASSERT_EQ(giveDesign(slide, other), S_OK);
        for (const int column : {2, 3})
            EXPECT_EQ(slide.shapes().item(column)->top(), hasBox ? before : ofLook) << column;
    }
}
