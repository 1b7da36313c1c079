/*
 * Builds two covers that differ only in the photo's distance from the words, runs
 * keepAirAbovePictures between them and checks that title, name and rule have moved by one common
 * distance.
 */
#include "zenpando/beautify/apply/memory/covers/air_above_pictures.h"

#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using BEAUTIFYDOCUMENT::shapeWordBounds;

TEST(AirAbovePictures, isThereAgainWhereItWas)
{
    const TestRuntime runtime;
    testApplication();
    const auto cover = [](double photoTop) {
        Deck made = deck().slide(LayoutTitle);
        const QRectF frames[] = {{60, 160, 600, 60}, {60, 260, 600, 60}};
        for (int number : {1, 2}) {
            Shape& text = made.shape(1, number);
            text.textFrame().textRange().setText(number == 1 ? "Orchard" : "Ann Lee");
            text.textFrame().textRange().font().setSize(number == 1 ? 40 : 20);
            text.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
            text.textFrame().setAnchor(AnchorTop);
            text.setFrame(frames[number - 1]);
        }
        // Measured from the words as laid out, so the air above the photo doesn't depend on the
        // font.
        const double foot = shapeWordBounds(made.shape(1, 2)).bottom();
        made.picture(plainImage(Qt::darkGreen)).at(0, foot + photoTop, 960, 150);
        return made;
    };
    // From 60 the words have slid down and must rise; from 2 they stood as close as now, and
    // nothing may move.
    for (const double formerAir : {60.0, 2.0}) {
        const Deck former = cover(formerAir), now = cover(2);
        Shape* rule = now.on(1).shapes().addShape("rect", 60, 235, 50, 3);

        ASSERT_EQ(now.tool().change([&] { return keepAirAbovePictures(former.on(1), now.on(1)), S_OK; }), S_OK);

        const double way = 235 - rule->top();
        // About 24 for a line of 20 points, less the 2 that are there.
        EXPECT_NEAR(way, formerAir > 2 ? 22 : 0, 4); // a line of it
        EXPECT_NEAR(now.shape(1, 1).top(), 160 - way, 0.1);
        EXPECT_NEAR(now.shape(1, 2).top(), 260 - way, 0.1);
    }
}
