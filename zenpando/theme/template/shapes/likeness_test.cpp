/*
 * Checks the tolerances for rectangles and images, and the cell counting of the occupancy grid,
 * with values just within and just beyond the limits.
 */
#include "zenpando/theme/template/shapes/likeness.h"

#include "zenpando/theme/template/shapes/occupancygrid.h"

#include <gtest/gtest.h>

TEST(Likeness, aLittleOffIsStillInside)
{
    // Moves of 20 and 40 are 2 and 4 percent of the width, around the limit of 3. Downwards, 20 is
    // already 4 percent of the height.
    const QRectF page(0, 0, 1000, 500);
    EXPECT_TRUE(isRectMostlyInside(page, page.translated(20, 0)));
    EXPECT_FALSE(isRectMostlyInside(page, page.translated(40, 0)));
    EXPECT_FALSE(isRectMostlyInside(page, page.translated(0, 20)));
}

TEST(Likeness, onlyLargePicturesMayDifferInSize)
{
    const auto picture = [](int width, int height) {
        QImage image(width, height, QImage::Format_RGB32);
        image.fill(Qt::red);
        return image;
    };
    // The one odd pixel is lost among 600000 when the sizes differ, but decides when they are
    // equal.
    QImage spotted = picture(1000, 600);
    spotted.setPixel(5, 5, 0);
    EXPECT_TRUE(isImageSimilar(spotted, picture(1050, 620)));
    EXPECT_FALSE(isImageSimilar(spotted, picture(1000, 600)));
    // A width of 900 is one short of the least.
    EXPECT_FALSE(isImageSimilar(picture(900, 600), picture(910, 600)));
}

TEST(Likeness, aGridCountsWholeCellsFromTheCorner)
{
    const OccupancyGrid empty({10, 10}, {0, 0, 100, 50});
    OccupancyGrid grid = empty;
    // Covers columns 0 and 1 of row 0, as 10.5 needs two cells.
    grid.addRect({5, 5, 10.5, 10});
    // Ends left of the area, so it adds nothing; its huge numbers test the clamping.
    grid.addRect({-1e12, 0, 30, 1e12});
    EXPECT_EQ(grid.count(1, 0), 1);
    EXPECT_EQ(grid.count(0, 1), 0);
    // The grid has 11 by 6 cells, and two of them differ.
    EXPECT_DOUBLE_EQ(OccupancyGrid::similarity(grid, empty), 64.0 / 66);
    EXPECT_DOUBLE_EQ(OccupancyGrid::similarityOverRects(grid, empty, {{0, 0, 40, 10}}), 0.5);
}
