/*
 * Builds small decks with cards, table cells or a panel, changes their look inside changeLook, and
 * then looks at the fills that are left. Three tests put one accent on all the cards or cells in
 * the callback, so that a difference seen afterwards must come from what changeLook does beyond
 * the callback. The other test changes the colour scheme alone and expects the fill to go on
 * naming its accent. Each change runs within the deck's tool and has to return S_OK before the
 * fills are read.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/cellborders.h"
#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/contrast.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;
using drawing::Fill;

// Quiet and loud ones come in pairs, a free shape at index 0 and a table cell at index 1, so both
// kinds go through the same checks.
TEST(QuietCards, cardsCellsAndTheGapsBetweenThemStayQuietOnADarkPage)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb navy = 0xFF0B1B3A, card = 0xFF15305E, bright = 0xFF2DD4BF;
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    slide.setFollowMasterBackground(false);
    slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(navy)));
    Table& table = *slide.shapes().addTable(2, 1, 100, 300, 400, 100)->table();
    drawing::Outline gap;
    gap.setFill(Fill::solid(Color::fromRgb(navy)));
    // The border under the first row lies between the two cells. In the navy of the page it looks
    // like a gap and not like a line.
    setOwnBorder(*table.cell(1, 1), CellBorder::Bottom, gap);
    const std::vector<Shape*> quiet{&made.shape().at(100, 100, 200, 100).lastShape(), table.cell(2, 1)};
    const std::vector<Shape*> loud{&made.shape().at(400, 100, 200, 100).lastShape(), table.cell(1, 1)};
    for (size_t i = 0; i < 2; ++i) {
        quiet[i]->setFill(Fill::solid(Color::fromRgb(card)));
        loud[i]->setFill(Fill::solid(Color::fromRgb(bright)));
    }
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors, [&] {
            for (Shape* shape : {quiet[0], quiet[1], loud[0], loud[1]})
                shape->setFill(Fill::solid(accent(2)));
            // The border gets the accent as well. If it stayed so, a bright line would show where
            // the page seemed to shine through.
            gap.setFill(Fill::solid(accent(2)));
            return setOwnBorder(*table.cell(1, 1), CellBorder::Bottom, gap);
        });
    }),
              S_OK);
    // Fills may name theme colours, so they are resolved with the slide's theme first. The
    // callback leaves the background alone, so navy is still the page to compare with.
    const auto contrast = [&](const Fill& fill) {
        return drawing::contrast(fill.color().toRgb(slide.themeAgent().interpreter()), navy);
    };
    // The two bounds leave room between them, from 1.6 to 2, so a result that gives quiet and loud
    // ones the same shade fails in either case.
    for (size_t i = 0; i < 2; ++i) {
        EXPECT_LT(contrast(quiet[i]->fill()), 1.6f);
        EXPECT_GT(contrast(loud[i]->fill()), 2);
    }
    EXPECT_LT(contrast(*ownBorder(*table.cell(1, 1), CellBorder::Bottom)->fill()), 1.05f);
}

// The panel's colour is near to the black background, but what surrounds the panel is a white
// shape as large as the slide, and there it stands out.
TEST(QuietCards, aDarkPanelOnAWhiteSheetIsNoneThoughThePageBehindIsDark)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    slide.setFollowMasterBackground(false);
    slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFF000000)));
    const QSizeF page = slide.size();
    made.shape().at(0, 0, float(page.width()), float(page.height())).fill(Color::fromRgb(0xFFFFFFFF));
    Shape& panel = made.shape().at(40, 40, 300, 400).fill(accent(1)).lastShape();
    // Only the scheme of the master changes. The panel refers to the accent and follows without
    // being painted.
    const auto setAccent = [&](QRgb color) {
        drawing::ThemeColorScheme scheme = slide.master()->colorScheme();
        scheme.setColor(Color::Accent1, Color::fromRgb(color));
        return slide.master()->setColorScheme(scheme);
    };
    // This first call is made outside the change, so the dark accent belongs to the look before
    // it.
    ASSERT_EQ(setAccent(0xFF2D0A22), S_OK);
    ASSERT_EQ(made.tool().change(
                  [&] { return changeLook({&slide}, SlideMemory::Scheme, [&] { return setAccent(0xFF2A7758); }); }),
              S_OK);
    EXPECT_EQ(panel.fill(), Fill::solid(accent(1)));
}

// All three cells begin in the lighter colour of the ground, so a cell melts into one part of it
// and stands out from the other.
TEST(QuietCards, equalCellsStayEqualOnAGroundThatIsLighterAtOneSide)
{
    const TestRuntime runtime;
    testApplication();
    const Color dark = Color::fromRgb(0xFF05050F), lighter = Color::fromRgb(0xFF2E2E40);
    for (const bool stays : {false, true}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        slide.setFollowMasterBackground(false);
        Fill ground = Fill::solid(dark);
        ground.setType(drawing::FillType::Gradient);
        // The stops at 0.5 and 0.51 make a hard edge in place of a soft blend, with one half dark
        // and the other lighter.
        ground.setStops({{dark, 0}, {dark, 0.5}, {lighter, 0.51}, {lighter, 1}});
        slide.background().item(1)->setFill(ground);
        Table& table = *slide.shapes().addTable(1, 3, 0, 100, 960, 300)->table();
        for (const int column : {1, 2, 3})
            table.cell(1, column)->setFill(Fill::solid(lighter));
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors, [&] {
                // Runs once with the gradient kept and once with a plain dark page in its place.
                slide.background().item(1)->setFill(stays ? ground : Fill::solid(dark));
                for (const int column : {1, 2, 3})
                    table.cell(1, column)->setFill(Fill::solid(accent(2)));
                return S_OK;
            });
        }),
                  S_OK);
        // The bare accent must be gone from the first cell, and the last must have the same fill,
        // whatever part of the ground each one lies on.
        EXPECT_NE(table.cell(1, 1)->fill(), Fill::solid(accent(2)));
        EXPECT_EQ(table.cell(1, 1)->fill(), table.cell(1, 3)->fill());
    }
}

TEST(QuietCards, rowsInTheColourOfThePageGoOnShowingIt)
{
    const TestRuntime runtime;
    testApplication();
    const Color navy = Color::fromRgb(0xFF0B2545), blue = Color::fromRgb(0xFF24507F);
    for (const QRgb page : {0xFF10182E, 0xFFFFFFFF}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        slide.setFollowMasterBackground(false);
        slide.background().item(1)->setFill(Fill::solid(navy));
        Table& table = *slide.shapes().addTable(2, 1, 100, 200, 500, 100)->table();
        table.cell(1, 1)->setFill(Fill::solid(navy));
        table.cell(2, 1)->setFill(Fill::solid(blue));
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors, [&] {
                // The page changes in the same callback as the cells, once to a dark colour and
                // once to white. The first row must match this new page and not the former navy.
                slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(page)));
                for (const int row : {1, 2})
                    table.cell(row, 1)->setFill(Fill::solid(accent(2)));
                return S_OK;
            });
        }),
                  S_OK);
        const auto contrast = [&](int row) {
            return drawing::contrast(table.cell(row, 1)->fill().color().toRgb(slide.themeAgent().interpreter()), page);
        };
        // Both rows left the callback in one accent. Row 1 has to vanish in the page again, while
        // row 2 must still be seen on it.
        EXPECT_LT(contrast(1), 1.05f);
        EXPECT_GT(contrast(2), 1.2f);
    }
}
