/*
 * Turns a slide dark through changeLook and measures what became of a pale area under words. The
 * first test takes bars that the words cross, leave or fit into; the second takes a grey field on
 * table cells that keep their pale fills. Both also ask that the words can be read on the area,
 * whichever way it went.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/contrast.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;
using drawing::Fill;

TEST(CrossedBars, turnDarkWithTheirPageUnlessAllTheWordsLieOnThem)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb night = 0xFF0F1830;
    // The box of words goes from 120 to 480 across and from 190 to 230 down. A bar from 180 to 210
    // ends halfway down it, one from 219 to 239 has its lower part, one from 180 to 260 holds it
    // all, and the one that ends at 200 across leaves most of it outside.
    for (const auto& [form, frame, isCrossed, paper] :
         {std::tuple("rect", QRectF(100, 180, 400, 30), true, false),
          {"rect", QRectF(100, 180, 400, 30), true, true},  // a picture
          {"rect", QRectF(100, 219, 400, 20), true, false}, // their feet
          {"rect", QRectF(100, 180, 400, 80), false, false},
          {"rect", QRectF(0, 100, 200, 300), true, false},        // the words run out of it
          {"wave", QRectF(-100, 206, 1400, 100), true, false}}) { // or stand in it
        Deck made = deck().slide();
        // The picture is the page before the change only; the change itself lays the night over
        // it.
        if (paper)
            made.on(1).background().item(1)->setFill(
                Fill::picture(drawing::PictureAtom::fromImage(plainImage(Qt::white))));
        Shape& bar = *made.on(1).shapes().addShape(form, frame.x(), frame.y(), frame.width(), frame.height());
        bar.setFill(Fill::solid(Color::fromRgb(0xFFEFDCC5)));
        Shape& words = made.textBox("What the thesis is about").at(120, 190, 360, 40).lastShape();
        words.textFrame().textRange().font().setSize(28);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
                made.on(1).setFollowMasterBackground(false);
                made.on(1).background().item(1)->setFill(Fill::solid(Color::fromRgb(night)));
                // The change leaves the bar pale, so a dark one at the end can only come from what
                // changeLook does besides.
                bar.setFill(Fill::solid(Color::fromRgb(0xFFD8F4FB)));
                return made.on(1).setColorMapping(drawing::SchemeColorMapping::dark());
            });
        }),
                  S_OK);
        const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
        const QRgb ground = bar.fill().color().toRgb(theme) | 0xFF000000;
        // A contrast below 2 to the night means that the bar has gone dark with the page.
        EXPECT_EQ(drawing::contrast(ground, night) < 2, isCrossed) << frame.width();
        EXPECT_GE(drawing::contrast(words.textFrame().textRange().font().color().toRgb(theme) | 0xFF000000, ground),
                  4.5);
    }
}

TEST(CrossedBars, stayGreyOnCellsThatStayPale)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    // Cells of 100 by 40, so the field below covers just the first one.
    Table& table = *made.on(1).shapes().addTable(2, 4, 100, 200, 400, 80)->table();
    for (int column = 1; column <= 4; ++column)
        for (int row = 1; row <= 2; ++row)
            table.cell(row, column)->setFill(Fill::solid(Color::fromRgb(0xFFE9F6FD)));
    // This shade hangs on the theme's background and would turn dark with the mapping. Its grey is
    // therefore taken before the change and compared as a plain colour afterwards.
    Color shade(Color::Background1);
    shade.setBrightness(-0.25);
    const Shape& field = made.shape().at(100, 200, 100, 40).fill(shade).lastShape();
    const QRgb grey = shade.toRgb(made.on(1).themeAgent().interpreter());
    // The words begin on the field, at 130, and go on past its edge at 200 over the bare cells.
    const Shape& words = made.textBox("0               1              2").at(130, 200, 360, 40).lastShape();
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
            made.on(1).setFollowMasterBackground(false);
            made.on(1).background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFF0F1830)));
            return made.on(1).setColorMapping(drawing::SchemeColorMapping::dark());
        });
    }),
              S_OK);
    const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
    EXPECT_EQ(field.fill().color().toRgb(theme), grey);
    for (const int place : {0, 16})
        EXPECT_GE(drawing::contrast(words.textFrame().textRange().characters(place, 1).font().color().toRgb(theme) |
                                        0xFF000000,
                                    grey),
                  4.5);
}
