/*
 * Checks what becomes of pictures at a band of the layout once that band is removed. Both tests
 * take the memory while the band is there and call keep after it has gone. Each runs twice, the
 * second time with something in the way: a caption in the gap, or a line that ends on the picture.
 */
#include "zenpando/beautify/apply/memory/grounds/photos_at_bands.h"

#include "host/document/pictureformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

TEST(PhotosAtBands, reachThePagesEdgeWhereTheBandHasGone)
{
    for (const bool hasCaption : {false, true}) {
        QImage view = plainImage(Qt::white, 40, 50);
        for (int x = 0; x < 20; ++x)
            for (int y = 0; y < view.height(); ++y)
                view.setPixel(x, y, 0xFF204060);
        Deck made = deck().slide().picture(view).at(560, 0, 400, 500);
        Shape& photo = made.lastShape();
        Shape& band = *made.on(1).layout()->shapes().addShape("rect", 0, 500, 960, 40);
        // The caption lies in the strip from 500 to 540 that the photo would otherwise take.
        if (hasCaption)
            made.textBox("The old mill").at(600, 505, 300, 30);

        const PhotosAtBands before(made.on(1));
        ASSERT_EQ(before.keep(made.on(1)), S_OK);
        EXPECT_EQ(photo.frame(), QRectF(560, 0, 400, 500)) << "the band is still there";
        band.remove();
        ASSERT_EQ(before.keep(made.on(1)), S_OK);

        EXPECT_EQ(photo.frame(), QRectF(560, 0, 400, hasCaption ? 500 : 540));
        const drawing::RelativeRectangle crop = photo.drawing().picture().sourceRectangle();
        // At 400 by 540 all 50 rows leave room for about 37 of the 40 columns: 37 / 50 = 0.74.
        const double width = 40 * (1 - crop.left - crop.right), height = 50 * (1 - crop.top - crop.bottom);
        EXPECT_NEAR(width / height, photo.width() / photo.height(), 0.01) << "it isn't stretched";
    }
}

TEST(PhotosAtBands, whatStoodOnABandStandsOnThePagesEdgeUnlessSomethingPointsAtIt)
{
    for (const bool hasPointer : {false, true}) {
        QImage dog(40, 50, QImage::Format_ARGB32);
        dog.fill(Qt::transparent);
        // Opaque down to the last row, so the feet are at 500, 20 points below the band's upper
        // edge.
        for (int x = 10; x < 30; ++x)
            for (int y = 5; y < 50; ++y)
                dog.setPixel(x, y, 0xFF804020);
        Deck made = deck().slide().picture(dog).at(400, 300, 160, 200);
        Shape& picture = made.lastShape();
        Shape& grass = *made.on(1).layout()->shapes().addShape("rect", 0, 480, 960, 60);
        // It ends at x = 480, within the opaque part from 440 to 520.
        if (hasPointer)
            made.shape().at(300, 380, 180, 2);

        const PhotosAtBands before(made.on(1));
        grass.remove();
        ASSERT_EQ(made.tool().change([&] { return before.keep(made.on(1)); }), S_OK);

        EXPECT_NEAR(picture.frame().bottom(), hasPointer ? 500 : 540, 0.01);
    }
}
