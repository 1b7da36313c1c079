#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;

TEST(PictureMarks, notesKeepTheColourOfTheArrowsThatLeadFromThemToAPicture)
{
    const TestRuntime runtime;
    testApplication();
    const Color blue = Color::fromRgb(0xFF2060A0);
    for (const double left : {150, 560}) { // of the picture, at which the arrow ends or doesn't
        Deck made = deck().slide().picture(plainImage(Qt::darkGray)).at(left, 150, 380, 230);
        _Slide& slide = made.on(1);
        Shape& arrow = *slide.shapes().addLine(350, 430, 400, 300);
        drawing::Outline line = arrow.line();
        line.setFill(drawing::Fill::solid(blue));
        line.setWidth(25400);
        arrow.setLine(line);
        made.textBox("It asks for your address").at(14, 460, 190, 50);
        Font note = made.lastShape().textFrame().textRange().font();
        note.setColor(blue);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors, [&] {
                note.setColor(accent(1));
                return S_OK;
            });
        }),
                  S_OK);
        EXPECT_EQ(note.color() == blue, left == 150);
    }
}
