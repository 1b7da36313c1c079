/*
 * Checks on single slides that things which shared a colour before a change still go together
 * after it, and that different ones don't fall into one hue. The tests share one order:
 * RepeatedColors is made inside the change step while the former colours are still there, then
 * some things are recoloured, then keep puts the rest right. What a test leaves out of the
 * recolouring shows whether keep has followed the others. Hues are compared through the slide's
 * theme, as the results may be theme colours.
 */
#include "zenpando/beautify/apply/memory/colours/repeated_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/charts_test.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/table.h"
#include "host/drawing/charts/chartelements.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;
using drawing::Fill;

// The shape needs a chart with at least one series, as the found element is used without a check.
static chart::Element seriesOf(Shape& shape)
{
    std::vector<chart::Element> elements = chart::Chart(shape).elements();
    return *std::ranges::find(elements, chart::ElementType::Series, &chart::Element::type);
}

TEST(TonesApart, aChartAndTheWordsInItsColourLeaveTheHueOfAnEqualHeading)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutBlank);
    Shape& chart = addChart(made.on(1), "<c:barChart><c:barDir val='col'/><c:grouping val='clustered'/>" +
                                            series(0, filled("49738F")) + axisIds + "</c:barChart>");
    const auto addHeading = [&](const QString& words, float top, QRgb color) {
        Font font = made.textBox(words).at(640, top, 270, 40).lastShape().textFrame().textRange().font();
        font.setColor(Color::fromRgb(color));
        return font;
    };
    // This heading shares the blue of the bars, at about 204 degrees. The other is at about 8,
    // much nearer to the red that both are given, so the blue ones have to leave.
    Font best = addHeading("English has improved", 120, 0xFF49738F);
    Font worst = addHeading("Maths has fallen", 280, 0xFFB86F63);
    const Color red = accent(2); // nearly

    ASSERT_EQ(made.tool().change([&] {
        const RepeatedColors before({&made.on(1)});
        seriesOf(chart).setFill(Fill::solid(red));
        best.setColor(red);
        worst.setColor(red);
        return before.keep();
    }),
              S_OK);

    const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
    const QRgb ofChart = seriesOf(chart).mainFill()->color().toRgb(theme);
    // The second heading keeps the very accent it was given. For the chart and the first heading
    // only the hue counts: away from red, and the same for both.
    EXPECT_EQ(worst.color(), red);
    EXPECT_FALSE(BEAUTIFYDOCUMENT::areOfOneHue(ofChart, red.toRgb(theme)));
    EXPECT_TRUE(BEAUTIFYDOCUMENT::areOfOneHue(best.color().toRgb(theme), ofChart));
}

TEST(TonesApart, aHeadingGoesWithThePaleCircleBelowItAndNotWithTheTitle)
{
    const TestRuntime runtime;
    testApplication();
    // Title and heading share this blue, and the circle is a pale shade of it: all have a hue of
    // about 218 degrees, but the lightness is 0.39 for the words and 0.81 for the circle.
    constexpr QRgb blue = 0xFF2F5597;
    for (const bool stays : {true, false}) {
        Deck made = deck().slide(LayoutTitleOnly);
        Font title = made.on(1).shapes().item(1)->textFrame().textRange().font();
        made.on(1).shapes().item(1)->textFrame().textRange().setText("Five recipes");
        title.setColor(Color::fromRgb(blue));
        Shape& circle = made.shape().at(90, 180, 250, 250).fill(Color::fromRgb(0xFFB4C7E7)).lastShape();
        // Without its outline the circle has no colour but its fill.
        circle.lineFormat().setVisible(false);
        // The box ends at 176, just above the top of the circle at 180.
        Font heading = made.textBox("Stays smooth").at(100, 140, 200, 36).lastShape().textFrame().textRange().font();
        heading.setColor(Color::fromRgb(blue));
        Color tint = accent(5);
        tint.setBrightness(0.6);

        ASSERT_EQ(made.tool().change([&] {
            const RepeatedColors before({&made.on(1)});
            title.setColor(accent(2));
            // The title turns to accent 2 in both cases, and the heading is never set. It has to
            // stay blue with a circle that stays, and to follow one that gets the tint.
            if (!stays)
                circle.setFill(Fill::solid(tint));
            return before.keep();
        }),
                  S_OK);

        const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
        EXPECT_TRUE(BEAUTIFYDOCUMENT::areOfOneHue(heading.color().toRgb(theme), circle.fill().color().toRgb(theme)));
    }
}

TEST(TonesApart, labelsDontFollowACardThatThePageHides)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb plum = 0xFF8E3A6B;
    Deck made = deck().slide(LayoutBlank);
    Shape& card = made.shape().at(40, 200, 880, 260).fill(Color::fromRgb(plum)).lastShape();
    Shape& cover = made.shape().at(0, 50, 960, 490).lastShape();
    Font label = made.textBox("yes").at(350, 300, 60, 30).lastShape().textFrame().textRange().font();
    label.setColor(Color::fromRgb(plum));
    ASSERT_EQ(made.tool().change([&] {
        // With this attribute the shape is painted with the slide's background. It was added after
        // the card and is larger, so it hides the card, while the label lies above both. It is set
        // before RepeatedColors is made, which thus finds the card hidden already.
        made.on(1).journal().setAttribute(cover.node(), "useBgFill", "1");
        const RepeatedColors before({&made.on(1)});
        card.setFill(Fill::solid(accent(1)));
        return before.keep();
    }),
              S_OK);
    EXPECT_EQ(label.color(), Color::fromRgb(plum));
}

TEST(TonesApart, arrowsInOneColourDontBecomePinkAndOrange)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb orange = 0xFFF4B183;
    Deck made = deck().slide(LayoutBlank);
    Shape& first = made.shape().at(100, 200, 140, 40).fill(Color::fromRgb(orange)).lastShape();
    Shape& second = made.shape().at(400, 300, 220, 70).fill(Color::fromRgb(orange)).lastShape();
    ASSERT_EQ(made.tool().change([&] {
        const RepeatedColors before({&made.on(1)});
        // Only the first arrow is set, to a pink about 30 degrees from the orange. The arrows also
        // differ in size, so their common colour is what links them.
        first.setFill(Fill::solid(Color::fromRgb(0xFFE48991)));
        return before.keep();
    }),
              S_OK);
    // Either colour will do, as long as both have the same.
    EXPECT_EQ(first.fill(), second.fill());
}

TEST(TonesApart, aNoteGoesWithTheMarkedRowOfItsColour)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb yellow = 0xFFFFCC00;
    Deck made = deck().slide(LayoutBlank);
    Table& table = *made.on(1).shapes().addTable(4, 2, 100, 100, 500, 200)->table();
    Font note =
        made.textBox("Waits for the gas works").at(100, 400, 400, 40).lastShape().textFrame().textRange().font();
    note.setColor(Color::fromRgb(yellow));
    const auto mark = [&](const Color& color) {
        // Both cells of row 3 are marked, so the colour fills the whole row. The note lies below
        // the table, not on it.
        for (int column = 1; column <= 2; ++column)
            table.cell(3, column)->setFill(Fill::solid(color));
    };
    mark(Color::fromRgb(yellow));
    ASSERT_EQ(made.tool().change([&] {
        const RepeatedColors before({&made.on(1)});
        mark(accent(5));
        return before.keep();
    }),
              S_OK);
    // The note was not set in the change, and it has to end with the accent itself, not just with
    // a similar hue.
    EXPECT_EQ(note.color(), accent(5));
}
