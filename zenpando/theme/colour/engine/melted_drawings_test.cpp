/*
 * Paints a picture whose margin has the colour of the ground behind it, and recolours that ground
 * step by step. After each step the page is painted to see that the margin has followed and the
 * walls still stand out.
 */
#include "zenpando/theme/colour/colours_test.h"

#include <QPainter>

using namespace theme_color;

namespace
{

constexpr QRgb slate = 0xFF3A3A3C, navy = 0xFF0F1830, white = 0xFFFFFFFF;

QImage planOnSlate()
{
    QImage plan(600, 400, QImage::Format_RGB32);
    plan.fill(slate);
    QPainter painter(&plan);
    painter.fillRect(0, 360, 600, 4, QColor(0xE8E6E1)); // runs out of it
    painter.fillRect(100, 100, 400, 10, QColor(0xE8E6E1));
    for (int letter = 0; letter < 12; ++letter)
        painter.fillRect(120 + 20 * letter, 200, 3 + letter % 3 * 3, 14, QColor(0xE8E6E1));
    return plan;
}

} // namespace

TEST(MeltedDrawings, takeTheGroundOfTheirPageAlong)
{
    Deck deck = ::deck().slide().picture(planOnSlate()).at(100, 50, 600, 400);
    _Slide& slide = deck.on(1);
    slide.setFollowMasterBackground(false);
    Shape& ground = *slide.background().item(1);
    ground.setFill(drawing::Fill::solid(rgb(slate)));
    const auto shown = [&] { return deck.shape(1, 1).drawing().picture().blip().blipAtom(); };
    const drawing::PictureAtomPtr original = shown();

    // Slate comes last, since the check after the loop expects the original picture once its own
    // colour is back.
    for (const QRgb color : {navy, white, slate}) {
        ASSERT_EQ(changeLook({&slide}, SlideMemory::Colors,
                             [&] { return ground.setFill(drawing::Fill::solid(rgb(color))), S_OK; }),
                  S_OK);
        const QImage page = drawing::paintSlide(slide, slide.size().toSize());
        // The picture begins at (100, 50), so this is its pixel (10, 10), in the margin; (300,
        // 155) is its (200, 105), halfway down the upper wall.
        EXPECT_EQ(page.pixel(110, 60), color);
        EXPECT_GT(drawing::contrast(page.pixel(300, 155), color), 8) << "a wall";
    }
    EXPECT_EQ(shown(), original);
}
