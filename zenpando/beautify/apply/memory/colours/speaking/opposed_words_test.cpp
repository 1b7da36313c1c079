/*
 * Writes the same words three times on a slide, the last in blue, repaints them in accents and
 * looks which get their inks back. Red and green do, as equal texts in nothing but the two. With
 * orange in the place of red, none does.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

#include <array>

using drawing::Color;

TEST(OpposedWords, stayInEqualTextsBesideABlueNote)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb red = 0xFFC62828, green = 0xFF2E7D32, orange = 0xFFC55A11, blue = 0xFF1F4E9E;
    for (const QRgb first : {red, orange}) {
        Deck made = deck().slide();
        const std::array inks{first, green, blue};
        std::vector<Font> words;
        for (size_t i = 0; i < inks.size(); ++i) {
            // The blue box is half as wide, which sets it apart from the two, though its words are
            // the same.
            made.textBox("Like this").at(40 + 200 * float(i), 300, i < 2 ? 180 : 90, 40);
            words.push_back(made.lastShape().textFrame().textRange().font());
            words.back().setColor(Color::fromRgb(inks[i]));
        }
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
                for (size_t i = 0; i < inks.size(); ++i)
                    words[i].setColor(accent(1 + int(i)));
                return S_OK;
            });
        }),
                  S_OK);
        for (size_t i = 0; i < inks.size(); ++i)
            EXPECT_EQ(words[i].color() == Color::fromRgb(inks[i]), first == red && i < 2) << i;
    }
}
