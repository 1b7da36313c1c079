/*
 * Recolours a full chess board the way a theme would, then checks that fields, letters and a drawn
 * move have their former colours again.
 */
#include "zenpando/beautify/apply/memory/colours/speaking/speaking_colors_test.h"

// A theme would give the fields its accents, and black or white to each piece.
TEST(CheckeredBoards, keepTheirColoursWithThePiecesOnThem)
{
    constexpr QRgb cream = 0xFFF0D9B5, wood = 0xFFB58863, black = 0xFF000000, white = 0xFFFFFFFF;
    constexpr int side = 8;
    constexpr float size = 40;
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    std::vector<Shape*> fields;
    for (int i = 0; i < side * side; ++i) {
        const int row = i / side, column = i % side;
        fields.push_back(&made.shape().text("p").lastShape());
        fields.back()->setFrame({100 + size * float(column), 100 + size * float(row), size, size});
        fields.back()->setFill(plain((row + column) % 2 == 0 ? cream : wood));
        fields.back()->textFrame().textRange().font().setColor(Color::fromRgb(black));
    }
    // Zero width at x = 180 puts the move on the edge between the second and third columns (100 +
    // 2 * 40), from the middle of the first row to the middle of the sixth, so it has light and
    // dark fields beside it.
    Shape& move = made.shape().at(180, 120, 0, 200).lastShape();
    const auto draw = [&](const Fill& color) {
        drawing::Outline line = move.line();
        line.setFill(color);
        move.setLine(line);
    };
    draw(plain(red));
    ASSERT_EQ(changeColors(made,
                           [&] {
                               for (Shape* field : fields) {
                                   // Read before the fill is replaced, as afterwards no field
                                   // would equal wood. Dark fields get white letters and light
                                   // ones black, so the letters on wood change along with their
                                   // ground.
                                   const bool isDark = field->fill() == plain(wood);
                                   field->setFill(Fill::solid(accent(isDark ? 1 : 2)));
                                   field->textFrame().textRange().font().setColor(
                                       Color::fromRgb(isDark ? white : black));
                               }
                               draw(Fill::solid(accent(1)));
                               return S_OK;
                           }),
              S_OK);
    // The first two fields stand for both kinds: 0 is cream and 1 is wood.
    for (size_t i : {0, 1}) {
        EXPECT_EQ(fields[i]->fill(), plain(i == 0 ? cream : wood));
        EXPECT_EQ(fields[i]->textFrame().textRange().font().color(), Color::fromRgb(black));
    }
    EXPECT_EQ(move.line().fill(), plain(red));
}
