#include "zenpando/beautify/apply/memory/logos/free_places.h"

#include <gtest/gtest.h>

TEST(FreePlaces, aLogoBesideABandStaysInItsLineHoweverHighTheTitleStands)
{
    const QRectF logo(10, 4, 56, 56), band(0, 0, 16, 540);
    for (const double top : {6, 12}) {
        const auto place = freePlace(logo, {720, 540}, {band, QRectF(88.6, top, 300, 30)});
        ASSERT_TRUE(place);
        EXPECT_EQ(place->top(), logo.top());
    }
}
