#include "zenpando/beautify/apply/memory/other_layout_test.h"
#include "zenpando/document/base/tag_keys.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/pictureatom.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(LogoBoards, aLogoTakesAlongTheDiscThatItStandsOnButNoPanel)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF logo(860, 20, 70, 50);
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

        ASSERT_EQ(slide.shapes().count(), 1);
        EXPECT_NEAR(slide.shapes().item(1)->width(), isDisc ? board.width() : logo.width(), 3);
    }
}
