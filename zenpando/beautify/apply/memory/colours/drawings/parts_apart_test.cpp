/*
 * Turns the head of a drawn bee green and expects it black again, while the same drawing with a
 * word on it keeps the green.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/drawn_parts_test.h"

TEST(PartsApart, theHeadOfABeeStaysAsBlackAsItsStripes)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb black = 0xFF2B1B0E, yellow = 0xFFF2B600, leaf = 0xFF1F6B3A;
    for (const bool isFigure : {true, false}) {
        const char* text = isFigure ? "" : "Hive"; // a chart of names
        Deck made = deck().slide();
        // The stripes on the yellow body are the pairs without which nothing would be remembered.
        // Four of five parts stay, the yellow one among them, so the figure is torn.
        const std::vector<Shape*> parts = draw(made, {{{70, 146, 100, 46}, yellow, "ellipse", text},
                                                      {{100, 150, 8, 38}, black},
                                                      {{119, 150, 8, 38}, black},
                                                      {{138, 150, 8, 38}, black},
                                                      {{158, 154, 28, 28}, black, "ellipse"}});
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Colors,
                              [&] { return parts.back()->setFill(Fill::solid(Color::fromRgb(leaf))); });
        }),
                  S_OK);
        // With the word, the head must not be black.
        EXPECT_EQ(parts.back()->fill() == Fill::solid(Color::fromRgb(black)), isFigure);
    }
}
