/*
 * Checks regainOrder on a cover whose two texts have changed places, once where they stood below
 * each other before and once where they stood side by side.
 */
#include "zenpando/beautify/apply/memory/covers/regained_order.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(RegainedOrder, theLinesBelowATitleStandAsTheyStoodUnlessOneWasBesideTheOther)
{
    const TestRuntime runtime;
    testApplication();
    const auto cover = [](const QRectF& tour, const QRectF& evening) {
        Deck made = deck().slide(LayoutTitleOnly);
        made.shape(1, 1).textFrame().textRange().setText("Singing down the coast");
        made.shape(1, 1).setFrame({60, 100, 800, 80});
        for (const auto& [words, place] : {std::pair("The tour in October", tour), {"Tuesday\rAnn Lee", evening}}) {
            made.textBox(words);
            made.lastShape().setFrame(place);
        }
        return made;
    };
    // At 60 the evening stood at 400, below the tour, so the tour has to come back above it. At
    // 500 it stood beside the tour at the same height, which gives no order to regain, and the
    // present one stays.
    for (const double left : {60, 500}) {
        const Deck before = cover({60, 220, 400, 30}, {left, left > 60 ? 220.0 : 400, 400, 60});
        const Deck now = cover({60, 400, 400, 30}, {60, 220, 400, 60});
        ASSERT_EQ(now.tool().change([&] { return regainOrder(before.on(1), now.on(1)), S_OK; }), S_OK);
        EXPECT_EQ(now.shape(1, 2).top() < now.shape(1, 3).top(), left == 60);
    }
}
