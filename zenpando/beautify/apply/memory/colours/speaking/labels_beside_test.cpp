/*
 * Checks on whole slides that labels and the things they speak of still match after their colours
 * were changed. Each test builds a slide, gives the words, and in two tests the things as well,
 * the first accent inside changeLook, and then compares what came out. The shapes are placed by
 * hand so that their gaps fall within or beyond the reaches used when labels are matched, so
 * moving one may change what is tested.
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
    constexpr QRgb violet = 0xFF7A4BB8, dark = 0xFF4E2C7C, grey = 0xFF404040;
    // The same slide with and without its line: the line alone decides whether the label gets its
    // dark shade back.
    for (const bool hasLine : {true, false}) {
        Deck made = deck().slide();
        made.shape().text("Two pumps of rub, thirty seconds, until all is dry");
        Shape& spot = made.shape().at(200, 200, 30, 30).text("").lastShape();
        spot.drawing().setGeometry(drawing::Geometry2D("heart"));
        spot.setFill(Fill::solid(Color::fromRgb(violet)));
        if (hasLine) {
            // The line runs from 230 to 300. It starts where the heart ends and stops 4 points
            // before the label, within the 12 that a pointer may be away. Heart and label are 74
            // points apart, too far to count as neighbours.
            Shape& line = made.shape().at(230, 215, 70, 1).text("").lastShape();
            line.drawing().setGeometry(drawing::Geometry2D("line"));
            line.setFill(Fill());
            drawing::Outline outline;
            outline.setFill(Fill::solid(Color::fromRgb(grey)));
            line.setLine(outline);
        }
        Shape& label = made.shape().at(304, 200, 90, 30).text("Thumb").lastShape();
        // A label must have no ground of its own, or it isn't looked at.
        label.setFill(Fill());
        label.textFrame().textRange().font().setColor(Color::fromRgb(dark));
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
                label.textFrame().textRange().font().setColor(accent(1));
                return S_OK;
            });
        }),
                  S_OK);
        EXPECT_EQ(label.textFrame().textRange().font().color().toRgb() == dark, hasLine);
    }
}

TEST(LabelsBeside, stayInTheColourOfWhatKeepsItsAndFollowTheThemeWithIt)
{
    const TestRuntime runtime;
    testApplication();
    const Color violet = Color::fromRgb(0xFF7A4BB8), taupe = Color::fromRgb(0xFF878B79);
    // The first tuple sets the type for the lists in braces after it. A gap of 200 is beyond the
    // 24 points for neighbours, and one of 6 is well within.
    for (const auto& [form, gap, color] :
         {std::tuple("heart", 6, violet), {"heart", 200, violet}, {"heart", 6, taupe}, {"rect", 6, accent(1)}}) {
        Deck made = deck().slide();
        Shape& thing = made.shape().text("").lastShape();
        thing.setFrame({260, 190, 40, 40});
        thing.drawing().setGeometry(drawing::Geometry2D(form));
        thing.setFill(Fill::solid(color));
        // The return starts a second paragraph, so the label is a coloured heading with plain
        // words after it.
        Shape& label = made.shape().text("Donors\rgive most").lastShape();
        const TextRange heading = label.textFrame().textRange().paragraph(1);
        // The gap is an int, and braces don't allow it to become a double without the cast.
        label.setFrame({300 + double(gap), 198, 90, 26});
        label.setFill(Fill());
        heading.font().setColor(color);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
                thing.setFill(Fill::solid(accent(1)));
                heading.font().setColor(accent(1));
                return S_OK;
            });
        }),
                  S_OK);
        EXPECT_EQ(heading.font().color(), thing.fill().color()) << form << gap;
        // The colour stops at the heading: the plain words after it mustn't take it over.
        EXPECT_NE(label.textFrame().textRange().paragraph(2).font().color(), thing.fill().color());
    }
}

TEST(LabelsBeside, takeTheirLineAlongWhereTheyAreToldFromOtherWords)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    const auto write = [&](const char* words, float top, QRgb color) {
        Font font = made.textBox(words).at(100, top, 600, 30).lastShape().textFrame().textRange().font();
        font.setColor(Color::fromRgb(color));
        return font;
    };
    std::vector<Font> words{write("Question, words, search, check, note", 200, 0xFF2F6073),
                            write("Not good enough? Go back and try other words.", 310, 0xFFB5332B)};
    // The line lies 10 points above the second text and 70 below the first, so it belongs to the
    // second.
    Shape& way = *made.on(1).shapes().addLine(200, 300, 600, 300);
    const auto draw = [&](const Color& color) {
        // The outline is changed as a local object and takes effect with setLine, whose result the
        // change hands on.
        drawing::Outline line = way.line();
        line.setFill(Fill::solid(color));
        return way.setLine(line);
    };
    draw(words[1].color());
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
            for (Font& font : words)
                font.setColor(accent(1));
            return draw(accent(1));
        });
    }),
              S_OK);
    // Both texts were given one accent, so they have to be told apart again before the line can
    // follow the right one.
    EXPECT_NE(words[0].color(), words[1].color());
    EXPECT_EQ(way.line().fill()->color(), words[1].color());
}
