/*
 * Paints slides and reads single pixels, or asks for the colour shown, to check that a strip and
 * the picture at its end keep one colour when fills or themes change. Three helpers draw the
 * pictures: rings on a plain ground, the same with a clear top, and a noisy one that has to stay
 * as it is. The first four tests set new fills in changeLook(), inside a change of the deck's
 * tool. The last one changes themes on a master instead, several times in a row, where small
 * errors would add up.
 */
#include "zenpando/theme/colour/colours_test.h"

#include <QPainter>

namespace
{

constexpr QRgb red = 0xFFC8102E;

// A strip's upper end with rings on it.
QImage rings(int width, int height, QRgb ground = red)
{
    QImage picture(width, height, QImage::Format_RGB32);
    picture.fill(ground);
    QPainter painter(&picture);
    painter.setPen(QPen(Qt::white, 6));
    for (const int radius : {20, 40, 60})
        painter.drawEllipse(QPoint(width / 2, height / 2), radius, radius);
    return picture;
}

// Needs ARGB32, as RGB32 has no room for clear pixels. In Clear mode the brush says where and not
// in which colour, so the black never shows. Of 300 rows the upper 80 go, which are 40 of the 150
// units of height that the picture gets on a page.
QImage withoutTop(const QImage& whole)
{
    QImage hill = whole.convertToFormat(QImage::Format_ARGB32);
    QPainter painter(&hill);
    painter.setCompositionMode(QPainter::CompositionMode_Clear);
    painter.fillRect(0, 0, hill.width(), 80, Qt::black);
    return hill;
}

// The last 10 rows keep the plain ground of rings(), whose rings end near row 213. So the edge
// that meets the strip has its colour, while the noise above it leaves no ground to recolour.
QImage photo(int width, int height)
{
    QImage picture = rings(width, height);
    for (int y = 0; y < height - 10; ++y)
        for (int x = 0; x < width; ++x)
            picture.setPixel(x, y, qRgb((x * 7 + y * y) % 255, (x * x + y * 3) % 255, (x * y) % 255));
    return picture;
}

} // namespace

TEST(JoinedPictures, aStripAndThePictureAtItsEndStayInOneColour)
{
    constexpr QRgb blue = 0xFF1F5FA8, green = 0xFF2E7D4F, yellow = 0xFFFFE45C, teal = 0xFF2098A8, white = 0xFFFFFFFF;
    QImage banded = rings(240, 300);
    // The temporary painter ends with this statement, before the picture is copied into the cases.
    // The band takes 24 of the 240 columns at the lower edge, away from the column that is read.
    QPainter(&banded).fillRect(0, 290, 24, 10, QColor(0x10, 0x10, 0x50));
    // The colours of a case are chosen one after another on the same deck. Rings that were blue
    // come out red after yellow, so a refused colour leads back to the picture's own one and not
    // to the last shown.
    const struct {
        const char* what;
        QImage picture;
        std::vector<std::pair<QRgb, QRgb>> colors; // chosen, and shown
    } cases[] = {{"rings", rings(240, 300), {{blue, blue}, {green, green}, {red, red}}},
                 {"a photo", photo(240, 300), {{blue, red}, {white, red}, {red, red}}},
                 {"rings that a pale strip would hide", rings(240, 300), {{blue, blue}, {yellow, red}}},
                 {"rings and a dark band", banded, {{teal, teal}, {green, green}}}};
    for (const auto& [what, picture, colors] : cases) {
        Deck made = deck().slide();
        addCard(made, {0, 0, 120, 540}, rgb(red));
        made.on(1).shapes().addPicture(drawing::PictureAtom::fromImage(picture), {0, 0, 120, 150});
        for (const auto& [color, shown] : colors) {
            ASSERT_EQ(made.tool().change([&, chosen = color] {
                return changeLook({&made.on(1)}, SlideMemory::Colors,
                                  [&] { return made.shape(1, 1).setFill(drawing::Fill::solid(rgb(chosen))); });
            }),
                      S_OK);
            const QImage page = made.painted(1);
            const double scale = page.width() / 960.0;
            // At 960 units across, x = 60 is the middle of the strip. y = 400 lies on the strip
            // alone, y = 148 on the picture, two units above its lower edge. The alpha is filled
            // in because the constants are opaque.
            const auto at = [&](double y) { return page.pixel(int(60 * scale), int(y * scale)) | 0xFF000000; };
            EXPECT_EQ(at(400), shown) << what;
            EXPECT_EQ(at(148), at(400)) << what;
        }
    }
}

// Only the first card touches the picture; the other two merely share its red. With the photo they
// turn back to red as well, so that equal shapes stay equal.
TEST(JoinedPictures, aDrawingInTheColourOfAStripGoesWithItAndStaysWithIt)
{
    constexpr QRgb blue = 0xFF1F5FA8;
    for (const auto& [picture, shown] : {std::pair(rings(240, 300), blue), {photo(240, 300), red}}) {
        Deck made = deck().slide();
        const std::array cards{&addCard(made, {0, 0, 120, 540}, rgb(red)),
                               &addCard(made, {300, 100, 200, 80}, rgb(red)),
                               &addCard(made, {300, 300, 200, 80}, rgb(red))};
        made.on(1).shapes().addPicture(drawing::PictureAtom::fromImage(picture), {0, 0, 120, 150});
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
                for (Shape* card : cards)
                    card->setFill(drawing::Fill::solid(rgb(blue)));
                return S_OK;
            });
        }),
                  S_OK);
        for (const Shape* card : cards)
            EXPECT_EQ(shownOn(made.on(1), card->fill().color()), shown);
    }
}

TEST(JoinedPictures, whatIsClearOfAPictureGoesOnShowingThePage)
{
    constexpr QRgb blue = 0xFF1F5FA8;
    Deck made = deck().slide();
    addCard(made, {0, 150, 120, 390}, rgb(red));
    made.on(1).shapes().addPicture(drawing::PictureAtom::fromImage(withoutTop(rings(240, 300))), {0, 0, 120, 150});
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors,
                          [&] { return made.shape(1, 1).setFill(drawing::Fill::solid(rgb(blue))); });
    }),
              S_OK);
    EXPECT_EQ(made.painted(1).pixelColor(60, 20), QColor(Qt::white));
    EXPECT_EQ(made.painted(1).pixelColor(60, 140).rgb(), blue);
}

// The red frame gives the photo an edge in the colour of the ground, yet a ground that fills the
// page takes its blue all the same.
TEST(JoinedPictures, aGroundOfThePageGivesWayToNoPhotoOnIt)
{
    constexpr QRgb blue = 0xFF1F5FA8;
    Deck made = deck().slide();
    addCard(made, {0, 0, 960, 540}, rgb(red));
    QImage framed = photo(240, 300);
    QPainter painter(&framed);
    painter.setPen(QPen(QColor::fromRgb(red), 20));
    painter.drawRect(framed.rect());
    made.on(1).shapes().addPicture(drawing::PictureAtom::fromImage(framed), {0, 0, 120, 150});
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors,
                          [&] { return made.shape(1, 1).setFill(drawing::Fill::solid(rgb(blue))); });
    }),
              S_OK);
    EXPECT_EQ(made.painted(1).pixelColor(300, 300).rgb(), blue);
}

TEST(JoinedPictures, thoseOfAMasterTakeEachNextTheme)
{
    constexpr int accent = drawing::Color::Accent1;
    QVector<QColor> grey = wine;
    grey[accent] = QColor(0x8A, 0x8A, 0x8A);
    for (const bool isClearAbove : {false, true}) {
        Deck made = deck().slide();
        _Master& master = *made.on(1).master();
        ASSERT_EQ(applyThemeColorsToMaster(&master, sea, BackgroundLight1), S_OK);
        Shape& strip = *master.shapes().addShape("rect", 0, isClearAbove ? 150 : 0, 120, 540);
        strip.lineFormat().setVisible(false);
        ASSERT_EQ(strip.setFill(drawing::Fill::solid(drawing::Color(drawing::Color::Accent1))), S_OK);
        const QImage end = rings(240, 300, sea[accent].rgb());
        master.shapes().addPicture(drawing::PictureAtom::fromImage(isClearAbove ? withoutTop(end) : end),
                                   {0, 0, 120, 150});
        const QImage first = made.painted(1);
        for (const QVector<QColor>& scheme : {wine, sea, grey, wine, sea}) {
            ASSERT_EQ(applyThemeColorsToMaster(&master, scheme, BackgroundLight1), S_OK);
            const QImage page = made.painted(1);
            const double scale = page.width() / 960.0;
            for (const int y : {148, 400})
                EXPECT_EQ(page.pixelColor(int(60 * scale), int(y * scale)).rgb(), scheme[accent].rgb())
                    << y << isClearAbove;
            // Back in the first theme the page has to match pixel for pixel, even after the grey
            // one, which has no hue to go back from.
            if (scheme == sea)
                EXPECT_EQ(page, first);
        }
    }
}
