/*
 * Checks regainCrops and, with the same means, displacesPictures. The tests put a picture on slide
 * 1, copy the slide and change the picture on one of the two. Slide 1 then is the former slide and
 * slide 2 the new one, and both hold the same image, by which regainCrops finds the pair.
 */
#include "zenpando/beautify/apply/memory/covers/regained_crops.h"

#include "zenpando/beautify/apply/memory/grounds/displaced_pictures.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"

#include "host/document/pictureformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <QPainter>

#include <gtest/gtest.h>

TEST(RegainedCrops, showAPhotoWholeWithinThePlaceOfTheLook)
{
    const TestRuntime runtime;
    testApplication();
    const struct {
        QRectF own;
        bool isAtEdge; // as the place is
    } cases[] = {{{300, 300, 200, 150}, false}, {{660, 0, 300, 540}, true}};
    for (const auto& [own, isAtEdge] : cases) {
        Deck made = deck().slide().picture(plainImage(Qt::darkGreen).scaled(own.size().toSize()));
        made.shape(1, 1).setFrame(own);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        Shape& photo = made.shape(2, 1);
        // The place touches the right edge. A photo of 200 by 150 is too wide for it, so it gets
        // 38.4 points of air at both sides and ends off the edge; one of 300 by 540 fits by its
        // height and is pushed to the right.
        const QRectF place(460, 0, 500, 540);
        photo.setFrame(place);
        // Shows 0.6 of the picture, less than the 0.9 from which a crop is left alone.
        PictureFormat(&photo).setSourceRectangle({0.2, 0, 0.2, 0});

        ASSERT_EQ(regainCrops(made.on(1), made.on(2)), S_OK);

        const QRectF frame = photo.frame();
        EXPECT_TRUE(photo.drawing().picture().sourceRectangle().isNull());
        EXPECT_NEAR(frame.width() / frame.height(), own.width() / own.height(), 0.01);
        EXPECT_TRUE(place.adjusted(-0.1, -0.1, 0.1, 0.1).contains(frame));
        EXPECT_EQ(std::abs(frame.right() - place.right()) < 0.1, isAtEdge);
    }
}

TEST(RegainedCrops, leaveAwayWhatTheUserHasCutOff)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().picture(plainImage(Qt::darkGreen).scaled(900, 540)).at(0, 0, 350, 540);
    PictureFormat(&made.shape(1, 1)).setSourceRectangle({0.6, 0, 0, 0});
    ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
    Shape& photo = made.shape(2, 1);
    photo.setFrame({460, 0, 500, 540});
    // The part shown has grown from 0.4 to 0.6, so its size alone would give no reason to act;
    // what counts is the 0.2 that has come to light at the left.
    PictureFormat(&photo).setSourceRectangle({0.4, 0, 0, 0});

    ASSERT_EQ(regainCrops(made.on(1), made.on(2)), S_OK);

    EXPECT_NEAR(photo.drawing().picture().sourceRectangle().left, 0.6, 0.001);
}

TEST(RegainedCrops, keepASizeOffThePageAndInANarrowStrip)
{
    const TestRuntime runtime;
    testApplication();
    // At 1000 the frame is off the page of 960 and stays, with its centre at 1100. At 920 a strip
    // of 40 is left: less 10 at both sides makes 20, with the centre at 940.
    for (const double left : {1000.0, 920.0}) {
        Deck made = deck().slide().picture(plainImage(Qt::darkGreen).scaled(200, 150)).at(300, 300, 200, 150);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        Shape& photo = made.shape(2, 1);
        photo.setFrame({left, 0, 200, 540});
        PictureFormat(&photo).setSourceRectangle({0.2, 0, 0.2, 0});

        ASSERT_EQ(regainCrops(made.on(1), made.on(2)), S_OK);

        EXPECT_GE(photo.frame().width(), 20);
        EXPECT_NEAR(photo.frame().center().x(), left < 960 ? 940 : 1100, 0.1);
    }
}

TEST(RegainedCrops, leavePaperAroundWhatIsPainted)
{
    const TestRuntime runtime;
    testApplication();
    QImage drawing(400, 400, QImage::Format_ARGB32);
    drawing.fill(Qt::transparent);
    // Painted from 100 to 300 across and from 150 down to the foot. The empty rest is what the
    // paper may change without the picture counting as cropped.
    QPainter(&drawing).fillRect(100, 150, 200, 250, Qt::darkGreen);
    Deck made = deck().slide().picture(drawing).at(300, 100, 200, 200);
    ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
    Shape& shape = made.shape(2, 1);
    theme_color::layPaper(shape, theme_color::paper(), drawing);
    const QRectF frame = shape.frame();

    ASSERT_EQ(regainCrops(made.on(1), made.on(2)), S_OK);

    EXPECT_EQ(shape.frame(), frame);
}

TEST(DisplacedPictures, areSmallerOrOffThePagesEdgeOrAboveTheTitleThatTheyStoodBelow)
{
    const TestRuntime runtime;
    testApplication();
    QImage picture = plainImage(Qt::darkGreen).scaled(300, 200);
    QPainter(&picture).fillRect(0, 0, 300, 90, Qt::white);
    const QRectF free(330, 300, 300, 200), atEdge(660, 300, 300, 200);
    // The title stands from 210 to 270, so a picture at 300 is below it and one at 0 above. A free
    // picture counts as displaced when it shrinks, changes to the other side of the title or is
    // cut off by the page; one at the edge when it comes off by 20 points, though the opposite
    // edge will do. A tagged master, or clear parts in a free picture that shrinks, make an
    // exception.
    const struct {
        QRectF own, place;
        bool isDisplaced;
        bool isPlacedByLook = false;
        bool isClear = false; // a wave that ends at the edge
        bool hadPaper = false;
    } cases[] = {{free, {500, 300, 300, 200}, false},
                 {free, {330, 300, 180, 120}, true},
                 {free, {330, 0, 300, 200}, true},
                 {free, {760, 300, 300, 200}, true}, // cut off by the page
                 {free, {330, 0, 300, 200}, false, true},
                 {{330, 5, 300, 190}, {330, 300, 300, 190}, true}, // from above the title
                 {atEdge, {0, 300, 300, 200}, false},
                 {atEdge, {640, 300, 300, 200}, true},
                 {free, {330, 300, 180, 120}, false, false, true},
                 {atEdge, {640, 300, 300, 200}, true, false, true},
                 {atEdge, atEdge, false, false, true, true}};
    QImage wave(300, 200, QImage::Format_ARGB32);
    wave.fill(Qt::transparent);
    // Painted up to the right side of the image, so that at 660 the wave runs to the edge of the
    // page and at 640 it ends in the air.
    QPainter(&wave).fillRect(100, 0, 200, 90, Qt::darkBlue);
    for (const auto& [own, place, isDisplaced, isPlacedByLook, isClear, hadPaper] : cases) {
        Deck made = deck().slide(LayoutTitleOnly).picture(isClear ? wave : picture);
        if (isPlacedByLook)
            made.on(1).master()->tags().add(TagKey::templateIndex, "20260001");
        made.shape(1, 2).setFrame(own);
        made.shape(1, 1).textFrame().textRange().setText("Harvest");
        made.shape(1, 1).setFrame({60, 210, 840, 60});
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        made.shape(2, 2).setFrame(place);
        if (hadPaper)
            theme_color::layPaper(made.shape(1, 2), theme_color::paper(), wave);
        EXPECT_EQ(displacesPictures(made.on(1), made.on(2)), isDisplaced);
    }
}

TEST(RegainedCrops, aRoundPictureStaysRoundBesideTheEdgesOfThePage)
{
    const TestRuntime runtime;
    testApplication();
    const drawing::Geometry2D round("ellipse"), plain("rect");
    // At 760 the picture ends at 960, on the edge of the page, and keeps the rectangle of the
    // look.
    for (const double left : {500.0, 760.0}) {
        Deck made = deck().slide().picture(plainImage(Qt::darkGreen).scaled(200, 150)).at(300, 300, 200, 150);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        made.shape(1, 1).drawing().setGeometry(round);
        Shape& picture = made.shape(2, 1);
        picture.setFrame({left, 100, 200, 150});

        ASSERT_EQ(regainCrops(made.on(1), made.on(2)), S_OK);

        EXPECT_EQ(picture.drawing().geometry() == round, left < 600);
    }
}
