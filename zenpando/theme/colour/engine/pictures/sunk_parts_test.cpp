/*
 * Each test paints a picture, sets it on a slide at the picture's own size, recolours the slide
 * for a dark background and measures colours in a painted copy of the slide. The first then goes
 * back to a light background, which has to bring the black back.
 */
#include "zenpando/theme/colour/colours_test.h"

#include <QPainter>

// Large enough on the page to be seen pixel by pixel.
TEST(SunkParts, blackOnesOfADrawingInColoursTurnLightInTheDarkAndComeBack)
{
    const QColor red(0xD8461B);
    QImage barrow(480, 300, QImage::Format_ARGB32);
    barrow.fill(Qt::transparent);
    QPainter painter(&barrow);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.fillRect(100, 60, 300, 120, red);
    painter.fillRect(200, 100, 40, 40, Qt::black); // a hole within it
    painter.setPen(QPen(Qt::black, 14));
    painter.drawEllipse(200, 180, 100, 100);
    painter.end();
    Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    deck.picture(barrow).at(200, 100, 480, 300);
    // Takes coordinates of the drawing: the picture stands at (200, 100), so at(250, 280) reads
    // the slide at (450, 380). The slide is painted anew at each call, so it shows the latest
    // recolouring.
    const auto at = [&](int x, int y) {
        return drawing::paintSlide(slide, slide.size().toSize()).pixel(200 + x, 100 + y);
    };

    ASSERT_EQ(recolour(slide, sea, BackgroundDark1), S_OK);

    // The ellipse ends at y = 280 and its pen covers seven pixels to either side, so the first
    // point is on the tyre; the second is on the bare ground.
    EXPECT_GE(drawing::contrast(at(250, 280), at(50, 280)), drawing::visibleContrast);
    EXPECT_EQ(at(130, 100), red.rgb());
    EXPECT_EQ(at(220, 120), 0xFF000000);
    EXPECT_FALSE(deck.lastShape().fill()) << "no sheet";
    ASSERT_EQ(recolour(slide, sea, BackgroundLight1), S_OK);
    EXPECT_EQ(at(250, 280), 0xFF000000);
}

TEST(SunkParts, aSchemeInBlackAndGreyIsReadAsAWhole)
{
    constexpr int cell = 30, line = 4;
    QImage scheme(480, 300, QImage::Format_ARGB32);
    scheme.fill(Qt::transparent);
    QPainter painter(&scheme);
    for (int x = 0; x < scheme.width(); x += cell)
        for (int y = 0; y < scheme.height(); y += cell)
            if ((x + y) / cell % 2 == 0)
                painter.fillRect(x, y, cell, cell, Qt::black);
    for (int x = 0; x < scheme.width(); x += cell)
        painter.fillRect(x, 0, line, scheme.height(), QColor(0xB8B8B8));
    for (int y = 0; y < scheme.height(); y += cell)
        painter.fillRect(0, y, scheme.width(), line, QColor(0xB8B8B8));
    painter.end();
    Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    deck.picture(scheme).at(200, 100, 480, 300);

    ASSERT_EQ(recolour(slide, sea, BackgroundDark1), S_OK);

    const QImage seen = drawing::paintSlide(slide, slide.size().toSize());
    // 260 + 17 - 200 = 77 lies in column 2 and 237 - 100 = 137 in row 4, an even sum and so a
    // black cell; its right neighbour is clear. The 17 keeps both points off the grey lines.
    for (const int x : {260, 440})
        EXPECT_GE(drawing::contrast(seen.pixel(x + 17, 237), seen.pixel(x + cell + 17, 237)),
                  drawing::readableContrast);
}
