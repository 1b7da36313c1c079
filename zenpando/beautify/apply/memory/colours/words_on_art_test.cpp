/*
 * Checks that a title and a small sign in the blue of a cover's band get it back after a
 * recolouring, but only if the picture is still there. Both cases set title and sign to accent 2;
 * the second also replaces the picture.
 */
#include "zenpando/beautify/apply/memory/changed_colors_test.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <QPainter>

#include <gtest/gtest.h>

using drawing::Color;

TEST(WordsOnArt, aTitleInTheColourOfACoversPictureKeepsItAsLongAsThePictureStays)
{
    const TestRuntime runtime;
    testApplication();
    const Color blue = Color::fromRgb(0xFF0B3A97);
    const auto coverWithBand = [](QRgb color) {
        QImage cover(960, 540, QImage::Format_RGB32);
        cover.fill(Qt::white);
        // The band takes 120 of 540 rows, about 22 percent of the page. The painter is a temporary
        // and has finished before the image is turned into a fill.
        QPainter(&cover).fillRect(0, 420, 960, 120, QColor(color));
        return drawing::Fill::picture(drawing::PictureAtom::fromImage(cover));
    };
    for (const bool stays : {true, false}) {
        Deck made = deck().slide();
        Shape& ground = *made.on(1).master()->background().item(1);
        ground.setFill(coverWithBand(blue.toRgb()));
        Font title = made.textBox("Autumn books").at(100, 100, 600, 80).lastShape().textFrame().textRange().font();
        title.setColor(blue);
        // Its area of 600 is far below one percent of the page, so it counts as a sign.
        Shape& sign = made.shape().at(60, 130, 30, 20).fill(blue).lastShape();
        ASSERT_EQ(changeColors(made,
                               [&] {
                                   // The green band changes about 22 percent of the pixels, more
                                   // than the 5 percent that may differ.
                                   if (!stays)
                                       ground.setFill(coverWithBand(0xFF1E6B45));
                                   sign.setFill(drawing::Fill::solid(accent(2)));
                                   return title.setColor(accent(2));
                               }),
                  S_OK);
        EXPECT_EQ(title.color() == blue, stays);
        EXPECT_EQ(sign.fill().color() == blue, stays);
    }
}
