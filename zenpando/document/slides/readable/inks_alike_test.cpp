#include "zenpando/document/slides/readable/written_texts_test.h"

TEST(ReadableTexts, aWordThatGetsBrighterStaysLikeTheLabelsInItsColour)
{
    constexpr int large = 40;
    const Color amber = Color::fromRgb(0xFFFFC000), wine = Color::fromRgb(0xFF6D1920);
    Deck made = deck().slide();
    const Shape& label = write(made, {20, 200}, amber);
    const TextRange heading = write(made, {20, 20}, Color(Color::Text1)).textFrame().textRange();
    heading.font().setSize(large);
    Font word = heading.characters(0, 2).font(), other = fontOf(label);
    word.setColor(amber);
    const TextContrasts before(made.on(1));
    word.setColor(wine);
    other.setColor(wine);
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    EXPECT_NE(word.color(), wine);
    EXPECT_EQ(word.color(), other.color());
}

TEST(ReadableTexts, captionsInATableThatLookedAlikeDoSoThoughSomeHadTheirColourByHand)
{
    constexpr int columns = 3;
    const Deck made = deck().slide();
    Table& table = *made.on(1).shapes().addTable(1, columns, 100, 100, 600, 60)->table();
    const auto fontIn = [&](int column) { return fontOf(*table.cell(1, column)); };
    for (int column = 1; column <= columns; ++column) {
        table.cell(1, column)->setFill(drawing::Fill::solid(Color::fromRgb(night)));
        table.cell(1, column)->textFrame().textRange().setText("Growth " + QString::number(column));
        fontIn(column).setColor(Color::fromRgb(column == 1 ? 0xFFE0F0F3 : 0xFFD8F4F8));
    }
    const TextContrasts before(made.on(1));
    for (int column = 2; column <= columns; ++column)
        fontIn(column).setColor(Color(Color::Background1));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    for (int column = 1; column <= columns; ++column)
        EXPECT_EQ(fontIn(column).color(), Color(Color::Background1)) << column;
}
