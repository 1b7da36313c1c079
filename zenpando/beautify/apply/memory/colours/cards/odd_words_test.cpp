/*
 * Checks that a crimson figure stays as it is, and that its three equals become plain when a new
 * look turns them coral.
 */
#include "zenpando/beautify/apply/memory/colours/speaking/speaking_colors_test.h"

#include "zenpando/document/base/color_contrast.h"

TEST(OddWords, theRedFigureIsSeenFirstAlsoInARedLook)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb crimson = 0xFFC00000, coral = 0xFFD13B47, dark = 0xFF353535;
    Deck made = deck().slide();
    std::vector<Font> figures;
    // Equal boxes in one row, 220 points apart. The first is crimson and the rest a dark grey,
    // which has no hue and so leaves the first as the odd one.
    for (const char* words : {"68", "214", "31", "748"}) {
        made.textBox(words).at(20 + 220 * float(figures.size()), 200, 200, 60);
        figures.push_back(made.lastShape().textFrame().textRange().font());
        figures.back().setColor(Color::fromRgb(figures.size() == 1 ? crimson : dark));
    }
    ASSERT_EQ(changeColors(made,
                           [&] {
                               // Starts at 1, so the first figure keeps its crimson while the
                               // others move into its hue.
                               for (size_t other = 1; other < figures.size(); ++other)
                                   figures[other].setColor(Color::fromRgb(coral));
                               return S_OK;
                           }),
              S_OK);
    EXPECT_EQ(figures.front().color(), Color::fromRgb(crimson));
    for (size_t other = 1; other < figures.size(); ++other)
        EXPECT_EQ(figures[other].color(), Color(Color::Text1));
}
