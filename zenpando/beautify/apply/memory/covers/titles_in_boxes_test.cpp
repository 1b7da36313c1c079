/*
 * Builds a former deck and a restyled one side by side, each with a cover whose title sits in a
 * plain box and three slides with titles of their own, and hands the pairs to dressTitlesInBoxes
 * inside a change of the new deck. The box on the new cover is then read back for colour, heading
 * font and boldness.
 */
#include "zenpando/beautify/apply/memory/covers/titles_in_boxes.h"
#include "zenpando/beautify/apply/memory/former_slides.h"

#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;

TEST(TitlesInBoxes, takeLettersAndColourOfTitles)
{
    const TestRuntime runtime;
    testApplication();
    const Color blue = Color::fromRgb(0xFF203060), green = Color::fromRgb(0xFF2F6B2F), red(Color::Accent2);
    // Blue was the colour of the former titles, so a blue box goes red as the new titles are; a
    // green one keeps its colour and takes the letters alone. Neither a figure such as 42% nor a
    // box on a later slide of the former deck is touched.
    const struct {
        Color former, next;
        const char* words;
        bool isFirstOfDeck, takesLetters;
    } cases[] = {{blue, red, "Harvest", true, true},
                 {green, green, "Harvest", true, true},
                 {blue, blue, "42%", true, false},
                 {blue, blue, "Harvest", false, false}}; // the first one to be changed
    for (const auto& [former, next, boxed, isFirstOfDeck, takesLetters] : cases) {
        Deck before = deck(), now = deck();
        if (!isFirstOfDeck)
            before.slide();
        std::vector<SlideInLook> slides;
        for (int number = 1; number <= 4; ++number) {
            // An extra slide at the front of the former deck shifts the pairs by one: new slide 1
            // goes with former slide 2.
            const int formerNumber = isFirstOfDeck ? number : number + 1;
            for (Deck* one : {&before, &now}) {
                const bool isCover = number == 1;
                one->slide(isCover ? LayoutBlank : LayoutTitleOnly);
                if (isCover)
                    one->textBox({}).at(60, 200, 500, 60);
                TextRange words = one->shape(one == &now ? number : formerNumber, 1).textFrame().textRange();
                words.setText(isCover ? boxed : "Harvest");
                words.font().setSize(30);
                words.font().setColor(isCover ? former : one == &now ? red : blue);
                words.font().setBold(!isCover && one == &now);
            }
            slides.push_back({&before.on(formerNumber), &now.on(number), true});
        }
        drawing::ThemeFontScheme fonts = now.on(1).master()->fontScheme();
        drawing::FontCollection headings = fonts.majorFont();
        headings.setLatinFont("Caladea");
        fonts.setMajorFont(headings);
        ASSERT_EQ(now.on(1).master()->setFontScheme(fonts), S_OK);

        ASSERT_EQ(now.tool().change([&] { return dressTitlesInBoxes(slides); }), takesLetters ? S_OK : S_FALSE);

        const Font font = now.shape(1, 1).textFrame().textRange().font();
        EXPECT_EQ(font.color(), next);
        EXPECT_EQ(font.name() == "Caladea", takesLetters);
        EXPECT_EQ(font.bold(), takesLetters ? TriTrue : TriFalse);
    }
}
