/*
 * Moves a slide to another layout and checks that a logo of the old layout arrives as one picture
 * with what belongs to it. The size of the single shape left on the slide tells which parts were
 * painted in.
 */
#include "zenpando/beautify/apply/memory/other_layout_test.h"
#include "zenpando/document/base/tag_keys.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/pictureatom.h"
#include "host/testing/testruntime.h"

#include <QPainter>

#include <gtest/gtest.h>

TEST(LogoBoards, aLogoTakesAlongTheDiscThatItStandsOnButNoPanel)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF logo(860, 20, 70, 50);
    // The disc reaches from 850 to 940 and from 8 to 98, and so contains the logo with little to
    // spare. The panel contains it too, but is far too large for a board.
    for (const auto& [board, isDisc] : {std::pair(QRectF(850, 8, 90, 90), true), {QRectF(480, 0, 480, 300), false}}) {
        const auto [made, slide, other] = slideWithOtherLayout();
        slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
        Shape* ground =
            slide.layout()->shapes().addShape("ellipse", board.x(), board.y(), board.width(), board.height());
        ASSERT_TRUE(ground);
        ground->setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::darkGreen)));
        ASSERT_TRUE(
            slide.layout()->shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(Qt::darkRed)), logo));

        ASSERT_EQ(moveTo(other, slide), S_OK);

        // One shape in both cases: the disc is painted into the picture, and the panel doesn't
        // come along.
        ASSERT_EQ(slide.shapes().count(), 1);
        EXPECT_NEAR(slide.shapes().item(1)->width(), isDisc ? board.width() : logo.width(), 3);
    }
}

TEST(LogoBoards, aLampTakesAlongItsCapAndCord)
{
    const TestRuntime runtime;
    testApplication();
    QImage ball(70, 50, QImage::Format_ARGB32_Premultiplied);
    ball.fill(Qt::transparent);
    // The painter is a temporary and ends with this line, so the image is complete before it is
    // used. The ball leaves 10 clear pixels on either side.
    QPainter(&ball).fillRect(10, 0, 50, 50, Qt::darkRed);
    const auto [made, slide, other] = slideWithOtherLayout();
    slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
    Shapes& shapes = slide.layout()->shapes();
    // Cord and cap overlap by 2 points, and the cap reaches 1 point into the picture that begins
    // at 45.
    for (const QRectF& part : {QRectF(894, 20, 2, 16), QRectF(880, 34, 30, 12)})
        shapes.addShape("rect", part.x(), part.y(), part.width(), part.height())
            ->setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::darkGreen)));
    ASSERT_TRUE(shapes.addPicture(drawing::PictureAtom::fromImage(ball), QRectF(860, 45, 70, 50)));

    ASSERT_EQ(moveTo(other, slide), S_OK);

    ASSERT_EQ(slide.shapes().count(), 1);
    // From the top of the cord at 20 to the bottom of the picture at 95.
    EXPECT_NEAR(slide.shapes().item(1)->height(), 75, 3);
}
