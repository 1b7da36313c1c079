/*
 * Checks both questions on small decks of plain rectangles and grounds whose areas are easy to
 * weigh against each other.
 */
#include "zenpando/document/slides/colours/fixed_colors.h"

#include "host/document/design.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;

TEST(FixedColors, mostOfWhatIsSeenCounts)
{
    const Color accent(Color::Accent1), picked = Color::fromRgb(0xFF7A1F5C), white = Color::fromRgb(0xFFFFFFFF);
    const struct {
        const char* name;
        Color band; // of the master
        Color card;
        bool isFixed;
    } cases[] = {
        {"all of the theme", accent, accent, false},    {"a small card by hand", accent, picked, false},
        {"a band by hand", picked, accent, true},       {"white is no colour", white, accent, false},
        {"nothing of the theme", picked, picked, true},
    };
    for (const auto& each : cases) {
        const Deck made = deck().slide(LayoutBlank).slide(LayoutBlank);
        // The band covers 960 * 100 = 96000 and shows on both slides, so it weighs 192000 against
        // 20000 for the card. The band therefore decides, unless it is white: then it enters
        // neither sum and the card is all that counts.
        made.on(1).master()->shapes().addShape("rect", 0, 0, 960, 100)->setFill(drawing::Fill::solid(each.band));
        made.on(2).shapes().addShape("rect", 100, 200, 200, 100)->setFill(drawing::Fill::solid(each.card));
        EXPECT_EQ(showsFixedColors(made.presentation()), each.isFixed) << each.name;
    }
    const Deck bright = deck().slide(LayoutBlank);
    EXPECT_EQ(mainColor(bright.presentation()), std::nullopt);
    // All are equally wide, so their heights stand for their areas. The two blues join to 110
    // against 100 for the red, and the larger blue stands for them. The grey is the largest but
    // has no hue to count.
    for (const auto& [height, color] :
         {std::pair(60, 0xFF4472C4), {100, 0xFF7A1F2B}, {50, 0xFF2F62B0}, {300, 0xFFE0E0E0}})
        bright.on(1).shapes().addShape("rect", 0, 0, 960, height)->setFill(drawing::Fill::solid(Color::fromRgb(color)));
    EXPECT_EQ(mainColor(bright.presentation()), 0xFF4472C4) << "shades of one hue count together";

    const Deck dark = deck().slide(LayoutBlank);
    // The ground fills the slide with a colour that is not one of the theme, but a master's ground
    // is put down as following it.
    dark.on(1).master()->background().item(1)->setFill(drawing::Fill::solid(picked));
    EXPECT_FALSE(showsFixedColors(dark.presentation())) << "a master's ground follows";
}
