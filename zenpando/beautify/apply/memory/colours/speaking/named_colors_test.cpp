/*
 * Paints a headline and a text box in one orange, turns both into the first accent and looks which
 * of them gets its orange back. The box does when the colour's name is its whole text, and does
 * not with "Orange juice". The headline loses the orange in both rounds.
 */
#include "zenpando/beautify/apply/memory/colours/speaking/speaking_colors_test.h"

TEST(NamedColors, aWordKeepsTheColourThatItNamesWithItsBoxThoughHeadlinesHadIt)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb orange = 0xFFC55A11;
    for (const auto& [word, stays] : {std::pair("Orange", true), {"Orange juice", false}}) {
        Deck made = deck().slide(LayoutTitleOnly);
        TextRange title = made.shape(1, 1).textFrame().textRange();
        title.setText("How I mark a message");
        title.font().setColor(Color::fromRgb(orange));
        made.textBox("The matrix language is Welsh, and these are its words").at(50, 400, 600, 60);
        Font key = made.textBox(word).at(50, 300, 300, 60).lastShape().textFrame().textRange().font();
        key.setColor(Color::fromRgb(orange));
        ASSERT_EQ(changeColors(made,
                               [&] {
                                   // Both leave the orange for the same accent, so only the word
                                   // makes the rounds differ.
                                   title.font().setColor(accent(1));
                                   key.setColor(accent(1));
                                   return S_OK;
                               }),
                  S_OK);
        EXPECT_EQ(key.color() == Color::fromRgb(orange), stays);
        EXPECT_NE(title.font().color(), Color::fromRgb(orange));
    }
}
