/*
 * Checks signs that are made of several pieces or sizes: a name with its logo, a face on a bar, a
 * white name beside a square, and a seal that is large on one layout and small on another. The
 * signs are put on the slide's layout, the look is changed, and then frames or painted pixels are
 * compared. What is to be remembered has to be there before the change, since it is read from the
 * old layout.
 */
#include "zenpando/beautify/apply/memory/logos/keptlogos.h"

#include "zenpando/beautify/apply/memory/other_layout_test.h"
#include "zenpando/document/base/tag_keys.h"

#include "host/document/fillformat.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/slidepainter.h"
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
    // The stripe begins at 530. The logo reaches down to 532 and the name to 528, so the logo
    // alone is in its way, and yet both have to move.
    other.shapes().addShape("rect", 0, 530, 960, 10);

    ASSERT_EQ(moveTo(other, slide), S_OK);

    ASSERT_EQ(slide.shapes().count(), 2);
    const QRectF nameNow = slide.shapes().item(1)->frame(), logoNow = slide.shapes().item(2)->frame();
    EXPECT_LT(logoNow.bottom(), 530);
    // The logo stood 80 to the right of the name and 2 below its top. The same distances
    // afterwards show that they moved as one.
    EXPECT_NEAR(logoNow.top() - nameNow.top(), logo.top() - name.top(), 0.1);
    EXPECT_NEAR(logoNow.left() - nameNow.left(), logo.left() - name.left(), 0.1);
}

TEST(KeptLogos, aWhiteFaceOnABarIsSeenOnAWhitePageAsWell)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout();
    slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
    const std::pair<QRectF, QRgb> parts[] = {{{0, 0, 960, 80}, 0xFF1D4ED8},
                                             {{880, 16, 52, 48}, 0xFFFFFFFF},
                                             {{892, 28, 9, 12}, 0xFFFF8A00},
                                             {{911, 28, 9, 12}, 0xFFFF8A00}};
    for (const auto& [frame, color] : parts) {
        Shape* part =
            slide.layout()->shapes().addShape("rect", frame.left(), frame.top(), frame.width(), frame.height());
        part->setFill(drawing::Fill::solid(drawing::Color::fromRgb(color)));
        part->lineFormat().setVisible(false);
    }

    ASSERT_EQ(moveTo(other, slide), S_OK);

    const QImage seen = drawing::paintSlide(slide, slide.size().toSize());
    // The slide is painted with one pixel to a point. At 885 the face is seen left of its first
    // eye, which begins at 892.
    EXPECT_EQ(seen.pixel(885, 40), 0xFFFFFFFF);
    EXPECT_EQ(seen.pixel(800, 40), 0xFFFFFFFF) << "the bar has gone";
    // Two points left of the face, which begins at 880. White on white would be lost there, so
    // something around it has to stand out from the page.
    EXPECT_GE(drawing::contrast(seen.pixel(878, 40), 0xFFFFFFFF), drawing::visibleContrast);
}

TEST(KeptLogos, aWhiteNameIsStillReadInTheDarkWhenDrawingsAreSettledAgain)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout();
    slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
    constexpr QRgb ground = 0xFF602858;
    const auto solid = [](QRgb color) { return drawing::Fill::solid(drawing::Color::fromRgb(color)); };
    ASSERT_EQ(slide.layout()->background().item(1)->setFill(solid(0xFF5B4796)), S_OK);
    ASSERT_EQ(other.background().item(1)->setFill(solid(ground)), S_OK);
    Shape& sign = *slide.layout()->shapes().addShape("rect", 60, 40, 24, 24);
    sign.setFill(solid(0xFFF79B1E));
    sign.lineFormat().setVisible(false);
    TextRange name = slide.layout()->shapes().addTextBox(84, 36, 120, 30)->textFrame().textRange();
    name.setText("Hall");
    name.font().setColor(drawing::Color::fromRgb(0xFFFFFFFF));

    // The steps are taken one by one, because the drawings are settled once more after settle()
    // has written the name. That second pass must not spoil its colour.
    ASSERT_EQ(made.tool().change([&, &slide = slide, &other = other] {
        SlideMemory before(slide, SlideMemory::Colors);
        EXPECT_EQ(slide.setLayoutOnly(other), S_OK);
        EXPECT_EQ(before.settle(), S_OK);
        before.keepDrawingsVisible();
        return S_OK;
    }),
              S_OK);

    const QImage seen = drawing::paintSlide(slide, slide.size().toSize());
    int letters = 0;
    // The window begins at 88, four points right of the square that ends at 84, so the square's
    // orange isn't counted as letters.
    for (int y = 36; y < 66; ++y)
        for (int x = 88; x < 204; ++x)
            letters += drawing::contrast(seen.pixel(x, y), ground) >= drawing::readableContrast;
    EXPECT_GT(letters, 50);
}

TEST(KeptLogos, aLargeSignOnACoverIsMissedWhereOnlyASmallOneIsLeft)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout();
    slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
    const drawing::PictureAtomPtr seal = drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen));
    // The slide doesn't use this layout. It puts a seal of 60 points into the same master, beside
    // the one of 255 on the cover.
    CustomLayout* inner = other.copyTo(*slide.master(), -1);
    ASSERT_TRUE(inner && inner->shapes().addPicture(seal, QRectF(880, 20, 60, 60)));
    ASSERT_TRUE(slide.layout()->shapes().addPicture(seal, QRectF(350, 60, 255, 255)));
    // Made before the move, while the layout still shows the seal at 255 points; isTornOn compares
    // with that.
    const KeptLogos before(slide);
    ASSERT_EQ(moveTo(other, slide), S_OK);
    ASSERT_EQ(slide.shapes().count(), 1);
    // A side of 180 is 0.71 of the former 255 and still passes, while 130 is 0.51 and counts as
    // torn. The limit has to lie between the two.
    for (const auto& [side, isMissed] : {std::pair(255, false), {180, false}, {130, true}}) {
        slide.shapes().item(1)->setFrame(QRectF(350, 20, side, side));
        EXPECT_EQ(before.isTornOn(slide), isMissed) << side;
    }
}
