#include "zenpando/theme/colour/colours_test.h"

#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/testing/testruntime.h"

using namespace theme_color;
using drawing::Fill;

TEST(UnitColors, aDiagramInShadesOfOneColourStaysOneWithItsEdgesAndArrows)
{
    constexpr QRgb green = 0x2E8B57, paleGreen = 0xCFE8D6;
    const TestRuntime runtime;
    Deck deck = ::deck().slide();
    std::vector<Shape*> cards;
    for (const QRgb color : {paleGreen, paleGreen, green}) {
        const double left = 60 + 240 * double(cards.size());
        cards.push_back(&addCard(deck, {left, 60, 200, 160}, rgb(color)));
        drawing::Outline edge = cards.back()->line();
        edge.setFill(Fill::solid(rgb(green)));
        cards.back()->setLine(edge);
        fontOf(addBlackText(deck, {left + 10, 70, 180, 30}, "A heading")).setSize(20);
        addBlackText(deck, {left + 10, 120, 180, 60}, "Some words that tell more");
    }
    const Shape& arrow = addCard(deck, {270, 400, 60, 20}, rgb(green));

    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundLight1), S_OK);

    ASSERT_GT(cards[0]->tags().count(), 0) << "no diagram";
    EXPECT_EQ(indexOf(arrow.fill()), Accent1);
    for (const Shape* card : cards) {
        EXPECT_EQ(indexOf(card->fill()), Accent1);
        EXPECT_EQ(indexOf(*card->line().fill()), Accent1);
    }
    EXPECT_GT(cards[0]->fill().color().brightness(), cards[2]->fill().color().brightness());
}

TEST(UnitColors, darkCellsStayDarkBelowAHeadThatIsSetOffStill)
{
    constexpr QRgb slate = 0x26264A, crimson = 0xB0104A;
    const TestRuntime runtime;
    Deck deck = ::deck().slide();
    Table& table = *deck.on(1).shapes().addTable(4, 2, 100, 100, 500, 200)->table();
    for (int row = 1; row <= 4; ++row)
        for (int column = 1; column <= 2; ++column)
            table.cell(row, column)->setFill(Fill::solid(rgb(row == 1 ? crimson : slate)));

    ASSERT_EQ(recolour(deck.on(1), sea, BackgroundLight1), S_OK);

    const QRgb head = shownOn(deck.on(1), table.cell(1, 1)->fill().color());
    const QRgb body = shownOn(deck.on(1), table.cell(2, 1)->fill().color());
    EXPECT_GT(drawing::contrast(head, body), 1.2);
    EXPECT_GT(drawing::contrast(body, 0xFFFFFFFF), 7);
}
