/*
 * Checks which table cells keep a hand-picked fill when a slide takes on new colours. Each test
 * fills a table on a one-slide deck and runs changeLook for SlideMemory::Colors inside a tool
 * change. The callback plays the new look: it repaints the cells under test or gives the theme
 * another Accent 1. Fills are compared only after that, so a cell that has its old fill again
 * after a repaint owes it to changeLook and not to the callback.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/document/slides/colours/shared_colors.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/tablestyle.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

#include <array>

using drawing::Color;
using drawing::Fill;

static Fill plain(QRgb color)
{
    return Fill::solid(Color::fromRgb(color));
}

// Cells that single out values must get their fill back, while whole rows or a whole column in one
// colour are decoration and must take the new look.
TEST(MarkedCells, stayAndBandsAndColumnsDont)
{
    const TestRuntime runtime;
    testApplication();
    // The first two are no colours but signs for the loop below: none gives the cell an empty
    // fill, styled leaves it untouched so that the table style shows. Their alpha is 0, so they
    // can't equal one of the opaque colours. The hue of inHueOfHead is that of navy, about 222
    // degrees for both.
    constexpr QRgb none = 0, styled = 1, navy = 0xFF24355C, mark = 0xFFC9E3B8, inHueOfHead = 0xFFC9D3EA,
                   band = 0xFFDCE6F5;
    const struct {
        const char* about;
        std::array<QRgb, 9> cells; // below the head, beside the first column
        bool stay;
    } cases[] = {
        {"yes and no", {mark, none, none, mark, mark, none, mark, mark, mark}, true},
        {"one value on a band", {none, none, none, band, mark, band, none, none, none}, true},
        {"two values on the bands of a style",
         {styled, mark, styled, styled, mark, styled, styled, styled, styled},
         true},
        {"another mark in the hue of the head", {none, mark, none, none, none, inHueOfHead, none, none, none}, true},
        {"bands", {mark, mark, mark, none, none, none, mark, mark, mark}, false},
        {"a column", {none, mark, none, none, mark, none, none, mark, none}, false}};
    for (const auto& [about, colors, stay] : cases) {
        Deck made = deck().slide();
        Table& table = *made.on(1).shapes().addTable(4, 4, 100, 200, 500, 200)->table();
        std::vector<std::pair<Shape*, Fill>> cells;
        for (int column = 1; column <= 4; ++column)
            table.cell(1, column)->setFill(plain(navy));
        for (size_t i = 0; i < colors.size(); ++i) {
            // Index 4 gives row 3 and column 3, the middle of the nine. Row 1 is the head, and
            // column 1 has no fill of its own.
            Shape& cell = *table.cell(2 + int(i) / 3, 2 + int(i) % 3);
            if (colors[i] != styled)
                cell.setFill(colors[i] == none ? Fill() : plain(colors[i]));
            // Bands are left out here: they are neither repainted nor compared, and just form the
            // surroundings in which a mark has to be told apart.
            if (colors[i] == mark || colors[i] == inHueOfHead)
                cells.emplace_back(&cell, plain(colors[i]));
        }
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
                // Every mark gets the same accent, so a mark that is not restored can't equal its
                // own colour by chance.
                for (const auto& [cell, own] : cells)
                    cell->setFill(Fill::solid(accent(2)));
                return S_OK;
            });
        }),
                  S_OK);
        for (const auto& [cell, own] : cells)
            EXPECT_EQ(cell->fill() == own, stay) << about;
    }
}

// A theme change alone may bring the band close to a mark. Here the mark has to stay and the band
// has to give way.
TEST(MarkedCells, areNotHiddenByTheirBand)
{
    const TestRuntime runtime;
    testApplication();
    // Rose has a hue of about 5 degrees and red one of about 4, so a pale tint of red beside the
    // rose cell would look much the same.
    constexpr QRgb rose = 0xFFF4C7C3, navy = 0xFF24355C, red = 0xFFE0483E;
    Deck made = deck().slide();
    const auto tint = [](int number) {
        Color color = accent(number);
        color.setBrightness(0.8);
        return Fill::solid(color);
    };
    Table& table = *made.on(1).shapes().addTable(3, 3, 100, 200, 500, 200)->table();
    for (int column = 1; column <= 3; ++column) {
        table.cell(1, column)->setFill(plain(navy));
        // The middle cell has a fixed colour. Its neighbours are tints of the first accent, which
        // the callback below changes without touching a cell.
        table.cell(2, column)->setFill(column == 2 ? plain(rose) : tint(1));
        table.cell(3, column)->setFill(Fill());
    }
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
            drawing::ThemeColorScheme scheme = made.on(1).master()->colorScheme();
            scheme.setColor(Color::Accent1, Color::fromRgb(red));
            return made.on(1).master()->setColorScheme(scheme);
        });
    }),
              S_OK);
    EXPECT_EQ(table.cell(2, 2)->fill(), plain(rose));
    // A tint of the new red would have more red than blue, so more blue shows that the band went
    // to another hue. The colour is resolved with the theme as it is after the change.
    const QColor beside(table.cell(2, 1)->fill().color().toRgb(made.on(1).themeAgent().interpreter()));
    EXPECT_GT(beside.blue(), beside.red());
}

// The same three fills are tried twice, and only the words differ. A cell whose text names its
// colour would be wrong in another one; with other words the fill is free to change.
TEST(MarkedCells, stayWhereTheyNameTheirColour)
{
    const TestRuntime runtime;
    testApplication();
    constexpr std::array colors{0xFFFFE066, 0xFFA9D18E, 0xFF9DC3E6};
    for (const bool haveNames : {true, false}) {
        Deck made = deck().slide();
        Table& table = *made.on(1).shapes().addTable(3, 2, 100, 200, 500, 200)->table();
        const std::array words{haveNames ? "Yellow" : "Young", haveNames ? "Green" : "New", haveNames ? "Blue" : "Old"};
        for (int row = 1; row <= 3; ++row) {
            // Rows count from 1 and the array from 0, hence the step back by one here and in the
            // checks.
            table.cell(row, 1)->setFill(plain(colors[size_t(row) - 1]));
            table.cell(row, 1)->textFrame().textRange().setText(words[size_t(row) - 1]);
        }
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
                for (int row = 1; row <= 3; ++row)
                    table.cell(row, 1)->setFill(Fill::solid(accent(3 + row)));
                return S_OK;
            });
        }),
                  S_OK);
        for (int row = 1; row <= 3; ++row)
            EXPECT_EQ(table.cell(row, 1)->fill() == plain(colors[size_t(row) - 1]), haveNames) << row;
    }
}

// A text box outside the table can give colours a meaning, too. The tints are the same in both
// runs, so the names of colours in the note decide alone.
TEST(MarkedCells, stayInPaleTintsThatANoteExplains)
{
    const TestRuntime runtime;
    testApplication();
    constexpr std::array colors{0xFFDDF0E4, 0xFFDDF0E4, 0xFFFCE0D3};
    for (const bool isExplained : {true, false}) {
        Deck made = deck().slide();
        Table& table = *made.on(1).shapes().addTable(3, 1, 100, 100, 500, 200)->table();
        for (int row = 1; row <= 3; ++row)
            table.cell(row, 1)->setFill(plain(colors[size_t(row) - 1]));
        made.textBox(isExplained ? "Green: kept. Orange: not yet" : "Most is kept, some isn't yet")
            .at(100, 400, 500, 40);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
                for (int row = 1; row <= 3; ++row)
                    table.cell(row, 1)->setFill(Fill::solid(accent(row)));
                return S_OK;
            });
        }),
                  S_OK);
        EXPECT_EQ(table.cell(1, 1)->fill() == plain(colors[0]), isExplained);
    }
}

// Here the bands come from the table style, not from fills of the cells. The marked row has to
// keep its rose, and the style may not show a band of nearly that hue beside it.
TEST(MarkedCells, keepTheirHueAndTheBandsOfTheirStyleTakeNoneNearIt)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb rose = 0xFFF4CCD3, slate = 0xFF505358, red = 0xFFD23B47;
    Deck made = deck().slide();
    const auto setAccent = [&](QRgb color) {
        drawing::ThemeColorScheme scheme = made.on(1).master()->colorScheme();
        scheme.setColor(Color::Accent1, Color::fromRgb(color));
        return made.on(1).master()->setColorScheme(scheme);
    };
    // Set before the change, so that the look to start from has greyish bands, from which the rose
    // stands out.
    setAccent(slate);
    Table& table = *made.on(1).shapes().addTable(5, 2, 100, 200, 500, 200)->table();
    for (int column = 1; column <= 2; ++column)
        table.cell(4, column)->setFill(plain(rose));
    ASSERT_EQ(made.tool().change(
                  [&] { return changeLook({&made.on(1)}, SlideMemory::Colors, [&] { return setAccent(red); }); }),
              S_OK);
    // Read after the change, so the bands below are resolved with the new accent and not with
    // slate.
    const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
    const auto shown = [&](int row) {
        // Row 3 has no fill of its own, so its colour has to be asked of the table style.
        return objtable::TableStyle(table).fill(row, 1, made.on(1).themeAgent())->color().toRgb(theme);
    };
    EXPECT_EQ(table.cell(4, 1)->fill(), plain(rose));
    EXPECT_FALSE(BEAUTIFYDOCUMENT::areOfOneHue(shown(3), rose, 30, 10));
}
