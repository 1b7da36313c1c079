#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/slide.h"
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
    for (const auto& [form, frame, isCrossed, paper] :
         {std::tuple("rect", QRectF(100, 180, 400, 30), true, false),
          {"rect", QRectF(100, 180, 400, 30), true, true},  // a picture
          {"rect", QRectF(100, 219, 400, 20), true, false}, // their feet
          {"rect", QRectF(100, 180, 400, 80), false, false},
          {"rect", QRectF(0, 100, 200, 300), true, false},        // the words run out of it
          {"wave", QRectF(-100, 206, 1400, 100), true, false}}) { // or stand in it
        Deck made = deck().slide();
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
                bar.setFill(Fill::solid(Color::fromRgb(0xFFD8F4FB)));
                return made.on(1).setColorMapping(drawing::SchemeColorMapping::dark());
            });
        }),
                  S_OK);
        const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
        const QRgb ground = bar.fill().color().toRgb(theme) | 0xFF000000;
        EXPECT_EQ(drawing::contrast(ground, night) < 2, isCrossed) << frame.width();
        EXPECT_GE(drawing::contrast(words.textFrame().textRange().font().color().toRgb(theme) | 0xFF000000, ground),
                  4.5);
    }
}
