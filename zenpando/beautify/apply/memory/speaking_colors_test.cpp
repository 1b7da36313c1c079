/*
 * Colours shapes by hand, lets giveAccents replace the fills with accents of the theme within
 * changeLook, and checks which fills come back. Colours that tell something, such as the states in
 * a table or the parts of a drawing, have to return; those of a table's head or of equal cards
 * follow the new look.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;
using drawing::Fill;

namespace
{

constexpr QRgb navy = 0xFF24355C, blue = 0xFF4472C4, amber = 0xFFFFC000, red = 0xFFE0483E, green = 0xFF70AD47,
               brown = 0xFF7B5B3A;

Fill plain(QRgb color)
{
    return Fill::solid(Color::fromRgb(color));
}

// What every change of a look does to what was coloured by hand.
void giveAccents(Deck& made, const std::vector<Shape*>& shapes)
{
    // A failed assertion leaves just this helper, not the test that called it.
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
            for (size_t i = 0; i < shapes.size(); ++i)
                shapes[i]->setFill(Fill::solid(accent(1 + int(i))));
            return S_OK;
        });
    }),
              S_OK);
}

} // namespace

TEST(SpeakingColors, statesOfATableStayAndItsHeadFollowsTheLook)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasWarning : {true, false}) {
        Deck made = deck().slide(LayoutTitleOnly);
        TextRange title = made.shape(1, 1).textFrame().textRange();
        title.setText("Goals");
        title.font().setColor(Color::fromRgb(navy));
        Table& table = *made.on(1).shapes().addTable(4, 1, 100, 200, 500, 200)->table();
        // The head has the title's navy. Below it stand blue, amber and red in one case and three
        // times blue in the other, where the colour tells no row from the next.
        const QRgb colors[] = {navy, blue, hasWarning ? amber : blue, hasWarning ? red : blue};
        std::vector<Shape*> cells;
        for (int row = 1; row <= 4; ++row) {
            cells.push_back(table.cell(row, 1));
            cells.back()->setFill(plain(colors[row - 1]));
        }
        giveAccents(made, cells);
        EXPECT_NE(cells[0]->fill(), plain(navy));
        // Starts at 1 to leave out the head, whose navy must go in both cases.
        for (int row = 1; row < 4; ++row)
            EXPECT_EQ(cells[size_t(row)]->fill() == plain(colors[row]), hasWarning) << row;
    }
}

TEST(SpeakingColors, aDrawingKeepsItsColoursAndEqualCardsDont)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isDrawing : {true, false}) {
        Deck made = deck().slide();
        const QRgb colors[] = {green, brown, blue};
        std::vector<Shape*> parts;
        for (int i = 0; i < 3; ++i) {
            // The parts of the drawing measure 40, 80 and 120, the cards 80 each. Colours and
            // distances are equal in both cases, so size alone decides.
            const float size = isDrawing ? 40 + 40 * float(i) : 80;
            parts.push_back(&made.shape().at(100 + 200 * float(i), 200, size, size).lastShape());
            parts.back()->setFill(plain(colors[i]));
        }
        giveAccents(made, parts);
        for (int i = 0; i < 3; ++i)
            EXPECT_EQ(parts[size_t(i)]->fill() == plain(colors[i]), isDrawing) << i;
    }
}
