#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;
using drawing::Fill;

TEST(LabelsBeside, stayInTheColourOfADrawingThatKeepsIts)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb violet = 0xFF7A4BB8;
    for (const double gap : {6, 200}) {
        Deck made = deck().slide();
        Shape& heart = made.shape().text("").lastShape();
        heart.setFrame({260, 190, 40, 40});
        heart.drawing().setGeometry(drawing::Geometry2D("heart"));
        heart.setFill(Fill::solid(Color::fromRgb(violet)));
        Shape& label = made.shape().text("Donors").lastShape();
        label.setFrame({300 + gap, 198, 90, 26});
        label.setFill(Fill());
        label.textFrame().textRange().font().setColor(Color::fromRgb(violet));
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
                heart.setFill(Fill::solid(accent(1)));
                label.textFrame().textRange().font().setColor(accent(1));
                return S_OK;
            });
        }),
                  S_OK);
        EXPECT_EQ(label.textFrame().textRange().font().color() == heart.fill().color(), gap < 100);
    }
}
