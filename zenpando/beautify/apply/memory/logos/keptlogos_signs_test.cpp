#include "zenpando/beautify/apply/memory/other_layout_test.h"

#include "host/drawing/abstractshape.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(KeptLogos, aNameAndTheLogoBesideItMakeRoomForAStripeTogether)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout();
    const QRectF name(20, 500, 100, 28), logo(100, 502, 80, 30);
    Shape& words = *slide.layout()->shapes().addTextBox(20, 500, 100, 28);
    words.textFrame().textRange().setText("Harvest");
    ASSERT_TRUE(slide.layout()->shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen)), logo));
    other.shapes().addShape("rect", 0, 530, 960, 10);

    ASSERT_EQ(moveTo(other, slide), S_OK);

    ASSERT_EQ(slide.shapes().count(), 2);
    const QRectF nameNow = slide.shapes().item(1)->frame(), logoNow = slide.shapes().item(2)->frame();
    EXPECT_LT(logoNow.bottom(), 530);
    EXPECT_NEAR(logoNow.top() - nameNow.top(), logo.top() - name.top(), 0.1);
    EXPECT_NEAR(logoNow.left() - nameNow.left(), logo.left() - name.left(), 0.1);
}
