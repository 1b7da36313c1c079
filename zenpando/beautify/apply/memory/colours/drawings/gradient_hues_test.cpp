/*
 * Changes the fill of a key in two shades of blue, once with the drawing beside it left blue and
 * once with it turned green, and expects the old gradient back in the first case alone.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;
using drawing::Fill;

TEST(GradientHues, aKeyInShadesOfADrawingGoesWithIt)
{
    const TestRuntime runtime;
    testApplication();
    // The two blues lie at hues of about 205 degrees, well within the 12 allowed, and the green at
    // about 146, so it counts as another hue.
    constexpr QRgb blue = 0xFF0070C0, lighter = 0xFF3A97DB, green = 0xFF2E8B57;
    const Fill shades = Fill::gradient({{Color::fromRgb(blue), 0}, {Color::fromRgb(lighter), 1}});
    const Fill next = Fill::gradient({{Color::fromRgb(green), 0}, {Color::fromRgb(green), 1}});
    for (const bool stays : {true, false}) {
        Deck made = deck().slide();
        Shape& drawn = made.shape().at(100, 100, 300, 200).fill(Color::fromRgb(blue)).lastShape();
        Shape& key = made.shape().at(100, 400, 300, 40).text("Reads of the first run").lastShape();
        key.setFill(shades);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
                if (!stays)
                    drawn.setFill(Fill::solid(Color::fromRgb(green)));
                return key.setFill(next);
            });
        }),
                  S_OK);
        EXPECT_EQ(key.fill(), stays ? shades : next);
    }
}
