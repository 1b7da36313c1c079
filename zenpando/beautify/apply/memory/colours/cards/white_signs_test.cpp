/*
 * Draws a white sign on a navy disc, recolours both and checks the sign after RepeatedColors has
 * put things right, so WhiteSigns is tried as part of that larger step.
 */
#include "zenpando/beautify/apply/memory/colours/cards/white_signs.h"

#include "zenpando/beautify/apply/memory/colours/drawings/drawn_parts_test.h"
#include "zenpando/beautify/apply/memory/colours/repeated_colors.h"

TEST(WhiteSigns, onColouredDiscsTheyTakeNoAccent)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb white = 0xFFFFFFFF, pink = 0xFFF075B5, cyan = 0xFF46C2EC, lemon = 0xFFFFF59D;
    const Color ink(Color::Text1);
    // On cyan white can still be seen and returns; on lemon it would be lost, so the text colour
    // is due; on a white disc the pink stays.
    for (const auto& [disc, expected] :
         {std::pair(cyan, Color::fromRgb(white)), {lemon, ink}, {white, Color::fromRgb(pink)}}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        const std::vector<Shape*> parts = draw(made, {{{100, 200, 90, 90}, navy}, {{130, 230, 30, 30}, white}});
        const RepeatedColors before({&slide});
        parts.front()->setFill(Fill::solid(Color::fromRgb(disc)));
        parts.back()->setFill(Fill::solid(Color::fromRgb(pink)));

        ASSERT_EQ(before.keep(), S_OK);

        EXPECT_EQ(parts.back()->fill(), Fill::solid(expected));
    }
}
