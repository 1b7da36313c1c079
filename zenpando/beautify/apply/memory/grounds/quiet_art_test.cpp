/*
 * Recolours the art of a layout through changeLook and looks at the painted page to see whether it
 * stayed quiet behind a text. The art is a band with a cell on it, at first in two pale shades or
 * in a pale and a dark one; afterwards both cases get the same two blues. Just the pale pair has
 * to end up with little contrast.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/contrast.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;
using drawing::Fill;

TEST(QuietArt, staysQuietBehindWordsInOtherColours)
{
    constexpr QRgb navy = 0xFF1F5FA8, paleBlue = 0xFFD0E0F8;
    const TestRuntime runtime;
    testApplication();
    for (const QRgb former : {0xFFFFDE59U, 0xFF806000U}) {
        const bool wasQuiet = former == 0xFFFFDE59U;
        Deck made = deck().slide().textBox("Harvest").at(40, 20, 400, 60);
        made.shape(1, 1).textFrame().textRange().font().setSize(40);
        Shapes& art = made.on(1).layout()->shapes();
        Shape& band = *art.addShape("rect", 0, 0, 960, 100);
        Shape& cell = *art.addShape("rect", 40, 0, 40, 100);
        drawing::Outline none;
        none.setFill(Fill(drawing::FillType::None));
        for (Shape* shape : {&band, &cell})
            ASSERT_EQ(shape->setLine(none), S_OK);
        ASSERT_EQ(band.setFill(Fill::solid(Color::fromRgb(0xFFFFF5CE))), S_OK);
        ASSERT_EQ(cell.setFill(Fill::solid(Color::fromRgb(former))), S_OK);

        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
                const HRESULT code = band.setFill(Fill::solid(Color::fromRgb(paleBlue)));
                return failed(code) ? code : cell.setFill(Fill::solid(Color::fromRgb(navy)));
            });
        }),
                  S_OK);

        const QImage page = made.painted(1);
        const double scale = page.width() / 960.0;
        // x = 60 is in the cell, which goes from 40 to 80, and 600 is on the bare band. 1.6 leaves
        // some room above the 1.5 that the art is brought to.
        EXPECT_EQ(drawing::contrast(page.pixel(int(60 * scale), 4), page.pixel(int(600 * scale), 4)) < 1.6f, wasQuiet);
    }
}
