/*
 * Both tests draw a box with a line starting at its edge in the same colour, recolour the box
 * alone and check that the two still match. The first covers both outcomes over a picture, the
 * second a pale box whose edge gives the colour.
 */
#include "zenpando/beautify/apply/memory/colours/speaking/speaking_colors_test.h"

// Onto a screenshot, which keeps its colours. A brick red would be lost on its grey.
TEST(ArrowsFromBoxes, aLabelAndItsArrowOntoAPictureKeepOneColour)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb orange = 0xFFDD9D31, brick = 0xFFC66C50, yellow = 0xFFF5D020;
    // By the WCAG formula orange has about 2.8:1 on this grey, brick 1.8:1 and yellow 4.4:1. So
    // the arrow can follow to yellow, while for brick the label has to come back to orange.
    for (const auto& [next, isSeen] : {std::pair(brick, false), {yellow, true}}) {
        Deck made = deck().slide().picture(plainImage(QColor(92, 92, 92))).at(500, 100, 245, 380);
        Shape& label = made.shape().at(742, 200, 130, 60).text("Tap here").lastShape();
        label.setFill(plain(orange));
        // Starts 2 points left of the label, within the reach of 3, and lies wholly over the
        // picture.
        Shape& arrow = *made.on(1).shapes().addLine(740, 240, 620, 250);
        drawing::Outline line = arrow.line();
        line.setFill(plain(orange));
        arrow.setLine(line);
        ASSERT_EQ(made.tool().change([&, color = next] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] { return label.setFill(plain(color)); });
        }),
                  S_OK);
        EXPECT_EQ(label.fill().color().toRgb(), arrow.line().fill()->color().toRgb());
        // The line above would hold for either outcome; this one tells which of the two shapes
        // gave way.
        EXPECT_EQ(label.fill().color().toRgb() == orange, !isSeen);
    }
}

TEST(ArrowsFromBoxes, thePointerOfAPaleNoteGoesWithItsEdge)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb orange = 0xFFE08A1E, blue = 0xFF1F5FAB;
    Deck made = deck().slide();
    Shape& note = made.shape().at(400, 172, 190, 30).text("Easter").lastShape();
    Shape& pointer = *made.on(1).shapes().addLine(400, 186, 318, 180);
    const auto draw = [](Shape& shape, QRgb color) {
        drawing::Outline line = shape.line();
        line.setFill(plain(color));
        shape.setLine(line);
    };
    // Pale enough for the orange edge to speak for the note, so the pointer is paired with the
    // edge and not with this fill.
    note.setFill(plain(0xFFFFF2CC));
    draw(note, orange);
    draw(pointer, orange);
    ASSERT_EQ(changeColors(made,
                           [&] {
                               draw(note, blue);
                               return note.setFill(plain(0xFFCFE0F7));
                           }),
              S_OK);
    EXPECT_EQ(pointer.line().fill(), note.line().fill());
    // Rules out that they match because the edge went back to orange.
    EXPECT_EQ(pointer.line().fill(), plain(blue));
}
