/*
 * Checks that outline and fill come back below a bar that kept its blue, and stay as changed
 * otherwise. Each row builds a slide of its own, reads its things before the change, and calls
 * keep as the last step of the change, when card and bar have their new colours.
 */
#include "zenpando/beautify/apply/memory/colours/cards/headed_cards.h"
#include "zenpando/beautify/apply/memory/colours/drawings/drawn_parts_test.h"

TEST(HeadedCards, keepTheirEdgeAndTintBelowABarThatKeepsItsColour)
{
    const TestRuntime runtime;
    testApplication();
    const Color blue = Color::fromRgb(0xFF0B5AA8), paleBlue = Color::fromRgb(0xFFE9F1FA), white = Color::fromRgb(~0U),
                red = Color::fromRgb(0xFFB21E23), pink = Color::fromRgb(0xFFF6D5D8);
    // In the third row the bar turns red, so neither part of the card is restored. In the fourth
    // the edge was red below a blue bar, so it was never recorded and the new blue one stays.
    const struct {
        const char* about;
        Color area, edge;         // before
        Color nextArea, nextEdge; // in another look
        Color nextHead;
        bool comesBack;
    } cases[] = {
        {"a frame", white, blue, white, red, blue, true},
        {"a tint", paleBlue, white, pink, white, blue, true},
        {"a bar that has changed, too", paleBlue, blue, pink, red, red, false},
        {"another edge", white, red, white, blue, blue, false},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.about);
        Deck made = deck().slide();
        Shape& card = made.shape().at(100, 150, 300, 200).fill(one.area).lastShape();
        setLine(card, one.edge);
        // Its centre is at 130 + 20 = 150, just on the card's upper edge.
        Shape& head = made.shape().text("All year").at(150, 130, 200, 40).fill(blue).lastShape();
        const HeadedCards cards(colored::thingsOf(made.on(1), made.on(1).themeAgent().interpreter()));
        ASSERT_EQ(made.tool().change([&] {
            card.setFill(Fill::solid(one.nextArea));
            setLine(card, one.nextEdge);
            head.setFill(Fill::solid(one.nextHead));
            return cards.keep(made.on(1));
        }),
                  S_OK);
        EXPECT_EQ(card.fill(), Fill::solid(one.comesBack ? one.area : one.nextArea));
        EXPECT_EQ(card.line().fill(), Fill::solid(one.comesBack ? one.edge : one.nextEdge));
    }
}
