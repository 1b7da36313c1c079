/*
 * Turns a page light and then back to its first colour, and checks after each turn how clear the
 * picture on it is.
 */
#include "zenpando/theme/colour/colours_test.h"

TEST(FadedPictures, areSeenInFullWhileTheirDarkPageIsLight)
{
    QImage photo(60, 40, QImage::Format_RGB32);
    for (int y = 0; y < photo.height(); ++y)
        for (int x = 0; x < photo.width(); ++x)
            photo.setPixel(x, y, qRgb(90 + x * y % 23, 120 + x * y % 19, 60 + (x + y) % 17));
    constexpr QRgb dark = 0xFF1B1030, light = 0xFFFFFFFF;
    // Just the first case ends in full: the others start on a light page, bear words, or are paler
    // than the limit of 0.5.
    const struct {
        double transparency;
        QRgb former;
        const char* words;
        bool isInFull;
    } cases[] = {{0.3, dark, nullptr, true},
                 {0.3, light, nullptr, false},
                 {0.3, dark, "On it", false},
                 {0.8, dark, nullptr, false}};
    for (const auto& one : cases) {
        Deck deck = ::deck().slide().picture(photo).at(100, 100, 300, 200);
        Shape& picture = deck.lastShape();
        drawing::Fill faded = picture.drawing().picture();
        faded.setTransparency(one.transparency);
        picture.drawing().setPicture(faded);
        // The words lie within the picture, which spans 100 to 400 across and 100 to 300 down.
        if (one.words)
            deck.textBox(one.words).at(120, 150, 200, 40);
        _Slide& slide = deck.on(1);
        slide.setFollowMasterBackground(false);
        Shape& ground = *slide.background().item(1);
        // Set outside changeLook(), so this first colour doesn't count as a turn of the page.
        ground.setFill(drawing::Fill::solid(rgb(one.former)));

        const auto turnPage = [&](QRgb color) {
            return changeLook({&slide}, SlideMemory::Colors,
                              [&] { return ground.setFill(drawing::Fill::solid(rgb(color))), S_OK; });
        };

        ASSERT_EQ(turnPage(light), S_OK);
        EXPECT_EQ(picture.drawing().picture().transparency() == 0, one.isInFull) << &one - cases;
        ASSERT_EQ(turnPage(one.former), S_OK);
        // The value went through QString::number(), which keeps six significant digits, so it
        // needn't return exactly.
        EXPECT_NEAR(picture.drawing().picture().transparency(), one.transparency, 1e-5) << &one - cases;
    }
}
