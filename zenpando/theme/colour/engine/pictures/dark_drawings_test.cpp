/*
 * Paints small plots, plans, tables, photos and codes, lays them on slides and checks what becomes
 * of them once the deck gets a dark ground. Tests usually build a deck, recolour its slide, and
 * then either compare the blip with the former one or paint the slide and read single pixels. The
 * places they read are fixed: a picture of 600 by 400 pixels shown at (100, 100) in that size has
 * its pixel (x, y) at (100 + x, 100 + y) of the slide. Whoever moves a shape in a helper has to
 * move the places that read it too.
 */
#include "zenpando/theme/colour/colours_test.h"
#include "zenpando/theme/colour/engine/pictures/dark_drawings.h"

#include <QPainter>

using namespace theme_color;

namespace
{

QImage white(int width, int height)
{
    // A new QImage holds whatever was in memory, so it has to be filled before anything is painted
    // on it.
    QImage image(width, height, QImage::Format_RGB32);
    image.fill(Qt::white);
    return image;
}

void writeLetters(QPainter& painter, int x, int y)
{
    // The widths go 3, 6, 9 and start again, so the bars differ as letters do. The last one begins
    // at x + 220 and is 9 wide: a line of them takes 229 pixels.
    for (int letter = 0; letter < 12; ++letter)
        painter.fillRect(x + 20 * letter, y, 3 + letter % 3 * 3, 14, Qt::black);
}

QImage plot()
{
    // The upper right stays empty, and other tests count on it: they add buttons, words and lines
    // there, or read (590, 10) as bare paper. The axis covers x 50 and 51, the bar x 100 to 199
    // and y 150 to 349.
    QImage image = white(600, 400);
    QPainter painter(&image);
    writeLetters(painter, 60, 370);
    painter.fillRect(50, 50, 2, 300, Qt::black);
    painter.fillRect(100, 150, 100, 200, QColor(0xFF8000));
    return image;
}

QImage stackedBars()
{
    // The two colours touch at y 200 without a line between them, so only their difference in
    // colour keeps them apart. The colours need no alpha, as QColor takes such a number as opaque.
    QImage image = white(600, 400);
    QPainter painter(&image);
    writeLetters(painter, 60, 370);
    painter.fillRect(100, 50, 300, 150, QColor(0x004586));
    painter.fillRect(100, 200, 300, 148, QColor(0xF58200));
    painter.fillRect(50, 348, 500, 3, Qt::black);
    return image;
}

QImage curveOnFaintPink()
{
    // The weakest channel of this pink is 0xF1, or 241: darker than white, yet so faint that it
    // passes for paper.
    QImage image = white(600, 400);
    QPainter painter(&image);
    painter.fillRect(50, 20, 530, 330, QColor(0xFFF3F1));
    writeLetters(painter, 60, 370);
    painter.fillRect(50, 180, 530, 3, Qt::black);
    return image;
}

QImage planOfPaleRooms()
{
    // Neighbours share a wall, as each room begins where the last one ended: at 20, 160, 300 and
    // 440. The tints differ little in lightness, so it is their hues and the dark walls that tell
    // the rooms apart.
    QImage image = white(600, 400);
    QPainter painter(&image);
    painter.setPen(QPen(QColor(0x333333), 4));
    int left = 20;
    for (const QRgb color : {0xFFFBE3CD, 0xFFD5E6EC, 0xFFE7F0D8, 0xFFEEEEEE}) {
        painter.setBrush(QColor(color));
        painter.drawRect(left, 40, 140, 300);
        left += 140;
    }
    writeLetters(painter, 40, 100);
    return image;
}

QImage tableOnGreyInBlackDots()
{
    // The brush leaves the white between its dots, so each pixel is black or white and the grey
    // exists only for the eye. The three boxes are painted over the dots and have none.
    QImage image = white(600, 400);
    QPainter painter(&image);
    painter.fillRect(10, 10, 580, 380, QBrush(Qt::black, Qt::Dense6Pattern));
    for (const int y : {40, 160, 280}) {
        painter.fillRect(40, y, 260, 60, Qt::white);
        writeLetters(painter, 50, y + 20);
    }
    return image;
}

QImage sheetWithHeads()
{
    // The strips are painted before the rows of letters, which would otherwise be covered. The
    // first row, at 8, falls into the grey head and the second, at 38, into the yellow one.
    QImage image = white(600, 400);
    QPainter painter(&image);
    painter.fillRect(0, 0, 600, 30, QColor(0xE8E8E8));
    painter.fillRect(0, 0, 30, 400, QColor(0xF2F2F2));
    painter.fillRect(30, 30, 570, 30, QColor(0xFFF2B3));
    for (int row = 8; row < 400; row += 30)
        writeLetters(painter, 40, row);
    return image;
}

QImage photoOfAThing()
{
    QImage image = white(600, 400);
    // The remainders make red and green jump a little both across and down, by at most 7 and 9
    // from one pixel to the next. That is texture without hard edges; a plain gradient would
    // change in one direction only.
    for (int y = 100; y < 300; ++y)
        for (int x = 150; x < 450; ++x)
            image.setPixel(x, y, qRgb(90 + x / 8 + (x * y) % 7, 60 + y / 4 + (x + y * y) % 9, 120));
    QPainter painter(&image);
    writeLetters(painter, 60, 370);
    return image;
}

QImage formWithPortrait()
{
    QImage image = white(600, 800);
    QPainter painter(&image);
    painter.setPen(QPen(Qt::red, 2));
    painter.drawRect(1, 1, 598, 798);
    for (int row = 20; row < 780; row += 40)
        writeLetters(painter, 60, row);
    constexpr int detail = 5; // pixels; it is nearly all edges
    for (int y = 0; y < 65; ++y)
        for (int x = 0; x < 50; ++x) {
            // Tiles of 5 pixels take one of four levels, 30 apart, with a soft rise inside each.
            // In the top row x 4 gives 20 and x 5 gives 30, but x 19 gives 110 and x 20 gives 0, a
            // hard edge. The light never exceeds 126, so there is no white in the portrait.
            const int light = 30 * ((x / detail + 2 * (y / detail)) % 4) + 5 * (x % detail) + 4 * (y % detail);
            painter.fillRect(500 + x, 30 + y, 1, 1, QColor(light + x, light, light + y));
        }
    return image;
}

QImage printedPage()
{
    // Higher than wide, with 26 rows of two columns, which makes 624 letters. None of its parts is
    // higher than 14 pixels, and the red line at 100 runs between two rows without touching them.
    QImage image = white(560, 800);
    QPainter painter(&image);
    for (int row = 20; row < 780; row += 30) {
        writeLetters(painter, 30, row);
        writeLetters(painter, 300, row);
    }
    painter.fillRect(20, 100, 520, 2, QColor(0xA02030));
    return image;
}

QImage codeForCameras()
{
    constexpr int squares = 25, side = 12, margin = 4 * side;
    QImage image = white(squares * side + 2 * margin, squares * side + 2 * margin);
    QPainter painter(&image);
    // The squares look random but are the same in each run, since the sequence starts at 1. A
    // place counts along the rows: 30 is column 5 of row 1. The product stays below 5 million and
    // fits an int.
    for (int place = 0, bits = 1; place < squares * squares; ++place, bits = bits * 75 % 65537)
        if (bits % 2 == 0)
            painter.fillRect(margin + place % squares * side, margin + place / squares * side, side, side, Qt::black);
    return image;
}

void paintCornersOfCode(QPainter& painter, const QPoint& place, int module)
{
    // Each corner is three squares, one over the other: 7 modules black, 5 white, 3 black, so the
    // order of the rings matters. The last corner begins at 18 and ends at 25 modules; the fourth,
    // at the lower right, is left out.
    for (const QPoint corner : {QPoint(0, 0), QPoint(18, 0), QPoint(0, 18)})
        for (const int ring : {0, 1, 2})
            painter.fillRect(QRect(place + module * corner, QSize(7, 7) * module)
                                 .adjusted(ring * module, ring * module, -ring * module, -ring * module),
                             ring == 1 ? Qt::white : Qt::black);
}

QImage screenWithSmallCode()
{
    QImage image = white(600, 400);
    QPainter painter(&image);
    // With 4 pixels to a module the code takes 100 of the 600 pixels of the width, and the middle
    // square of a corner is 12 wide.
    paintCornersOfCode(painter, {200, 100}, 4);
    writeLetters(painter, 60, 370);
    return image;
}

drawing::PictureAtomPtr shownBy(const Shape& picture)
{
    // Comparing this before and after shows whether the picture was replaced, even where a painted
    // pixel would look the same.
    return picture.drawing().picture().blip().blipAtom();
}

} // namespace

TEST(DarkDrawings, aPlotTurnsDarkWithItsPageAndComesBackAsItWas)
{
    Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    const Shape& picture = deck.picture(plot()).at(100, 100, 600, 400).lastShape();
    const drawing::PictureAtomPtr original = shownBy(picture);
    // Paints the slide anew at each call, so it shows the state after the latest recolouring.
    // Places count from the corner of the picture; a negative x lies on the page to its left.
    const auto at = [&](const QPoint& place) {
        return drawing::paintSlide(slide, slide.size().toSize()).pixel(QPoint(100, 100) + place);
    };

    ASSERT_EQ(recolour(slide, sea, BackgroundDark1), S_OK);
    const drawing::PictureAtomPtr dark = shownBy(picture);
    const QRgb page = at({-20, 200});
    // Equal, not just similar: a white that became nearly the colour of the page would show as a
    // box.
    EXPECT_EQ(at({590, 10}), page);
    EXPECT_GT(drawing::contrast(at({50, 200}), page), 12) << "black lines";
    EXPECT_EQ(at({150, 250}), 0xFFFF8000);

    // Going over another dark theme and back has to end at the same picture, so changes mustn't
    // pile up from one turn to the next.
    ASSERT_EQ(recolour(slide, wine, BackgroundDark1), S_OK);
    ASSERT_EQ(recolour(slide, sea, BackgroundDark1), S_OK);
    EXPECT_EQ(shownBy(picture), dark);
    // The former drawing has to survive saving as well, as the copy is read anew and only then
    // gets its light ground. The open deck is brought back separately, from another theme.
    Deck saved = deck.reopened();
    ASSERT_EQ(recolour(saved.on(1), sea, BackgroundLight1), S_OK);
    EXPECT_EQ(shownBy(saved.shape(1, 1)), original);
    ASSERT_EQ(recolour(slide, wine, BackgroundLight1), S_OK);
    EXPECT_EQ(shownBy(picture), original);
}

TEST(DarkDrawings, aPlotWithALineAroundItKeepsItsYellowOnTheDark)
{
    constexpr QPoint dot(450, 150);
    QImage points = plot();
    // The dot covers 440 to 459 across and 140 to 159 down, in the empty part of the plot. The
    // painter is a temporary and is finished before the image goes into the deck.
    QPainter(&points).fillRect(QRect(dot - QPoint(10, 10), QSize(20, 20)), Qt::yellow);
    Deck deck = ::deck().slide().picture(points).at(100, 100, 600, 400);
    drawing::Outline line;
    line.setFill(drawing::Fill::solid(rgb(0)));
    // Widths are in EMU, 12700 to a point, so this line is 2 points wide.
    line.setWidth(2 * 12700);
    deck.lastShape().setLine(line);

    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundDark1), S_OK);

    const QRgb now = drawing::paintSlide(deck.on(1), deck.on(1).size().toSize()).pixel(QPoint(100, 100) + dot);
    EXPECT_GT(qGreen(now), 200);
}

TEST(DarkDrawings, wordsInDarkBlueAreReadAsWellAsOnWhite)
{
    constexpr QRgb ink = 0xFF1A3FA0;
    QImage form = plot();
    for (int letter = 0; letter < 12; ++letter)
        QPainter(&form).fillRect(420 + 12 * letter, 60, 5, 14, QColor(ink));
    Deck deck = ::deck().slide().picture(form).at(100, 100, 600, 400);

    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundDark1), S_OK);

    const QImage page = drawing::paintSlide(deck.on(1), deck.on(1).size().toSize());
    // This is (422, 67) of the picture, within the first letter, which covers 420 to 424. The page
    // is read at x 50, left of the picture.
    const QRgb word = page.pixel(522, 167);
    EXPECT_GT(drawing::contrast(word, page.pixel(50, 300)), 0.85 * drawing::contrast(ink, 0xFFFFFFFF));
    // White letters would pass the check of contrast, so the hue is checked too: blue leads red by
    // 134 in the ink and must still lead by more than 40.
    EXPECT_GT(qBlue(word), qRed(word) + 40);
}

TEST(DarkDrawings, thinLettersStandOutMoreThanOnWhite)
{
    constexpr QRgb softInk = 0xFF808080; // of strokes that cover half of their pixels
    QImage image = white(600, 400);
    QPainter painter(&image);
    writeLetters(painter, 60, 370);
    for (int letter = 0; letter < 12; ++letter)
        painter.fillRect(60 + 12 * letter, 60, 2, 14, QColor(softInk));
    painter.end();
    Deck deck = ::deck().slide().picture(image).at(100, 100, 600, 400);

    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundDark1), S_OK);

    const QImage page = drawing::paintSlide(deck.on(1), deck.on(1).size().toSize());
    // The place is the second of the two columns of the first stroke. Grey ink that merely kept
    // its contrast would fail here.
    EXPECT_GT(drawing::contrast(page.pixel(161, 167), page.pixel(50, 300)),
              1.5 * drawing::contrast(softInk, 0xFFFFFFFF));
}

TEST(DarkDrawings, aThinRedLineIsSeenAsClearlyAsOnWhite)
{
    constexpr QPoint onLine(250, 175);
    QImage image = plot();
    // Shown at half its size, this line of one pixel covers only half a pixel of the slide and
    // blends with its ground. Its row 150 comes to 100 + 75 = 175, where onLine reads it.
    QPainter(&image).fillRect(250, 150, 300, 1, Qt::red);
    Deck deck = ::deck().slide().picture(image).at(100, 100, 300, 200); // half as large
    const auto contrastOfLine = [&] {
        const QImage page = drawing::paintSlide(deck.on(1), deck.on(1).size().toSize());
        return drawing::contrast(page.pixel(onLine), page.pixel(onLine + QPoint(0, 20)));
    };
    // Has to be measured before recolouring, as the lambda paints the slide as it is at that
    // moment.
    const float onWhite = contrastOfLine();

    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundDark1), S_OK);

    EXPECT_GE(contrastOfLine(), onWhite);
}

TEST(DarkDrawings, aStripOfTheScreenBesideAPlotIsNoWhiteBar)
{
    for (const bool isFramed : {false, true}) {
        QImage image = plot();
        QPainter painter(&image);
        // A dark strip at one side is a leftover of the screen and has to vanish into the page.
        // With the same strip at the left it is a frame, and has to stay visible.
        painter.fillRect(596, 0, 4, 400, QColor(0x1E1E28));
        if (isFramed)
            painter.fillRect(0, 0, 4, 400, QColor(0x1E1E28));
        painter.end();
        Deck deck = ::deck().slide().picture(image).at(100, 100, 600, 400);

        ASSERT_EQ(recolour(deck.on(1), sea, BackgroundDark1), S_OK);

        const QImage page = drawing::paintSlide(deck.on(1), deck.on(1).size().toSize());
        EXPECT_EQ(page.pixel(698, 300) == page.pixel(50, 300), !isFramed);
    }
}

TEST(DarkDrawings, aPlotStaysOnWhiteWhereItsRedLineCouldntBeRed)
{
    // The colour named wine here hides the theme of that name which other tests use.
    constexpr QRgb wine = 0xFF8A3E70, night = 0xFF0F172A;
    constexpr QSize usual(600, 400), large(2700, 1800); // with more pixels than can be seen
    for (const auto& [size, ground, turns] :
         {std::tuple(usual, wine, false), {usual, night, true}, {large, wine, false}}) {
        QImage image = plot().scaled(size);
        // The line stays one pixel thin in the large picture too, where 4.5 pixels fall on one of
        // the slide. It must still be noticed there, or the plot would turn and lose its red.
        QPainter(&image).fillRect(size.width() / 2, size.height() / 3 + 3, size.width() / 2 - 50, 1, Qt::red);
        Deck deck = ::deck().slide().picture(image).at(100, 100, 600, 400);
        // Called directly, not through a theme, so that the ground is exactly the given colour.
        EXPECT_EQ(turnDrawingDark(deck.lastShape(), ground), turns) << size.width();
    }
}

TEST(DarkDrawings, whiteLettersOnAButtonStayWhiteButNotTheFieldsBetweenLines)
{
    QImage form = plot();
    QPainter painter(&form);
    // Three kinds of enclosed places: white letters on a button, a darker rivet on a second
    // button, and white fields inside thin grey lines. Only the letters may stay white; the fields
    // are paper and take the colour of the page.
    painter.fillRect(420, 60, 120, 60, QColor(0xDA5B4A));
    for (int letter = 0; letter < 3; ++letter)
        painter.fillRect(450 + 20 * letter, 80, 10, 16, Qt::white);
    painter.fillRect(420, 130, 120, 50, QColor(0xDA5B4A));
    painter.fillRect(470, 145, 16, 16, QColor(0xA04038));
    painter.setPen(QPen(QColor(0x777777), 2));
    painter.drawRect(440, 200, 30, 30);
    painter.drawRect(440, 230, 30, 30);
    painter.end();
    Deck deck = ::deck().slide().picture(form).at(100, 100, 600, 400);

    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundDark1), S_OK);

    const QImage page = drawing::paintSlide(deck.on(1), deck.on(1).size().toSize());
    // The places are (455, 88), in the first letter, then (477, 152) in the rivet against (430,
    // 152) beside it, and (455, 215) inside the upper field.
    EXPECT_EQ(page.pixel(555, 188), 0xFFFFFFFF);
    EXPECT_GT(drawing::contrast(page.pixel(577, 252), page.pixel(530, 252)), 1.3) << "a dark rivet is no letter";
    EXPECT_EQ(page.pixel(555, 315), page.pixel(50, 300));
}

TEST(DarkDrawings, aPlotOnTintedPaperTurnsDarkAsOnWhite)
{
    Deck deck = ::deck().slide().picture(plot()).at(100, 100, 600, 400);
    _Slide& slide = deck.on(1);
    // The tint has to be there before recolouring, so that the white of the plot differs from the
    // page from the start.
    slide.master()->background().item(1)->setFill(drawing::Fill::solid(rgb(0xFFF0D8A8)));

    ASSERT_EQ(recolour(slide, sea, BackgroundDark1), S_OK);

    const QImage page = drawing::paintSlide(slide, slide.size().toSize());
    EXPECT_EQ(page.pixel(690, 110), page.pixel(50, 300));
    // Without this, the equality above would also hold if plot and page had both stayed light.
    EXPECT_LT(qGray(page.pixel(690, 110)), 100);
}

TEST(DarkDrawings, aDrawingInColoursTurnsDarkAsLongAsItsPartsAreToldApart)
{
    for (const QImage& image : {stackedBars(), planOfPaleRooms(), curveOnFaintPink()}) {
        Deck deck = ::deck().slide().picture(image).at(100, 100, 600, 400);

        ASSERT_EQ(recolour(deck.on(1), sea, BackgroundDark1), S_OK);

        const QImage page = drawing::paintSlide(deck.on(1), deck.on(1).size().toSize());
        // This is (5, 5) of the picture, which lies outside the drawn parts of all three and is
        // bare paper.
        EXPECT_EQ(page.pixel(105, 105), page.pixel(50, 300));
    }
}

// Cut out of its white like a figure, it would lose its lines and keep white loops.
TEST(DarkDrawings, aNarrowChartOfThinLinesIsNoLogo)
{
    QImage chart = white(300, 600);
    QPainter painter(&chart);
    painter.setPen(QPen(QColor(0x0060C0), 2));
    for (const int top : {40, 240, 440}) {
        painter.drawRect(60, top, 180, 60);
        // Letters are outlines here, 3, 5 or 7 wide, so each encloses a small white loop. The last
        // ends near 220, inside the box that ends at 240.
        for (int letter = 0; letter < 12; ++letter)
            painter.drawRect(70 + 13 * letter, top + 20, 3 + letter % 3 * 2, 14);
    }
    painter.end();
    Deck deck = ::deck().slide();
    // The pixels are the same in both cases and only the shown size differs: 140 by 280 is a
    // drawing, 60 by 120 is not.
    for (const auto& [height, isDrawing] : {std::pair(280, true), {120, false}})
        EXPECT_EQ(theme_color::isDrawnOnWhite(deck.picture(chart).at(600, 100, height / 2.F, float(height)).lastShape(),
                                              chart),
                  isDrawing);
}

TEST(DarkDrawings, aBlackSectionWithoutWordsTurnsLight)
{
    QImage section = white(600, 300);
    QPainter painter(&section);
    // No bars stand for letters in this one, so a drawing has to be recognised without them. The
    // place read below is (300, 183), inside this grey strip.
    painter.fillRect(0, 180, 600, 6, QColor(0x3A3A3A));
    painter.fillRect(200, 100, 120, 4, Qt::black);
    painter.end();
    Deck deck = ::deck().slide().picture(section).at(100, 100, 600, 300);

    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundDark1), S_OK);

    const QImage page = drawing::paintSlide(deck.on(1), deck.on(1).size().toSize());
    EXPECT_EQ(page.pixel(150, 120), page.pixel(50, 120));
    EXPECT_GT(drawing::contrast(page.pixel(400, 283), page.pixel(50, 120)), drawing::readableContrast);
}

TEST(DarkDrawings, aPlotGoesOnHidingWhatLiesBelowIt)
{
    for (const double top : {120, 20}) { // below its empty part, and above it
        Deck deck = ::deck().slide();
        // Added before the picture, so it lies below it. At 120 it is behind the empty part of the
        // plot and would show through once the white is clear, so the plot keeps its picture. At
        // 20 it ends at 60, above the picture, and the plot may turn.
        addBlackText(deck, {450, top, 250, 40}, "An older heading");
        const Shape& picture = deck.picture(plot()).at(100, 100, 600, 400).lastShape();
        const drawing::PictureAtomPtr original = shownBy(picture);

        ASSERT_EQ(recolour(deck.on(1), sea, BackgroundDark1), S_OK);

        EXPECT_EQ(shownBy(picture) == original, top > 100);
    }
}

TEST(DarkDrawings, aLogoKeepsItsWhiteLetters)
{
    for (const QColor& letters : {QColor(Qt::white), QColor(0x1C3D52)}) {
        QImage logo(400, 120, QImage::Format_ARGB32);
        // The ground is clear, so white letters can't be seen on a white page, and dark ones would
        // be lost on a dark page.
        logo.fill(Qt::transparent);
        QPainter painter(&logo);
        painter.fillRect(20, 20, 80, 80, QColor(0x8C1515));
        painter.fillRect(40, 40, 40, 40, Qt::white);
        for (int letter = 0; letter < 4; ++letter)
            painter.fillRect(140 + 60 * letter, 30, 24, 60, letters);
        painter.end();
        Deck deck = ::deck().slide().picture(logo).at(700, 20, 200, 60);
        // The same logo stands at the same place on a second slide; only the first slide is
        // recoloured and read.
        deck.slide().picture(logo).at(700, 20, 200, 60);

        ASSERT_EQ(recolour(deck.on(1), sea, BackgroundDark1), S_OK);

        const QImage page = drawing::paintSlide(deck.on(1), deck.on(1).size().toSize());
        // Shown at half its size: 76 and 30 from the corner is (152, 60) of the logo, in the first
        // letter. The white square is read at (60, 60).
        const QRgb letter = page.pixel(776, 50), ground = page.pixel(690, 50);
        EXPECT_GE(drawing::contrast(letter, ground), drawing::readableContrast);
        // White letters stay exactly white, while dark ones have to become readable without
        // turning pure white.
        EXPECT_EQ(letter == 0xFFFFFFFF, letters == Qt::white);
        EXPECT_EQ(page.pixel(730, 50), 0xFFFFFFFF) << "within the sign";
    }
}

TEST(DarkDrawings, photosScreensPagesAndCodesStayAsTheyAre)
{
    for (const QImage& image : {photoOfAThing(), formWithPortrait(), printedPage(), codeForCameras(),
                                screenWithSmallCode(), sheetWithHeads(), tableOnGreyInBlackDots()}) {
        Deck deck = ::deck().slide();
        const Shape& picture = deck.picture(image).at(100, 100, 500, 400).lastShape();
        const drawing::PictureAtomPtr original = shownBy(picture);

        ASSERT_EQ(recolour(deck.on(1), sea, BackgroundDark1), S_OK);

        // The size of 500 by 400 stretches some of these, so the blip is compared and no pixel is
        // read.
        EXPECT_EQ(shownBy(picture), original);
    }
}

TEST(DarkDrawings, aSmallCodeStaysBlackOnWhiteWithARimBesidePhotosToo)
{
    constexpr int module = 12, rim = 2 * module;
    QImage photo(100, 100, QImage::Format_RGB32);
    photo.fill(QColor(0x408040));
    const std::pair<Qt::GlobalColor, bool> cases[]{{Qt::white, false}, {Qt::white, true}, {Qt::transparent, false}};
    for (const auto& [ground, isBesidePhoto] : cases) {
        // The image is 25 modules and two rims of 24, or 348 pixels, and is shown at 116, a third
        // of that. A module is then 4 wide on the slide.
        QImage code(25 * module + 2 * rim, 25 * module + 2 * rim, QImage::Format_ARGB32);
        code.fill(ground);
        QPainter painter(&code);
        paintCornersOfCode(painter, {rim, rim}, module);
        painter.end();
        Deck deck = ::deck().slide().picture(code).at(400, 200, 116, 116);
        // Taken before the photo is added, since lastShape would give the photo afterwards.
        const Shape& picture = deck.lastShape();
        if (isBesidePhoto)
            deck.picture(photo).at(600, 200, 116, 116);

        ASSERT_EQ(recolour(deck.on(1), sea, BackgroundDark1), S_OK);

        const QImage page = drawing::paintSlide(deck.on(1), deck.on(1).size().toSize());
        // 18 from the corner is pixel 54, or 2.5 modules into the code: the black middle of its
        // first corner. The next place is in the rim, which has to be white even where the code
        // had a clear ground.
        EXPECT_EQ(page.pixel(418, 218), 0xFF000000);
        EXPECT_EQ(page.pixel(404, 258), 0xFFFFFFFF);
        // The shape has to reach further left than it did, which gives the code a wider rim.
        EXPECT_LT(picture.frame().left(), 400);
    }
}
