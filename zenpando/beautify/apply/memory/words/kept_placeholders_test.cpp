#include "zenpando/beautify/apply/memory/words/kept_placeholders.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(KeptPlaceholders, anEmptyPlaceForATitleIsNotLeftUnderTheBandOfItsDeck)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF beside(300, 30, 600, 60);
    Deck made = deck().slide(LayoutTitleOnly).shape().at(0, 0, 280, 540);
    Shape& place = made.shape(1, 1);
    place.setFrame(beside);
    const KeptPlaceholders before(made.on(1));
    ASSERT_EQ(made.tool().change([&] {
        place.setFrame({40, 30, 860, 60});
        before.clearOfArt(made.on(1));
        return S_OK;
    }),
              S_OK);
    EXPECT_EQ(place.frame(), beside);
}
