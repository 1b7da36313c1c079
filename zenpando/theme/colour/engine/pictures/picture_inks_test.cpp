/*
 * Paints small pictures on a clear ground, with shapes and colours chosen to lie on one side of a
 * limit or the other, and asks hasBrightField, isInSeveralColors and inkOf with sinks about them.
 */
#include "zenpando/theme/colour/engine/pictures/picture_inks.h"

#include <gtest/gtest.h>

#include <QPainter>

// The soft edges of letters that were cut out of white paper are no white ground behind them.
TEST(PictureInks, haveABrightFieldOnlyWhereItReachesAroundThem)
{
    constexpr QRgb ink = 0xFF003366;
    const auto letters = [](const QRectF& paper, int edge) {
        QImage picture(160, 60, QImage::Format_ARGB32);
        picture.fill(Qt::transparent);
        QPainter painter(&picture);
        painter.fillRect(paper, Qt::white);
        for (int left = 20; left < 140; left += 20) {
            painter.fillRect(left - edge, 15 - edge, 6 + 2 * edge, 30 + 2 * edge, Qt::white);
            painter.fillRect(left, 15, 6, 30, QColor(ink));
        }
        return picture;
    };
    const theme_color::ColorClusters navy{theme_color::ColorCluster::of(0xFF10182E)};
    // The sheet makes one part of 150 by 50, and without its soft edge the field is still 146 by
    // 46.
    EXPECT_TRUE(theme_color::hasBrightField(letters({5, 5, 150, 50}, 0), navy));
    // Here all the white is within two pixels of a clear one, so no field is left.
    EXPECT_FALSE(theme_color::hasBrightField(letters({}, 1), navy));
}

// A white silhouette of it would be another sign.
TEST(PictureInks, aGreenMapOnGreyIsInSeveralColoursButAGlossyBlueSignIsNot)
{
    const auto sign = [](QRgb one, QRgb other) {
        QImage picture(100, 100, QImage::Format_ARGB32);
        picture.fill(Qt::transparent);
        QPainter painter(&picture);
        painter.fillRect(20, 20, 30, 60, QColor(one));
        painter.fillRect(50, 20, 30, 60, QColor(other));
        return picture;
    };
    // By the differences between channels, the green is at (-48, 161) and the grey at (0, 0), each
    // 104.5 from their middle. The two blues below are only 16 from theirs.
    EXPECT_TRUE(theme_color::isInSeveralColors(sign(0xFF8FBF1E, 0xFF7D7D7D)));
    EXPECT_FALSE(theme_color::isInSeveralColors(sign(0xFF103060, 0xFF3058A0)));
}

// On navy the shadow blends to about (8, 13, 21), close to the ground, so it is left out and only
// the lost white counts. Otherwise each letter would have 302 shadow pixels beside its 180, too
// many for sinks to find it dark.
TEST(PictureInks, whiteLettersSinkOnWhiteForAllTheirSoftShadow)
{
    QImage letters(200, 60, QImage::Format_ARGB32);
    letters.fill(Qt::transparent);
    QPainter painter(&letters);
    painter.setCompositionMode(QPainter::CompositionMode_Source);
    for (int left = 20; left < 180; left += 20) {
        painter.fillRect(left - 4, 16, 14, 34, QColor(0, 0, 0, 120));
        painter.fillRect(left, 15, 6, 30, Qt::white);
    }
    painter.end();
    const theme_color::ColorClusters white{theme_color::ColorCluster::of(0xFFFFFFFF)},
        navy{theme_color::ColorCluster::of(0xFF101828)};
    EXPECT_TRUE(theme_color::sinks(theme_color::inkOf(letters, white, navy)));
}
