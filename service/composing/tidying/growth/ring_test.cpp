/*
 * Checks which sets of boxes count as a ring or as stairs, with boxes computed from a few
 * measures. Each kind also gets sets that come close and must be turned down.
 */
#include "service/composing/tidying/growth/ring.h"

#include "service/package/geometry.h"

#include <gtest/gtest.h>

#include <cmath>

TEST(Ring, isWhatStandsEvenlyAroundAMiddle)
{
    const auto around = [](int count, double wide, double high, double turned = 0) {
        QVector<QRectF> boxes;
        for (int i = 0; i < count; ++i) {
            const double angle = turned + 2 * M_PI * i / count;
            // Begins at the top and goes clockwise, as y grows downwards.
            boxes += centredIn({400 + wide * std::sin(angle), 300 - high * std::cos(angle), 0, 0}, QSizeF(120, 50));
        }
        return boxes;
    };
    const auto inRows = [](int rows, int columns) {
        QVector<QRectF> boxes;
        for (int i = 0; i < rows * columns; ++i)
            boxes += QRectF(150.0 * (i % columns), 80.0 * (i / columns), 120, 50);
        return boxes;
    };
    // Its size differs from the stations', so it is left out of their ring.
    const QVector<QRectF> note{{700, 200, 200, 180}};
    EXPECT_TRUE(haveRing(around(5, 200, 150) + note));
    EXPECT_TRUE(haveRing(around(6, 150, 150, 0.5)));
    EXPECT_FALSE(haveRing(around(5, 200, 150).mid(0, 4)));
    EXPECT_FALSE(haveRing(inRows(1, 5)));
    EXPECT_FALSE(haveRing(inRows(2, 3)));
    // The boxes midway along the sides lie at 0.77 of the fitted radius, more than 0.12 off.
    EXPECT_FALSE(haveRing(inRows(3, 3)));
}

TEST(Stairs, leadUpOrDownInEvenStepsAsRowsNeverDo)
{
    const auto at = [](const QVector<double>& heights) {
        QVector<QRectF> boxes;
        for (const double height : heights)
            boxes += QRectF(150.0 * boxes.size(), height, 124, 83);
        return boxes;
    };
    EXPECT_TRUE(haveStairs(at({115, 145, 176, 206, 236})));
    EXPECT_TRUE(haveStairs(at({200, 140, 80}) + QVector<QRectF>{{40, 306, 330, 58}}));
    // The steps -45, -15, 15, 45 each change by 30.
    EXPECT_TRUE(haveStairs(at({60, 15, 0, 15, 60}))) << "an arc";
    EXPECT_FALSE(haveStairs(at({100, 103, 106, 109})));
    EXPECT_FALSE(haveStairs(at({100, 120, 95, 110})));
    // One step of 70 among level ones is no even change.
    EXPECT_FALSE(haveStairs(at({100, 100, 100, 170, 170})));
}
