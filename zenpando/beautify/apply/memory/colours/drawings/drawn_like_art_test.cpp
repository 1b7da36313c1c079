/*
 * Checks that shapes whose fill and edge are kept under two different colours get both back after
 * a change to theme colours.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/drawn_like_art.h"

#include "host/document/fillformat.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;
using drawing::Fill;

TEST(DrawnLikeArt, keepsItsEdgeBesideItsFillWhereBothColoursStay)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb blue = 0xFF174A94, amber = 0xFFFFC000;
    const Fill fill = Fill::solid(Color::fromRgb(blue)), edge = Fill::solid(Color::fromRgb(amber));
    Deck made = deck().slide();
    // Three are the fewest that keep() takes for a drawing; with two it would return S_FALSE and
    // restore nothing.
    for (int i = 0; i < 3; ++i) {
        made.shape().at(100 + 200 * i, 200, 120, 80).fill(fill.color());
        made.lastShape().lineFormat().setForeColor(edge.color());
    }
    const DrawnLikeArt before(colored::thingsOf(made.on(1), made.on(1).themeAgent().interpreter()));
    ASSERT_EQ(made.tool().change([&] {
        for (Shape* shape : made.on(1).shapes().range()) {
            shape->setFill(Fill::solid(Color(Color::Accent2)));
            shape->lineFormat().setForeColor(Color(Color::Accent3));
        }
        // Each colour brings only half of a look: with blue alone, the edges would stay in
        // Accent3. The second colour must add to the first, not replace it.
        return before.keep(made.on(1), {blue, amber});
    }),
              S_OK);
    for (const Shape* shape : made.on(1).shapes().range()) {
        EXPECT_EQ(shape->fill(), fill);
        EXPECT_EQ(shape->line().fill(), edge);
    }
}
