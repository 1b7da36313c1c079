/*
 * Checks that three columns, the middle one of two pictures, become one even block with kept
 * forms, and that overlapping squares are refused.
 */
#include "service/composing/tidying/pictures/slices.h"

#include <gtest/gtest.h>

TEST(Slices, giveUnevenPicturesOneBlock)
{
    const QVector<QRectF> former{{30, 100, 180, 290}, {230, 100, 220, 170}, {235, 285, 215, 145}, {465, 100, 180, 235}};
    // Far above the room's height, so that the room alone limits the block.
    const QVector<double> largest(4, 1000);
    constexpr double gap = 14;
    const auto slices = Slices::of(former, gap);
    ASSERT_TRUE(slices);
    const QVector<QRectF> now = slices->in({30, 100, 660, 340}, largest);
    for (int i = 0; i < now.size(); ++i)
        EXPECT_NEAR(now[i].width() / now[i].height(), former[i].width() / former[i].height(), 0.01) << i;
    EXPECT_NEAR(now[0].bottom(), now[3].bottom(), 0.1);
    EXPECT_NEAR(now[0].bottom(), now[2].bottom(), 0.1);
    EXPECT_NEAR(now[1].width(), now[2].width(), 0.1);
    EXPECT_NEAR(now[1].left() - now[0].right(), gap, 0.1);
    EXPECT_NEAR(now[2].top() - now[1].bottom(), gap, 0.1);
    // They share half their sides in both directions, more than the 15 percent allowed.
    EXPECT_FALSE(Slices::of({{0, 0, 100, 100}, {50, 50, 100, 100}}, gap));
}
