/*
 * Puts small one-column tables on a slide, changes the page between light and dark, and checks the
 * fills afterwards. A GreyCells made before the change remembers how the page was, giveBack()
 * restores the picked fills, then the page changes and follow() adapts the cells to it. That order
 * matters: an object made after the change would compare the new page with itself, and in repeated
 * rounds the shades must be undone first, so that new ones are worked out from what was picked.
 */
#include "zenpando/beautify/apply/memory/colours/grey_cells.h"

#include "host/document/cellborders.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

using drawing::Color;
using drawing::Fill;

TEST(GreyCells, areAsFarFromADarkPageAsFromAWhiteOneAndGreyAgainOnALightOne)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Table& table = *slide.shapes().addTable(4, 1, 100, 100, 400, 200)->table();
    // Lightness here is 51, 255 and 238 for the greys, and the fourth is a strong colour. On a
    // white page white is 0 away, the next grey 17 and the dark one 204, and the dark page has to
    // keep that order: row 2 darkest, then row 3, then row 1.
    const std::vector<Fill> picked{Fill::solid(Color::fromRgb(0xFF333333)), Fill::solid(Color::fromRgb(0xFFFFFFFF)),
                                   Fill::solid(Color::fromRgb(0xFFEEEEEE)), Fill::solid(Color::fromRgb(0xFFC05010))};
    drawing::Outline black;
    black.setFill(Fill::solid(Color::fromRgb(0xFF000000)));
    for (int row = 1; row <= 4; ++row)
        table.cell(row, 1)->setFill(picked[size_t(row - 1)]);
    setOwnBorder(*table.cell(2, 1), CellBorder::Bottom, black);
    // Resolved through the slide's interpreter at each call, since a cell may hold a theme colour
    // that means something else after the mapping has changed.
    const auto colorOf = [&](int row) {
        return QColor(table.cell(row, 1)->fill().color().toRgb(slide.themeAgent().interpreter()));
    };
    // ASSERT_EQ leaves only this lambda when it fails, which is why it returns nothing; the
    // expectations after a call still run.
    const auto change = [&](const drawing::SchemeColorMapping& mapping) {
        const GreyCells before(slide);
        ASSERT_EQ(GreyCells::giveBack(slide), S_OK);
        slide.setColorMapping(mapping);
        ASSERT_EQ(before.follow(slide), S_OK);
    };

    // The second round goes from dark to dark. Shades taken from shades would drift, so the same
    // expectations must hold again.
    for (int looks = 1; looks <= 2; ++looks) {
        change(drawing::SchemeColorMapping::dark());
        EXPECT_EQ(table.cell(2, 1)->fill().color(), Color(Color::Background1));
        EXPECT_LT(colorOf(2).lightness(), colorOf(3).lightness());
        EXPECT_LT(colorOf(3).lightness(), colorOf(1).lightness());
        EXPECT_LT(colorOf(1).lightness(), 128) << "white letters stand on it";
        EXPECT_EQ(table.cell(4, 1)->fill(), picked[3]);
        EXPECT_EQ(ownBorder(*table.cell(2, 1), CellBorder::Bottom)->fill()->color().getScheme(), Color::Text1);
    }
    // Back on a light page the very fills come back, not just similar ones, and the border is
    // black again.
    change(drawing::SchemeColorMapping());
    for (int row = 1; row <= 4; ++row)
        EXPECT_EQ(table.cell(row, 1)->fill(), picked[size_t(row - 1)]);
    EXPECT_EQ(ownBorder(*table.cell(2, 1), CellBorder::Bottom)->fill(), black.fill());

    // Both are pale, with a lightness of 238 and 224, but tinted. They replace the strong colour
    // in row 4 while the greys stay in the other rows.
    for (const QRgb color : {0xFFDDEEFF, 0xFFDDEBD6}) { // one is nearly grey
        const Fill pale = Fill::solid(Color::fromRgb(color));
        table.cell(4, 1)->setFill(pale);
        change(drawing::SchemeColorMapping::dark());
        EXPECT_LT(colorOf(2).lightness(), colorOf(4).lightness()) << "a pale row is still set off";
        EXPECT_LT(colorOf(4).lightness(), 128);
        change(drawing::SchemeColorMapping());
        EXPECT_EQ(table.cell(4, 1)->fill(), pale);
    }
}

TEST(GreyCells, paleOnesAmongClearOnesGoDarkWithThePageThatIsSeenThere)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Table& table = *slide.shapes().addTable(2, 1, 100, 100, 400, 200)->table();
    const Fill rose = Fill::solid(Color::fromRgb(0xFFFBE7ED));
    table.cell(1, 1)->setFill(Fill());
    table.cell(2, 1)->setFill(rose);
    // Dark, dark again, then light: the picked rose has to be there after giveBack() each time,
    // whatever shade the round before left in the cell.
    for (const bool isDark : {true, true, false}) {
        const GreyCells before(slide);
        ASSERT_EQ(GreyCells::giveBack(slide), S_OK);
        EXPECT_EQ(table.cell(2, 1)->fill(), rose);
        slide.setColorMapping(isDark ? drawing::SchemeColorMapping::dark() : drawing::SchemeColorMapping());
        ASSERT_EQ(before.follow(slide), S_OK);
        const QColor now(table.cell(2, 1)->fill().color().toRgb(slide.themeAgent().interpreter()));
        EXPECT_EQ(now.lightness() < 128, isDark);
    }
    // The mapping is light again by now, but the slide gets a dark background of its own. Only how
    // the page is painted tells that it was dark before, and then the pale cell has to stay as
    // picked.
    slide.setFollowMasterBackground(false);
    slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFF101820)));
    const GreyCells before(slide);
    slide.setColorMapping(drawing::SchemeColorMapping::dark());
    ASSERT_EQ(before.follow(slide), S_OK);
    EXPECT_EQ(table.cell(2, 1)->fill(), rose) << "it has shone on a dark page before";
}

TEST(GreyCells, aHintOfGreenStaysGreenBesidePaleRed)
{
    // The first two partners are pale reds, beside which the pale green says something and stays
    // fixed. The channels of the last differ by 2 at most, so it is a grey, and the green turns
    // into a theme colour along with it.
    for (const QRgb other : {0xFFF6D9D5, 0xFFFBE0D3, 0xFFF4F6F6}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        Table& table = *slide.shapes().addTable(2, 1, 100, 100, 400, 200)->table();
        table.cell(1, 1)->setFill(Fill::solid(Color::fromRgb(0xFFDCEBDD)));
        table.cell(2, 1)->setFill(Fill::solid(Color::fromRgb(other)));
        const GreyCells before(slide);
        slide.setColorMapping(drawing::SchemeColorMapping::dark());
        ASSERT_EQ(before.follow(slide), S_OK);
        EXPECT_EQ(table.cell(1, 1)->fill().color().isScheme(), other == 0xFFF4F6F6);
    }
}

TEST(GreyCells, ofADarkPageDoNotStayDarkOnALightOneAndStayOnADarkOne)
{
    const Fill black = Fill::solid(Color::fromRgb(0xFF000000)), row = Fill::solid(Color::fromRgb(0xFF161616));
    for (const bool turnsLight : {true, false}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        slide.setFollowMasterBackground(false);
        slide.background().item(1)->setFill(black);
        Table& table = *slide.shapes().addTable(2, 1, 100, 100, 400, 200)->table();
        table.cell(1, 1)->setFill(Fill::solid(Color::fromRgb(0xFFFF8C1A)));
        table.cell(2, 1)->setFill(row);
        const GreyCells before(slide);
        // Going back to the master's background is what makes the page light; otherwise nothing
        // changes between the snapshot and follow(). The row of lightness 22 must end above 230 in
        // the first case only.
        if (turnsLight)
            slide.setFollowMasterBackground(true);
        ASSERT_EQ(before.follow(slide), S_OK);
        const QColor now(table.cell(2, 1)->fill().color().toRgb(slide.themeAgent().interpreter()));
        EXPECT_EQ(now.lightness() > 230, turnsLight);
        // Gives back the picked row in both cases, also where follow() had nothing to change.
        ASSERT_EQ(GreyCells::giveBack(slide), S_OK);
        EXPECT_EQ(table.cell(2, 1)->fill(), row);
    }
}
