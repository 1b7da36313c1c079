/*
 * Gives a slide a dark mapping of its own under a master that isn't dark, lays a sheet over the
 * whole page and then makes the master dark through changeLook. The sheet has to turn from light
 * to dark.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/contrast.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::SchemeColorMapping;

TEST(ReversedSheets, turnDarkWithTheirDeck)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    ASSERT_EQ(slide.setColorMapping(SchemeColorMapping::dark()), S_OK);
    slide.setFollowMasterBackground(false);
    slide.background().item(1)->setFill(drawing::Fill::solid(drawing::Color(drawing::Color::Background1)));
    const Shape& sheet = made.shape().at(0, 0, 960, 540).fill(drawing::Color(drawing::Color::Text1)).lastShape();
    // Asks for the theme at each call, since a scheme colour gives another shade under another
    // mapping.
    const auto lightness = [&] {
        return drawing::relativeLuminance(sheet.fill().color().toRgb(slide.themeAgent().interpreter()));
    };
    // Text1 is light under the dark mapping, so the sheet starts out light.
    ASSERT_GT(lightness(), 0.9);
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors,
                          [&] { return slide.master()->setColorMapping(SchemeColorMapping::dark()); });
    }),
              S_OK);
    EXPECT_LT(lightness(), 0.2);
}
