/*
 * Checks which fills picked by hand come back after giveAccents has painted their shapes in
 * accents inside changeLook. Each test puts bars on slides, hands those of one slide to
 * giveAccents and compares fills: a colour has stayed if the fill equals the former plain one, and
 * has followed the look if it differs.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

#include <array>

using drawing::Color;
using drawing::Fill;

namespace
{

Fill plain(QRgb color)
{
    return Fill::solid(Color::fromRgb(color));
}

Shape& addBar(Deck& made, const QRectF& frame, QRgb color)
{
    Shape& bar = made.shape().lastShape();
    bar.setFrame(frame);
    bar.setFill(plain(color));
    return bar;
}

// What every change of a look does to what was coloured by hand.
void giveAccents(_Slide& slide, const std::vector<Shape*>& shapes)
{
    // ASSERT_EQ needs a function that returns void, and a failure ends this helper alone, not the
    // test that calls it.
    ASSERT_EQ(slide.presentation().transactionTool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors, [&] {
            // The first shape asks for accent 1, the fourth for accent 4, so each gets a number of
            // its own.
            for (size_t i = 0; i < shapes.size(); ++i)
                shapes[i]->setFill(Fill::solid(accent(1 + int(i))));
            return S_OK;
        });
    }),
              S_OK);
}

} // namespace

TEST(DeckColors, thoseOfOneSlideStayAndThoseOfAllFollowTheLook)
{
    const TestRuntime runtime;
    testApplication();
    constexpr std::array materials{0xFFB5533C, 0xFF1F7A91, 0xFF6B8E3D};
    for (const bool areOfDeck : {false, true}) {
        Deck made = deck();
        std::vector<Shape*> bars;
        for (int slide = 1; slide <= 6; ++slide) {
            made.slide();
            // With false, only slide 1 has the bars, fewer than the 3 slides that usualColors asks
            // for; with true, all 6 have them.
            if (slide > 1 && !areOfDeck)
                continue;
            for (size_t i = 0; i < materials.size(); ++i) {
                Shape& bar = addBar(made, {100 + 200 * double(i), 60.0 + 30 * slide, 180, 80}, materials[i]);
                if (slide == 1)
                    bars.push_back(&bar);
            }
        }
        giveAccents(made.on(1), bars);
        for (size_t i = 0; i < materials.size(); ++i)
            EXPECT_EQ(bars[i]->fill() == plain(materials[i]), !areOfDeck) << i;
    }
}

TEST(DeckColors, whiteThingsBeforeWhatKeepsItsColourStayWhite)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb sky = 0xFF3FA7A0, roof = 0xFFC0504D, white = 0xFFFFFFFF;
    Deck made = deck().slide().slide().slide().slide().slide();
    // The third lies within the frame of the first, 300 to 420 inside 100 to 700; the fourth
    // starts at 750, beside it. Five slides are just enough for ownColorsAmong.
    const std::vector<Shape*> shapes{&addBar(made, {100, 100, 600, 300}, sky), &addBar(made, {200, 300, 500, 60}, roof),
                                     &addBar(made, {300, 150, 120, 40}, white),
                                     &addBar(made, {750, 150, 120, 90}, white)};
    giveAccents(made.on(5), shapes);
    EXPECT_EQ(shapes[2]->fill(), plain(white));
    EXPECT_NE(shapes[3]->fill(), plain(white)); // a card on the page
}

TEST(DeckColors, whatWordsNameBesideThoseOfAnotherColourStaysAsTheyDo)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb orange = 0xFFED7D31, blue = 0xFF2F5597; // as the theme's first accent
    for (const bool isNamed : {true, false}) {
        Deck made = deck().slide().slide().slide().slide().slide();
        const std::vector<Shape*> shapes{&addBar(made, {100, 200, 40, 40}, blue),
                                         &addBar(made, {140, 215, 400, 12}, orange)};
        double left = 60;
        // Orange words are there in both rounds, blue ones only in the first; in the second, the
        // blue square has no words in its colour.
        for (const auto& [words, color] : {std::pair("Root", isNamed ? blue : 0xFF000000), {"Stem", orange}}) {
            made.textBox(words)
                .at(left, 300, 120, 40)
                .lastShape()
                .textFrame()
                .textRange()
                .font()
                .setColor(Color::fromRgb(color));
            left += 240;
        }
        giveAccents(made.on(5), shapes);
        EXPECT_EQ(shapes[1]->fill(), plain(orange));
        EXPECT_EQ(shapes[0]->fill() == plain(blue), isNamed);
    }
}
