/*
 * Puts a chain of three rings on a slide, changes the slide's ground through changeLook and
 * compares the painted pixels.
 */
#include "zenpando/theme/colour/colours_test.h"

#include <QPainter>

TEST(SunkInks, theDarkRingInAChainOfBrightOnesIsSeenInTheDarkAndTheOthersStay)
{
    constexpr QRgb navy = 0xFF0F1830, white = 0xFFFFFFFF, indigo = 0xFF3B3480, pink = 0xFFEE3A7A, blue = 0xFF00A0D6;
    QImage chain(600, 200, QImage::Format_ARGB32);
    chain.fill(Qt::transparent);
    QPainter painter(&chain);
    int left = 20;
    for (const QRgb color : {indigo, pink, blue}) {
        painter.setPen(QPen(QColor(color), 20));
        painter.drawEllipse(left, 20, 160, 160);
        left += 180;
    }
    painter.end();
    const Deck deck = ::deck().slide().picture(chain).at(100, 100, 600, 200);
    _Slide& slide = deck.on(1);
    slide.setFollowMasterBackground(false);
    const auto paintedOn = [&](QRgb ground) {
        const auto change = [&] {
            return slide.background().item(1)->setFill(drawing::Fill::solid(rgb(ground))), S_OK;
        };
        EXPECT_EQ(changeLook({&slide}, SlideMemory::Colors, change), S_OK);
        return drawing::paintSlide(slide, slide.size().toSize());
    };
    // White comes first, so former shows the slide before it has ever been dark. The last check
    // goes back to white and expects the same image, so the lightening must leave no trace.
    const QImage former = paintedOn(white), page = paintedOn(navy);
    // The picture is placed at 100, 100 in its own size. The first ring has its leftmost line
    // around x = 20 at half height, y = 100, which is 120, 200 on the slide; the next ring is 180
    // further right.
    const QPoint onIndigo(120, 200), onPink(300, 200);

    EXPECT_GE(drawing::contrast(page.pixel(onIndigo), navy), 2.5f);
    EXPECT_EQ(page.pixel(onPink), former.pixel(onPink));
    EXPECT_EQ(paintedOn(white), former);
}
