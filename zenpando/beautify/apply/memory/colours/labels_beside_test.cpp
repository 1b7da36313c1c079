/*
 * Runs whole changes of look through changeLook() and checks which colour a label ends up with.
 * The callback plays the new look and paints the words, and in one test the thing beside them too,
 * in an accent. What the label has once changeLook() has returned is therefore the work of the
 * memory around the callback.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

#include <tuple>

using drawing::Color;
using drawing::Fill;

TEST(LabelsBeside, stayInAShadeOfWhatALineLeadsTo)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb red = 0xFFD9472F, darkRed = 0xFF9C1C10, grey = 0xFF404040;
    // The heart ends at 230 and the label starts at 304, 74 points away, which is too far to
    // belong together by nearness. The line runs from 230 to 300 and bridges that gap, leaving 4
    // points to the label.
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
        // A darker shade than the heart's red, so that the link has to be found without equal
        // colours.
        label.textFrame().textRange().font().setColor(Color::fromRgb(darkRed));
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
                label.textFrame().textRange().font().setColor(accent(1));
                return S_OK;
            });
        }),
                  S_OK);
        // With the line the picked dark red survives the accent set in the callback; without it
        // the accent stays.
        EXPECT_EQ(label.textFrame().textRange().font().color().toRgb() == darkRed, hasLine);
    }
}

TEST(LabelsBeside, stayInTheColourOfWhatKeepsItsAndFollowTheThemeWithIt)
{
    const TestRuntime runtime;
    testApplication();
    const Color violet = Color::fromRgb(0xFF7A4BB8);
    // A violet heart 6 points away takes the label with it. At 200 points the label is on its own
    // and their colours differ. The rectangle is in the accent from the start, and the label must
    // still share that theme colour afterwards.
    for (const auto& [form, gap, color, haveSame] :
         {std::tuple("heart", 6, violet, true), {"heart", 200, violet, false}, {"rect", 6, accent(1), true}}) {
        Deck made = deck().slide();
        Shape& thing = made.shape().text("").lastShape();
        thing.setFrame({260, 190, 40, 40});
        thing.drawing().setGeometry(drawing::Geometry2D(form));
        thing.setFill(Fill::solid(color));
        Shape& label = made.shape().text("Donors").lastShape();
        // The thing ends at 260 + 40 = 300, so the number added is just the gap between the two
        // frames.
        label.setFrame({300 + double(gap), 198, 90, 26});
        label.setFill(Fill());
        label.textFrame().textRange().font().setColor(color);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
                thing.setFill(Fill::solid(accent(1)));
                label.textFrame().textRange().font().setColor(accent(1));
                return S_OK;
            });
        }),
                  S_OK);
        EXPECT_EQ(label.textFrame().textRange().font().color() == thing.fill().color(), haveSame) << form << gap;
    }
}
