#include "zenpando/beautify/apply/memory/colours/look_colors.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(LookColors, reachTheGroundThatASlideHasOfItsOwn)
{
    constexpr QRgb green = 0xFF23402B, black = 0xFF202020, blue = 0xFF2255CC;
    const TestRuntime runtime;
    testApplication();
    for (const QRgb ground : {green, black}) {
        Deck made = deck().slide().slide().textBox("Questions?");
        _Master& look = made.on(1).design()->duplicate()->master();
        drawing::ThemeColorScheme scheme = look.colorScheme();
        scheme.setColor(drawing::Color::Accent1, drawing::Color::fromRgb(blue));
        ASSERT_EQ(look.setColorScheme(scheme), S_OK);
        _Slide& end = made.on(2);
        end.setFollowMasterBackground(false);
        end.background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(ground)));
        ASSERT_EQ(made.tool().change([&] { return LookColors(look).applyTo({&end}); }), S_OK);
        const QColor seen = made.painted(2).pixelColor(5, 5);
        EXPECT_EQ(seen.blue() > seen.green(), ground == green);
        EXPECT_LT(seen.lightnessF(), 0.5);
    }
}
