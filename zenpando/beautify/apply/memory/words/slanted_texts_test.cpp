/*
 * Checks that a slanted title is turned straight exactly when the band in its layout was removed,
 * and keeps its slant if the band stays or never was there.
 */
#include "zenpando/beautify/apply/memory/words/slanted_texts.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

TEST(SlantedTexts, areStraightWhereTheirBandHasGone)
{
    enum Change { BandGoes, BandStays, ThereWasNone };
    // The slant of 1 degree lies just above the 0.5 from which a text counts as slanted.
    const std::pair<Change, float> cases[] = {{BandGoes, -8}, {BandGoes, 1}, {BandStays, -8}, {ThereWasNone, -8}};
    for (const auto& [change, slant] : cases) {
        const Deck made = deck().slide(LayoutTitleOnly);
        _Slide& slide = made.on(1);
        Shape& title = made.shape(1, 1);
        title.textFrame().textRange().setText("Harvest");
        title.setFrame({40, 40, 600, 60});
        title.setRotation(slant);
        Shape* band = change == ThereWasNone ? nullptr : slide.layout()->shapes().addShape("rect", -20, 0, 1000, 110);

        // Has to be built while the band is still there, as it looks at the ground behind the
        // title.
        const SlantedTexts before(slide);
        if (change == BandGoes)
            band->remove();
        ASSERT_EQ(made.tool().change([&] { return before.straighten(slide), S_OK; }), S_OK);

        EXPECT_EQ(title.rotation() == 0, change == BandGoes) << change << slant;
    }
}
