/*
 * Checks quietColor with a pale green panel whose accent turns red, turquoise or purple.
 */
#include "zenpando/document/slides/colours/quiet_colors.h"

#include "zenpando/document/base/color_contrast.h"

#include "host/drawing/contrast.h"
#include "host/drawing/scheme.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;

TEST(QuietColors, aPaleGreenPanelIsAsPaleInEachNewColour)
{
    constexpr QRgb green = 0xFFC3D69B;
    for (const QRgb accent : {0xFFD23B47, 0xFF22C4C0, 0xFF884084}) {
        drawing::ThemeColorScheme scheme = drawing::ThemeColorScheme::standard();
        scheme.setColor(Color::Accent3, Color::fromRgb(accent));
        const drawing::SchemeColorInterpreter theme(scheme, drawing::SchemeColorMapping::light());
        Color panel(Color::Accent3);
        panel.setBrightness(0.2);
        // Nothing returned means that the panel may stay, so its own colour is judged then.
        const QRgb now = quietColor(panel, green, theme).value_or(panel).toRgb(theme);
        // The green has a contrast of about 1.57 from white and a chroma of 59, so the limits are
        // about 2.66 and 99.
        EXPECT_LT(drawing::contrast(now, 0xFFFFFFFF), 1.7f * drawing::contrast(green, 0xFFFFFFFF)) << accent;
        EXPECT_LT(chromaOf(now), chromaOf(green) + 40) << accent;
    }
}
