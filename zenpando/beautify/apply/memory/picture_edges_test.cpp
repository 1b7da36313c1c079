/*
 * Puts made-up pictures on a slide, swaps the ground under them inside changeLook with
 * SlideMemory::Colors, and checks whether their outline shows afterwards. Most cases go through
 * takeGround, which paints a blue-grey ground first and the tested one within the change, so that
 * an edge seen before can vanish. Several loops pair a case with its opposite, in which a single
 * detail differs and no line may come. The last case is about a thick line that is there from the
 * start: its colour has to change with the page and come back.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/design.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"

#include <QPainter>

#include <gtest/gtest.h>

// The blue-grey is set before changeLook and so counts as the former look; only the second fill
// belongs to the change. The ASSERT leaves this helper alone: a failure is recorded, but the
// calling test goes on.
static void takeGround(_Slide& slide, QRgb ground = 0xFFFFFFFF)
{
    const auto setGround = [&](QRgb color) {
        slide.setFollowMasterBackground(false);
        return slide.background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(color)));
    };
    setGround(0xFF80A0B0);
    ASSERT_EQ(changeLook({&slide}, SlideMemory::Colors, [&] { return setGround(ground); }), S_OK);
}

TEST(PictureEdges, getALineWhereTheGroundTakesThePicturesColour)
{
    // The black bar fills rows 0 to 29 of 300, so the window has an edge of its own at the top but
    // is white down most of its sides and along its foot.
    QImage window = plainImage(Qt::white, 400, 300);
    QPainter(&window).fillRect(0, 0, 400, 30, Qt::black);
    for (const QImage& picture : {plainImage(Qt::white), window, plainImage(Qt::darkGreen)}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        const auto setGround = [&](QRgb color) {
            slide.setFollowMasterBackground(false);
            slide.background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(color)));
        };
        setGround(0xFF80A0B0);
        const Shape& shown = made.picture(picture).at(200, 150, 400, 300).lastShape();
        ASSERT_EQ(changeLook({&slide}, SlideMemory::Colors,
                             [&] {
                                 setGround(0xFFFFFFFF);
                                 return S_OK;
                             }),
                  S_OK);
        // The lower left pixel tells the cases apart: it is white for the plain picture and for
        // the window, whose bar is at the top, and both need a line on white. Dark green stands
        // out by itself and gets none.
        EXPECT_EQ(shown.drawing().outline().isVisible(), picture.pixelColor(0, picture.height() - 1) == Qt::white);
        // A second change back to the first ground must take the line away again, so lines can't
        // pile up from look to look.
        ASSERT_EQ(changeLook({&slide}, SlideMemory::Colors,
                             [&] {
                                 setGround(0xFF80A0B0);
                                 return S_OK;
                             }),
                  S_OK);
        EXPECT_FALSE(shown.drawing().outline().isVisible()) << "back on its former ground";
    }
}

TEST(PictureEdges, getALineWhereAPhotoFadesIntoThePageOnOneSide)
{
    for (const bool fades : {true, false}) {
        QImage photo = plainImage(QColor(0x305080), 400, 300);
        QPainter painter(&photo);
        // The gradient runs from row 150 to row 280 and stays white below, so the last 20 rows are
        // white in both rounds. With the first stop at 0 the blue fades over 130 rows. With 0.99
        // it lasts until about row 278.7 and then breaks off, an edge within the photo that needs
        // no line.
        QLinearGradient foot(0, 150, 0, 280);
        foot.setColorAt(fades ? 0 : 0.99, QColor(0x305080));
        foot.setColorAt(1, Qt::white);
        painter.fillRect(0, 150, 400, 150, foot);
        painter.end();
        Deck made = deck().slide().picture(photo).at(200, 150, 400, 300);
        takeGround(made.on(1));
        EXPECT_EQ(made.lastShape().drawing().outline().isVisible(), fades) << "or it ends there by itself";
    }
}

TEST(PictureEdges, getALineInTheDarkWhereTheyAreNearlyAsDark)
{
    // The first colour differs from the navy by 15, 21 and 23 in its channels and sinks into it;
    // the grey differs by 81, 81 and 66 and is seen without a line.
    constexpr QRgb navy = 0xFF0F172E;
    for (const QRgb color : {0xFF000217U, 0xFF606870U}) {
        Deck made = deck().slide().picture(plainImage(QColor(color))).at(200, 150, 310, 75);
        takeGround(made.on(1), navy);
        EXPECT_EQ(made.lastShape().drawing().outline().isVisible(), color == 0xFF000217) << std::hex << color;
    }
}

TEST(PictureEdges, getALineThatAnArrowCrosses)
{
    for (const bool hasBar : {true, false}) {
        QImage phone = plainImage(Qt::white, 200, 300);
        if (hasBar)
            QPainter(&phone).fillRect(0, 0, 200, 30, Qt::darkBlue);
        // The arrow runs from x 200 to 400 at half the height of the phone, whose left edge is at
        // 300, so it enters the picture and ends within. Unlike a label across the edge, it must
        // not keep the line away, whether or not the phone has a bar.
        Deck made = deck().slide().picture(phone).at(300, 150, 200, 300).shape("Arrow").at(200, 300, 200, 0);
        drawing::Outline line = made.lastShape().line();
        line.setFill(drawing::Fill::solid(drawing::Color(drawing::Color::Accent2)));
        line.setTail({drawing::LineEndType::Triangle});
        made.lastShape().setLine(line);
        made.lastShape().setFill({});
        takeGround(made.on(1));
        EXPECT_TRUE(made.shape(1, 1).drawing().outline().isVisible()) << hasBar;
    }
}

TEST(PictureEdges, getNoLineThatWouldRunThroughTheirLabels)
{
    // The picture reaches from x 200 to 600. A label from 220 to 320 lies within it, while one
    // from 560 to 660 would be cut by a line at 600.
    for (const double left : {220, 560}) { // within the picture, and across its edge
        Deck made = deck().slide().picture(plainImage(Qt::white)).at(200, 150, 400, 300);
        made.textBox("Freezer").at(left, 200, 100, 30);
        _Slide& slide = made.on(1);
        takeGround(slide);
        EXPECT_EQ(made.shape(1, 1).drawing().outline().isVisible(), left == 220);
    }
}

TEST(PictureEdges, getALineTogetherInARow)
{
    // Dark green gets no line when it stands alone, as the first test shows; here it gets one
    // because its white neighbour in the row needs it.
    Deck made = deck().slide().picture(plainImage(Qt::white)).at(100, 150, 200, 300);
    made.picture(plainImage(Qt::darkGreen)).at(400, 150, 200, 300);
    _Slide& slide = made.on(1);
    takeGround(slide);
    for (const int picture : {1, 2})
        EXPECT_TRUE(made.shape(1, picture).drawing().outline().isVisible()) << picture;
}

TEST(PictureEdges, getLinesInAGridAllOrNone)
{
    // The lower pictures end at 180 + 140 = 320. Words that start at 318 overlap the foot by 2
    // points and still count as below it; from 300 to 330 they cross it. That one label then
    // denies the line to all four pictures, not just to the one it touches.
    for (const double top : {318, 300}) { // of the words below the last one, and across its foot
        Deck made = deck().slide();
        for (const QPoint& place : {QPoint(100, 20), QPoint(400, 20), QPoint(100, 180), QPoint(400, 180)})
            made.picture(plainImage(Qt::white)).at(place.x(), place.y(), 240, 140);
        made.textBox("Nitrogen").at(420, top, 100, 30);
        _Slide& slide = made.on(1);
        takeGround(slide);
        for (const int picture : {1, 2, 3, 4})
            EXPECT_EQ(made.shape(1, picture).drawing().outline().isVisible(), top == 318) << picture;
    }
}

TEST(PictureEdges, aThickLineAroundAPictureStaysInSightAndComesBackBlack)
{
    Deck made = deck().slide().picture(plainImage(Qt::darkGreen)).at(200, 150, 400, 300);
    _Slide& slide = made.on(1);
    // Sets the page and the colour mapping that suits it in one change, then returns the line's
    // colour as the slide's theme resolves it, since it may be a scheme colour by then. EXPECT is
    // used because ASSERT can't leave a lambda that returns a value.
    const auto colorOnPage = [&](QRgb page) {
        EXPECT_EQ(changeLook({&slide}, SlideMemory::Colors,
                             [&] {
                                 slide.setFollowMasterBackground(false);
                                 const bool isDark = qGray(page) < 128;
                                 slide.setColorMapping(isDark ? drawing::SchemeColorMapping::dark()
                                                              : drawing::SchemeColorMapping{});
                                 return slide.background().item(1)->setFill(
                                     drawing::Fill::solid(drawing::Color::fromRgb(page)));
                             }),
                  S_OK);
        return made.lastShape().line().fill()->color().toRgb(slide.themeAgent().interpreter());
    };
    drawing::Outline line;
    line.setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF000000)));
    // In EMU, 12700 to the point: 3 points.
    line.setWidth(38100);
    made.lastShape().setLine(line);

    // The order matters: the second call starts from the line that the first one turned white, and
    // has to get back to black from there.
    EXPECT_EQ(colorOnPage(0xFF101830), 0xFFFFFFFF);
    EXPECT_EQ(colorOnPage(0xFFFFFFFF), 0xFF000000);
}
