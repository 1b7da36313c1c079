/*
 * Applies LookColors of a duplicated and recoloured design to a cover with a photo, then reads
 * pixels of the painted page. The strip must take the ground of a dark look or the accent of a
 * light one, words and logo must stay readable on it, and a logo of the master that shows in the
 * strip must keep it white.
 */
#include "zenpando/beautify/apply/memory/covers/photo_strips.h"

#include "zenpando/beautify/apply/memory/colours/look_colors.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/contrast.h"
#include "host/drawing/slidepainter.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <QPainter>

#include <gtest/gtest.h>

using drawing::Color;

namespace
{

// The photo covers 370 of the height and the words begin at 420, so they do not touch. As the
// single slide of its deck the cover is both first and last.
Deck coverWithPhoto(QRgb strip)
{
    Deck made = deck().slide();
    CustomLayout& layout = *made.on(1).layout();
    layout.setFollowMasterBackground(false);
    layout.background().item(1)->setFill(drawing::Fill::solid(Color::fromRgb(strip)));
    made.picture(plainImage(QColor(0x607850))).at(0, 0, 960, 370);
    made.textBox("Three days in the mountains").at(50, 420, 700, 50);
    return made;
}

} // namespace

TEST(PhotoStrips, goWithTheLook)
{
    const TestRuntime runtime;
    testApplication();
    // A white strip and a coloured one must end up alike, since the look decides and not the old
    // ground.
    for (const QRgb strip : {0xFFFFFFFFU, 0xFF1F6F78U})
        for (const bool isDark : {true, false}) {
            Deck made = coverWithPhoto(strip);
            _Master& look = made.on(1).design()->duplicate()->master();
            drawing::ThemeColorScheme scheme = look.colorScheme();
            scheme.setColor(Color::Dark1, Color::fromRgb(0xFF101830));
            scheme.setColor(Color::Accent1, Color::fromRgb(0xFF902040));
            ASSERT_EQ(look.setColorScheme(scheme), S_OK);
            // The dark mapping makes Dark1 the ground; without it the strip has to take Accent1.
            if (isDark)
                look.setColorMapping(drawing::SchemeColorMapping::dark());

            ASSERT_EQ(made.tool().change([&] { return LookColors(look).applyTo({&made.on(1)}); }), S_OK);

            const QImage page = made.painted(1);
            // The lower left corner lies below the photo and left of the words, which start at 50,
            // so it shows bare ground.
            const QRgb ground = page.pixel(5, page.height() - 5);
            EXPECT_EQ(ground, isDark ? 0xFF101830 : 0xFF902040);
            const Shape& words = made.shape(1, 2);
            EXPECT_GE(
                drawing::contrast(
                    words.textFrame().textRange().font().color().toRgb(made.on(1).themeAgent().interpreter()), ground),
                drawing::readableContrast);
        }
}

TEST(PhotoStrips, bearTheLogoOfTheirLayoutInItsColours)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb red = 0xFFD23B47, blue = 0xFF00A4EF;
    Deck made = coverWithPhoto(0xFF1F6F78);
    QImage logo(400, 120, QImage::Format_ARGB32);
    logo.fill(Qt::transparent);
    // Four squares of 48 with gaps of 4, each in a colour that must not be changed together with
    // the white letters beside them.
    for (const auto& [place, color] : {std::pair(QPoint(10, 10), 0xFFF25022),
                                       {QPoint(62, 10), 0xFF7FBA00},
                                       {QPoint(10, 62), blue},
                                       {QPoint(62, 62), 0xFFFFB900}})
        QPainter(&logo).fillRect(QRect(place, QSize(48, 48)), QColor(color));
    for (int letter = 0; letter < 4; ++letter)
        QPainter(&logo).fillRect(140 + 60 * letter, 30, 24, 60, Qt::white);
    // Placed on the layout, which no other slide uses, and at half the image's size: 400 x 120
    // becomes 200 x 60.
    made.on(1).layout()->shapes().addPicture(drawing::PictureAtom::fromImage(logo), {740, 470, 200, 60});
    _Master& look = made.on(1).design()->duplicate()->master();
    drawing::ThemeColorScheme scheme = look.colorScheme();
    scheme.setColor(Color::Accent1, Color::fromRgb(red));
    ASSERT_EQ(look.setColorScheme(scheme), S_OK);

    ASSERT_EQ(made.tool().change([&] { return LookColors(look).applyTo({&made.on(1)}); }), S_OK);

    // Painted at full size, so that pixels equal the coordinates used for placing.
    const QImage page = drawing::paintSlide(made.on(1), made.on(1).size().toSize());
    // 17 right and 43 down from the logo's corner is 34 and 86 in the image, inside the lower left
    // square.
    EXPECT_EQ(page.pixel(757, 513), blue);
    // 816 is 152 across in the image, within the first letter from 140 to 164; 735 lies on the
    // ground just left of the logo.
    EXPECT_GE(drawing::contrast(page.pixel(816, 500), page.pixel(735, 500)), drawing::readableContrast);
}

TEST(PhotoStrips, stayWhiteBelowALogoThatOtherSlidesShow)
{
    const TestRuntime runtime;
    testApplication();
    // At 20 the logo lies under the photo, which reaches down to 370; at 470 it stands in the
    // strip.
    for (const bool isHidden : {false, true}) {
        Deck made = coverWithPhoto(0xFFFFFFFF);
        made.on(1).master()->shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen)),
                                                 {760, isHidden ? 20.0 : 470.0, 160, 50});
        _Master& look = made.on(1).design()->duplicate()->master();
        drawing::ThemeColorScheme scheme = look.colorScheme();
        scheme.setColor(Color::Accent1, Color::fromRgb(0xFF902040));
        ASSERT_EQ(look.setColorScheme(scheme), S_OK);

        ASSERT_EQ(made.tool().change([&] { return LookColors(look).applyTo({&made.on(1)}); }), S_OK);

        const QImage page = made.painted(1);
        // A covered logo cannot show a white patch, so the strip may take the accent; a visible
        // one must hold it back.
        EXPECT_EQ(page.pixel(5, page.height() - 5), isHidden ? 0xFF902040 : 0xFFFFFFFF);
    }
}
