/*
 * Colours table cells by hand, recolours them in a change of look, then checks which cells have
 * their old fill back and which keep the new one. The change runs either through giveAccents,
 * where a cell's place in the vector decides its accent, or through a callback with colours chosen
 * for the case. The tests loop over cases that differ in a detail of the colours or their layout,
 * so nearly the same table must come out both ways. The decks are made anew for each case, so no
 * fill carries over.
 */
#include "zenpando/beautify/apply/memory/colours/speaking/speaking_colors_test.h"

TEST(SpeakingColors, statesOfATableStayAndItsHeadFollowsTheLook)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasWarning : {true, false}) {
        Deck made = deck().slide(LayoutTitleOnly);
        TextRange title = made.shape(1, 1).textFrame().textRange();
        title.setText("Goals");
        // The title has the navy of the table's head, so that colour belongs to the deck's
        // headline as well.
        title.font().setColor(Color::fromRgb(navy));
        Table& table = *made.on(1).shapes().addTable(4, 1, 100, 200, 500, 200)->table();
        const QRgb colors[] = {navy, blue, hasWarning ? amber : blue, hasWarning ? red : blue};
        std::vector<Shape*> cells;
        for (int row = 1; row <= 4; ++row) {
            cells.push_back(table.cell(row, 1));
            cells.back()->setFill(plain(colors[row - 1]));
        }
        giveAccents(made, cells);
        EXPECT_NE(cells[0]->fill(), plain(navy));
        // Index 0 is the head, checked above. The blue at index 1 is to stay as well when amber
        // and red stand below it, while in a column of blue alone it changes.
        for (int row = 1; row < 4; ++row)
            EXPECT_EQ(cells[size_t(row)]->fill() == plain(colors[row]), hasWarning) << row;
    }
}

TEST(SpeakingColors, aRedHeadOfATableIsNoWarningAndARedCellIs)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isHead : {true, false}) {
        Deck made = deck().slide();
        Table& table = *made.on(1).shapes().addTable(2, 2, 100, 200, 500, 200)->table();
        const std::vector<Shape*> cells{table.cell(1, 1), table.cell(1, 2), table.cell(2, 1), table.cell(2, 2)};
        // The second cell decides: red beside red makes the whole first row red, a head that
        // follows the look. Red beside blue is a single red cell, which stays.
        const QRgb colors[] = {red, isHead ? red : blue, blue, blue};
        for (size_t i = 0; i < cells.size(); ++i)
            cells[i]->setFill(plain(colors[i]));
        giveAccents(made, cells);
        EXPECT_EQ(cells[0]->fill() == plain(red), !isHead);
    }
}

TEST(SpeakingColors, paleLevelsInAColumnStayAndOtherPaleCellsDont)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb paleRed = 0xFFF4B6B0, paleOrange = 0xFFF9D5B0, paleGreen = 0xFFDCEBD3, paleBlue = 0xFFDCE6F5;
    for (const QRgb last : {paleGreen, paleBlue}) {
        Deck made = deck().slide();
        Table& table = *made.on(1).shapes().addTable(4, 2, 100, 200, 500, 200)->table();
        // Makes the first row green throughout. This cell isn't among those recoloured below.
        table.cell(1, 2)->setFill(plain(green));
        std::vector<Shape*> cells;
        for (const QRgb color : {green, paleRed, paleOrange, last}) {
            // The size is read before the cell is added, so the first colour goes to row 1 and the
            // last to row 4.
            cells.push_back(table.cell(1 + int(cells.size()), 1));
            cells.back()->setFill(plain(color));
        }
        giveAccents(made, cells);
        EXPECT_NE(cells.front()->fill(), plain(green)); // a head is no level
        // One pale blue at the end is enough to let the whole column go: the pale red, the same in
        // both cases, is to stay only above pale green.
        EXPECT_EQ(cells.back()->fill() == plain(last), last == paleGreen);
        EXPECT_EQ(cells[1]->fill() == plain(paleRed), last == paleGreen);
    }
}

TEST(SpeakingColors, theShiftsOfAPlanStayApart)
{
    constexpr QRgb early = 0xFFFFF2CC, late = 0xFFF8CBAD;
    const TestRuntime runtime;
    testApplication();
    for (const bool wouldBeAlike : {true, false}) {
        Deck made = deck().slide();
        Table& table = *made.on(1).shapes().addTable(3, 1, 100, 200, 500, 200)->table();
        std::vector<Shape*> cells;
        for (const QRgb color : {navy, early, late}) {
            cells.push_back(table.cell(1 + int(cells.size()), 1));
            cells.back()->setFill(plain(color));
        }
        ASSERT_EQ(changeColors(made,
                               [&] {
                                   for (size_t i = 0; i < cells.size(); ++i) {
                                       // Full accents would not do here, as the new shades must be
                                       // pale. With accent 1 for all, the two shifts differ only
                                       // in brightness, 0.8 against 0.7, and get their old colours
                                       // back. With accents 2 and 3 they differ in hue and keep
                                       // the new ones.
                                       Color pale = accent(wouldBeAlike ? 1 : 1 + int(i));
                                       pale.setBrightness(i == 1 ? 0.8 : 0.7);
                                       cells[i]->setFill(Fill::solid(pale));
                                   }
                                   return S_OK;
                               }),
                  S_OK);
        EXPECT_EQ(cells[1]->fill() == plain(early), wouldBeAlike);
        EXPECT_EQ(cells[2]->fill() == plain(late), wouldBeAlike);
        EXPECT_NE(cells[0]->fill(), plain(navy));
    }
}

TEST(SpeakingColors, cellsInColoursOfTheirOwnDontBecomeAlikeOrSayWhatAnotherSaid)
{
    constexpr QRgb tan = 0xFFC49A6C, orange = 0xFFF79646, lime = 0xFF9BBB59;
    constexpr QRgb coral = 0xFFF49A90, teal = 0xFF227E7C, plum = 0xFF7C3A70;
    constexpr QRgb paleBlue = 0xFFDCE6F7, paleRed = 0xFFFBE0E4, paleGreen = 0xFFDDF2DB, paleYellow = 0xFFFFF0CC;
    constexpr QRgb paleSky = 0xFFDAF3FB, paleLilac = 0xFFE9E5FD, palePink = 0xFFFCE3F0, mint = 0xFFD8F7ED;
    const TestRuntime runtime;
    testApplication();
    // In the first case teal comes twice, so two rows would look alike; plum in its place keeps
    // all three apart. The last two differ only in the second colour before: palePink, 0xFFFCE3F0,
    // would come to the third row close to the paleRed, 0xFFFBE0E4, that the second had. With
    // paleLilac there before and after, nothing is restored.
    const struct {
        std::vector<QRgb> before, after;
        bool stay;
    } cases[] = {{{tan, lime, orange}, {teal, coral, teal}, true},
                 {{tan, lime, orange}, {teal, coral, plum}, false},
                 {{paleBlue, paleRed, paleGreen, paleYellow}, {paleSky, paleLilac, palePink, mint}, true},
                 {{paleBlue, paleLilac, paleGreen, paleYellow}, {paleSky, paleLilac, palePink, mint}, false}};
    for (const auto& [before, after, stay] : cases) {
        Deck made = deck().slide();
        // One row more than there are colours: the first stays unfilled, and the colours start in
        // row 2.
        Table& table = *made.on(1).shapes().addTable(1 + int(before.size()), 1, 100, 100, 500, 300)->table();
        const auto fill = [&](const std::vector<QRgb>& colors) {
            for (size_t i = 0; i < colors.size(); ++i)
                table.cell(2 + int(i), 1)->setFill(plain(colors[i]));
            return S_OK;
        };
        // Outside the change, so that these fills are what it finds on the slide.
        fill(before);
        ASSERT_EQ(made.tool().change([&, &now = after] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] { return fill(now); });
        }),
                  S_OK);
        // A failure prints both values without a gap: 12 is the third colour of a case that should
        // stay.
        for (size_t i = 0; i < before.size(); ++i)
            EXPECT_EQ(table.cell(2 + int(i), 1)->fill().color().toRgb(), (stay ? before : after)[i]) << stay << i;
    }
}

TEST(SpeakingColors, shadesOfAHeatMapStayWithItsKeyAndThoseOfHeadsAndRowsDont)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb strong = 0xFF0B6E66, pale = 0xFFA9D5D0, faint = 0xFFDDEFED;
    for (const bool isHeatMap : {true, false}) {
        Deck made = deck().slide();
        Table& table = *made.on(1).shapes().addTable(4, 3, 100, 100, 500, 200)->table();
        const QRgb byValue[] = {strong, pale, faint, pale, faint, strong, faint, pale, pale};
        std::vector<Shape*> things;
        for (int cell = 0; cell < 9; ++cell) {
            things.push_back(table.cell(2 + cell / 3, 1 + cell % 3));
            // Strong down the first column, then pale in the middle row and faint in the others:
            // the shade follows from the place. In byValue each row and column mixes its shades.
            const QRgb ofRow = cell % 3 == 0 ? strong : cell / 3 == 1 ? pale : faint;
            things.back()->setFill(plain(isHeatMap ? byValue[cell] : ofRow));
        }
        // The key, a small square below the table in a shade of its cells. It is recoloured along
        // with them and must come back with the heat map.
        things.push_back(&made.shape().at(100, 400, 20, 20).lastShape());
        things.back()->setFill(plain(pale));
        giveAccents(made, things);
        const auto stays = [&](int cell) { return things[size_t(cell)]->fill() == plain(byValue[cell]); };
        EXPECT_EQ(stays(0) && stays(1) && stays(2) && stays(5), isHeatMap);
        if (isHeatMap)
            EXPECT_EQ(things.back()->fill(), plain(pale));
    }
}
