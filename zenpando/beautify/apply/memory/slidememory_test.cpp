#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(SlideMemory, titlesThatALayoutHidesComeBackAndOthersStay)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    Shape& title = made.shape(1, 1);
    title.textFrame().textRange().setText("Harvest");
    made.picture(plainImage(Qt::darkGreen)).at(100, 200, 500, 250);
    const QRectF before(100, 60, 600, 80);
    title.setFrame(before);

    const struct {
        QRectF place;
        QRectF expected;
    } cases[] = {{{100, 260, 600, 80}, before}, {{100, 20, 600, 80}, {100, 20, 600, 80}}};
    for (const auto& [place, expected] : cases) {
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Places, [&] { return title.setFrame(place); });
        }),
                  S_OK);
        EXPECT_EQ(title.frame(), expected);
    }
}
