#include "zenpando/fulltext/engine/commands/chart_accents.h"

#include "zenpando/fulltext/engine/engine_test.h"
#include "zenpando/theme/colour/charts_test.h"

#include "host/drawing/charts/chartelements.h"

using ChartAccents = WithEngine;

TEST_F(ChartAccents, theFirstGoesToTheSeriesThatStandsOutFromAGreyOne)
{
    const Deck made = deck().slide();
    Shape& shape =
        addChart(made.on(1), "<c:barChart><c:barDir val='col'/><c:grouping val='clustered'/>" +
                                 series(0, filled("A6A6A6")) + series(1, filled("0B4F8A")) + axisIds + "</c:barChart>");

    giveAccentsToChart(shape);

    std::vector<drawing::Fill> fills;
    for (const chart::Element& element : chart::Chart(shape).elements())
        if (element.type() == chart::ElementType::Series)
            fills.push_back(element.fill().value_or(drawing::Fill()));
    ASSERT_EQ(fills.size(), 2u);
    EXPECT_EQ(fills[0], drawing::Fill::solid(drawing::Color::fromRgb(0xFFA6A6A6)));
    EXPECT_EQ(fills[1], drawing::Fill::solid(accent(1)));
}
