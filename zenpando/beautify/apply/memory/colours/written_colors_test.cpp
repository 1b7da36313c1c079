/*
 * Applies the colours of a look to slides with fixed colours on the pages behind them, and checks
 * pixels of the painted page or, for a chart, the name in its fill. The look is a duplicate of the
 * slide's own design, so what a test changes in its theme leaves the slide's master alone until
 * LookColors is applied. Fixed colours go onto the page first, and applyTo runs inside change() of
 * the deck's tool.
 */
#include "zenpando/beautify/apply/memory/colours/look_colors.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/charts/chartelements.h"
#include "host/drawing/contrast.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;

TEST(WrittenColors, aDullDarkPageTakesTheDarkColourOfTheLook)
{
    const TestRuntime runtime;
    testApplication();
    // Both are dull and dark: their channels spread over 47, under the 56 of an accent, and their
    // luminance is below 0.1. So isDarkTone takes them, and they become dk2.
    for (const QRgb dark : {0xFF1E4D2BU, 0xFF0B1B3AU}) {
        Deck made = deck().slide();
        _Slide& cover = made.on(1);
        // Without this the layout would show the master's background, and weigh() would pass over
        // the fill set next.
        cover.layout()->setFollowMasterBackground(false);
        cover.layout()->background().item(1)->setFill(drawing::Fill::solid(Color::fromRgb(dark)));
        _Master& look = cover.design()->duplicate()->master();
        drawing::ThemeColorScheme scheme = look.colorScheme();
        scheme.setColor(Color::Dark2, Color::fromRgb(0xFF402030));
        ASSERT_EQ(look.setColorScheme(scheme), S_OK);

        ASSERT_EQ(made.tool().change([&] { return LookColors(look).applyTo({&cover}); }), S_OK);

        // The exact colour can be expected, since dark tones get no darkening as accents do.
        EXPECT_EQ(made.painted(1).pixel(5, 5), 0xFF402030);
    }
}

TEST(LookColors, aWhitePageAroundALargePanelTurnsDarkWithTheLook)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    _Master& look = made.on(1).design()->duplicate()->master();
    ASSERT_EQ(look.setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
    // The panel covers about 65 percent of a page of 960 by 540 and leaves the corner free, where
    // the pixel is read.
    made.on(1)
        .layout()
        ->shapes()
        .addShape("rect", 60, 80, 840, 400)
        ->setFill(drawing::Fill::solid(Color::fromRgb(0xFFF1C02E)));

    ASSERT_EQ(made.tool().change([&] { return LookColors(look).applyTo({&made.on(1)}); }), S_OK);

    EXPECT_LT(qGray(made.painted(1).pixel(5, 5)), 100);
}

TEST(LookColors, aDarkGroundInAColourGetsNoBrighterInADarkLook)
{
    constexpr QRgb blue = 0xFF146194, navy = 0xFF10182C, cyan = 0xFF35D0F0;
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    _Master& look = made.on(1).design()->duplicate()->master();
    // Both masters map to dark and share the accent; they differ in Dark2, navy in the look and
    // the brighter blue on the slide's own master.
    for (const auto& [master, ground] : {std::pair(&look, navy), std::pair(made.on(1).master(), blue)}) {
        ASSERT_EQ(master->setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
        drawing::ThemeColorScheme scheme = master->colorScheme();
        scheme.setColor(Color::Dark2, Color::fromRgb(ground));
        scheme.setColor(Color::Accent1, Color::fromRgb(cyan));
        ASSERT_EQ(master->setColorScheme(scheme), S_OK);
    }
    made.on(1).master()->background().item(1)->setFill(
        drawing::Fill::gradient({{Color(Color::Background2), 0}, {Color::fromRgb(0xFF000000), 1}}));

    ASSERT_EQ(made.tool().change([&] { return LookColors(look).applyTo({&made.on(1)}); }), S_OK);

    // qGray gives 78 for the blue and 159 for the cyan accent, so a ground painted in the accent
    // would fail.
    EXPECT_LE(qGray(made.painted(1).pixel(5, 5)), qGray(blue));
}

TEST(WrittenColors, aPanelInTheColourOfItsPageGoesWithItOntoALightOne)
{
    constexpr QRgb cream = 0xFFFBF4E4;
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    CustomLayout& layout = *made.on(1).layout();
    layout.setFollowMasterBackground(false);
    layout.background().item(1)->setFill(drawing::Fill::solid(Color::fromRgb(cream)));
    layout.shapes().addShape("rect", 30, 30, 900, 480)->setFill(drawing::Fill::solid(Color::fromRgb(cream)));
    _Master& look = made.on(1).design()->duplicate()->master();

    ASSERT_EQ(made.tool().change([&] { return LookColors(look).applyTo({&made.on(1)}); }), S_OK);

    const QImage page = made.painted(1);
    // Rules out that the two pixels agree only because nothing has changed.
    EXPECT_NE(page.pixel(5, 5), cream);
    EXPECT_EQ(page.pixel(page.width() / 2, page.height() / 2), page.pixel(5, 5));
}

TEST(WrittenColors, paleArtOfAPageGoesWithTheLookAndStaysPale)
{
    constexpr QRgb yellow = 0xFFFFDE59, paleYellow = 0xFFFFF5CE, mint = 0xFFA8DCCB, lime = 0xFFD7F26B,
                   raspberry = 0xFFA81F5F;
    const TestRuntime runtime;
    testApplication();
    const struct {
        std::vector<QRgb> colors; // from the left
        QSizeF size;
        // The limit lies just under the lightness of the first colour itself, 0.90 for the pale
        // yellow and 0.76 for mint. Lime has none.
        double leastLight;
    } cases[] = {{{lime}, {960, 45}, 0},
                 {{paleYellow, yellow, paleYellow, yellow, paleYellow, yellow}, {150, 200}, 0.85},
                 {{mint}, {960, 80}, 0.7}};
    for (const auto& [colors, size, leastLight] : cases) {
        SCOPED_TRACE(QColor(colors.front()).name().toStdString());
        Deck made = deck().slide();
        Shapes& art = made.on(1).layout()->shapes();
        // The columns of the second case begin 160 apart and are 150 wide, and the first is pale,
        // so the pixel at 5, 5 shows the tint and not the yellow.
        for (size_t i = 0; i < colors.size(); ++i)
            art.addShape("rect", 160 * float(i), 0, float(size.width()), float(size.height()))
                ->setFill(drawing::Fill::solid(Color::fromRgb(colors[i])));
        _Master& look = made.on(1).design()->duplicate()->master();
        drawing::ThemeColorScheme scheme = look.colorScheme();
        scheme.setColor(Color::Accent1, Color::fromRgb(raspberry));
        ASSERT_EQ(look.setColorScheme(scheme), S_OK);

        ASSERT_EQ(made.tool().change([&] { return LookColors(look).applyTo({&made.on(1)}); }), S_OK);

        const QColor now = made.painted(1).pixelColor(5, 5);
        // Raspberry has more blue than green, 95 against 31, while lime, mint and both yellows
        // have more green, so this tells the new hue from the old.
        EXPECT_GT(now.blue(), now.green());
        EXPECT_GT(now.lightnessF(), leastLight);
    }
}

TEST(WrittenColors, barsOfAChartInAColourOfThePageGoWithIt)
{
    const drawing::Fill rust = drawing::Fill::solid(Color::fromRgb(0xFFA23B21));
    const TestRuntime runtime;
    testApplication();
    const Deck talk = deckFrom(readFile(sampleTalk()));
    _Slide& slide = talk.on(11);
    slide.layout()->setFollowMasterBackground(false);
    // With a spread of 26 this brown is just a dark tone and takes dk2, which leaves accent1 to
    // the rust of the strip.
    slide.layout()->background().item(1)->setFill(drawing::Fill::solid(Color::fromRgb(0xFF2A1610)));
    slide.layout()->shapes().addShape("rect", 0, 0, 60, 540)->setFill(rust);
    const std::vector<Shape*> shapes = slide.shapes().range().shapes();
    Shape& chart = **std::ranges::find(shapes, int(TriTrue), &Shape::hasChart);
    // Reads the chart anew at each call, so the last call sees what the look has done.
    const auto bars = [&] {
        std::vector<chart::Element> elements = chart::Chart(chart).elements();
        return *std::ranges::find(elements, chart::ElementType::Series, &chart::Element::type);
    };
    ASSERT_EQ(talk.tool().change([&] { return bars().setFill(rust); }), S_OK);
    _Master& look = slide.design()->duplicate()->master();
    drawing::ThemeColorScheme scheme = look.colorScheme();
    scheme.setColor(Color::Accent1, Color::fromRgb(0xFF1F5FA8));
    ASSERT_EQ(look.setColorScheme(scheme), S_OK);

    ASSERT_EQ(talk.tool().change([&] { return LookColors(look).applyTo({&slide}); }), S_OK);

    // Compares the name and not the colour, since nameInCharts may add a darkening.
    EXPECT_EQ(bars().fill()->color().getScheme(), Color::Accent1);
}

TEST(WrittenColors, twoDarkTonesThatTouchDontBecomeOne)
{
    constexpr float seen = 1.2f;
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    _Slide& cover = made.on(1);
    cover.layout()->setFollowMasterBackground(false);
    // This navy and that of the strip both count as dark tones and would both become plain dk2,
    // with a contrast of 1 between them.
    cover.layout()->background().item(1)->setFill(drawing::Fill::solid(Color::fromRgb(0xFF16335E)));
    cover.layout()
        ->shapes()
        .addShape("rect", 0, 480, 960, 60)
        ->setFill(drawing::Fill::solid(Color::fromRgb(0xFF0A1830)));
    _Master& look = cover.design()->duplicate()->master();
    drawing::ThemeColorScheme scheme = look.colorScheme();
    scheme.setColor(Color::Dark2, Color::fromRgb(0xFF502840));
    ASSERT_EQ(look.setColorScheme(scheme), S_OK);

    ASSERT_EQ(made.tool().change([&] { return LookColors(look).applyTo({&cover}); }), S_OK);

    const QImage now = made.painted(1);
    EXPECT_GE(drawing::contrast(now.pixel(5, 5), now.pixel(5, now.height() - 5)), seen);
}

TEST(WrittenColors, theStripBelowAPhotoTakesTheGroundOfTheLookWhateverThePhotoShows)
{
    const TestRuntime runtime;
    testApplication();
    for (const QRgb photo : {0xFFC8C0B0U, 0xFF202830U}) {
        Deck made = deck().slide();
        CustomLayout& layout = *made.on(1).layout();
        layout.setFollowMasterBackground(false);
        layout.background().item(1)->setFill(drawing::Fill::solid(Color::fromRgb(0xFF000000)));
        // The photo ends at 470 and leaves a strip of 70 below, where the pixel is read.
        made.picture(plainImage(QColor(photo))).at(0, 0, 960, 470);
        _Master& look = made.on(1).design()->duplicate()->master();

        ASSERT_EQ(made.tool().change([&] { return LookColors(look).applyTo({&made.on(1)}); }), S_OK);

        const QImage page = made.painted(1);
        EXPECT_EQ(page.pixel(5, page.height() - 5), 0xFFFFFFFF);
    }
}
