/*
 * Fills a row of shapes with neighbouring shades, changes the slide's look and checks what the
 * fills have become. One test asks that the shades share a scheme colour while an odd last one
 * keeps its distance in hue. The other turns the page dark and asks that contrast still falls from
 * the first shape to the last. Both turn scheme colours into RGB by the slide's own interpreter,
 * so that colours are compared as they appear under its theme.
 */
#include "zenpando/beautify/apply/memory/colours/speaking/speaking_colors_test.h"
#include "zenpando/document/slides/colours/shared_colors.h"

#include "host/drawing/contrast.h"

TEST(ShadeRamps, stepsStayShadesOfOneColourBesideTheLastOneThatStandsOut)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    std::vector<Shape*> steps;
    // Four greens from dark to light, then an orange one as the step that stands out.
    for (const QRgb color : {0xFF1B7F4B, 0xFF23935A, 0xFF2FA86B, 0xFF4DBB82, 0xFFF4B183}) {
        const float number = float(steps.size());
        steps.push_back(
            &made.shape().at(40 + 180 * number, 150 + 15 * number, 150, 200 - 30 * number).text("Orders").lastShape());
        steps.back()->setFill(plain(color));
    }
    giveAccents(made, steps);
    const auto seen = [&](const Shape* step) {
        return step->fill().color().toRgb(made.on(1).themeAgent().interpreter());
    };
    // Only the second to the fourth are compared with the first, as the fifth has its own hue. The
    // scheme colour has to match, not the whole colour, since shades of one accent differ in
    // brightness.
    for (size_t i = 1; i < 4; ++i)
        EXPECT_EQ(steps[i]->fill().color().getScheme(), steps[0]->fill().color().getScheme()) << i;
    constexpr int otherHue = 30; // degrees
    EXPECT_GE(BEAUTIFYDOCUMENT::hueDistance(seen(steps[4]), seen(steps[0])), otherHue);
}

TEST(ShadeRamps, theFirstToBeSeenStaysItWhenThePageTurnsDark)
{
    const TestRuntime runtime;
    testApplication();
    for (const Color& ofFirst : {accent(1), Color(Color::Dark2)}) { // in whose shades all would sink
        Deck made = deck().slide();
        std::vector<Shape*> bars;
        // On a light page the first, darkest bar has the strongest contrast and the third the
        // weakest.
        for (const QRgb color : {0xFFF89728, 0xFFF9AE5B, 0xFFFBC78D}) {
            const float number = float(bars.size());
            bars.push_back(&made.shape().at(40, 100 + 70 * number, 470 - 60 * number, 60).text("Orders").lastShape());
            bars.back()->setFill(plain(color));
        }
        _Slide& slide = made.on(1);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors, [&] {
                for (Shape* bar : bars)
                    bar->setFill(Fill::solid(bar == bars.front() ? ofFirst : accent(1)));
                return slide.setColorMapping(drawing::SchemeColorMapping::dark());
            });
        }),
                  S_OK);
        // Background1 is resolved at the time of the call, so after the change the contrast is to
        // the dark page.
        const auto contrastOf = [&](const Shape* bar) {
            const auto seen = [&](const Color& color) { return color.toRgb(slide.themeAgent().interpreter()); };
            return drawing::contrast(seen(bar->fill().color()), seen(Color(Color::Background1)));
        };
        // Strictly greater, so that bars left in one equal colour fail as well.
        EXPECT_GT(contrastOf(bars[0]), contrastOf(bars[1]));
        EXPECT_GT(contrastOf(bars[1]), contrastOf(bars[2]));
    }
}
