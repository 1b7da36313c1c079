/*
 * Draws thin red lines, turns the slide dark within changeLook() and checks the colours that the
 * lines have then. Each callback sets both a navy background and the dark mapping, so that the
 * page is dark as painted and by its theme. The lines are never touched there, so any change in
 * them comes from the memory.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;
using drawing::Fill;

TEST(LineStrengths, arrowsInOneColourGoOnSharingOneOnAnyGround)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb red = 0xFF9C2A10, navy = 0xFF0F1830, teal = 0xFF5FA0A6;
    Deck made = deck().slide();
    made.shape().at(600, 150, 200, 300).fill(Color::fromRgb(teal));
    std::vector<Shape*> lines;
    // The first two lines lie on the page, the third, from 640 to 720, within the teal box that
    // spans 600 to 800. After the change they have navy and teal behind them, so a colour worked
    // out for each line alone could differ.
    for (const float left : {100.f, 200.f, 640.f}) {
        Shape& line = made.shape().at(left, 200, 80, 60).text("").lastShape();
        line.drawing().setGeometry(drawing::Geometry2D("line"));
        line.setFill(Fill());
        drawing::Outline outline;
        outline.setFill(Fill::solid(Color::fromRgb(red)));
        line.setLine(outline);
        lines.push_back(&line);
    }
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
            made.on(1).setFollowMasterBackground(false);
            made.on(1).background().item(1)->setFill(Fill::solid(Color::fromRgb(navy)));
            return made.on(1).setColorMapping(drawing::SchemeColorMapping::dark());
        });
    }),
              S_OK);
    // Without this the next check would also pass if all lines had simply kept their old red.
    EXPECT_NE(lines[0]->line().fill(), Fill::solid(Color::fromRgb(red)));
    for (const Shape* line : lines)
        EXPECT_EQ(line->line().fill(), lines.front()->line().fill());
}

TEST(LineStrengths, aRedArrowThatStaysRedIsClearOnADarkPage)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb red = 0xFFC62828, navy = 0xFF0F1830;
    Deck made = deck().slide();
    made.shape().text("Rojo: sangre con mucho oxígeno, azul: con poco");
    Shape& line = made.shape().text("").lastShape();
    line.setFrame({300, 200, 80, 60});
    line.drawing().setGeometry(drawing::Geometry2D("line"));
    line.setFill(Fill());
    drawing::Outline outline;
    outline.setFill(Fill::solid(Color::fromRgb(red)));
    line.setLine(outline);
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
            made.on(1).setFollowMasterBackground(false);
            made.on(1).background().item(1)->setFill(Fill::solid(Color::fromRgb(navy)));
            return made.on(1).setColorMapping(drawing::SchemeColorMapping::dark());
        });
    }),
              S_OK);
    // The line may hold a theme colour or a fixed one; resolving it with the slide's present theme
    // makes both comparable with navy.
    const QRgb now = line.line().fill()->color().toRgb(made.on(1).themeAgent().interpreter());
    EXPECT_GE(drawing::contrast(now, navy), 4);
    // Hue is a circle with red at 0, so the shorter way round counts: 355 gives min(355, 5) = 5
    // and passes, 340 gives 20 and fails.
    EXPECT_LE(std::min(QColor(now).hslHue(), 360 - QColor(now).hslHue()), 10);
}
