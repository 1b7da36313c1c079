#include "zenpando/beautify/apply/memory/colours/speaking/speaking_colors_test.h"

#include "host/document/design.h"

TEST(ColorSamples, stayExactlyAsTheyAreAndGetAnEdgeWhereThePageWouldHideThem)
{
    const TestRuntime runtime;
    testApplication();
    constexpr std::array paints{0xFFF4F1E8, 0xFFD9CDB8, 0xFFA9B8A0, 0xFF7C97A8, 0xFFC9745A, 0xFF2F4A4D};
    for (const QRgb next : {0xFFFFFFFF, 0xFF3B213B}) {
        Deck made = deck().slide();
        made.on(1).setFollowMasterBackground(false);
        Shape& page = *made.on(1).background().item(1);
        page.setFill(plain(0xFF1A1A1A));
        std::vector<Shape*> samples;
        for (const QRgb paint : paints) {
            samples.push_back(&made.shape().at(20 + 150 * float(samples.size()), 200, 130, 60).lastShape());
            samples.back()->setFill(plain(paint));
            drawing::Outline none;
            none.setFill(Fill());
            samples.back()->setLine(none);
        }
        ASSERT_EQ(changeColors(made, [&] { return page.setFill(plain(next)); }), S_OK);
        for (size_t number = 0; number < paints.size(); ++number) {
            EXPECT_EQ(samples[number]->fill(), plain(paints[number])) << number;
            EXPECT_EQ(samples[number]->line().isVisible(), number == 0 && next == 0xFFFFFFFF) << number;
        }
    }
}
