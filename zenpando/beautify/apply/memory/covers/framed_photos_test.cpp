#include "zenpando/beautify/apply/memory/covers/framed_photos.h"

#include "zenpando/beautify/apply/memory/covers/regained_title.h"
#include "zenpando/beautify/apply/memory/covers/sign_boards.h"
#include "zenpando/document/shapes/shape_geometry.h"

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
        photo.zOrder(Shape::ToBack);

        ASSERT_EQ(made.tool().change([&] { return bringFramesAlong(made.on(1), made.on(2)); }), S_OK);

        EXPECT_LT(frame.zOrderPosition(), photo.zOrderPosition());
        EXPECT_EQ(photo.frame() == place, isRoomAround);
        EXPECT_TRUE(frame.frame().contains(photo.frame()));
        EXPECT_NEAR(frame.width() / photo.width(), 1.1, 0.01);
        EXPECT_GE(shapeWordBounds(caption).top(), frame.frame().bottom() - 1);
        EXPECT_TRUE(QRectF(0, 0, 960, 540).contains(caption.frame()));
    }
}

TEST(FramedPhotos, keepAirBesideATitleThatStoodOnTwoLines)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly).picture(plainImage(Qt::darkGreen, 300, 225)).at(560, 150, 300, 225);
    TextRange title = made.shape(1, 1).textFrame().textRange();
    title.setText("Mended, not thrown away");
    made.shape(1, 1).setFrame({60, 150, 300, 200});
    ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
    Shape& now = made.shape(2, 1);
    now.setFrame({60, 150, 800, 200});
    made.shape(2, 2).setLeft(float(shapeWordBounds(now).right() + 5));
    ASSERT_EQ(title.lineCount(), 2);
    ASSERT_EQ(now.textFrame().textRange().lineCount(), 1);

    ASSERT_EQ(made.tool().change([&] { return keepAirBesideTitle(made.on(1), made.on(2)), S_OK; }), S_OK);

    EXPECT_EQ(now.textFrame().textRange().lineCount(), 2);
}

TEST(SignBoards, comeAlongFromTheLayoutBehindTheirSign)
{
    const TestRuntime runtime;
    testApplication();
    for (const QString& text : {QStringLiteral("?"), QStringLiteral("A name")}) {
        Deck made = deck().slide().textBox(text).at(440, 100, 80, 50);
        const QPointF middle = shapeWordBounds(made.shape(1, 1)).center();
        Deck now = deckFrom(made.saved());
        made.on(1).layout()->shapes().addShape("diamond", middle.x() - 40, middle.y() - 40, 80, 80);

        ASSERT_EQ(now.tool().change([&] { return bringSignBoards(made.on(1), now.on(1)); }), S_OK);

        const ShapeRange shapes = now.on(1).shapes().range();
        ASSERT_EQ(shapes.count(), text == "?" ? 2 : 1);
        EXPECT_TRUE(shapes.item(shapes.count())->drawing().hasText()) << "its board would hide it";

        Deck next = deckFrom(now.saved());
        const QRectF board = next.shape(1, 1).frame();
        if (text == "?")
            next.shape(1, 1).setFrame({100, 300, 20, 20}); // left over by the next look
        ASSERT_EQ(next.tool().change([&] { return bringSignBoards(now.on(1), next.on(1)); }), S_OK);
        EXPECT_EQ(next.on(1).shapes().count(), shapes.count());
        EXPECT_EQ(next.shape(1, 1).frame(), board);
    }
}
