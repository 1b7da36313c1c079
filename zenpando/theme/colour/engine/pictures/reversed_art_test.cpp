#include "zenpando/theme/colour/colours_test.h"

#include <QPainter>

namespace
{

constexpr QRgb navy = 0xFF0F1830, white = 0xFFFFFFFF;

QImage paintedOn(QRgb ground, _Slide& slide)
{
    const auto change = [&] { return slide.background().item(1)->setFill(drawing::Fill::solid(rgb(ground))), S_OK; };
    EXPECT_EQ(changeLook({&slide}, SlideMemory::Colors, change), S_OK);
    return drawing::paintSlide(slide, slide.size().toSize());
}

} // namespace

TEST(ReversedArt, anOrnamentForWhitePagesIsAsCalmOnADarkOne)
{
    constexpr QRgb pale = 0xFFF2F2F2, blue = 0xFF51718D;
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
    const QImage former = paintedOn(white, slide), page = paintedOn(navy, slide);
    const QPoint onPale(750, 150), onBlack(850, 150), onBlue(500, 150);

    EXPECT_LT(drawing::contrast(page.pixel(onPale), navy), 1.3);
    EXPECT_GT(drawing::contrast(page.pixel(onBlack), navy), 10);
    EXPECT_NEAR(QColor(page.pixel(onBlue)).hslHue(), QColor(blue).hslHue(), 15);
    EXPECT_EQ(paintedOn(white, slide), former);
}

TEST(ReversedArt, aSkylineAlongTheFootStandsOnNoWhiteSheet)
{
    constexpr QRgb blue = 0xFF15499A;
    QImage skyline(960, 280, QImage::Format_ARGB32);
    skyline.fill(Qt::transparent);
    QPainter painter(&skyline);
    painter.fillRect(0, 240, 960, 40, QColor(blue));
    for (int house = 0; house < 9; ++house)
        painter.fillRect(40 + 100 * house, 60 + 17 * (house * 5 % 9), 70, 200, QColor(blue));
    painter.end();
    for (const int beyond : {0, 10}) {
        const Deck deck = ::deck().slide().picture(skyline).at(0, 260 + beyond, 960, 280);
        _Slide& slide = deck.on(1);
        slide.setFollowMasterBackground(false);
        paintedOn(white, slide);

        const QImage page = paintedOn(navy, slide);

        EXPECT_EQ(page.pixel(20, 300), navy);
        EXPECT_GT(drawing::contrast(page.pixel(480, 520), navy), 4) << beyond;
    }
}
