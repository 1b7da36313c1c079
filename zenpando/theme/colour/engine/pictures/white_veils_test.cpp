/*
 * Paints one picture with a see-through veil, a shadow, white lines and solid areas, and shows it
 * on a slide whose ground turns from white to navy and back. Single pixels tell which parts gave
 * way to the ground and which stayed.
 */
#include "zenpando/theme/colour/colours_test.h"

#include <QPainter>

TEST(WhiteVeils, andFineWhiteLinesOfArtAreAsUnseenOnADarkPageAsOnAWhiteOne)
{
    constexpr QRgb navy = 0xFF0F1830, white = 0xFFFFFFFF, blue = 0xFF91ACC2;
    QImage art(600, 400, QImage::Format_ARGB32);
    art.fill(Qt::transparent);
    QPainter painter(&art);
    painter.fillRect(300, 100, 200, 200, QColor(blue));
    painter.fillRect(320, 120, 60, 60, Qt::white);
    painter.fillRect(400, 120, 60, 2, Qt::white);
    painter.fillRect(20, 320, 500, 2, Qt::white);
    painter.fillRect(20, 40, 240, 60, QColor(255, 255, 255, 150));
    painter.fillRect(20, 100, 240, 20, QColor(90, 90, 90, 150));
    painter.end();
    const Deck deck = ::deck().slide().picture(art).at(100, 50, 600, 400);
    _Slide& slide = deck.on(1);
    slide.setFollowMasterBackground(false);
    const auto paintedOn = [&](QRgb ground) {
        const auto change = [&] {
            return slide.background().item(1)->setFill(drawing::Fill::solid(rgb(ground))), S_OK;
        };
        EXPECT_EQ(changeLook({&slide}, SlideMemory::Colors, change), S_OK);
        return drawing::paintSlide(slide, slide.size().toSize());
    };
    // The order matters: the picture goes from white to navy here, and the last check takes the
    // same slide back to white.
    const QImage former = paintedOn(white), page = paintedOn(navy);
    // Places are those of the art moved by (100, 50): the veil's (100, 70) is seen at (200, 120).
    const struct {
        QPoint place;
        QRgb color;
        const char* what;
    } cases[] = {{{200, 120}, navy, "a veil"},
                 {{200, 371}, navy, "a line"},
                 {{530, 171}, white, "a line on something"},
                 {{450, 200}, white, "an area"},
                 {{550, 300}, blue, "the rest"}};
    for (const auto& one : cases)
        EXPECT_EQ(page.pixel(one.place), one.color) << one.what;
    EXPECT_LT(qGray(page.pixel(200, 160)), qGray(navy)) << "a shadow";
    EXPECT_EQ(paintedOn(white), former);
}
