/*
 * Applies a look to small decks made in memory and checks the result in painted pixels or in the
 * colours of shapes. The look is usually a duplicate of the slide's own design with a few changes,
 * so a test can alter it without touching the master that the slide stands on. Changes run inside
 * change() of the deck's tool, as applyTo expects to be within its caller's step. The pixels are
 * read near the edges, where only the page or its art is painted.
 */
#include "zenpando/beautify/apply/memory/colours/look_colors.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <QPainter>

#include <gtest/gtest.h>

#include <array>

TEST(LookColors, reachTheGroundThatASlideHasOfItsOwn)
{
    constexpr QRgb green = 0xFF23402B, black = 0xFF202020, blue = 0xFF2255CC;
    const TestRuntime runtime;
    testApplication();
    // Two fixed grounds for the two ways through takeGroundColor: the green has a saturation of
    // 0.45 and takes a colour of the look, the near black has 0 and stays.
    for (const QRgb ground : {green, black}) {
        Deck made = deck().slide().slide().textBox("Questions?");
        _Master& look = made.on(1).design()->duplicate()->master();
        drawing::ThemeColorScheme scheme = look.colorScheme();
        scheme.setColor(drawing::Color::Accent1, drawing::Color::fromRgb(blue));
        ASSERT_EQ(look.setColorScheme(scheme), S_OK);
        _Slide& end = made.on(2);
        end.setFollowMasterBackground(false);
        end.background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(ground)));
        ASSERT_EQ(made.tool().change([&] { return LookColors(look).applyTo({&end}); }), S_OK);
        const QColor seen = made.painted(2).pixelColor(5, 5);
        // Only the look's blue accent can make blue exceed green here. In the grey 0x202020 both
        // are equal, so the comparison is false as expected.
        EXPECT_EQ(seen.blue() > seen.green(), ground == green);
        EXPECT_LT(seen.lightnessF(), 0.5);
    }
}

TEST(LookColors, reachThePageBesideAPictureAndTakeThePlaceOfSoftLight)
{
    const TestRuntime runtime;
    testApplication();
    QImage glow(96, 54, QImage::Format_RGB32);
    QLinearGradient light(0, 0, 0, glow.height());
    // Runs from top to bottom, so that a glow left in place would show as two different pixels at
    // the same x.
    light.setStops({{0, QColor(10, 50, 70)}, {1, QColor(30, 120, 160)}});
    QPainter(&glow).fillRect(glow.rect(), light);
    // The invalid colour stands for the glow as the master's background. The other two are a light
    // and a dark photo on the layout.
    for (const QColor& picture : {QColor(), QColor(235, 200, 135), QColor(130, 10, 10)}) {
        Deck made = deck().slide().textBox("Bread").at(60, 200, 300, 60);
        _Slide& cover = made.on(1);
        _Master& look = cover.design()->duplicate()->master();
        ASSERT_EQ(look.setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
        if (!picture.isValid()) {
            cover.master()->background().item(1)->setFill(
                drawing::Fill::picture(drawing::PictureAtom::fromImage(glow)));
        } else {
            cover.layout()->setFollowMasterBackground(false);
            cover.layout()->background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFFFBF4E6)));
            // On a page of 960 by 540 the photo covers 0.57, just under the 0.6 up to which
            // standsOnPage accepts it. Its left edge at 410 leaves x = 5 to the page.
            cover.layout()->shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(picture)),
                                                QRectF(410, 0, 550, 540));
        }
        ASSERT_EQ(made.tool().change([&] { return LookColors(look).applyTo({&cover}); }), S_OK);
        // Equal at the top and near the bottom: the ground is one plain colour, whatever was there
        // before.
        EXPECT_EQ(made.painted(1).pixelColor(5, 5), made.painted(1).pixelColor(5, 500)) << picture.red();
        EXPECT_LT(made.painted(1).pixelColor(5, 5).lightnessF(), 0.2) << picture.red();
    }
}

TEST(LookColors, leaveALightSheetTheFrameThatThePageIsAroundIt)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().textBox("Sources").at(100, 200, 300, 60);
    _Slide& cover = made.on(1);
    _Master& look = cover.design()->duplicate()->master();
    cover.layout()->setFollowMasterBackground(false);
    cover.layout()->background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF2F6073)));
    // The sheet covers 0.74 of the page, so the page is light by its share, but the margins of 43
    // and 50 leave the whole rim in the colour of the ground.
    cover.layout()
        ->shapes()
        .addShape("rect", 43, 50, 874, 440)
        ->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFFFBF6E9)));
    ASSERT_EQ(made.tool().change([&] { return LookColors(look).applyTo({&cover}); }), S_OK);
    // The pixel is in the margin. A white ground of the look would have a lightness of 1.
    EXPECT_LT(made.painted(1).pixelColor(5, 5).lightnessF(), 0.6);
}

TEST(LookColors, aCopyWithoutItsNeighboursKeepsWhatOnlyItsSlideHas)
{
    constexpr std::array materials{0xFFB5533C, 0xFF1F7A91, 0xFF6B8E3D};
    const TestRuntime runtime;
    testApplication();
    Deck talk = deck().slide();
    // Three colours that only the first slide has. The five slides added next make them rare in
    // the talk, which the copy alone can't show.
    for (size_t i = 0; i < materials.size(); ++i)
        talk.shape().at(100 + 200 * float(i), 90, 180, 80).fill(drawing::Color::fromRgb(materials[i]));
    talk.slide().slide().slide().slide().slide();
    Deck alone = deck();
    SlideRange copies;
    ASSERT_EQ(alone.tool().change([&] { return SlideRange({&talk.on(1)}).copyTo(alone.presentation(), 0, &copies); }),
              S_OK);
    _Slide& copy = *copies.item(1);
    _Master& look = copy.design()->duplicate()->master();
    drawing::ThemeColorScheme scheme = look.colorScheme();
    // All accents have 0x60 as their red part, which none of the three materials has, so a
    // material that took an accent would be noticed.
    for (int slot = drawing::Color::Accent1; slot <= drawing::Color::Accent6; ++slot)
        scheme.setColor(slot, drawing::Color::fromRgb(0xFF602080 + 0x18 * QRgb(slot)));
    ASSERT_EQ(look.setColorScheme(scheme), S_OK);
    // The slide of the talk goes along as the former one, since the copy has no neighbours to be
    // compared with.
    ASSERT_EQ(alone.tool().change([&] { return LookColors(look).applyTo({&copy}, &talk.on(1)); }), S_OK);
    // Shapes are counted from 1, the array from 0.
    for (int i = 0; i < int(materials.size()); ++i)
        EXPECT_EQ(copy.shapes().item(i + 1)->fill().color().toRgb(copy.themeAgent().interpreter()), materials[i]);
}

TEST(LookColors, aCopyAloneIsNoEndIfItsSlideIsNone)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isEnd : {true, false}) {
        Deck talk = deck().slide().slide().textBox("Harvest party").at(640, 240, 280, 40);
        // 600 of 960 is 0.625 of the page, more than the 0.6 that isPlainAndLight lets pass for a
        // picture without words beside it.
        talk.picture(plainImage(QColor(20, 80, 40), 60, 54)).at(0, 0, 600, 540);
        // One more slide after it, and the second is no longer the end of the talk. The copy is
        // the same in both cases.
        if (!isEnd)
            talk.slide();
        Deck alone = deck();
        SlideRange copies;
        ASSERT_EQ(
            alone.tool().change([&] { return SlideRange({&talk.on(2)}).copyTo(alone.presentation(), 0, &copies); }),
            S_OK);
        _Slide& copy = *copies.item(1);
        _Master& look = copy.design()->duplicate()->master();
        ASSERT_EQ(alone.tool().change([&] { return LookColors(look).applyTo({&copy}, &talk.on(2)); }), S_OK);
        // The pixel is at the bottom right, beside the photo. It stays white only if the slide was
        // not the end.
        EXPECT_EQ(alone.painted(1).pixelColor(950, 535) == QColor(Qt::white), !isEnd);
    }
}

TEST(LookColors, aSlideLeavesTheGroundOfItsDeckWhenAllOthersHave)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isDark : {true, false}) {
        Deck made = deck();
        // All four slides are on the same master, so its yellow is the ground of the whole deck.
        for (int i = 0; i < 4; ++i)
            made.slide().textBox("A letter from the headteacher").at(100, 200, 500, 60);
        _Slide& letter = made.on(2);
        letter.master()->background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFFFFC83D)));
        _Master& look = letter.design()->duplicate()->master();
        if (isDark)
            ASSERT_EQ(look.setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
        // Checked before the change: the blue part of the yellow is 61, far from white, and the
        // other slides have the same ground.
        EXPECT_TRUE(isOnGroundOfDeck(letter));
        ASSERT_EQ(made.tool().change([&] { return LookColors(look).applyTo({&letter}, nullptr, {&letter}); }), S_OK);
        const QColor seen = made.painted(2).pixelColor(5, 5);
        // Dark under a dark look and nearly white under a light one; the yellow, with a lightness
        // of about 0.62, fits neither.
        EXPECT_TRUE(isDark ? seen.lightnessF() < 0.3 : seen.lightnessF() > 0.95) << seen.name().toStdString();
    }
}

TEST(LookColors, aPageIsLightAroundManyBoxesBelowABand)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    made.on(1)
        .layout()
        ->shapes()
        .addShape("rect", 0, 20, 960, 100)
        ->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF4D1434)));
    // Four columns and three rows; i / 4 is a division of whole numbers. The boxes cover 0.18 of
    // the page and the band 0.19, which leaves about 0.63 light, more than the half that is
    // needed.
    for (int i = 0; i < 12; ++i)
        made.shape()
            .at(40 + 230 * float(i % 4), 150 + 120 * float(i / 4), 130, 60)
            .fill(drawing::Color::fromRgb(0xFFC00000));
    EXPECT_TRUE(isPlainAndLight(made.on(1), true));
}

TEST(LookColors, leaveArtThatRunsFromOneColourToOthersARun)
{
    using drawing::Color;
    constexpr QRgb green = 0xFFD0E1A3, cyan = 0xFF53C3EC, blue = 0xFF5C9CD5;
    const TestRuntime runtime;
    testApplication();
    for (const bool isDark : {true, false}) {
        Deck made = deck().slide().textBox("Sources").at(100, 60, 300, 60);
        _Slide& slide = made.on(1);
        _Master& look = slide.design()->duplicate()->master();
        drawing::ThemeColorScheme scheme = look.colorScheme();
        // The look gets this accent only. The scheme is used again below with two more colours for
        // the slide's own master, so the two differ.
        scheme.setColor(Color::Accent1, Color::fromRgb(0xFF46C2EC));
        ASSERT_EQ(look.setColorScheme(scheme), S_OK);
        for (const auto& [slot, color] :
             {std::pair(Color::Dark2, green), {Color::Light2, cyan}, {Color::Accent1, blue}})
            scheme.setColor(slot, Color::fromRgb(color));
        ASSERT_EQ(slide.master()->setColorScheme(scheme), S_OK);
        if (isDark)
            slide.master()->background().item(1)->setFill(drawing::Fill::solid(Color::fromRgb(0xFF191919)));
        // The stops are theme colours and not fixed ones, so the run changes with the scheme. Its
        // hues are about 76, 196 and 208 before.
        slide.layout()
            ->shapes()
            .addShape("rect", 0, 400, 960, 140)
            ->setFill(drawing::Fill::gradient(
                {{Color(Color::Dark2), 0}, {Color(Color::Light2), 0.5}, {Color(Color::Accent1), 1}}));
        ASSERT_EQ(made.tool().change([&] { return LookColors(look).applyTo({&slide}); }), S_OK);
        const QImage seen = made.painted(1);
        const auto hueAt = [&](int percent) {
            // At nine tenths of the height, which is 486 of 540 and inside the band that starts at
            // 400.
            return seen.pixelColor(seen.width() * percent / 100, seen.height() * 9 / 10).hslHue();
        };
        // The ends have to stay clearly apart, and the middle must not fall together with the
        // right end, or the run would be lost.
        EXPECT_GT(std::abs(hueAt(1) - hueAt(99)), 40) << isDark;
        EXPECT_GT(std::abs(hueAt(50) - hueAt(99)), 5) << isDark;
    }
}
