/*
 * Draws a white diamond with a black drop on a white card and darkens the deck: both must stay
 * white if the diamond's edge is red, and neither if it is navy.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/drawn_parts_test.h"

TEST(SignsOnWhite, stayWhiteInTheDarkWithTheirLabelAndCardsDont)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb white = 0xFFFFFFFF, black = 0xFF000000;
    for (const QRgb edge : {red, navy}) {
        Deck made = deck().slide();
        const std::vector<Shape*> parts = draw(made, {{{270, 110, 400, 300}, white},
                                                      {{290, 198, 84, 84}, white, "diamond"},
                                                      {{320, 229, 24, 24}, black, "teardrop"}});
        for (const size_t framed : {0, 1}) {
            // The card gets a black line and the diamond the edge on trial, so the two runs differ
            // in that colour alone.
            drawing::Outline line = parts[framed]->line();
            line.setFill(Fill::solid(Color::fromRgb(framed ? edge : black)));
            parts[framed]->setLine(line);
        }
        darken(made, parts);
        for (const Shape* part : {parts[0], parts[1]})
            EXPECT_EQ(part->fill() == Fill::solid(Color::fromRgb(white)), edge == red);
    }
}
