/*
 * Checks freePlace with frames whose outcome can be worked out by hand, and freePlaceOffDiscs on a
 * slide with an ellipse on it.
 */
#include "zenpando/beautify/apply/memory/logos/free_places.h"

#include "zenpando/beautify/apply/memory/logos/taken_places.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(FreePlaces, aLogoBesideABandStaysInItsLineHoweverHighTheTitleStands)
{
    // The band pushes the logo to 16 + 12 = 28, so it ends at 84. The title at 88.6 is just beyond
    // the 4 points asked for there.
    const QRectF logo(10, 4, 56, 56), band(0, 0, 16, 540);
    for (const double top : {6, 12}) {
        const auto place = freePlace(logo, {720, 540}, {band, QRectF(88.6, top, 300, 30)});
        ASSERT_TRUE(place);
        EXPECT_EQ(place->top(), logo.top());
    }
}

TEST(FreePlaces, aLogoThatLeavesAStripeStillStandsCloseToThePageNumber)
{
    // The logo rises until its bottom is at 396 - 6 = 390. The number ends at 574, 6 points to the
    // left of it.
    const QRectF logo(580, 370, 140, 30), stripe(0, 396, 720, 9), number(550, 380, 24, 12);
    const auto place = freePlace(logo, {720, 405}, {stripe, number});
    ASSERT_TRUE(place);
    EXPECT_EQ(place->left(), logo.left());
    EXPECT_LT(place->bottom(), stripe.top());
    EXPECT_GT(place->bottom(), number.top());
}

TEST(FreePlaces, aLogoOfSeveralPartsStaysNearlyAsLargeBetweenAStripeAndTheWords)
{
    // At 12 points from the side stripe the upper part would end at 111.5, within the words. At
    // 4.5 points it ends at 104, still at full size.
    const QRectF logo(7, 23, 190, 512), side(0, 0, 14, 540), foot(0, 529, 720, 11), words(109, 108, 500, 300);
    const Parts parts{{0, 0, 0.45, 0.8}, {0, 0.82, 1, 0.18}};
    const auto place = freePlace(logo, {720, 540}, {side, foot, words}, 0, parts);
    ASSERT_TRUE(place);
    EXPECT_GE(place->width(), 0.95 * logo.width());
    EXPECT_LT(place->left(), 30);
}

TEST(FreePlaces, aLargeLogoRatherShrinksThanLiesAcrossADisc)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    const QRectF sun(270, 330, 420, 420);
    slide.shapes()
        .addShape("ellipse", sun.x(), sun.y(), sun.width(), sun.height())
        ->setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::yellow)));
    const auto place = freePlaceOffDiscs({76, 71, 569, 96}, slide, {{300, 20, 600, 200}});
    ASSERT_TRUE(place);
    // Tested against the square around the disc, which is stricter than the disc itself.
    EXPECT_FALSE(place->intersects(sun));
}
