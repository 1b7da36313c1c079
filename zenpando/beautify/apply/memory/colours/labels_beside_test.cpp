#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;
using drawing::Fill;

TEST(LabelsBeside, stayInAShadeOfWhatALineLeadsTo)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb red = 0xFFD9472F, darkRed = 0xFF9C1C10, grey = 0xFF404040;
    for (const bool hasLine : {true, false}) {
        Deck made = deck().slide();
        made.shape().text("Two pumps of rub, thirty seconds, until all is dry");
        Shape& spot = made.shape().at(200, 200, 30, 30).text("").lastShape();
        spot.drawing().setGeometry(drawing::Geometry2D("heart"));
        spot.setFill(Fill::solid(Color::fromRgb(red)));
        if (hasLine) {
            Shape& line = made.shape().at(230, 215, 70, 1).text("").lastShape();
            line.drawing().setGeometry(drawing::Geometry2D("line"));
            line.setFill(Fill());
            drawing::Outline outline;
            outline.setFill(Fill::solid(Color::fromRgb(grey)));
            line.setLine(outline);
        }
        Shape& label = made.shape().at(304, 200, 90, 30).text("Thumb").lastShape();
        label.setFill(Fill());
        label.textFrame().textRange().font().setColor(Color::fromRgb(darkRed));
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
                label.textFrame().textRange().font().setColor(accent(1));
                return S_OK;
            });
        }),
                  S_OK);
        EXPECT_EQ(label.textFrame().textRange().font().color().toRgb() == darkRed, hasLine);
    }
}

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
