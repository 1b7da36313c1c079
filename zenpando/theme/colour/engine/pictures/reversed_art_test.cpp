#include "zenpando/theme/colour/colours_test.h"

#include <QPainter>

TEST(ReversedArt, anOrnamentForWhitePagesIsAsCalmOnADarkOne)
{
    constexpr QRgb navy = 0xFF0F1830, white = 0xFFFFFFFF, pale = 0xFFF2F2F2, blue = 0xFF51718D;
    QImage art(600, 400, QImage::Format_ARGB32);
    art.fill(Qt::transparent);
    QPainter painter(&art);
    painter.fillRect(20, 100, 200, 200, QColor(blue));
    painter.fillRect(300, 100, 100, 200, QColor(pale));
    painter.fillRect(420, 100, 60, 200, Qt::black);
    painter.fillRect(20, 320, 240, 60, QColor(255, 255, 255, 150));
    painter.end();
    const Deck deck = ::deck().slide().picture(art).at(400, -50, 600, 400); // beyond two edges
    _Slide& slide = deck.on(1);
    slide.setFollowMasterBackground(false);
    const auto paintedOn = [&](QRgb ground) {
        const auto change = [&] {
            return slide.background().item(1)->setFill(drawing::Fill::solid(rgb(ground))), S_OK;
        };
        EXPECT_EQ(changeLook({&slide}, SlideMemory::Colors, change), S_OK);
        return drawing::paintSlide(slide, slide.size().toSize());
    };
    const QImage former = paintedOn(white), page = paintedOn(navy);
    const QPoint onPale(750, 150), onBlack(850, 150), onBlue(500, 150);

    EXPECT_LT(drawing::contrast(page.pixel(onPale), navy), 1.3);
    EXPECT_GT(drawing::contrast(page.pixel(onBlack), navy), 10);
    EXPECT_NEAR(QColor(page.pixel(onBlue)).hslHue(), QColor(blue).hslHue(), 15);
    EXPECT_EQ(paintedOn(white), former);
}
