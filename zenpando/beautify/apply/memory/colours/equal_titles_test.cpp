#include "zenpando/beautify/apply/memory/colours/equal_titles.h"
#include "zenpando/beautify/apply/memory/former_slides.h"

#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

#include <array>

using drawing::Color;

TEST(EqualTitles, takeTheColourOfMostWhereItCanBeRead)
{
    const TestRuntime runtime;
    testApplication();
    const Color dark = Color::fromRgb(0xFF602010), odd = Color::fromRgb(0xFF17324D), light = Color::fromRgb(0xFFFFFFFF);
    const std::array colors{dark, dark, dark, odd, light};
    Deck before = deck(), made = deck();
    std::vector<SlideInLook> slides;
    for (int i = 1; i <= int(colors.size()); ++i) {
        for (Deck* one : {&before, &made}) {
            one->slide(LayoutTitleOnly);
            one->shape(i, 1).textFrame().textRange().setText("Harvest");
        }
        made.shape(i, 1).textFrame().textRange().font().setColor(colors[size_t(i - 1)]);
        slides.push_back({&before.on(i), &made.on(i), true});
    }
    made.on(5).setFollowMasterBackground(false);
    made.on(5).background().item(1)->setFill(drawing::Fill::solid(odd));

    EXPECT_EQ(made.tool().change([&] { return keepTitlesAlike(slides); }), S_OK);

    EXPECT_EQ(made.shape(4, 1).textFrame().textRange().font().color(), dark);
    EXPECT_EQ(made.shape(5, 1).textFrame().textRange().font().color(), light);
}

TEST(EqualTitles, takeNoNameThatMeansAnotherColourOnTheirSlide)
{
    const TestRuntime runtime;
    testApplication();
    const Color text(Color::Text1), odd = Color::fromRgb(0xFF17324D);
    Deck before = deck(), made = deck();
    std::vector<SlideInLook> slides;
    for (int i = 1; i <= 4; ++i) {
        for (Deck* one : {&before, &made}) {
            one->slide(LayoutTitleOnly);
            one->shape(i, 1).textFrame().textRange().setText("Harvest");
        }
        made.shape(i, 1).textFrame().textRange().font().setColor(i == 4 ? odd : text);
        slides.push_back({&before.on(i), &made.on(i), true});
    }
    drawing::ThemeColorScheme former = made.on(4).colorScheme();
    former.setColor(0, Color::fromRgb(0xFF802020));
    ASSERT_EQ(made.on(4).setColorScheme(former), S_OK);

    EXPECT_EQ(made.tool().change([&] { return keepTitlesAlike(slides); }), S_FALSE);

    EXPECT_EQ(made.shape(4, 1).textFrame().textRange().font().color(), odd);
}
