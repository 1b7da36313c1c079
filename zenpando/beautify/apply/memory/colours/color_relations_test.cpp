/*
 * Decks are built here in their former colours, repainted inside a change, and then asked which
 * colours they ended up with. The last test drives ColorRelations by hand: construct it, repaint,
 * then keep. The others go through changeColors or changeLook, whose callback does the repainting
 * and returns a status. Results are compared as resolved colours where it matters how things look
 * beside each other, and as fills where a thing should have one certain paint. In each test the
 * runtime is declared ahead of the decks, so that it is destroyed after them.
 */
#include "zenpando/beautify/apply/memory/colours/color_relations.h"

#include "zenpando/beautify/apply/memory/changed_colors_test.h"
#include "zenpando/theme/colour/charts_test.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/charts/chartelements.h"
#include "host/drawing/contrast.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

#include <set>

using drawing::Color;
using drawing::Fill;

namespace
{

// A literal colour looks the same whatever the mapping or scheme of the slide, so it holds a thing
// still while the page around it changes.
Fill plain(QRgb color)
{
    return Fill::solid(Color::fromRgb(color));
}

// Remains a theme colour: the accent is lightened by its brightness, not turned into a literal, so
// it goes on following the scheme of its slide.
Fill tint(int number)
{
    Color color = accent(number);
    color.setBrightness(0.8);
    return Fill::solid(color);
}

// Resolves the fill by the theme that the slide has at the moment of the call, so an accent can be
// compared with a literal colour. The alpha bits are forced to FF because the literals here are
// written as opaque ones; a difference in transparency therefore doesn't show.
QRgb seen(const Fill& fill, _Slide& slide)
{
    return fill.color().toRgb(slide.themeAgent().interpreter()) | 0xFF000000;
}

} // namespace

// The key lies outside the table and shares its yellow with cell (3, 2) alone, so their common
// colour is what ties them together.
TEST(ColorRelations, aKeyGoesWithTheCellThatItExplains)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb white = 0xFFFFFFFF, yellow = 0xFFFBE3B5;
    for (const bool isDark : {false, true}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        Table& table = *slide.shapes().addTable(4, 3, 100, 100, 500, 200)->table();
        for (int row = 1; row <= 4; ++row)
            for (int column = 1; column <= 3; ++column)
                table.cell(row, column)->setFill(plain(row == 3 && column == 2 ? yellow : white));
        Shape& key = made.shape().at(100, 400, 16, 14).lastShape();
        key.setFill(plain(yellow));
        // Only the key is repainted and the cell is left as it was. The check asks for equal looks
        // and not for a certain colour, so either of them may have moved to the other.
        ASSERT_EQ(changeColors(made,
                               [&] {
                                   if (isDark)
                                       slide.setColorMapping(drawing::SchemeColorMapping::dark());
                                   return key.setFill(tint(1));
                               }),
                  S_OK);
        EXPECT_EQ(seen(key.fill(), slide), seen(table.cell(3, 2)->fill(), slide)) << isDark;
    }
}

TEST(ColorRelations, theHeadOfATableGoesWithTheBarOfAllSlides)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb green = 0xFF1F6E5A;
    Deck made = deck();
    // The same bar on three slides makes green a colour of the deck, while the table stands on the
    // first slide only.
    for (int i = 1; i <= 3; ++i)
        made.slide().shape().at(0, 0, 960, 18).fill(Color::fromRgb(green));
    _Slide& slide = made.on(1);
    Table& table = *slide.shapes().addTable(3, 2, 100, 100, 500, 200)->table();
    for (int column = 1; column <= 2; ++column)
        table.cell(1, column)->setFill(plain(green));
    ASSERT_EQ(changeColors(made,
                           [&] {
                               // Head and bar were one green and now get two different accents,
                               // which breaks the relation on purpose. The bar was the first shape
                               // of its slide, so it is shape (1, 1).
                               for (int column = 1; column <= 2; ++column)
                                   table.cell(1, column)->setFill(Fill::solid(accent(2)));
                               return made.shape(1, 1).setFill(Fill::solid(accent(1)));
                           }),
              S_OK);
    for (int column = 1; column <= 2; ++column)
        EXPECT_EQ(seen(table.cell(1, column)->fill(), slide), seen(made.shape(1, 1).fill(), slide));
}

TEST(ColorRelations, lightWordsOnBoxesInTwoShadesCanBeReadOnADarkPage)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    std::vector<Shape*> steps;
    for (const QRgb color : {0xFF00853E, 0xFF00853E, 0xFF005A2B}) {
        // The size is read before the new step is added, so the boxes start at 40, 240 and 440.
        steps.push_back(&made.shape().at(40 + 200 * double(steps.size()), 200, 150, 80).text("A step").lastShape());
        steps.back()->setFill(plain(color));
        steps.back()->textFrame().textRange().font().setColor(Color::fromRgb(0xFFFFFFFF));
    }
    ASSERT_EQ(changeColors(made,
                           [&] {
                               slide.setColorMapping(drawing::SchemeColorMapping::dark());
                               slide.setFollowMasterBackground(false);
                               slide.background().item(1)->setFill(plain(0xFF0F172E));
                               // The darker green 005A2B becomes 00803D, almost the 00853E of its
                               // neighbours: 128 against 133 in the green channel. The two shades
                               // have to be parted again, but making one brighter on this dark
                               // page would cost the white words their contrast.
                               return steps[2]->setFill(plain(0xFF00803D)); // to be seen there
                           }),
              S_OK);
    // Both conditions count together: different shades alone could be had by a box too bright for
    // its words, and readable words alone by three equal boxes.
    EXPECT_NE(seen(steps[0]->fill(), slide), seen(steps[2]->fill(), slide));
    for (const Shape* step : steps)
        EXPECT_GE(drawing::contrast(seen(step->fill(), slide), 0xFFFFFFFF), drawing::readableContrast);
}

TEST(ColorRelations, quietCardsStayBehindTheStrongOneOnADarkPage)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    std::vector<Shape*> tags;
    for (const QRgb color : {0xFFA63D2A, 0xFFEADCCB, 0xFFEADCCB}) {
        tags.push_back(&made.shape().at(500 + 90 * float(tags.size()), 20, 80, 20).text("Part").lastShape());
        tags.back()->setFill(plain(color));
    }
    ASSERT_EQ(changeColors(made,
                           [&] {
                               slide.setColorMapping(drawing::SchemeColorMapping::dark());
                               // On a dark page the tint is the brighter paint and would stand out
                               // more than the full accent, so the order of strong and quiet that
                               // held on the light page is turned round by these fills.
                               for (Shape* tag : tags)
                                   tag->setFill(tag == tags.front() ? Fill::solid(accent(2)) : tint(2));
                               return S_OK;
                           }),
              S_OK);
    // Asked after the change, since Background1 resolves through the colour mapping and gives the
    // dark page only then.
    const QRgb page = Color(Color::Background1).toRgb(slide.themeAgent().interpreter());
    const auto contrastOf = [&](const Shape* tag) { return drawing::contrast(seen(tag->fill(), slide), page); };
    EXPECT_GT(contrastOf(tags[0]), 1.5f * contrastOf(tags[1]));
    EXPECT_EQ(tags[1]->fill(), tags[2]->fill());
}

// The faint shape isn't touched by the callback. Its literal colour was close to the light page
// and becomes the loudest thing on the dark one, unless it is known to have stood behind something
// stronger.
TEST(ColorRelations, whatHardlyLeftALightPageHardlyLeavesADarkOne)
{
    constexpr QRgb strong = 0xFF1B3F6E, sea = 0xFFDCE9F5, grey = 0xFFD0D1D3;
    struct Case {
        QRgb faint;
        QRectF frame, strongFrame;
        bool isQuietOnDark;
    };
    const TestRuntime runtime;
    testApplication();
    // In the first case the frames overlap: the faint one spans 150 to 330 across and the strong
    // one 40 to 164, so they share 14 points. In the second, two bars of height 50 start at the
    // same left edge, 10 points apart. In the third, the strong shape is a square far off to the
    // lower right, so nothing is to be compared and the grey keeps its contrast.
    for (const auto& [faint, frame, strongFrame, isQuietOnDark] :
         {Case{sea, {150, 206, 180, 74}, {40, 236, 124, 54}, true},   // behind a place at its shore
          Case{grey, {40, 160, 284, 50}, {40, 100, 346, 50}, true},   // the weaker one of two bars
          Case{grey, {40, 160, 284, 50}, {500, 300, 90, 90}, false}}) // with nothing to compare it
    {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        const auto add = [&](const QRectF& place, QRgb color) -> Shape& {
            Shape& shape = made.shape().text("Somewhere").lastShape();
            shape.setFrame(place);
            shape.setFill(plain(color));
            return shape;
        };
        // The faint shape is added first and so lies beneath the strong one where they overlap.
        const Shape& quiet = add(frame, faint);
        Shape& loud = add(strongFrame, strong);
        ASSERT_EQ(changeColors(made,
                               [&] {
                                   loud.setFill(Fill::solid(accent(1)));
                                   return slide.setColorMapping(drawing::SchemeColorMapping::dark());
                               }),
                  S_OK);
        const QRgb page = Color(Color::Background1).toRgb(slide.themeAgent().interpreter()) | 0xFF000000;
        const float contrast = drawing::contrast(seen(quiet.fill(), slide), page);
        // Compares two truths, so the last case fails if the grey is dimmed without need, just as
        // the others fail if it isn't.
        EXPECT_EQ(contrast < drawing::contrast(seen(loud.fill(), slide), page), isQuietOnDark) << frame.top();
    }
}

TEST(ColorRelations, barsInALighterShadeStayWeakerThanThoseThatCount)
{
    constexpr QRgb strong = 0xFF2454FF, weak = 0xFF8EA6FF;
    constexpr float foot = 400;
    const TestRuntime runtime;
    testApplication();
    for (const bool isDark : {false, true}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        std::vector<Shape*> bars;
        for (const auto& [height, color] : {std::pair(300.f, strong), {220.f, strong}, {150.f, weak}, {60.f, weak}}) {
            // Subtracting the height from the foot puts all bars on one base line: the tops are at
            // 100, 180, 250 and 340 and the bottoms at 400.
            bars.push_back(&made.shape().at(100 + 90 * float(bars.size()), foot - height, 50, height).lastShape());
            bars.back()->setFill(plain(color));
        }
        ASSERT_EQ(changeColors(made,
                               [&] {
                                   if (isDark)
                                       slide.setColorMapping(drawing::SchemeColorMapping::dark());
                                   // One accent for all four wipes out the difference between the
                                   // shades, so it has to be made anew, and on either page in the
                                   // direction that leaves the weak bars nearer to it.
                                   for (Shape* bar : bars)
                                       bar->setFill(Fill::solid(accent(1)));
                                   return S_OK;
                               }),
                  S_OK);
        const QRgb page = Color(Color::Background1).toRgb(slide.themeAgent().interpreter()) | 0xFF000000;
        const auto contrastOf = [&](const Shape* bar) { return drawing::contrast(seen(bar->fill(), slide), page); };
        // Bars 1 and 2 are the neighbours across the border of the two shades. The equalities
        // below see to it that each pair moves as one.
        EXPECT_GT(contrastOf(bars[1]), 1.3f * contrastOf(bars[2])) << isDark;
        EXPECT_EQ(bars[0]->fill(), bars[1]->fill());
        EXPECT_EQ(bars[2]->fill(), bars[3]->fill());
    }
}

TEST(ColorRelations, aVeilThatComesBackOnTheSlidesAroundStaysOne)
{
    constexpr double clear = 0.9;
    const TestRuntime runtime;
    testApplication();
    Deck made = deck();
    // The same veil on four slides, so that the one repainted below still has its former colour on
    // the three around it.
    for (int slide = 0; slide < 4; ++slide) {
        Color veil = Color::fromRgb(0xFFA5441D);
        veil.setTransparency(clear);
        made.slide().shape("Veil").at(300, 150, 400, 200).fill(veil).shape().at(50, 50, 80, 80).fill(accent(2));
    }
    Shape& veil = made.shape(1, 1);
    ASSERT_EQ(changeColors(made,
                           [&] {
                               Fill next = Fill::solid(accent(4));
                               next.setTransparency(clear);
                               return veil.setFill(next);
                           }),
              S_OK);
    // The colour is left open and only the transparency is checked: whichever paint the veil ends
    // with, it must not turn solid and cover what lies under it.
    EXPECT_NEAR(veil.fill().transparency(), clear, 0.01);
}

// Layers of earth are of any height.
TEST(ColorRelations, aPaleCardOrLayerAmongOthersInColoursOfTheirOwnStaysPale)
{
    using Cards = std::vector<std::pair<QRectF, QRgb>>; // the pale one comes first
    const TestRuntime runtime;
    testApplication();
    // The card to be checked comes first in its row, wherever it stands: in the steps it is at
    // 255, second from the left. The first row has equal cards 20 points apart. The layers touch,
    // with heights of 46, 84, 78 and 44, so equal size can't be what makes them a set. Each step
    // lies 143 to the right of the last one and 62 higher.
    for (const Cards& row : {Cards{{{40, 200, 150, 80}, 0xFFF3E3BF},
                                   {{210, 200, 150, 80}, 0xFFE3B95A},
                                   {{380, 200, 150, 80}, 0xFF6B3A1E},
                                   {{550, 200, 150, 80}, 0xFFC8401F},
                                   {{720, 200, 150, 80}, 0xFFF2C928}},
                             Cards{{{190, 146, 330, 84}, 0xFFEBD9A8},
                                   {{190, 100, 330, 46}, 0xFFD9B382},
                                   {{190, 230, 330, 78}, 0xFF8C6A3F},
                                   {{190, 308, 330, 44}, 0xFF6B4A2B}},
                             Cards{{{70, 182, 360, 54}, 0xFFDCE6EC}, // two columns with their heads
                                   {{70, 100, 360, 62}, 0xFF1F3B4D},
                                   {{532, 100, 360, 62}, 0xFFE0812B},
                                   {{532, 182, 360, 54}, 0xFFFBE5D3}},
                             Cards{{{255, 268, 122, 62}, 0xFFF8CBAD}, // steps from yellow to red
                                   {{112, 330, 122, 62}, 0xFFFFE699},
                                   {{398, 206, 122, 62}, 0xFFF4B183},
                                   {{541, 144, 122, 62}, 0xFFE0512F}}}) {
        Deck made = deck().slide();
        std::vector<Shape*> cards;
        for (const auto& [frame, color] : row) {
            cards.push_back(&made.shape().text("Rubble").fill(Color::fromRgb(color)).lastShape());
            cards.back()->setFrame(frame);
        }
        // No fill is touched, only the page turns dark. The literal colours would stay by
        // themselves, so a pale card that differs afterwards was dimmed as if it had been a quiet
        // one behind the others.
        ASSERT_EQ(changeColors(made, [&] { return made.on(1).setColorMapping(drawing::SchemeColorMapping::dark()); }),
                  S_OK);
        EXPECT_EQ(cards.front()->fill(), plain(row.front().second));
    }
}

TEST(ColorRelations, tintedBoxesBesideGreyOnesStayAsPaleAsThese)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    std::vector<Shape*> boxes;
    for (const auto& [frame, color] : {std::pair(QRectF(48, 84, 400, 54), 0xFFA6A6A6), // two columns with their heads
                                       {{512, 84, 400, 54}, 0xFF335C74},
                                       {{48, 154, 400, 70}, 0xFFEDEDED},
                                       {{512, 154, 400, 70}, 0xFFDCE6EC}}) {
        boxes.push_back(&made.shape().text("Counted").fill(Color::fromRgb(color)).lastShape());
        boxes.back()->setFrame(frame);
    }
    ASSERT_EQ(changeColors(made,
                           [&] {
                               // The box gets a pale tint while its grey counterpart keeps EDEDED.
                               // Dimming the tint for the dark page would part two boxes that were
                               // equally pale, so it has to stay exactly as set.
                               boxes[3]->setFill(tint(1));
                               return made.on(1).setColorMapping(drawing::SchemeColorMapping::dark());
                           }),
              S_OK);
    EXPECT_EQ(boxes[3]->fill(), tint(1));
}

TEST(ColorRelations, oneStrongBarGoesOnStandingOutFromQuietOnes)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& shape =
        addChart(slide, "<c:barChart><c:barDir val='col'/><c:grouping val='clustered'/>" +
                            series(0, filled("C8A68F") + "<c:dPt><c:idx val='1'/>" + filled("A63D2A") + "</c:dPt>") +
                            axisIds + "</c:barChart>");
    // Reads the elements from the chart at each call, so the checks after the change see its
    // present state. What is left after the filter is the series at 0 and its single point at 1.
    const auto bars = [&] {
        std::vector<chart::Element> elements = chart::Chart(shape).elements();
        std::erase_if(elements, [](const auto& one) { return one.type() != chart::ElementType::Series; });
        return elements;
    };
    ASSERT_EQ(changeColors(made,
                           [&] {
                               std::vector<chart::Element> elements = bars();
                               // Both new colours are deep ones, so the plain bars would stand out
                               // from the white page nearly as the marked one does. The series has
                               // to step back below the visible contrast while the point stays
                               // readable.
                               elements[0].setFill(plain(0xFFD23B47));
                               return elements[1].setFill(plain(0xFF7C3A70));
                           }),
              S_OK);
    EXPECT_LT(drawing::contrast(seen(*bars()[0].fill(), slide), 0xFFFFFFFF), drawing::visibleContrast);
    EXPECT_GT(drawing::contrast(seen(*bars()[1].fill(), slide), 0xFFFFFFFF), drawing::readableContrast);
}

TEST(ColorRelations, circlesOfAnySizeAreToldApartByTheirHues)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb red = 0xFFA63D2A, water = 0xFF3C7FA6;
    Deck made = deck().slide(LayoutTitleOnly);
    TextRange title = made.shape(1, 1).textFrame().textRange();
    title.setText("Never water into the flue");
    title.font().setColor(Color::fromRgb(red));
    // Both stand on the same line, 130 + 300 = 350 + 80 = 430, but differ widely in size, which
    // must not keep them from being told apart.
    Shape& steam = made.shape().at(500, 130, 300, 300).text("Steam").lastShape();
    Shape& litre = made.shape().at(400, 350, 80, 80).text("Water").lastShape();
    steam.setFill(plain(red));
    litre.setFill(plain(water));
    // The new blue has a hue of about 212 degrees and the water one of about 202, so the two would
    // look like one kind. The steam goes back to its red, and the water, which nobody changed, has
    // to stay.
    ASSERT_EQ(changeColors(made, [&] { return steam.setFill(plain(0xFF1F5FA8)); }), S_OK);
    EXPECT_EQ(steam.fill(), plain(red));
    EXPECT_EQ(litre.fill(), plain(water));
}

TEST(ColorRelations, plainCellsAreNoStatusAndDontComeToLookLikeOne)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb cream = 0xFFFBF3DF, olive = 0xFFC9D3A0, yellow = 0xFFF0D28A, rose = 0xFFE3A79B;
    constexpr QRgb blue = 0xFFC9DDF5, pink = 0xFFEDCBCE;
    for (const QRgb look : {blue, pink}) {
        Deck made = deck().slide();
        Table& table = *made.on(1).shapes().addTable(5, 3, 100, 100, 500, 200)->table();
        const QRgb states[] = {0xFFD9BF8C, olive, yellow, rose, cream};
        // Row 1 is a head in one colour. Below it column 3 holds olive, yellow, rose and cream,
        // and the other columns are cream, so in row 5 the last cell looks just like the plain
        // ones.
        for (int row = 1; row <= 5; ++row)
            for (int column = 1; column <= 3; ++column)
                table.cell(row, column)->setFill(plain(row == 1 || column == 3 ? states[row - 1] : cream));
        ASSERT_EQ(changeColors(made,
                               [&] {
                                   // Paints over the states and the plain cells alike, so what
                                   // told them apart is gone when the callback returns.
                                   for (int row = 2; row <= 5; ++row)
                                       for (int column = 1; column <= 3; ++column)
                                           table.cell(row, column)->setFill(plain(look));
                                   return S_OK;
                               }),
                  S_OK);
        EXPECT_EQ(table.cell(4, 3)->fill(), plain(rose));
        // Blue resembles none of the states and may stay on plain cells. Pink comes close to the
        // rose that returns in cell (4, 3), so plain cells in it would read as that state and go
        // back to cream. Column 3 is checked too, because its cream cell counts as plain.
        for (const int column : {1, 3})
            EXPECT_EQ(table.cell(5, column)->fill(), plain(look == blue ? blue : cream)) << column;
    }
}

TEST(ColorRelations, aPanelThatComesBackGoesOnBearingWhiteWords)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck();
    for (int i = 1; i <= 4; ++i) {
        made.slide().shape().at(700, 100, 220, 340).fill(Color::fromRgb(0xFF1F3864));
        // The white words are in a box of their own that lies on the panel, not in the panel's
        // text, so the panel has to be judged by what stands on it.
        made.textBox("Highlights " + QString::number(i)).at(710, 110, 200, 30);
        made.lastShape().textFrame().textRange().font().setColor(Color::fromRgb(0xFFFFFFFF));
        made.shape().at(40, 100, 80, 30).fill(Color::fromRgb(0xFFF39200));
    }
    Shape& panel = made.shape(1, 1);
    ASSERT_EQ(changeColors(made,
                           [&] {
                               drawing::ThemeColorScheme scheme = made.on(1).colorScheme();
                               // With the same light blue in all six slots, going over to another
                               // accent can't bring back a ground for white words.
                               for (int slot = Color::Accent1; slot <= Color::Accent6; ++slot)
                                   scheme.setColor(slot, Color::fromRgb(0xFF6AA0FF));
                               made.on(1).setColorScheme(scheme);
                               return panel.setFill(Fill::solid(accent(1)));
                           }),
              S_OK);
    EXPECT_GE(drawing::contrast(seen(panel.fill(), made.on(1)), 0xFFFFFFFF), drawing::visibleContrast);
}

TEST(ColorRelations, aStripOfFourColoursOnEachSlideKeepsThemApart)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck();
    std::vector<Shape*> parts;
    for (int i = 1; i <= 3; ++i) {
        made.slide();
        for (int color = 1; color <= 4; ++color) {
            // The four parts touch, starting at 139, 278, 417 and 556, and repeat on three slides
            // in accents 1 to 4.
            parts.push_back(&made.shape().at(139.F * float(color), 533, 139, 7).text("").lastShape());
            parts.back()->setFill(Fill::solid(accent(color)));
        }
    }
    ASSERT_EQ(made.tool().change([&] {
        return changeLook(made.presentation().slides().all(), SlideMemory::Colors, [&] {
            drawing::ThemeColorScheme scheme = made.on(1).master()->colorScheme();
            // This local hides the function accent() inside the callback; it counts through the
            // slots, which follow each other from Accent1.
            int accent = Color::Accent1;
            for (const QRgb color : {0xFFD23B47, 0xFFF4B860, 0xFFB0396B, 0xFFC6521A, 0xFF7C3A70, 0xFF8A5A00})
                scheme.setColor(accent++, Color::fromRgb(color));
            return made.on(1).master()->setColorScheme(scheme);
        });
    }),
              S_OK);
    std::set<QRgb> colors;
    for (const Shape* part : parts)
        colors.insert(seen(part->fill(), made.on(1)));
    // Twelve parts must give exactly four colours. Fewer would mean that two parts of the strip
    // ran together, more that one part was changed on some slides and not on the others.
    EXPECT_EQ(colors.size(), 4U);
}

TEST(ColorRelations, marksInTheHueOfTheFirstAccentGoOnHavingIt)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck();
    for (int i = 1; i <= 3; ++i)
        made.slide().shape().at(40, 100, 80, 30).fill(Color::fromRgb(0xFF0B6E78)).shape().at(500, 300, 90, 90);
    // Sets as many slots as there are colours, from the first accent on; the others keep what they
    // have.
    const auto setAccents = [&](const std::vector<QRgb>& colors) {
        drawing::ThemeColorScheme scheme = made.on(1).master()->colorScheme();
        for (size_t i = 0; i < colors.size(); ++i)
            scheme.setColor(Color::Accent1 + int(i), Color::fromRgb(colors[i]));
        return made.on(1).master()->setColorScheme(scheme);
    };
    // Done before the change, so it belongs to the former look: accent 1 then has the hue of the
    // tags, about 185 degrees, though it is brighter.
    ASSERT_EQ(setAccents({0xFF14B5C4, 0xFFC9302C}), S_OK);
    ASSERT_EQ(changeColors(made,
                           [&] {
                               made.shape(1, 1).setFill(Fill::solid(accent(1)));
                               // The teal moves to the second slot and an orange takes the first.
                               // The tag must follow the slot that it was tied to, neither going
                               // after the hue to accent 2 nor returning to its old literal
                               // colour.
                               return setAccents({0xFFC9780C, 0xFF2A9D9B});
                           }),
              S_OK);
    EXPECT_EQ(made.shape(1, 1).fill(), Fill::solid(accent(1)));
}

TEST(ColorRelations, whatComesBackInADeckDoesSoForACopyBesideAnyOtherSlides)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck(), aside = deck();
    for (int i = 1; i <= 3; ++i)
        made.slide().shape().at(40, 100, 80, 30).fill(Color::fromRgb(0xFFF39200)).shape().at(500, 300, 90, 90);
    SlideRange copies;
    ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(aside.presentation(), 0, &copies), S_OK);
    _Slide& copy = *copies.item(1);
    // Found by the id of the original, so the test relies on the copy keeping the ids of its
    // shapes.
    Shape& tag = *copy.shapes().findById(made.shape(1, 1).id());
    ASSERT_EQ(aside.tool().change([&] {
        // The last argument names the slide that the copy came from. In its new deck no other
        // slide shows the tag's orange, so that it recurs can be learned only from there. The
        // result is accent 4 and not the accent 1 set here.
        return changeLook(
            {&copy}, SlideMemory::Colors, [&] { return tag.setFill(Fill::solid(accent(1))); }, {}, &made.on(1));
    }),
              S_OK);
    EXPECT_EQ(tag.fill(), Fill::solid(accent(4)));
}

// The first field lies on the bare page when it gets its colour back.
TEST(ColorRelations, aBoardStaysAsItIsOnALightPage)
{
    constexpr QRgb cream = 0xFFF0D9B5, brown = 0xFFB58863, red = 0xFFFF0000;
    constexpr int side = 8;
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    slide.setColorMapping(drawing::SchemeColorMapping::dark());
    std::vector<Shape*> fields;
    for (int i = 0; i < side * side; ++i) {
        // Fields run row by row: number 1 is in row 0 and column 1, an odd sum, and so brown;
        // number 9 is in row 1 and column 1 and so cream.
        const int row = i / side, column = i % side;
        fields.push_back(&made.shape().at(45 + 34 * float(column), 135 + 34 * float(row), 34, 34).lastShape());
        fields.back()->setFill(plain((row + column) % 2 == 0 ? cream : brown));
    }
    made.shape("Move").at(180, 160, 6, 200).fill(Color::fromRgb(red));
    made.slide().slide().slide().slide(); // which have none of these colours
    ASSERT_EQ(changeColors(made,
                           [&] {
                               for (Shape* field : fields)
                                   field->setFill(Fill::solid(accent(field->fill() == plain(brown) ? 1 : 2)));
                               return slide.setColorMapping(drawing::SchemeColorMapping::light());
                           }),
              S_OK);
    EXPECT_EQ(seen(fields[1]->fill(), slide), brown);
}

TEST(ColorRelations, theOneOrangeStepIsToldFromTheOthersInAnyLook)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb navy = 0xFF1F3A66, orange = 0xFFF39C12, coral = 0xFFEF6F61;
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    std::vector<Shape*> steps;
    for (const QRgb color : {navy, navy, navy, orange}) {
        steps.push_back(&made.shape().at(40 + 180 * float(steps.size()), 200, 150, 44).text("May").lastShape());
        steps.back()->setFill(plain(color));
    }
    // Has to be built before the repainting, as it takes down the relations from the slide as it
    // stands; built later, it would know coral as the former colour.
    const ColorRelations before(colored::thingsOf(slide, slide.themeAgent().interpreter()), colored::Dress(slide),
                                slide);
    for (int i = 0; i < 3; ++i)
        steps[size_t(i)]->setFill(plain(coral));

    before.keep(slide);

    // Coral lies close to orange, so the three steps have to move away until the difference is
    // large enough. The orange one is the mark that they are told from and keeps its very paint.
    EXPECT_GE(drawing::difference(seen(steps.front()->fill(), slide), orange), 0.24f);
    EXPECT_EQ(steps.back()->fill(), plain(orange));
}
