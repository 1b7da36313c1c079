/*
 * Runs giveAccentsToChart() on bar charts that are built from XML on a fresh slide, and looks at
 * what the document holds afterwards. One test compares the fills of two series with those
 * expected for their former colours. The other follows the chart's own theme part.
 */
#include "zenpando/fulltext/engine/commands/chart_accents.h"

#include "zenpando/fulltext/engine/engine_test.h"
#include "zenpando/theme/colour/charts_test.h"

#include "host/drawing/charts/chartelements.h"

using ChartAccents = WithEngine;

TEST_F(ChartAccents, theFirstGoesToTheSeriesThatStandsOutFromAGreyOneAndThoseOfTheThemeStay)
{
    const drawing::Color grey = drawing::Color::fromRgb(0xFFA6A6A6), taupe = drawing::Color::fromRgb(0xFF94857B);
    drawing::Color tint = accent(1);
    tint.setBrightness(0.6);
    // In turn: the blue gets the first accent since the grey uses up none; the pale green follows
    // the strong green, though it comes first; theme colours stay as they are; two greys leave
    // nothing to paint.
    const std::pair<std::array<drawing::Color, 2>, std::array<drawing::Color, 2>> cases[] = {
        {{grey, drawing::Color::fromRgb(0xFF0B4F8A)}, {grey, accent(1)}},
        {{drawing::Color::fromRgb(0xFFC9D8CF), drawing::Color::fromRgb(0xFF2E7D4F)}, {tint, accent(1)}},
        {{accent(4), accent(1)}, {accent(4), accent(1)}},
        {{grey, taupe}, {grey, taupe}}};
    for (const auto& [former, expected] : cases) {
        const Deck made = deck().slide();
        Shape& shape = addChart(made.on(1), "<c:barChart><c:barDir val='col'/><c:grouping val='clustered'/>" +
                                                series(0) + series(1) + axisIds + "</c:barChart>");
        // Fetched anew for each use, so that the checks don't read elements from before the
        // change.
        const auto bars = [&] {
            std::vector<chart::Element> found = chart::Chart(shape).elements();
            std::erase_if(found, [](const auto& element) { return element.type() != chart::ElementType::Series; });
            return found;
        };
        for (size_t i = 0; i < 2; ++i)
            made.tool().change([&] { return bars()[i].setFill(drawing::Fill::solid(former[i])); });

        giveAccentsToChart(shape);

        ASSERT_EQ(bars().size(), 2u);
        for (size_t i = 0; i < 2; ++i)
            EXPECT_EQ(bars()[i].fill(), drawing::Fill::solid(expected[i]));
    }
}

TEST_F(ChartAccents, aChartWithAThemeOfItsOwnKeepsItsLettersInOtherColors)
{
    const Deck made = deck().slide();
    Shape& shape =
        addChart(made.on(1), "<c:barChart><c:barDir val='col'/>" + series(0) + axisIds + "</c:barChart>", true);
    const package::Part* own = chart::partOf(shape)->firstTarget("/themeOverride");
    // Without a colour scheme at the start, its absence at the end would prove nothing.
    ASSERT_TRUE(own && own->root().child("a:clrScheme"));
    giveAccentsToChart(shape);
    // The part itself has to survive, as only its colours are to go.
    EXPECT_EQ(chart::partOf(shape)->firstTarget("/themeOverride"), own);
    EXPECT_FALSE(own->root().child("a:clrScheme"));
}
