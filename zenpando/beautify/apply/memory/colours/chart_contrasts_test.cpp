/*
 * Charts are built from XML on a slide, and the card, series or theme accents under them are
 * recoloured through changeLook inside one change of the deck's tool. The colours are then read
 * back from the chart's elements as the slide shows them, and judged against the ground, the
 * former colour or each other. Each test holds its own runtime and makes its decks after it.
 */
#include "zenpando/theme/colour/charts_test.h"
#include "zenpando/theme/colour/colours_test.h"

#include "host/drawing/charts/chartelements.h"
#include "host/testing/testruntime.h"

#include <map>

using chart::ElementType;
using drawing::Fill;

TEST(ChartContrasts, lightBarsAloneStayLightOnADarkCard)
{
    const TestRuntime runtime;
    testApplication();
    Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    Shape& card = addCard(deck, {0, 0, 960, 540}, rgb(0x1E2A38));
    Shape& shape = addChart(slide, "<c:barChart><c:barDir val='col'/><c:grouping val='clustered'/>" +
                                       series(0, filled("4FA3D1")) + axisIds + "</c:barChart>");
    // Looks the series up anew at each call, so that it is read as it stands after a change or an
    // undo. It returns a copy because the vector dies with the call, and the chart must have a
    // series, since the search result isn't checked.
    const auto bars = [&] {
        std::vector<chart::Element> found = chart::Chart(shape).elements();
        return *std::ranges::find(found, ElementType::Series, &chart::Element::type);
    };
    // By qGray the new card has 65: the red lies above it with 112, the near-black below it with
    // 24, so that one can't pass if it is left as it was set.
    for (const QRgb next : {0xD33A47, 0x201020}) {
        const auto change = [&] {
            card.setFill(Fill::solid(rgb(0x5A2A55)));
            return bars().setFill(Fill::solid(rgb(next)));
        };
        ASSERT_EQ(deck.tool().change([&] { return changeLook({&slide}, SlideMemory::Colors, change); }), S_OK);
        const QRgb now = shownOn(slide, bars().fill()->color()), ground = shownOn(slide, card.fill().color());
        EXPECT_GE(drawing::contrast(now, ground), 2.7f);
        EXPECT_GT(qGray(now), qGray(ground));
        // The second colour has to start from the light blue bars on the first card, too.
        deck.tool().undo();
    }
}

// The red line is the first series both times. Accent 1 is what a first series gets by its order,
// while accent 3 is out of turn and so counts as chosen.
TEST(ChartContrasts, theRedThatWasChosenForALineStaysAndOneGivenInTurnDoesnt)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb blue = 0xFF0078D4, red = 0xFFD83B01;
    for (const int ofRed : {1, 3}) { // the accents of the two lines
        Deck deck = ::deck().slide();
        _Slide& slide = deck.on(1);
        const auto setAccents = [&](const std::map<int, QRgb>& accents) {
            drawing::ThemeColorScheme scheme = slide.master()->colorScheme();
            for (const auto& [number, color] : accents)
                scheme.setColor(drawing::Color::Accent1 + number - 1, drawing::Color::fromRgb(color));
            return slide.master()->setColorScheme(scheme);
        };
        const int ofBlue = ofRed == 1 ? 2 : 1;
        setAccents({{ofBlue, blue}, {ofRed, red}});
        const auto line = [](int accent) {
            return QString("<c:spPr><a:ln w='28575'><a:solidFill><a:schemeClr val='accent%1'/></a:solidFill></a:ln>"
                           "</c:spPr>")
                .arg(accent);
        };
        Shape& shape = addChart(slide, "<c:lineChart><c:grouping val='standard'/>" + series(0, line(ofRed)) +
                                           series(1, line(ofBlue)) + axisIds + "</c:lineChart>");
        // The accents trade hues: that of the red line turns blue and the other one reddish.
        ASSERT_EQ(deck.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors, [&] {
                return setAccents({{ofBlue, 0xFFB0483A}, {ofRed, 0xFF1F5FA8}});
            });
        }),
                  S_OK);
        std::vector<chart::Element> found = chart::Chart(shape).elements();
        const chart::Element& first = *std::ranges::find(found, ElementType::Series, &chart::Element::type);
        EXPECT_EQ(shownOn(slide, first.mainFill()->color()) == red, ofRed == 3);
    }
}

TEST(ChartContrasts, aLightSliceDoesntComeToLookLikeADarkOneThatHasBecomeLighter)
{
    const TestRuntime runtime;
    testApplication();
    Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    Shape& card = addCard(deck, {0, 0, 960, 540}, rgb(0xF4F4F4));
    QString points;
    // Each finished point holds "dPt" twice, in its opening and closing tag, so counts of 0, 2 and
    // 4 give the indices 0, 1 and 2.
    for (const QString color : {"C00000", "8FAADC", "1B3F6B"})
        points += QString("<c:dPt><c:idx val='%1'/>").arg(points.count("dPt") / 2) + filled(color) + "</c:dPt>";
    Shape& shape = addChart(slide, "<c:pieChart><c:varyColors val='1'/>" + series(0, points) + "</c:pieChart>");
    ASSERT_EQ(deck.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors, [&] {
            card.setFill(Fill::solid(rgb(0x0F172E)));
            return S_OK;
        });
    }),
              S_OK);
    std::vector<QRgb> slices;
    for (const chart::Element& element : chart::Chart(shape).elements())
        if (element.type() == ElementType::Series && element.point() >= 0)
            slices.push_back(shownOn(slide, element.mainFill()->color()));
    // Ends the test before the slices are indexed if one is absent.
    ASSERT_EQ(slices.size(), 3u);
    EXPECT_GE(drawing::difference(slices[1], slices[2]), 0.13f);
}
