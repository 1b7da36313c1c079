/*
 * Checks fadesOfPictures with one picture and one gradient in front of it.
 */
#include "zenpando/beautify/apply/memory/covers/picture_fades.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

TEST(PictureFades, areGradientsThatEndAPictureInThePage)
{
    // The picture spans 300 to 960. The first gradient begins at 0 and shares 400 points of it at
    // full height; the second is not clear enough, and the third lies inside the picture.
    const struct {
        QRectF place;
        double clearest;
        bool isFade;
    } cases[] = {{{0, 0, 700, 540}, 1, true}, {{0, 0, 700, 540}, 0.5, false}, {{400, 100, 300, 200}, 1, false}};
    for (const auto& [place, clearest, isFade] : cases) {
        Deck made = deck().slide(LayoutBlank);
        made.picture(plainImage(Qt::red)).at(300, 0, 660, 540);
        Shape& gradient = made.shape().at(place.x(), place.y(), place.width(), place.height()).lastShape();
        drawing::Color clear = drawing::Color::fromRgb(0xFF000000);
        clear.setTransparency(clearest);
        drawing::Fill fill(drawing::FillType::Gradient);
        fill.setStops({{clear, 0}, {drawing::Color::fromRgb(0xFF000000), 1}});
        gradient.setFill(fill);
        EXPECT_EQ(fadesOfPictures(made.on(1)).size(), size_t(isFade)) << clearest;

        // A gradient without stops has no clearest one and must be turned away before they are
        // compared.
        fill.setStops({}); // as a file may have it
        gradient.setFill(fill);
        EXPECT_TRUE(fadesOfPictures(made.on(1)).empty());
    }
}
