#include "zenpando/beautify/apply/memory/former_slides.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(FormerSlides, aCoverFollowsOntoWhiteWithTheOtherPages)
{
    const TestRuntime runtime;
    testApplication();
    for (const int blue : {1, 4}) {
        Deck made = deck().slide(LayoutTitleOnly).slide().slide().slide();
        made.shape(1, 1).textFrame().textRange().setText("Harvest");
        for (int number = 1; number <= blue; ++number) {
            made.on(number).setFollowMasterBackground(false);
            made.on(number).background().item(1)->setFill(
                drawing::Fill::solid(drawing::Color::fromQColor(Qt::darkBlue)));
        }
        const std::vector<_Slide*> slides = made.slides().all();
        ASSERT_EQ(made.tool().change([&]() -> HRESULT {
            FormerSlides copies(made.presentation());
            for (_Slide* slide : slides)
                copies.add(*slide);
            for (_Slide* slide : slides) {
                slide->setFollowMasterBackground(true);
                copies.compare(*slide);
            }
            copies.compareLooks(slides);
            return copies.bringBackLosers(made.presentation(), *made.on(1).master());
        }),
                  blue == 1 ? S_OK : S_FALSE);
    }
}
