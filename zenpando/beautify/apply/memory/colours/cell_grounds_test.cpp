/*
 * Checks what a table cell looks like after the accent below its words has changed. The tests
 * build a one-slide deck with a small table, colour it by hand, and change the theme inside
 * changeLook() with SlideMemory::Colors, so the correction of cells runs as part of the whole
 * change. They then compare the cell's fill with the plain accent: a shade is expected only where
 * the words need one.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/contrast.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;
using drawing::Fill;

TEST(CellGrounds, headsOfTablesBearTheirWordsInAnyAccentAndLeaveNoTraceOfThoseTried)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb brown = 0xFF8A5A3C, gold = 0xFFC6A04A, white = 0xFFFFFFFF, navy = 0xFF14284B;
    constexpr QRgb sky = 0xFF9DC3E6, black = 0xFF000000, yellow = 0xFFFFD84D, dark = 0xFF2D1E08; // of one hue
    constexpr QRgb bright = 0xFF49C0EE, deep = 0xFF1F3864;
    // By the WCAG ratio, white has about 2.1 on bright and 11.6 on deep, while black has 1.8 on
    // deep and 10.1 on bright. The last pair has words in the hue of their ground, which are borne
    // too as long as they stay.
    const struct {
        QRgb ground;
        QRgb words;
        QRgb tried; // that the words can't be read on
        QRgb next;  // on which they can
    } cases[] = {{brown, white, bright, deep},
                 {gold, navy, deep, bright},
                 {sky, black, deep, bright},
                 {yellow, dark, deep, bright}};
    for (const auto& [ground, words, tried, next] : cases) {
        Deck made = deck().slide();
        Shape& cell = *made.on(1).shapes().addTable(1, 1, 100, 100, 400, 60)->table()->cell(1, 1);
        cell.textFrame().textRange().setText("Year");
        cell.textFrame().textRange().font().setColor(Color::fromRgb(words));
        cell.setFill(Fill::solid(Color::fromRgb(ground)));
        // The first call finds an RGB fill and sets the accent. The second finds a theme colour
        // and changes only the scheme, so a plain accent after it shows that the shade from the
        // first was taken back.
        const auto change = [&](QRgb now) {
            return made.tool().change([&] {
                return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
                    drawing::ThemeColorScheme scheme = made.on(1).master()->colorScheme();
                    scheme.setColor(Color::Accent1, Color::fromRgb(now));
                    const HRESULT code = made.on(1).master()->setColorScheme(scheme);
                    return failed(code) || !cell.fill().color().isScheme() ? cell.setFill(Fill::solid(accent(1)))
                                                                           : code;
                });
            });
        };
        ASSERT_EQ(change(tried), S_OK);
        // The fill may be a shade of the accent, so it is resolved through the theme that the
        // slide has now.
        const QRgb seen = cell.fill().color().toRgb(made.on(1).themeAgent().interpreter());
        EXPECT_GE(drawing::contrast(seen, words), drawing::readableContrast);
        // The ground gives way, not the words that were coloured by hand.
        EXPECT_EQ(cell.textFrame().textRange().font().color().toRgb(), words);
        ASSERT_EQ(change(next), S_OK);
        EXPECT_EQ(cell.fill(), Fill::solid(accent(1))) << "no trace of the one that was tried";
    }
}

TEST(CellGrounds, areMadeForWordsThatTurnDarkWithThePage)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    Shape& cell = *made.on(1).shapes().addTable(1, 1, 100, 100, 400, 60)->table()->cell(1, 1);
    cell.textFrame().textRange().setText("Risk");
    // A theme colour, light at first and dark once the mapping below is set.
    cell.textFrame().textRange().font().setColor(Color(Color::Background1));
    cell.setFill(Fill::solid(Color::fromRgb(0xFF4285F4)));
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
            drawing::ThemeColorScheme scheme = made.on(1).master()->colorScheme();
            scheme.setColor(Color::Accent1, Color::fromRgb(0xFF49C0EE));
            cell.setFill(Fill::solid(accent(1)));
            made.on(1).master()->setColorScheme(scheme);
            return made.on(1).setColorMapping(drawing::SchemeColorMapping::dark());
        });
    }),
              S_OK);
    // Measured by their former white, the words would have about 2.1 on the new accent and call
    // for a darker shade. By what they are now the accent bears them as it is.
    EXPECT_EQ(cell.fill(), Fill::solid(accent(1)));
}

TEST(CellGrounds, staysPlainBelowLightWordsAndDarkOnes)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    Table& table = *made.on(1).shapes().addTable(2, 1, 100, 100, 400, 60)->table();
    for (const int row : {1, 2}) {
        Shape& cell = *table.cell(row, 1);
        cell.textFrame().textRange().setText("Strategy");
        // White has a contrast of about 4.7 on this red and black about 4.5, so one ground carries
        // words of both sides.
        cell.textFrame().textRange().font().setColor(Color::fromRgb(row == 1 ? 0xFFFFFFFF : 0xFF000000));
        cell.setFill(Fill::solid(Color::fromRgb(0xFFC0504D)));
    }
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
            drawing::ThemeColorScheme scheme = made.on(1).master()->colorScheme();
            scheme.setColor(Color::Accent1, Color::fromRgb(0xFFF79646));
            for (const int row : {1, 2})
                table.cell(row, 1)->setFill(Fill::solid(accent(1)));
            return made.on(1).master()->setColorScheme(scheme);
        });
    }),
              S_OK);
    // White falls to about 2.2 on the orange, but a shade for the first row would harm the black
    // words of the second, so both keep the accent.
    for (const int row : {1, 2})
        EXPECT_EQ(table.cell(row, 1)->fill(), Fill::solid(accent(1))) << row;
}
