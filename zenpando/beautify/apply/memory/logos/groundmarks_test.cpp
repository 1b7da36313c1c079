/*
 * Checks which marks are found in painted grounds, and how such marks come back as shapes once a
 * slide takes another look. The first tests paint a picture with known pixels and ask
 * marksInGround for the marks, their places and the colour around them. The others lay a picture
 * on the master, swap it for a plain colour with takePlainGround, and measure the shapes that the
 * slide has afterwards. There a picture of 1280 by 720 pixels fills a page of 960 by 540 points,
 * so a pixel is 0.75 points.
 */
#include "zenpando/beautify/apply/memory/logos/groundmarks.h"

#include "zenpando/beautify/apply/memory/logos/keptlogos.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/drawing/pictureatom.h"
#include "host/drawing/slidepainter.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <QPainter>

#include <gtest/gtest.h>

TEST(GroundMarks, ringsInTheGroundAreOrnamentsWhereOthersGoOnBeyondThePage)
{
    for (const bool haveOthers : {false, true}) {
        QImage drawn(1280, 720, QImage::Format_RGB32);
        drawn.fill(Qt::darkBlue);
        QPainter painter(&drawn);
        painter.setPen(QPen(Qt::white, 6));
        std::vector<QPoint> centres{{1150, 500}};
        // The first centre keeps its rings whole, from 1090 to 1210 across and 440 to 560 down.
        // These three are cut by an edge, which makes all four sets a pattern.
        if (haveOthers)
            centres.insert(centres.end(), {{0, 700}, {400, 0}, {1280, 100}});
        for (const QPoint& centre : centres)
            for (const int radius : {20, 40, 60})
                painter.drawEllipse(centre, radius, radius);
        painter.end();
        EXPECT_EQ(marksInGround(*drawing::PictureAtom::fromImage(drawn)).size(), haveOthers ? 0u : 1u);
    }
}

TEST(GroundMarks, aYearComesOutOfTheGroundWithTheNameBesideItThatRunsToTheEdge)
{
    QImage drawn(1280, 720, QImage::Format_RGB32);
    drawn.fill(Qt::darkBlue);
    QPainter painter(&drawn);
    // The line ties the letters to the left edge and ends at 180, so the year, which begins at
    // 204, is tied to nothing.
    painter.fillRect(0, 60, 180, 4, Qt::white);
    for (int letter = 0; letter < 8; ++letter)
        painter.fillRect(20 + 20 * letter, 40, 12, 48, Qt::white);
    for (int digit = 0; digit < 4; ++digit)
        painter.fillRect(204 + 20 * digit, 40, 12, 48, Qt::white);
    painter.end();
    const auto& marks = marksInGround(*drawing::PictureAtom::fromImage(drawn));
    ASSERT_EQ(marks.size(), 1u);
    EXPECT_EQ(marks[0].place.left(), 0);
    // The last digit ends at pixel 276. A mark of the name alone would end near 180.
    EXPECT_GT(marks[0].place.right() * 1280, 270);
}

TEST(GroundMarks, aNameOnALineLeavesTheGroundWithoutATint)
{
    QImage drawn(1280, 720, QImage::Format_RGB32);
    drawn.fill(Qt::white);
    QPainter painter(&drawn);
    for (int letter = 0; letter < 8; ++letter)
        painter.fillRect(600 + 20 * letter, 40, 12, 48, Qt::darkBlue);
    // The line runs two pixels below the letters, close enough to mix into the colour that is
    // taken for their ground. Hence the exact white expected below.
    painter.fillRect(0, 90, 1280, 6, Qt::red);
    painter.end();
    const auto& marks = marksInGround(*drawing::PictureAtom::fromImage(drawn));
    ASSERT_EQ(marks.size(), 1u);
    EXPECT_EQ(marks[0].around, 0xFFFFFFFF);
}

TEST(GroundMarks, aDrawingThatStandsOnALineComesOutWithoutIt)
{
    constexpr QRgb gold = qRgb(240, 190, 30);
    QImage drawn(1280, 720, QImage::Format_RGB32);
    drawn.fill(Qt::white);
    QPainter painter(&drawn);
    painter.fillRect(0, 640, 1280, 80, Qt::blue);
    painter.fillRect(0, 632, 1280, 8, QColor(gold));
    // Every other stripe has the very gold of the line, so colour alone can't tell the drawing
    // from it. The stripes go from 580 to 650, across the line and ten pixels into the blue.
    for (int stripe = 0; stripe < 25; ++stripe)
        painter.fillRect(40 + 8 * stripe, 580, 8, 70, QColor(stripe % 2 ? gold : qRgb(205, 190, 30)));
    painter.end();
    const auto& marks = marksInGround(*drawing::PictureAtom::fromImage(drawn));
    ASSERT_EQ(marks.size(), 1u);
    EXPECT_TRUE(QRectF(30, 570, 220, 90)
                    .contains(QRectF(marks[0].place.left() * 1280, marks[0].place.top() * 720,
                                     marks[0].place.width() * 1280, marks[0].place.height() * 720)));
    const QImage picture = marks[0].picture->image().toImage();
    // From the top of the stripes to the lower end of the line it is 60 pixels, so a higher
    // picture still has the feet that stand in the blue.
    EXPECT_GT(picture.height(), 60);
    EXPECT_NE(picture.pixel(0, picture.height() - 1), QColor(Qt::blue).rgb());
}

TEST(GroundMarks, theTipOfADrawingThatEndsInALineStaysWithIt)
{
    constexpr QRgb gold = qRgb(240, 190, 30), tip = qRgb(230, 200, 120), red = qRgb(220, 30, 60);
    QImage drawn(2560, 1440, QImage::Format_RGB32);
    drawn.fill(Qt::white);
    QPainter painter(&drawn);
    painter.fillRect(0, 1280, 2560, 160, Qt::blue);
    painter.fillRect(0, 1264, 2560, 16, QColor(gold));
    for (int stripe = 0; stripe < 25; ++stripe)
        painter.fillRect(80 + 16 * stripe, 1160, 16, 140, QColor(stripe % 2 ? red : qRgb(20, 90, 60)));
    // The tip covers the line from 1260 to 1282, in a colour near to gold, and begins where the
    // last stripe ends at 480.
    painter.fillRect(480, 1260, 40, 22, QColor(tip));
    painter.end();
    const auto& marks = marksInGround(*drawing::PictureAtom::fromImage(drawn));
    ASSERT_EQ(marks.size(), 1u);
    const QImage picture = marks[0].picture->image().toImage();
    // A pixel in the middle of the tip, at the height of the line, counted from the corner of the
    // mark.
    const QPoint inTip =
        QPoint(500, 1272) - QPointF(marks[0].place.left() * 2560, marks[0].place.top() * 1440).toPoint();
    ASSERT_TRUE(picture.valid(inTip));
    EXPECT_EQ(picture.pixel(inTip), tip);
    EXPECT_EQ(picture.pixel(picture.width() - 2, inTip.y()), marks[0].around) << "the line itself";
}

// A name down the side, and below it a striped sign that reaches into a band with a line along it.
static QImage groundWithLogo(int gap = 24)
{
    constexpr QRgb gold = qRgb(240, 190, 30), red = qRgb(220, 30, 60);
    QImage drawn(1280, 720, QImage::Format_RGB32);
    drawn.fill(Qt::white);
    QPainter painter(&drawn);
    painter.fillRect(0, 640, 1280, 80, QColor(4, 146, 220));
    painter.fillRect(0, 630, 1280, 10, QColor(gold));
    // The name goes from 40 to 536 down, 30 to 102 across. Its last five letters have the colour
    // of the band, so one name has two colours.
    for (int letter = 0; letter < 14; ++letter)
        for (const int stroke : {0, 16, 32, 48, 64})
            painter.fillRect(30 + stroke, 40 + 36 * letter, 8, 28, letter < 9 ? Qt::black : QColor(4, 146, 220));
    // With the usual gap the sign goes from 560 to 672 and so 32 pixels into the band. As it falls
    // to the right, the upper right corner of its frame is empty.
    for (int stripe = 0; stripe < 25; ++stripe) // aslant
        painter.fillRect(30 + 8 * stripe, 536 + gap + 3 * stripe, 8, 40, QColor(stripe % 2 ? red : qRgb(170, 20, 40)));
    return drawn;
}

static Deck slideOnGround(const QImage& drawn)
{
    Deck made = deck().slide(LayoutBlank);
    // It lies on the master because a ground that a single slide has of its own counts as its
    // content and gives no marks.
    made.on(1).master()->background().item(1)->setFill(drawing::Fill::picture(drawing::PictureAtom::fromImage(drawn)));
    return made;
}

// Another look, which has boxes of its own.
static HRESULT takePlainGround(_Slide& slide, QRgb color, const std::vector<QRectF>& boxes)
{
    // The picture goes and the logo with it, so what the slide shows of it afterwards has been put
    // back as shapes. The boxes come in the same change and take up places.
    return slide.presentation().transactionTool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors, [&] {
            for (const QRectF& box : boxes)
                slide.shapes().addShape("rect", 0, 0, 1, 1)->setFrame(box);
            return slide.master()->background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(color)));
        });
    });
}

TEST(GroundMarks, theLogoOfAGroundStaysTogetherAndStandsFreeInTheDark)
{
    const TestRuntime runtime;
    testApplication();
    for (const int gap : {24, 30}) {
        Deck made = slideOnGround(groundWithLogo(gap));
        _Slide& slide = made.on(1);

        // Made while the old ground is still there, as the marks are read from it.
        const KeptLogos before(slide);
        // The box lies on the former place of the sign, which began at 420 points.
        ASSERT_EQ(takePlainGround(slide, 0xFF081028, {{0, 440, 300, 100}}), S_OK);

        ASSERT_EQ(slide.shapes().count(), 3);
        const QRectF name = slide.shapes().item(2)->frame(), sign = slide.shapes().item(3)->frame();
        // The name was 496 pixels high, which is 372 points.
        EXPECT_LT(name.height(), 360) << "smaller";
        EXPECT_NEAR(sign.left(), name.left(), 2);
        EXPECT_GT(sign.top(), name.bottom());
        EXPECT_LT(sign.top(), name.bottom() + 0.75 * gap);
        const QImage page = drawing::paintSlideOnce(slide, {960, 540});
        // The first letter ends at 28 of 496 pixels, a share of 0.056, and the second begins at
        // 36, a share of 0.073. Between them the page must show through.
        const QPointF belowFirstLetter(name.center().x(), name.top() + 0.068 * name.height());
        for (const QPointF& place : {belowFirstLetter, sign.topRight() + QPointF(-3, 3)})
            EXPECT_LT(qGray(page.pixel(place.toPoint())), 40) << "no paper";
        EXPECT_FALSE(before.isTornOn(slide));
        slide.shapes().item(3)->setFill(theme_color::paper());
        EXPECT_TRUE(before.isTornOn(slide)) << "one part on paper";
        // Without paper again, so that the last check depends on the size.
        slide.shapes().item(3)->setFill(drawing::Fill());
        // One factor for both frames keeps the parts in step, so what tells is the scale below
        // 0.75.
        for (const int part : {2, 3})
            slide.shapes().item(part)->setFrame(
                QTransform::fromScale(0.7, 0.7).mapRect(slide.shapes().item(part)->frame()));
        EXPECT_TRUE(before.isTornOn(slide)) << "much smaller";
    }
}

TEST(GroundMarks, theLogoOfAGroundStaysDownTheWholeSideOverABarAndBesideWordsInItsAir)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = slideOnGround(groundWithLogo());
    _Slide& slide = made.on(1);
    // The frame of the sign begins at 420 and overlaps the box, but its slanting edge is at about
    // 450 where the words begin.
    slide.shapes().addTextBox(110, 410, 500, 30)->textFrame().textRange().setText("Harvest"); // above the sign's end

    // The bar ends at 30 points and the logo begins at 22.5, so they overlap a little.
    ASSERT_EQ(takePlainGround(slide, 0xFFFFFFFF, {{0, 0, 30, 540}}), S_OK);

    QRectF logo;
    for (const Shape* shape : slide.shapes().range())
        if (shape->drawing().isPicture())
            logo |= shape->frame();
    EXPECT_NEAR(logo.left(), 22, 8);
    EXPECT_NEAR(logo.top(), 30, 8);
    EXPECT_NEAR(logo.bottom(), 504, 8);
}

TEST(GroundMarks, theSloganOfAGroundStandsBesideItsSignWhereTheWholeLogoHasNoPlace)
{
    const TestRuntime runtime;
    testApplication();
    QImage drawn = groundWithLogo();
    QPainter painter(&drawn);
    for (int letter = 0; letter < 10; ++letter) // on the band below the sign
        for (const int stroke : {0, 8})
            painter.fillRect(30 + 18 * letter + stroke, 690, 4, 18, Qt::black);
    painter.end();
    Deck made = slideOnGround(drawn);
    _Slide& slide = made.on(1);

    // The lowest box covers the former place of the slogan, 517.5 to 531 points, and the sign ends
    // at 504.
    const std::vector<QRectF> boxes{{100, 40, 360, 400}, {500, 40, 360, 400}, {0, 515, 960, 25}}; // nearly to the sign
    ASSERT_EQ(takePlainGround(slide, 0xFFFFFFFF, boxes), S_OK);

    // Three boxes, then the name, the sign and the slogan.
    ASSERT_EQ(slide.shapes().count(), 6);
    const QRectF sign = slide.shapes().item(5)->frame(), slogan = slide.shapes().item(6)->frame();
    EXPECT_TRUE(slogan.intersects(sign.adjusted(-18, -18, 18, 18)));
}
