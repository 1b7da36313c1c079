/*
 * Puts a number on a box and a disc on a ring, brings the colours of each pair together inside
 * changeLook, and checks that they differ again afterwards.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/slide.h"
#include "host/drawing/contrast.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;
using drawing::Fill;

TEST(RaisedMarks, numbersOnBoxesAndDiscsOnRingsGoOnStandingOut)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb navy = 0xFF2E3861, red = 0xFFB9252E, white = 0xFFF2F2F2, night = 0xFF2B2B33;
    Deck made = deck().slide();
    const auto add = [&](const QRectF& frame, QRgb color, const char* words) -> Shape& {
        Shape& shape = made.shape().text(words).fill(Color::fromRgb(color)).lastShape();
        shape.setFrame(frame);
        return shape;
    };
    // Declared in this order so that the lower shape of each pair is made first. The number has
    // only its lower right part on the box, while the disc lies wholly within the ring.
    Shape &box = add({65, 147, 226, 102}, navy, "Wheel out"), &number = add({48, 130, 42, 42}, red, "1"),
          &ring = add({400, 200, 107, 107}, white, ""), &disc = add({408, 208, 91, 91}, night, "02");
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
            box.setFill(Fill::solid(accent(1)));
            number.setFill(box.fill());
            // The disc is not touched here, so it is the ring that has to give way; the last check
            // makes sure that the disc kept its colour.
            return ring.setFill(Fill::solid(Color(Color::Text1)));
        });
    }),
              S_OK);
    const auto difference = [&](const Shape& one, const Shape& other) {
        const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
        return drawing::difference(one.fill().color().toRgb(theme), other.fill().color().toRgb(theme));
    };
    EXPECT_GE(difference(box, number), 0.13);
    EXPECT_GE(difference(ring, disc), 0.3);
    EXPECT_EQ(disc.fill(), Fill::solid(Color::fromRgb(night)));
}
