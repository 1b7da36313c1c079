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
        if (hasCaption)
            made.textBox("The old mill").at(600, 505, 300, 30);

        const PhotosAtBands before(made.on(1));
        ASSERT_EQ(before.keep(made.on(1)), S_OK);
        EXPECT_EQ(photo.frame(), QRectF(560, 0, 400, 500)) << "the band is still there";
        band.remove();
        ASSERT_EQ(before.keep(made.on(1)), S_OK);

        EXPECT_EQ(photo.frame(), QRectF(560, 0, 400, hasCaption ? 500 : 540));
        const drawing::RelativeRectangle crop = photo.drawing().picture().sourceRectangle();
        const double width = 40 * (1 - crop.left - crop.right), height = 50 * (1 - crop.top - crop.bottom);
        EXPECT_NEAR(width / height, photo.width() / photo.height(), 0.01) << "it isn't stretched";
    }
}
