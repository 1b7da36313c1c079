/*
 * Copies a slide with photos, frames or captions, changes the copy and checks what
 * bringFramesAlong makes of it. The first slide plays the former state and the copy the present
 * one, so each shape has its counterpart. The call runs inside made.tool().change, the step that a
 * caller has to open.
 */
#include "zenpando/beautify/apply/memory/covers/framed_photos.h"

#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;

TEST(FramedPhotos, goOnWithTheirFrameBehindThemAndTheirCaptionBelow)
{
    const TestRuntime runtime;
    testApplication();
    // The frame reaches 15 points past a photo 300 wide, so at 460 wide it reaches 23: from 480
    // that ends at 963, past the page's 960, and the photo has to shrink. At 360 wide it reaches
    // 18 and ends at 938.
    const struct {
        QRectF place;
        bool isRoomAround;
    } cases[] = {{{560, 100, 360, 270}, true}, {{480, 20, 460, 345}, false}};
    for (const auto& [place, isRoomAround] : cases) {
        Deck made = deck().slide(LayoutTitleOnly);
        made.shape(1, 1).textFrame().textRange().setText("Harvest");
        made.shape(1, 1).setFrame({60, 200, 380, 60});
        made.shape("Frame").at(525, 135, 330, 255).fill(accent(1));
        made.picture(plainImage(Qt::darkGreen, 300, 225)).at(540, 150, 300, 225);
        made.textBox("In the garden").at(525, 396, 330, 30);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        Shape &frame = made.shape(2, 2), &photo = made.shape(2, 3), &caption = made.shape(2, 4);
        photo.setFrame(place);
        // Puts the photo behind its own frame, so the order checked below has to come from the
        // call.
        photo.zOrder(Shape::ToBack);

        ASSERT_EQ(made.tool().change([&] { return bringFramesAlong(made.on(1), made.on(2)); }), S_OK);

        EXPECT_LT(frame.zOrderPosition(), photo.zOrderPosition());
        EXPECT_EQ(photo.frame() == place, isRoomAround);
        EXPECT_TRUE(frame.frame().contains(photo.frame()));
        // This is 330 / 300, whatever size the photo ends up with.
        EXPECT_NEAR(frame.width() / photo.width(), 1.1, 0.01);
        EXPECT_GE(shapeWordBounds(caption).top(), frame.frame().bottom() - 1);
        EXPECT_TRUE(QRectF(0, 0, 960, 540).contains(caption.frame()));
    }
}

TEST(FramedPhotos, leaveTheirCaptionWhereItIsOnALightCard)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    made.shape(1, 1).textFrame().textRange().setText("Harvest");
    made.shape(1, 1).setFrame({60, 200, 380, 60});
    made.picture(plainImage(Qt::darkGreen, 300, 225)).at(540, 100, 300, 225);
    made.textBox("In the garden").at(540, 330, 300, 30);
    ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
    // Spans 90 to 370 from the top, so the photo (100 to 325) and the caption (330 to 360) both
    // lie within it.
    theme_color::layCard(made.shape(2, 2), {530, 90, 320, 280});

    ASSERT_EQ(made.tool().change([&] { return bringFramesAlong(made.on(1), made.on(2)); }), S_OK);

    EXPECT_EQ(made.shape(2, 3).frame(), made.shape(1, 3).frame());
}

TEST(FramedPhotos, thatShowTheSamePictureKeepAFrameEach)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutBlank);
    const QImage picture = plainImage(Qt::darkGreen, 300, 225);
    for (const int left : {100, 500}) {
        made.shape().at(left - 10, 90, 320, 245).fill(accent(1));
        made.picture(picture).at(left, 100, 300, 225);
    }
    ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
    // Both photos go down by 150 and end at 475, while their frames still end at 335.
    for (const int photo : {2, 4})
        made.shape(2, photo).setTop(250);

    ASSERT_EQ(made.tool().change([&] { return bringFramesAlong(made.on(1), made.on(2)); }), S_OK);

    for (const int photo : {2, 4})
        EXPECT_TRUE(made.shape(2, photo - 1).frame().contains(made.shape(2, photo).frame())) << photo;
}
