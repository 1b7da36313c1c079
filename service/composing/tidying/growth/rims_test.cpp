#include "service/composing/tidying/growth/rims.h"

#include <gtest/gtest.h>

TEST(Rims, leaveRoomForArrowsAndForWordsBetweenBoxes)
{
    const QRectF box(0, 0, 200, 60);
    const QVector<Rimmed> row{{box}, {box.translated(240, 0)}};
    const QSizeF rims = rimsOf(row, 1);
    EXPECT_GT(rims.width(), 5);
    EXPECT_LE(rims.width(), 9);  // of 40 points between them, 22 are left
    EXPECT_EQ(rims.height(), 0); // there is no gap above them
    const Rimmed words{{205, 20, 30, 14}, Rimmed::Follows};
    EXPECT_EQ(rimsOf(row + QVector<Rimmed>{words}, 1).width(), 0);
}

TEST(Rims, leaveRoomToGrowToWordsBetweenTwoBoxes)
{
    constexpr double gap = 60, left = 100 + 20, wide = 20, high = 12; // words that are near to neither box
    const QRectF one(0, 0, 100, 60), other(100 + gap, 0, 100, 60), words(left, 10, wide, high);
    const double rim = rimsOf({{one}, {other}, {words, Rimmed::Stands}}, 1).width();
    EXPECT_LT(2 * rim, gap - wide - 2 * high);
}
