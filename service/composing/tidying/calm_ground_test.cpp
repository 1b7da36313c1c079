/*
 * Paints small pages at one pixel per unit and checks that faint panels are noticed, while a
 * gradient and level lines are not taken for their edges.
 */
#include "service/composing/tidying/calm_ground.h"

#include <gtest/gtest.h>

#include <QPainter>

TEST(Ground, wordsCrossEdgesOfPanelsButNoSoftLight)
{
    const QRectF page(0, 0, 320, 180), former(100, 80, 60, 30);
    QImage ground(320, 180, QImage::Format_RGB32);
    const auto crosses = [&](const QRectF& now) { return crossesEdge(ground, page, former, now); };
    ground.fill(QColor(33, 37, 39));
    QPainter(&ground).fillRect(80, 60, 120, 70, QColor(37, 44, 46)); // a faint window
    EXPECT_FALSE(crosses({90, 70, 100, 50}));
    EXPECT_TRUE(crosses({90, 70, 120, 50}));
    EXPECT_TRUE(crosses({90, 70, 100, 70}));
    // Rises by one level of 255 every two columns, so pixels two apart hardly differ.
    for (int x = 0; x < 320; ++x)
        QPainter(&ground).fillRect(x, 0, 1, 180, QColor(x / 2, x / 2, x / 2));
    EXPECT_FALSE(crosses({60, 70, 200, 50}));
}

TEST(Ground, aPanelsUprightEdgeIsSeenAmongFineLines)
{
    const QRectF page(0, 0, 320, 180);
    QImage ground(320, 180, QImage::Format_RGB32);
    ground.fill(QColor(33, 37, 39));
    QPainter painter(&ground);
    painter.fillRect(160, 20, 140, 140, QColor(42, 48, 51));
    for (int y = 0; y < 180; y += 12)
        painter.fillRect(0, y, 320, 1, QColor(40, 45, 48));
    painter.end();
    const CalmGround calm(ground, page);
    EXPECT_FALSE(calm.hasPanelsEdgeIn({40, 50, 100, 80}));
    // Of the 80 rows, 6 have a line painted across both grounds and show no step; the other 74 are
    // more than the 64 needed.
    EXPECT_TRUE(calm.hasPanelsEdgeIn({140, 50, 40, 80}));
}
