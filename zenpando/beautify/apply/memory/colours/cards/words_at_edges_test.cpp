/*
 * Places a text box near the top of an ellipse and checks whether moveWordsOntoAreas shifts it to
 * the right, for light and dark discs and for words that stick out by a little, by much or not at
 * all.
 */
#include "zenpando/beautify/apply/memory/colours/cards/words_at_edges.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

TEST(WordsAtEdges, goOntoALightDiscWhereALetterAloneStandsBesideIt)
{
    constexpr QRgb yellow = 0xFFFFE39A, night = 0xFF0F1830;
    const struct {
        const char* what;
        QRgb disc;
        float left;
        bool move;
    } cases[] = {{"a letter", yellow, 170, true},
                 {"half of the words", yellow, 110, false},
                 {"none", yellow, 250, false},
                 {"a letter beside a dark disc", night, 170, false}};
    for (const auto& [what, disc, left, move] : cases) {
        Deck made = deck().slide();
        // At the mid-height of the words, y = 167, the ellipse reaches from about 170 to 470, so a
        // box at 170 starts right at its rim and one at 110 well outside.
        Shape& area = *made.on(1).shapes().addShape("ellipse", 100, 120, 440, 350);
        area.setFill(drawing::Fill::solid(drawing::Color::fromRgb(disc)));
        Shape& words = made.textBox("Honey bees").at(left, 147, 250, 40).lastShape();

        moveWordsOntoAreas(made.on(1));

        EXPECT_EQ(words.left() > left, move) << what;
        // Even a text that moves has to stay within 30 points of its place.
        EXPECT_LT(words.left(), left + 30) << what;
    }
}
