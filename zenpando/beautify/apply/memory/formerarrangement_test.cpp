#include "zenpando/beautify/apply/memory/other_layout_test.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using BEAUTIFYDOCUMENT::shapeWordBounds;

TEST(FormerArrangement, footersStayOnTheLineThatOthersKeep)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasOthers : {true, false}) {
        auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
        const QRectF low(700, 505, 200, 25), high(600, 490, 200, 25);
        slide.layout()->GetHeadersFooters().item(1)->setFrame(low);
        other.GetHeadersFooters().item(1)->setFrame(high);
        ASSERT_EQ(slide.AddHeadersFooters(slide.layout()->GetHeadersFooters(), false), S_OK);
        const Shape& footer = *slide.GetHeadersFooters().item(1);
        footer.textFrame().textRange().setText("7");
        const double line = shapeWordBounds(footer).center().y();
        const Shape& beside = made.textBox("The garden's year").at(40, 500, 300, 30).lastShape();
        beside.textFrame().textRange().font().setSize(footer.textFrame().textRange().font().size());
        made.lastShape().setTop(beside.top() + float(line - shapeWordBounds(beside).center().y()) - 60 * !hasOthers);
        ASSERT_EQ(moveTo(other, slide), S_OK);
        EXPECT_EQ(footer.left() == 700, hasOthers);
        EXPECT_EQ(std::abs(shapeWordBounds(footer).center().y() - line) < 1, hasOthers);
    }
}

TEST(FormerArrangement, aTitleStaysInLineWithTheWordsOfItsLayout)
{
    const TestRuntime runtime;
    testApplication();
    constexpr double before = 80, ofLook = 60;
    for (const double below : {before, 200.0}) {
        auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
        Shape& title = *slide.shapes().item(1);
        for (const auto& [layout, left] : {std::pair(slide.layout(), before), std::pair(&other, ofLook)}) {
            Shape& place = *layout->shapes().item(1);
            place.setFrame({left, 30, 800, 60});
            place.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
        }
        title.textFrame().textRange().setText("Harvest");
        Shape& foot = *slide.layout()->shapes().addTextBox(float(below), 490, 300, 30);
        foot.textFrame().textRange().setText("The garden's year");
        foot.textFrame().setMargins(title.textFrame().marginLeft(), 0, 0, 0);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors | SlideMemory::Design,
                              [&] { return slide.setLayoutOnly(other); });
        }),
                  S_OK);
        EXPECT_EQ(title.left(), below == before ? before : ofLook);
    }
}

TEST(FormerArrangement, centredWordsLeaveNoPanelBesideThem)
{
    const TestRuntime runtime;
    testApplication();
    auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
    slide.layout()->shapes().addShape("rect", 0, 300, 960, 240);
    other.shapes().item(1)->textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
    const Shape& title = *slide.shapes().item(1);
    title.textFrame().textRange().setText("Harvest");
    title.textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
    made.textBox("Come and see").at(60, 180, 840, 40);
    made.lastShape().textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors | SlideMemory::Design, [&] {
            title.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
            return slide.setLayoutOnly(other);
        });
    }),
              S_OK);
    EXPECT_EQ(title.textFrame().textRange().paragraphFormat().alignment(), AlignCenter);
}
