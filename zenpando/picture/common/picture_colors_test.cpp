/*
 * Checks colour picking on images painted as stripes of equal size, so that the expected shares
 * are known. What is random is covered by trying several seeds or by comparing two runs with the
 * same one.
 */
#include "zenpando/picture/common/picture_colors.h"

#include <QPainter>

#include <gtest/gtest.h>

namespace
{

QImage stripes(const QVector<QColor>& colors)
{
    QImage image(colors.size() * 10, 10, QImage::Format_ARGB32);
    // A stripe of alpha 0 leaves these pixels transparent, so it adds nothing to count.
    image.fill(Qt::transparent);
    QPainter painter(&image);
    for (int i = 0; i < colors.size(); ++i)
        painter.fillRect(i * 10, 0, 10, 10, colors[i]);
    return image;
}

} // namespace

TEST(PictureColors, theMostFrequentColoursShareThePicture)
{
    const auto one = dominantColorsOfImage(stripes({QColor(10, 120, 200)}));
    ASSERT_EQ(one.size(), 1u);
    // All pixels share one bin and one colour, so their mean is exact.
    EXPECT_EQ(one[0].color, qRgb(10, 120, 200));
    EXPECT_DOUBLE_EQ(one[0].weight, 1);

    // 36 hues in 4 lightnesses make 144 stripes, which fall into more bins than the 15 that are
    // returned.
    QVector<QColor> many;
    for (int hue = 0; hue < 360; hue += 10)
        for (const int lightness : {30, 90, 160, 230})
            many.append(QColor::fromHsl(hue, 200, lightness));
    const auto found = dominantColorsOfImage(stripes(many));
    EXPECT_EQ(found.size(), 15u);
    double sum = 0;
    for (const WeightedColor& color : found)
        sum += color.weight;
    EXPECT_NEAR(sum, 1, 1e-9);
    EXPECT_TRUE(dominantColorsOfImage({}).empty());
}

TEST(PictureColors, accentsAreNeitherSkinNorGreyNorInvisible)
{
    // (200, 30, 30) has saturation 188, is calmed to 165 to 178 and is then an accent; pure red
    // has 255, isn't calmed and ends in the fallback.
    const struct {
        const char* name;
        QColor color;
        bool preferred;
        bool fallback;
    } cases[] = {
        {"calmed red", QColor(200, 30, 30), true, false},
        {"pure red", QColor(255, 0, 0), false, true},
        {"grey", QColor(120, 120, 120), false, false},
        {"skin", QColor(224, 172, 140), false, false},
        {"dark blue, made lighter", QColor(10, 20, 60), false, true},
        {"invisible", QColor(200, 30, 30, 0), false, false},
    };
    for (const auto& one : cases)
        for (quint32 seed = 1; seed < 20; ++seed) {
            const ThemeColorCandidates found = pickThemeColorsFromImage(stripes({one.color}), seed);
            EXPECT_EQ(!found.preferred.isEmpty(), one.preferred) << one.name;
            EXPECT_EQ(!found.fallback.isEmpty(), one.fallback) << one.name;
            if (found.best().isValid())
                EXPECT_LT(std::abs(found.best().hslHue() - one.color.hslHue()), 8) << one.name;
        }
}

TEST(PictureColors, aPaletteBeginsWithItsColour)
{
    for (const QColor& color : {QColor(20, 90, 160), QColor(128, 128, 128)}) {
        const QVector<QColor> palette = paletteFromColor(color);
        ASSERT_EQ(palette.size(), 8);
        EXPECT_EQ(palette[2], color);
        // The pale companion is made with lightness 220 to 239; the bound leaves room for
        // rounding.
        EXPECT_GT(palette[1].lightness(), 215);
        EXPECT_EQ(paletteFromColor(color, 7), paletteFromColor(color, 7));
    }
}
