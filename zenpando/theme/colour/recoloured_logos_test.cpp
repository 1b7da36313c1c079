/*
 * Checks that logos stay readable when their slide takes a theme on a light or a dark page, and
 * that they come back unharmed. Each test paints a logo, recolours the slide and then looks at the
 * three possible remedies: paper, which shows as a fill of the picture's own shape, other colours,
 * which show in its blip or its pixels, and a changed frame. Logos of 400 by 120 pixels are shown
 * at 200 by 60 points, so two pixels make a point.
 */
#include "zenpando/theme/colour/object_papers.h"
#include "zenpando/theme/colour/recolouring_test.h"

TEST_P(Recolouring, aLogoGetsPaperWhereItsNameWouldBeLostBesideItsSeal)
{
    QImage logo(400, 120, QImage::Format_ARGB32);
    logo.fill(Qt::transparent);
    QPainter painter(&logo);
    painter.fillRect(10, 10, 100, 100, Qt::white);
    painter.fillRect(20, 20, 80, 80, QColor(0x8C1515));
    painter.fillRect(40, 40, 40, 40, Qt::white);
    for (int letter = 0; letter < 4; ++letter)
        painter.fillRect(140 + 60 * letter, 30, 24, 60, QColor(0x700A12));
    painter.end();
    const Shape& picture = deck.picture(logo).at(700, 20, 200, 60).lastShape();

    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);

    EXPECT_EQ(bool(picture.fill()), GetParam() == BackgroundDark1);
    if (GetParam() == BackgroundDark1) {
        // The last letter ends at pixel 344, which is 172 points into the picture and 872 on the
        // slide, just where this rectangle ends.
        EXPECT_TRUE(picture.frame().contains(QRectF(710, 30, 162, 40))) << "a margin around seal and name";
        EXPECT_TRUE(QRectF(0, 0, 960, 540).contains(picture.frame()));
        ASSERT_EQ(recolour(slide, sea, BackgroundLight1), S_OK);
    }
    // Holds on both ways here: a light page never needed paper, and after a dark one the second
    // change has to take away the paper together with the crop and the new frame.
    EXPECT_FALSE(picture.fill());
    EXPECT_EQ(picture.frame().toRect(), QRect(700, 20, 200, 60));
    EXPECT_NEAR(picture.drawing().picture().sourceRectangle().right, 0, 1e-3);
}

TEST_P(Recolouring, aLogoInOneInkIsReadInItsOwnHueWithoutPaper)
{
    struct Logo {
        const Shape* shape;
        Fill picture;
        QPoint place;
        QRgb ink;
    };
    std::vector<Logo> logos;
    for (const QRgb ink : {0xFF8C1515, 0xFF202020})
        for (const QColor ground : {Qt::white, Qt::transparent}) {
            QImage logo(400, 120, QImage::Format_ARGB32);
            logo.fill(ground);
            QPainter painter(&logo);
            painter.fillRect(20, 20, 80, 80, QColor(ink));
            painter.fillRect(40, 40, 40, 40, Qt::white);
            for (int letter = 0; letter < 4; ++letter)
                painter.fillRect(140 + 60 * letter, 30, 24, 60, QColor(ink));
            painter.end();
            // The number of logos made so far gives the place, so the four stand at 20, 140, 260
            // and 380 points from the top.
            const QPoint place(740, 20 + 120 * int(logos.size()));
            const Shape& shown = deck.picture(logo).at(place.x(), place.y(), 200, 60).lastShape();
            logos.push_back({&shown, shown.drawing().picture(), place, ink});
        }
    // The same image as the first logo, but in a place that the second slide does not repeat,
    // which is why it has to keep its blip.
    const Shape& once =
        deck.picture(logos[0].picture.blip().blipAtom()->image().toImage()).at(20, 20, 200, 60).lastShape();
    deck.slide();
    for (const Logo& logo : logos)
        deck.picture(logo.picture.blip().blipAtom()->image().toImage()).at(logo.place.x(), logo.place.y(), 200, 60);

    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);

    const QImage page = drawing::paintSlide(slide, slide.size().toSize());
    for (const Logo& logo : logos) {
        // 76 points are pixel 152, inside the first letter at 140 to 164. It is compared with the
        // page 20 points left of the logo, as a white ground of the image would not count there.
        const QRgb letter = page.pixel(logo.place + QPoint(76, 30));
        EXPECT_GE(drawing::contrast(letter, page.pixel(logo.place + QPoint(-20, 30))), drawing::readableContrast);
        EXPECT_EQ(qRed(letter) > qBlue(letter) + 40, logo.ink == 0xFF8C1515);
        EXPECT_FALSE(logo.shape->fill());
    }
    EXPECT_EQ(once.drawing().picture().blip(), logos[0].picture.blip()) << "it may be a portrait";
    // The pictures must equal those noted before the first change, so recolouring may leave
    // nothing behind that adds up over several themes.
    ASSERT_EQ(recolour(slide, wine, BackgroundLight1), S_OK);
    for (const Logo& logo : logos)
        EXPECT_EQ(logo.shape->drawing().picture(), logo.picture);
}

TEST(RecolouredLogos, blackLettersTurnWhiteOnAStrongRed)
{
    constexpr QRgb yellow = 0xFFFEBD0A, red = 0xFFCB3C3A, paleRed = 0xFFF4B0AE;
    QImage logo(400, 120, QImage::Format_ARGB32);
    logo.fill(Qt::transparent);
    QPainter painter(&logo);
    for (int letter = 0; letter < 6; ++letter)
        painter.fillRect(20 + 60 * letter, 30, 24, 60, Qt::black);
    painter.end();
    for (const QRgb ground : {red, paleRed}) {
        Deck made = ::deck().slide().picture(logo).at(700, 20, 200, 60).slide().picture(logo).at(700, 20, 200, 60);
        _Slide& cover = made.on(1);
        const auto paint = [&](QRgb color) {
            cover.setFollowMasterBackground(false);
            cover.background().item(1)->setFill(Fill::solid(drawing::Color::fromRgb(color)));
        };
        paint(yellow);
        // Has to be made while the ground is still yellow, since keepLogosVisible compares the new
        // ground with the contrasts noted here.
        const DrawingContrasts before(cover);
        paint(ground);

        before.keepLogosVisible(cover);

        const QImage seen = drawing::paintSlide(cover, cover.size().toSize());
        // 716 across and 50 down is pixel 32, 60 of the logo, inside its first letter. Bright
        // means that it turned white, as wanted on the strong red; on the pale one it has to stay
        // black.
        EXPECT_EQ(qGray(seen.pixel(716, 50)) > 200, ground == red);
    }
}

TEST_P(Recolouring, theSignInTheSquareOfALogoIsSeenOnAnyPage)
{
    const struct {
        QRgb square, name;
    } cases[] = {{0x00558C, 0x00558C}, {0x007A87, 0x00505C}};
    for (const auto& one : cases) {
        QImage logo(400, 120, QImage::Format_ARGB32);
        logo.fill(Qt::transparent);
        QPainter painter(&logo);
        painter.fillRect(10, 10, 100, 100, QColor(one.square));
        painter.fillRect(40, 40, 40, 40, Qt::white);
        for (int letter = 0; letter < 4; ++letter)
            painter.fillRect(140 + 60 * letter, 30, 24, 60, QColor(one.name));
        painter.end();
        Deck made = ::deck().slide().picture(logo).at(700, 20, 200, 60).slide().picture(logo).at(700, 20, 200, 60);

        ASSERT_EQ(recolour(made.on(1), sea, GetParam()), S_OK);

        const QImage page = made.painted(1);
        const double scale = page.width() / made.on(1).size().width();
        // Takes points from the logo's corner and turns them into pixels of the painted page,
        // whatever its size. So 30, 30 lies in the white sign, 12, 30 in the square around it, 76,
        // 30 in the first letter and 90, 30 in the gap after it.
        const auto at = [&](double x, double y) { return page.pixel(int((700 + x) * scale), int((20 + y) * scale)); };
        EXPECT_GE(drawing::contrast(at(30, 30), at(12, 30)), drawing::visibleContrast) << "its sign";
        EXPECT_GE(drawing::contrast(at(76, 30), at(90, 30)), drawing::visibleContrast) << "its name";
        EXPECT_FALSE(made.shape(1, 1).fill()) << "it needs no paper";
        // The square may become lighter or darker, but its hue has to stay within 4 degrees.
        EXPECT_LT(std::abs(QColor(at(12, 30)).hue() - QColor(one.square).hue()), 4);
    }
}

TEST_P(Recolouring, aLogoThatIsSeenGetsNoPaperAcrossTheWordsBelowIt)
{
    QImage logo(200, 200, QImage::Format_ARGB32);
    logo.fill(Qt::transparent);
    QPainter painter(&logo);
    painter.fillRect(10, 10, 180, 180, QColor(0xC8C8C8));
    painter.fillRect(20, 20, 160, 160, QColor(0x504E63));
    painter.fillRect(70, 50, 60, 100, Qt::white);
    painter.end();
    for (const double top : {200, 100}) {
        Deck made = ::deck();
        for (int number = 0; number < 2; ++number)
            made.slide().picture(logo).at(800, 10, 110, 110).textBox("Input to solver").at(700, float(top), 200, 40);
        ASSERT_EQ(recolour(made.on(1), sea, BackgroundDark1), S_OK);
        ASSERT_EQ(recolour(made.on(1), sea, GetParam()), S_OK);
        // The logo reaches from 10 to 120 points. Words at 200 leave room, and coming from the
        // dark to a light page it gets its paper; a box at 100 overlaps its last 20 points, and
        // then it goes without.
        EXPECT_EQ(bool(made.shape(1, 1).fill()), top == 200 && GetParam() == BackgroundLight1) << top;
    }
}

TEST_P(Recolouring, aLogoThatMeltedIntoThePageStandsOnASmallSheetInTheDark)
{
    QImage logo(600, 100, QImage::Format_RGB32);
    logo.fill(Qt::white);
    QPainter painter(&logo);
    painter.fillRect(140, 30, 60, 40, QColor(0x2060C0));
    painter.end();
    // The remainders make neighbouring pixels differ a little, so that this part is no flat area
    // like the blue block.
    for (int y = 10; y < 90; ++y) // a photo at the edge, with nothing on the right
        for (int x = 0; x < 120; ++x)
            logo.setPixel(x, y, qRgb(90 + x / 8 + x * y % 7, 60 + y / 4 + (x + y * y) % 9, 40));
    const QRectF place(600, 20, 300, 50);
    const Shape& shown = deck.picture(logo).at(600, 20, 300, 50).lastShape();
    deck.slide().picture(logo).at(600, 20, 300, 50);

    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);
    const bool isDark = GetParam() == BackgroundDark1;
    EXPECT_EQ(shown.frame() != place, isDark);
    if (isDark) {
        EXPECT_LT(shown.frame().left(), 598);
        // The blue block ends at pixel 200, 100 points into the picture and 700 on the slide, so
        // the sheet stops soon after it instead of at 900. On the left the photo touches the edge,
        // and the sheet has to reach out beyond the old 600.
        EXPECT_NEAR(shown.frame().right(), 704, 4);
    }
    ASSERT_EQ(recolour(slide, wine, BackgroundLight1), S_OK);
    EXPECT_NEAR(shown.frame().left(), place.left(), 0.1);
    EXPECT_NEAR(shown.frame().width(), place.width(), 0.1);
}

TEST_P(Recolouring, aPaleLogoKeepsItsColourWhereItWasAsPaleBefore)
{
    QImage logo(200, 200, QImage::Format_ARGB32);
    logo.fill(Qt::transparent);
    // The painter is a temporary that ends with this statement, so nothing holds the image when it
    // goes into the deck.
    QPainter(&logo).fillRect(40, 40, 80, 80, QColor(0xFFC000));
    const Shape& picture = deck.picture(logo).at(800, 20, 60, 60).lastShape();

    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);

    EXPECT_TRUE(picture.drawing().picture().blip().effects().isEmpty());
}

TEST_P(Recolouring, aBlueNameTurnsWhereItWouldBeDimAndALargeDrawingGetsACard)
{
    QImage name(400, 100, QImage::Format_ARGB32);
    name.fill(Qt::transparent);
    QPainter painter(&name);
    for (int letter = 0; letter < 6; ++letter)
        painter.fillRect(20 + 60 * letter, 20, 24, 60, QColor(0x0B5AA8));
    painter.end();
    const Shape& small = deck.picture(name).at(740, 20, 200, 50).lastShape();
    const Shape& large = deck.picture(name).at(40, 200, 880, 220).lastShape();
    const Fill original = small.drawing().picture();

    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);

    // Both shapes show the same image, so its size on the slide decides: the small one gets other
    // colours on the dark page and no paper, the large one keeps its blip and gets a card.
    EXPECT_EQ(small.drawing().picture() == original, GetParam() != BackgroundDark1);
    EXPECT_EQ(large.drawing().picture().blip(), original.blip());
    EXPECT_FALSE(small.fill());
    EXPECT_EQ(bool(large.fill()), GetParam() == BackgroundDark1);
}

TEST_P(Recolouring, softLogosAndPhotosInAFormStayAsTheyAre)
{
    const bool isDark = GetParam() == BackgroundDark1;
    QImage logo(200, 200, QImage::Format_ARGB32); // as light or dark as the text on the page, with soft edges
    for (int y = 0; y < 200; ++y)
        for (int x = 0; x < 200; ++x)
            logo.setPixelColor(x, y, QColor(isDark ? 255 : 0, isDark ? 255 : 0, isDark ? 255 : 0, x < 100 ? 2 * x : 0));
    const Shape& drawn = deck.picture(logo).at(100, 100, 200, 200).lastShape();
    // A photo in the colour of the page would sink into it, yet it has to be left alone, even when
    // its form is an ellipse.
    const Shape& photo = deck.picture(plainImage(isDark ? Qt::black : Qt::white)).at(500, 100, 200, 200).lastShape();
    deck.tool().change([&] {
        deck.presentation().journal().setAttribute(photo.node().child("p:spPr").child("a:prstGeom"), "prst", "ellipse");
        return S_OK;
    });

    ASSERT_EQ(recolour(slide, sea, GetParam()), S_OK);

    for (const Shape* shape : {&drawn, &photo}) {
        EXPECT_FALSE(shape->fill());
        EXPECT_TRUE(shape->drawing().picture().blip().effects().isEmpty());
    }
}
