#include "zenpando/beautify/apply/memory/colours/speaking/speaking_colors_test.h"
#include "zenpando/document/slides/colours/shared_colors.h"

TEST(ShadeRamps, stepsStayShadesOfOneColourBesideTheLastOneThatStandsOut)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    std::vector<Shape*> steps;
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
    for (size_t i = 1; i < 4; ++i)
        EXPECT_EQ(steps[i]->fill().color().getScheme(), steps[0]->fill().color().getScheme()) << i;
    constexpr int otherHue = 30; // degrees
    EXPECT_GE(BEAUTIFYDOCUMENT::hueDistance(seen(steps[4]), seen(steps[0])), otherHue);
}
