/*
 * Darkens a slide with a blue strip and three grey bars: the strip must keep its fill, and two of
 * the bars must share one, if the bars cross, and not otherwise.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/drawn_parts_test.h"

TEST(StreetMaps, waterStaysBlueAndTheStreetsAlike)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb street = 0xFFD9D9D9, water = 0xFFBDD7EE, house = 0xFF5F5B6B;
    for (const bool areCrossing : {true, false}) {
        Deck made = deck().slide();
        // Moved by 700 and 350, the upright bars begin at 914 and 850, beyond the long one's end
        // at 670.
        const double left = areCrossing ? 0 : 700;
        const std::vector<Shape*> parts = draw(made, {{{0, 430, 960, 80}, water},
                                                      {{30, 250, 640, 26}, street, "rect", "Harbour Street"},
                                                      {{214 + left, 90, 24, 340}, street},
                                                      {{500 + left / 2, 250, 24, 180}, street},
                                                      {{62, 180, 104, 50}, house, "rect", "Bookshop"}});
        darken(made, parts);
        EXPECT_EQ(parts[0]->fill() == Fill::solid(Color::fromRgb(water)), areCrossing);
        EXPECT_EQ(parts[1]->fill() == parts[2]->fill(), areCrossing);
    }
}
