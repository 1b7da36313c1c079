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
    const QVector<QRectF> note{{700, 200, 200, 180}};
    EXPECT_TRUE(haveRing(around(5, 200, 150) + note));
    EXPECT_TRUE(haveRing(around(6, 150, 150, 0.5)));
    EXPECT_FALSE(haveRing(around(5, 200, 150).mid(0, 4)));
    EXPECT_FALSE(haveRing(inRows(1, 5)));
    EXPECT_FALSE(haveRing(inRows(2, 3)));
    EXPECT_FALSE(haveRing(inRows(3, 3)));
}
