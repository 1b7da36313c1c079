/*
 * Checks that a large panel in the colour for texts, light on a dark page, is still light after
 * the slide has turned to light colours.
 */
#include "zenpando/beautify/apply/memory/changed_colors_test.h"

#include "host/document/shape.h"
#include "host/drawing/contrast.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;
using drawing::SchemeColorMapping;

TEST(LightPanels, stayLightOnALightPage)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    ASSERT_EQ(slide.setColorMapping(SchemeColorMapping::dark()), S_OK);
    const Shape& panel = made.shape().at(500, 120, 400, 360).fill(Color(Color::Text1)).lastShape();
    // Reads the slide's theme anew at each call: left as a theme colour, the fill would come out
    // dark the second time.
    const auto lightness = [&] {
        return drawing::relativeLuminance(panel.fill().color().toRgb(slide.themeAgent().interpreter()));
    };
    ASSERT_GT(lightness(), 0.9);
    ASSERT_EQ(changeColors(made, [&] { return slide.setColorMapping(SchemeColorMapping::light()); }), S_OK);
    EXPECT_GT(lightness(), 0.9);
}
