#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/theme/colour/charts_test.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Fill;

TEST(RepeatedColors, aTabBesideTheHeadlinesHasOneColourOnAllSlidesAndSoHaveItsLikes)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck();
    std::vector<Shape*> tabs;
    std::vector<Shape*> likes;
    for (int i = 1; i <= 4; ++i) {
        made.slide();
        for (const float top : {150.F, 250.F})
            if (i == 4)
                likes.push_back(&made.shape().at(0, top, 30, 80).fill(accent(2)).lastShape());
        tabs.push_back(&made.shape().at(0, 50, 30, 80).lastShape());
        tabs.back()->setFill(Fill::solid(accent(2)));
    }

    EXPECT_EQ(made.tool().change([&] {
        return changeLook(made.presentation().slides().all(), SlideMemory::Colors, [&] {
            for (Shape* tab : tabs)
                tab->setFill(Fill::solid(accent(tab == tabs.back() ? 6 : 5)));
            for (Shape* like : likes)
                like->setFill(tabs.back()->fill());
            return S_OK;
        });
    }),
              S_OK);

    EXPECT_EQ(tabs[0]->fill(), tabs[1]->fill());
    EXPECT_EQ(tabs[1]->fill(), tabs[3]->fill());
    for (const Shape* like : likes)
        EXPECT_EQ(like->fill(), tabs[1]->fill());
}
