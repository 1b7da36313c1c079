/*
 * Checks at single pixels which surroundings of a picture give way to a new page and which stay.
 * Some tests set a slide's own background within changeLook, as the picture has to have the colour
 * of its page; others let recolour turn the page dark and compare with pixel (50, 300) of the
 * page, which lies beside the picture. Pictures are mostly placed at their own size, so a point on
 * the page less the picture's corner gives the point in the image. The products and remainders in
 * setPixel give a grain of many colours, as a photo has.
 */
#include "zenpando/theme/colour/colours_test.h"

#include "host/document/pictureformat.h"

#include <QPainter>

#include <cmath>

using namespace theme_color;

namespace
{

constexpr QRgb night = 0xFF10151C;

// A photo in a round frame, or a lamp whose light fades into the dark.
QImage pictureAtNight(bool endsSharply)
{
    QImage picture(300, 400, QImage::Format_RGB32);
    picture.fill(night);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    // The grey line gives the frame a hard edge against the night. Without it the gradient has
    // come down to the colour of the night at its radius of 140, and there is no edge to find.
    painter.setPen(endsSharply ? QPen(QColor(0x5A5A5A), 12) : QPen(Qt::NoPen));
    QRadialGradient light(150, 200, 140);
    light.setColorAt(0, QColor(0xE8E6E1));
    light.setColorAt(1, QColor(night));
    painter.setBrush(endsSharply ? QBrush(QColor(0xE8E6E1)) : QBrush(light));
    painter.drawRoundedRect(16, 16, 268, 368, 60, 60);
    // It has exactly the colour of the surroundings but doesn't touch them, so it has to stay on
    // the white page as well.
    painter.fillRect(60, 300, 180, 40, QColor(night)); // within it
    painter.end();
    for (int y = 120; y < 280; ++y)
        for (int x = 60; x < 240; ++x)
            picture.setPixel(x, y, qRgb(90 + x * y % 23, 120 + x * y % 19, 60 + (x + y) % 17));
    return picture;
}

} // namespace

TEST(MeltedSurroundings, goWithThePageWhereTheThingInThemEndsSharply)
{
    constexpr QRgb white = 0xFFFFFFFF;
    for (const bool endsSharply : {true, false}) {
        Deck deck = ::deck().slide().picture(pictureAtNight(endsSharply)).at(100, 50, 300, 400);
        _Slide& slide = deck.on(1);
        slide.setFollowMasterBackground(false);
        Shape& ground = *slide.background().item(1);
        ground.setFill(drawing::Fill::solid(rgb(night)));

        ASSERT_EQ(changeLook({&slide}, SlideMemory::Colors,
                             [&] { return ground.setFill(drawing::Fill::solid(rgb(white))), S_OK; }),
                  S_OK);

        const QImage page = drawing::paintSlide(slide, slide.size().toSize());
        // Pixel (2, 2) of the picture, outside the round frame. Around the fading light it stays
        // dark, as a cut there would leave a visible border.
        EXPECT_EQ(page.pixel(102, 52), endsSharply ? white : night);
        EXPECT_EQ(page.pixel(250, 370), night) << "a part of it";
    }
}

TEST(MeltedSurroundings, aPictureInABoxLosesItsWhiteMargin)
{
    QImage image(600, 400, QImage::Format_RGB32);
    image.fill(Qt::white);
    QPainter painter(&image);
    painter.fillRect(20, 20, 560, 360, QColor(0xA87040));
    // White within the picture, cut off from the margin, so it must not make the picture look like
    // a figure with gaps.
    for (int letter = 0; letter < 12; ++letter)
        painter.fillRect(100 + 20 * letter, 180, 3 + letter % 3 * 3, 14, Qt::white);
    painter.end();
    Deck deck = ::deck().slide().picture(image).at(100, 100, 600, 400);

    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundDark1), S_OK);

    const QImage page = drawing::paintSlide(deck.on(1), deck.on(1).size().toSize());
    // Pixel (5, 200) lies in the margin of 20.
    EXPECT_EQ(page.pixel(105, 300), page.pixel(50, 300));
    EXPECT_EQ(page.pixel(300, 400), 0xFFA87040);
}

TEST(MeltedSurroundings, aCroppedPictureLosesTheWhiteThatIsSeenBesideIt)
{
    QImage image(800, 400, QImage::Format_RGB32);
    image.fill(Qt::white);
    QPainter painter(&image);
    // In the whole image this would be a second piece beside the photo. It shows that the margin
    // is judged by the part that is seen.
    painter.fillRect(500, 100, 200, 100, Qt::black); // beyond the crop
    painter.end();
    for (int y = 0; y < 400; ++y)
        for (int x = 0; x < 320; ++x)
            image.setPixel(x, y, qRgb(90 + x * y % 23, 120 + x * y % 19, 60 + (x + y) % 17));
    Deck deck = ::deck().slide().picture(image).at(100, 100, 400, 400);
    // Hides the right half, so 400 of the 800 columns are seen, and on 400 units of the slide each
    // keeps its size. The photo takes 320 of them and leaves 80 in white.
    deck.lastShape().picture().setSourceRectangle({0, 0, 0.5, 0});

    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundDark1), S_OK);

    const QImage page = drawing::paintSlide(deck.on(1), deck.on(1).size().toSize());
    // Columns 340 and 399 of the image. The second is the last one before the crop, where white
    // could be left over if the cut ended exactly there.
    for (const int x : {440, 499})
        EXPECT_EQ(page.pixel(x, 300), page.pixel(50, 300)) << x;
    EXPECT_EQ(page.pixel(300, 300), image.pixel(200, 200));
}

TEST(MeltedSurroundings, aDarkPhotoWithAPaleSkyLosesTheWhiteBandsThatMadeItSquare)
{
    QImage image(400, 400, QImage::Format_RGB32);
    image.fill(Qt::white);
    for (int y = 60; y < 340; ++y)
        for (int x = 0; x < 400; ++x)
            image.setPixel(x, y, y < 70 ? 0xFFF0F0F0 : qRgb(20 + x * y % 23, 25 + x * y % 19, 30 + (x + y) % 17));
    Deck deck = ::deck().slide().picture(image).at(100, 100, 400, 400);

    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundDark1), S_OK);

    const QImage page = drawing::paintSlide(deck.on(1), deck.on(1).size().toSize());
    // Rows 10 and 390 of the image, one in each band.
    for (const int y : {110, 490})
        EXPECT_EQ(page.pixel(300, y), page.pixel(50, 300)) << y;
    // Row 65 is in the sky, which has to stay as pale as it was.
    EXPECT_EQ(page.pixel(300, 165), 0xFFF0F0F0);
}

TEST(MeltedSurroundings, whatAFileHasSoiledBesideADrawingLeavesNoCrumbs)
{
    QImage image(600, 400, QImage::Format_RGB32);
    image.fill(Qt::white);
    QPainter painter(&image);
    painter.setPen(QPen(Qt::black, 6));
    painter.setBrush(QColor(0xCDEBFF));
    painter.drawPolygon(QPolygon({{60, 60}, {520, 40}, {540, 360}, {90, 340}}));
    // It is 17 from white in red and green, too much for plain white in a dark page and too little
    // for an ink.
    const QColor soiled(0xEEEEF2);
    painter.fillRect(300, 42, 30, 5, soiled); // beside its line
    painter.fillRect(50, 100, 2, 2, soiled);
    // Four pixels, fewer than the 16 that withSpecks leaves standing.
    painter.fillRect(30, 30, 2, 2, QColor(0xDADADA)); // a speck by itself
    painter.end();
    Deck deck = ::deck().slide().picture(image).at(100, 100, 600, 400);

    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundDark1), S_OK);

    const QImage page = drawing::paintSlide(deck.on(1), deck.on(1).size().toSize());
    const QRgb ground = page.pixel(50, 300);
    // The three points are (315, 43), (51, 101) and (31, 31) of the image: the soil at the line,
    // the one a little away from it, and the speck.
    EXPECT_EQ(page.pixel(415, 143), ground);
    EXPECT_EQ(page.pixel(151, 201), ground);
    EXPECT_EQ(page.pixel(131, 131), ground);
    EXPECT_EQ(page.pixel(400, 300), 0xFFCDEBFF);
}

TEST(MeltedSurroundings, aThingWhosePureWhiteWasClearedKeepsNoFringeBesideWords)
{
    QImage image(300, 400, QImage::Format_RGB32);
    image.fill(Qt::white);
    QPainter painter(&image);
    // Leaves a border of 20 pixels around the photo that is nearly white. An effect that clears
    // pure white alone passes it by, and on a dark page it would shine.
    painter.fillRect(60, 40, 180, 300, QColor(0xFDFDFD)); // as files that lose details have it
    painter.fillRect(200, 350, 60, 6, QColor(0xF0F0F0));  // faint print
    painter.end();
    for (int y = 60; y < 320; ++y)
        for (int x = 80; x < 220; ++x)
            image.setPixel(x, y, qRgb(90 + x * y % 23, 120 + x * y % 19, 60 + (x + y) % 17));
    Deck deck = ::deck().slide();
    addBlackText(deck, {90, 120, 50, 40}, "Age");
    Shape& picture = deck.picture(image).at(100, 100, 300, 400).lastShape();
    drawing::Fill cleared = picture.drawing().picture();
    // The effect turns white into fully clear white and leaves the pixels of the image alone, as a
    // program does that makes one colour clear.
    cleared.mutableBlip().setEffects(
        {{drawing::BlipEffect::Kind::ColorChange, 0, 0, rgb(0xFFFFFFFF), rgb(0xFFFFFFFF, 1)}});
    picture.drawing().setPicture(cleared);

    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundDark1), S_OK);

    const QImage page = drawing::paintSlide(deck.on(1), deck.on(1).size().toSize());
    // These are (70, 200) beside the photo, (150, 330) below it and (230, 353) in the faint print.
    // A contrast under 1.1 allows for a trace that can't be seen.
    for (const QPoint fringe : {QPoint(170, 300), QPoint(250, 430), QPoint(330, 453)})
        EXPECT_LT(drawing::contrast(page.pixel(fringe), page.pixel(50, 300)), 1.1) << fringe.x();
    EXPECT_EQ(page.pixel(250, 300), image.pixel(150, 200));
}

TEST(MeltedSurroundings, aSmallBadgeStandsInNoBoxOnAnotherPage)
{
    constexpr QRgb white = 0xFFFFFFFF, ivory = 0xFFFBF7EE, black = 0xFF000000;
    // Both grounds change to one that is about as light as before, so the badge needs no other
    // inks.
    for (const auto& [former, next] : {std::pair(white, ivory), std::pair(black, night)}) {
        QImage badge(480, 320, QImage::Format_RGB32);
        badge.fill(former);
        for (int y = 60; y < 260; ++y)
            for (int x = 140; x < 340; ++x)
                if (std::hypot(x - 240, y - 160) < 100)
                    badge.setPixel(x, y, qRgb(10 + x * y % 23, 120 + x * y % 19, 190 + (x + y) % 17));
        Deck deck = ::deck().slide().picture(badge).at(100, 100, 240, 160);
        _Slide& slide = deck.on(1);
        slide.setFollowMasterBackground(false);
        Shape& ground = *slide.background().item(1);
        ground.setFill(drawing::Fill::solid(rgb(former)));

        ASSERT_EQ(changeLook({&slide}, SlideMemory::Colors,
                             [&] { return ground.setFill(drawing::Fill::solid(rgb(next))), S_OK; }),
                  S_OK);

        const QImage page = drawing::paintSlide(slide, slide.size().toSize());
        // The picture is shown at half its size, so this is about pixel (10, 10) of the image, far
        // from the disc.
        EXPECT_EQ(page.pixel(105, 105), next);
    }
}

TEST(MeltedSurroundings, aPaleThingKeepsOnlyALittleOfItsNightOnAWhitePage)
{
    constexpr QRgb black = 0xFF000000, white = 0xFFFFFFFF;
    QImage screen(480, 320, QImage::Format_RGB32);
    screen.fill(black);
    // The frame of the screen is so pale that it would be lost on white without some dark around
    // it.
    QPainter(&screen).fillRect(160, 100, 160, 120, QColor(0xF4F4F4));
    for (int y = 120; y < 180; ++y)
        for (int x = 180; x < 300; ++x)
            screen.setPixel(x, y, qRgb(10 + x * y % 23, 120 + x * y % 19, 190 + (x + y) % 17));
    Deck deck = ::deck().slide().picture(screen).at(100, 100, 480, 320);
    _Slide& slide = deck.on(1);
    slide.setFollowMasterBackground(false);
    Shape& ground = *slide.background().item(1);
    ground.setFill(drawing::Fill::solid(rgb(black)));

    ASSERT_EQ(changeLook({&slide}, SlideMemory::Colors,
                         [&] { return ground.setFill(drawing::Fill::solid(rgb(white))), S_OK; }),
              S_OK);

    const QImage page = drawing::paintSlide(slide, slide.size().toSize());
    EXPECT_EQ(page.pixel(110, 110), white);
    // Pixel (155, 150) lies 5 to the left of the screen. inTightBox leaves 8 percent of its longer
    // side, 13 pixels for 160, so black is expected here and white at (10, 10).
    EXPECT_EQ(page.pixel(255, 250), black) << "beside the screen";
}

TEST(MeltedSurroundings, goWithTheWhiteWithinLettersToo)
{
    QImage name(600, 400, QImage::Format_RGB32);
    name.fill(Qt::white);
    QPainter painter(&name);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(QColor(0xFFA818), 24));
    painter.drawEllipse(60, 100, 130, 180); // an O
    painter.setPen(QPen(QColor(0xFFA818), 2));
    // Its line is just 2 pixels wide and soft on both sides, so all of it lies near white that is
    // cleared.
    painter.drawEllipse(60, 320, 16, 16);
    painter.fillRect(260, 60, 280, 280, QColor(0xA8B820));
    for (int letter = 0; letter < 16; ++letter) // on a badge
        painter.fillRect(280 + letter % 4 * 64, 80 + letter / 4 * 64, 48, 48, Qt::white);
    painter.end();
    Deck deck = ::deck().slide().picture(name).at(100, 100, 600, 400);

    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundDark1), S_OK);

    const QImage page = drawing::paintSlide(deck.on(1), deck.on(1).size().toSize());
    // The middle of the O, at (125, 190) of the image, which the rim can't reach.
    EXPECT_EQ(page.pixel(225, 290), page.pixel(50, 300));
    // Pixel (368, 168) lies in the second square of the second row and stays white.
    EXPECT_EQ(page.pixel(468, 268), 0xFFFFFFFF);
    // This is the left end of the small ring, at (60, 328). Its red has to stay strong after the
    // white on both sides has gone.
    EXPECT_GT(qRed(page.pixel(160, 428)), 200) << "a thin letter keeps its ink";
}
