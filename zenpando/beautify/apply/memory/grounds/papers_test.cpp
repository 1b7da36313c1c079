/*
 * Checks which pictures and sheets take the colours of a changed page and which stay as they are.
 * Small decks are built with plain, inked or lined pictures, then the look, the mapping or the
 * papers alone are changed. The results are read from painted pixels where the look matters, and
 * from the number of effects where it matters whether a picture was touched.
 */
#include "zenpando/beautify/apply/memory/changed_colors_test.h"
#include "zenpando/beautify/apply/memory/grounds/papers.h"
#include "zenpando/beautify/apply/memory/grounds/sheets.h"
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/design.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <QPainter>

#include <gtest/gtest.h>

// Behind the words as a picture, or as the ground of the slide, which a look would have left bare.
TEST(SlideMemory, palePaperTakesTheColoursOfADarkPage)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isPicture : {true, false}) {
        Deck made = deck().slide().picture(plainImage(QColor(240, 240, 240))).at(0, 0, 960, 540);
        _Slide& slide = made.on(1);
        // Moves the picture from the shape into the slide's own ground, so that the same paper is
        // tried on both paths of takeFrom.
        if (!isPicture) {
            slide.setFollowMasterBackground(false);
            slide.background().item(1)->setFill(made.lastShape().drawing().picture());
            made.lastShape().remove();
        }
        made.textBox("Harvest").at(60, 200, 400, 60);
        const auto lightness = [&] { return made.painted(1).pixelColor(5, 5).lightness(); };
        const auto lightnessOfWords = [&] {
            // The text box was added last, so lastShape means the words here and no longer the
            // picture.
            const drawing::Color color = made.lastShape().textFrame().textRange().font().color();
            return QColor(color.toRgb(slide.themeAgent().interpreter())).lightness();
        };
        EXPECT_EQ(lightness(), 240);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors, [&]() -> HRESULT {
                // The papers are taken before the mapping turns dark and put back after it. In
                // between the ground is plain.
                Papers papers;
                papers.takeFrom(slide);
                slide.master()->setColorMapping(drawing::SchemeColorMapping::dark());
                return papers.putBack();
            });
        }),
                  S_OK);
        // Paper of 240 is nearly white, so the duotone brings it close to the dark page, while the
        // words have to turn light.
        EXPECT_LT(lightness(), 60) << isPicture;
        EXPECT_GT(lightnessOfWords(), 200) << isPicture;
    }
}

TEST(SlideMemory, whitePaperOnAWhitePageTurnsCreamWithIt)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb cream = 0xFFFFFAEE, green = 0xFFE0F4E4;
    // On white the paper couldn't be told from the page, so it has to go along to cream. On green
    // it was already seen as a white sheet and stays one.
    for (const QRgb former : {0xFFFFFFFF, green}) { // on which it was seen
        // With 900 of 960 points in width the share is 0.94, enough to count as lying behind the
        // whole slide.
        Deck made = deck().slide().picture(plainImage(Qt::white)).at(0, 0, 900, 540);
        made.textBox("Harvest").at(60, 200, 400, 60);
        made.slide().picture(plainImage(Qt::white)).at(0, 0, 900, 540);
        Shape& page = *made.on(1).master()->background().item(1);
        const auto paint = [&](QRgb color) {
            return page.setFill(drawing::Fill::solid(drawing::Color::fromRgb(color)));
        };
        paint(former);
        ASSERT_EQ(changeColors(made,
                               [&] {
                                   drawing::ThemeColorScheme scheme = made.on(1).master()->colorScheme();
                                   // The duotone ends in Background1, so the scheme has to turn
                                   // cream as well as the painted ground. With the ground alone
                                   // changed, the paper would stay white.
                                   scheme.setColor(drawing::Color::Light1, drawing::Color::fromRgb(cream));
                                   made.on(1).master()->setColorScheme(scheme);
                                   return paint(cream);
                               }),
                  S_OK);
        EXPECT_EQ(made.painted(1).pixel(5, 5) == cream, former != green);
    }
}

TEST(SlideMemory, onlyPaperBehindWordsTurnsDarkAndKeepsItsEffects)
{
    const TestRuntime runtime;
    testApplication();
    const QImage paper = plainImage(QColor(240, 240, 240)).scaled(960, 540);
    QImage scan = paper;
    QPainter painter(&scan);
    // Marks of 2 by 4 in cells of 8 by 12 darken a twelfth of the area. Averaged, 240 falls to
    // about 220, still above the 200 of isPaleAndGray, so it takes hasInk to tell the scan from
    // paper.
    for (int y = 40; y < 500; y += 12) // lines of letters
        for (int x = 40; x < 900; x += 8)
            painter.fillRect(x, y, 2, 4, Qt::black);
    painter.end();
    using drawing::BlipEffect;
    const BlipEffect clear{BlipEffect::Kind::Alpha, 0.5}, gray{BlipEffect::Kind::Grayscale},
        none{BlipEffect::Kind::Luminance};
    const struct {
        QImage picture;
        BlipEffect effect;
        bool hasWords;
        int effects;
        // Transparent paper gets the duotone as a second effect, but not without words, and
        // grayscale keeps it out. The scan is left alone until it comes again in the deck.
        bool comesAgain = false;
    } cases[] = {{paper, clear, true, 2}, {paper, clear, false, 1}, {paper, gray, true, 1},
                 {paper, none, true, 1},  {scan, clear, true, 1},   {scan, clear, true, 2, true}};
    for (const auto& [picture, effect, hasWords, effects, comesAgain] : cases) {
        Deck made = deck().slide(LayoutTitleOnly).picture(picture).at(0, 0, 960, 540);
        Shape& shape = made.lastShape();
        drawing::Fill fill = shape.drawing().picture();
        fill.mutableBlip().setEffects({effect});
        ASSERT_EQ(shape.drawing().setPicture(fill), S_OK);
        made.shape(1, 1).remove();
        ASSERT_EQ(made.on(1).AddHeadersFooters(made.on(1).layout()->GetHeadersFooters(), false), S_OK);
        // Gives the slide a footer with text, so that the cases without words show that a number
        // alone doesn't make the picture a backdrop.
        made.on(1).GetHeadersFooters().item(1)->textFrame().textRange().setText("7");
        if (hasWords)
            made.textBox("Harvest").at(60, 200, 400, 60);
        if (comesAgain)
            made.slide().picture(picture);
        ASSERT_EQ(made.tool().change([&] { return colorPapers(made.on(1)); }), S_OK);
        EXPECT_EQ(shape.drawing().picture().blip().effects().size(), effects);
        // The effect that was set has to stay in front. For none it is expected to be gone, and
        // the one effect counted is the duotone.
        EXPECT_EQ(shape.drawing().picture().blip().effects().front() == effect, effect != none);
    }
}

TEST(Papers, aPlotWithAColouredLineIsNoneThoughItComesAgain)
{
    const TestRuntime runtime;
    testApplication();
    for (const QColor& color : {QColor(Qt::red), QColor(Qt::gray)}) {
        QImage plot(960, 540, QImage::Format_RGB32);
        plot.fill(Qt::white);
        QPainter(&plot).fillRect(0, 270, 960, 2, color);
        // The share is 600 / 960 = 0.625, below 0.9, so the plot needs the second slide to count
        // as paper at all.
        Deck made = deck().slide().picture(plot).at(100, 150, 600, 340);
        const Shape& shape = made.lastShape();
        made.textBox("Harvest").at(60, 20, 400, 60);
        made.slide().picture(plot);
        ASSERT_EQ(made.tool().change([&] { return colorPapers(made.on(1)); }), S_OK);
        // The grey line is lighter than 128 and is no ink, so that plot is recoloured. The red one
        // must be left without effects, or its line would lose its colour.
        EXPECT_EQ(shape.drawing().picture().blip().effects().isEmpty(), color == Qt::red);
    }
}

TEST(SlideMemory, sheetsTurnDarkWithTheirPage)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    made.shape().fill(drawing::Color::fromQColor(Qt::white)).at(40, 40, 600, 460);
    made.shape().fill(drawing::Color::fromQColor(Qt::white)).at(700, 100, 150, 200);
    made.on(1).master()->setColorMapping(drawing::SchemeColorMapping::dark());
    ASSERT_EQ(made.tool().change([&] { return darkenSheets(made.on(1)); }), S_OK);
    EXPECT_LT(made.painted(1).pixelColor(300, 300).lightness(), 100);
    // The small card still resolves to white under the dark mapping, so it was left out, unlike
    // the large sheet.
    EXPECT_EQ(made.shape(1, 2).fill().color().toRgb(made.on(1).themeAgent().interpreter()), qRgb(255, 255, 255));
}
