/*
 * Paints pictures of 400 by 400 pixels and checks the verdict of isThingOnWhite on each, for
 * things that may leave their paper and for words, prints, schemes and cropped photos that may
 * not. Sizes and greys are set against the limits in the tested code, so a change there may call
 * for other numbers here.
 */
#include "zenpando/theme/colour/engine/pictures/cutouts.h"

#include <QPainter>

#include <gtest/gtest.h>

using theme_color::isThingOnWhite;

namespace
{

QImage onWhite()
{
    QImage picture(400, 400, QImage::Format_RGB32);
    picture.fill(Qt::white);
    return picture;
}

} // namespace

TEST(Cutouts, aThingOnWhiteMayHaveAShadowAndAnotherPart)
{
    QImage picture = onWhite();
    QPainter painter(&picture);
    painter.setPen(Qt::NoPen);
    // The ellipse reaches 150 to either side, as far as the gradient, so at both ends its grey
    // fades into the paper and is reached from the rim.
    QRadialGradient shadow(200, 310, 150);
    shadow.setColorAt(0, QColor(0xB0B0B0));
    shadow.setColorAt(1, Qt::white);
    painter.setBrush(shadow);
    painter.drawEllipse(50, 260, 300, 100);
    painter.fillRect(120, 80, 160, 240, QColor(0x202228));
    painter.fillRect(160, 200, 60, 40, Qt::white); // a cup in it
    // About a fifth of the whole, more than isWhole grants a drawing without a shadow.
    painter.fillRect(292, 80, 60, 160, QColor(0x909090));
    // About 6 levels a pixel, within the step of 8, so greys down to 140 go with the paper. The
    // strip of 128 beside it stays and gives a sharp edge.
    QLinearGradient soft(95, 0, 116, 0);
    soft.setColorAt(0, Qt::white);
    soft.setColorAt(1, QColor(0x808080));
    painter.fillRect(95, 100, 21, 100, soft);
    painter.fillRect(116, 100, 6, 100, QColor(0x808080));
    painter.end();

    EXPECT_TRUE(isThingOnWhite(picture));
}

TEST(Cutouts, wordsPrintsAndWhatFadesAwayStayOnTheirPaper)
{
    QImage words = onWhite(), seal = onWhite(), light = onWhite(), print = onWhite();
    QPainter painter(&words);
    for (int letter = 0; letter < 40; ++letter)
        painter.fillRect(40 + letter % 10 * 32, 100 + letter / 10 * 50, 20, 30, Qt::black);
    painter.end();
    painter.begin(&seal);
    painter.setBrush(QColor(0x2060C0));
    painter.drawEllipse(80, 40, 240, 240);
    // With the disc these make seven pieces, within the limit of eight, so their thinness has to
    // give them away.
    for (int letter = 0; letter < 6; ++letter)
        painter.fillRect(120 + letter * 28, 310, 6, 40, QColor(0x2060C0));
    painter.end();
    painter.begin(&light);
    QRadialGradient fading(200, 200, 150);
    fading.setColorAt(0, QColor(0x2060C0));
    // At most 1.5 levels a pixel, so nothing near the edge is clearly off white.
    fading.setColorAt(1, Qt::white);
    painter.fillRect(light.rect(), fading);
    painter.end();
    painter.begin(&print);
    QRadialGradient rings(200, 200, 40);
    rings.setColorAt(0, QColor(0x403020));
    rings.setColorAt(1, QColor(0xC0A080));
    rings.setSpread(QGradient::ReflectSpread);
    painter.fillRect(30, 30, 340, 340, rings);
    painter.end();

    EXPECT_FALSE(isThingOnWhite(words));
    EXPECT_FALSE(isThingOnWhite(seal));
    EXPECT_FALSE(isThingOnWhite(light));
    EXPECT_FALSE(isThingOnWhite(print));
}

TEST(Cutouts, schemesAndWhatStandsOnAGreyGroundStayOnTheirPaper)
{
    for (const bool isOnGround : {false, true}) {
        QImage scheme = onWhite();
        QPainter painter(&scheme);
        if (isOnGround) {
            // Flat grey out to 0.8 * 160 = 128 pixels, beyond the box's corners at 113, then
            // fading until it meets the paper.
            QRadialGradient ground(200, 220, 160);
            ground.setColorAt(0.8, QColor(0xD8D8D8));
            ground.setColorAt(1, Qt::white);
            painter.fillRect(scheme.rect(), ground);
            painter.fillRect(120, 140, 160, 160, QColor(0x3060B0));
        } else {
            // The lines make one piece of three equal boxes, and are thin enough to vanish in
            // withoutLines.
            painter.setPen(QPen(QColor(0x203060), 3));
            painter.drawPolyline(QPolygon({{80, 80}, {200, 300}, {320, 80}}));
            for (const QPoint& box : {QPoint(40, 50), QPoint(160, 260), QPoint(280, 50)})
                painter.fillRect(QRect(box, QSize(80, 70)), QColor(0x3060B0));
        }
        painter.end();
        EXPECT_FALSE(isThingOnWhite(scheme)) << isOnGround;
    }
}

TEST(Cutouts, aPhotoOfWhatRunsOutOfItStaysWhole)
{
    // From 80 the ellipse ends at 360, inside the picture. From 200 the lower edge cuts it where
    // it is still some 220 of 240 wide.
    for (const int top : {80, 200}) {
        QImage bust = onWhite();
        QPainter painter(&bust);
        QRadialGradient rings(200, 200, 40);
        rings.setColorAt(0, QColor(0x403020));
        rings.setColorAt(1, QColor(0xC0A080));
        rings.setSpread(QGradient::ReflectSpread);
        painter.setPen(Qt::NoPen);
        painter.setBrush(rings);
        painter.drawEllipse(80, top, 240, 280);
        painter.end();
        EXPECT_EQ(isThingOnWhite(bust), top == 80);
    }
}

TEST(Cutouts, aSheetThatFillsItsPictureIsAThingButNoLandBelowAWhiteSky)
{
    const struct {
        // White holds about two thirds of the first rim, enough only for a trimmed thing with
        // white corners. The second has nearly as much, but its lower corners are coloured.
        QRect lower, upper;
        bool isThing;
    } cases[]{{{3, 200, 394, 200}, {3, 0, 147, 200}, true}, {{0, 320, 400, 80}, {180, 0, 40, 320}, false}};
    for (const auto& [lower, upper, isThing] : cases) {
        QImage picture = onWhite();
        QPainter painter(&picture);
        painter.fillRect(lower, QColor(0xC08850));
        painter.fillRect(upper, QColor(0xC08850));
        painter.end();
        EXPECT_EQ(isThingOnWhite(picture), isThing);
    }
}
