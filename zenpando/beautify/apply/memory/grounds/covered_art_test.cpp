/*
 * Gives two slides of one layout a new look and reads one painted pixel of each to see whether the
 * layout's panel still shows. The first slide has photos over the panel. The second has none and
 * must keep both the panel and its layout.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;
using drawing::Fill;

TEST(CoveredArt, aPanelBelowPhotosGoesFromTheirSlideWhereItsScrapsWouldStandOut)
{
    constexpr QRgb white = 0xFFFFFFFF, nearlyWhite = 0xFFF4F4F4, plum = 0xFF5A2A57;
    const TestRuntime runtime;
    testApplication();
    // In turn: the panel goes; it stays because its frame has changed; it stays because plum
    // differed from white from the start; it stays because a button shows between the photos.
    const struct {
        QRgb former;
        float taller; // in the new look: it has something else there
        bool goes;
        bool hasButton = false; // as a window has
    } cases[] = {{nearlyWhite, 0, true}, {nearlyWhite, 40, false}, {plum, 0, false}, {nearlyWhite, 0, false, true}};
    for (const auto& [former, taller, goes, hasButton] : cases) {
        Deck made = deck().slide(LayoutBlank).picture(plainImage(Qt::darkGreen)).at(60, 60, 300, 360);
        made.picture(plainImage(Qt::darkBlue)).at(380, 60, 300, 360);
        made.slide(LayoutBlank);
        const CustomLayout* layout = made.on(2).layout();
        // It spans 100 to 600 across. The photos end at 360 and begin again at 380, so they cover
        // 480 of its 500 points, 96 percent.
        Shape& panel = *made.on(1).layout()->shapes().addShape("roundRect", 100, 80, 500, 300);
        ASSERT_EQ(panel.setFill(Fill::solid(Color::fromRgb(former))), S_OK);
        // From 365 to 375 it fits into the gap, where no photo covers it.
        if (hasButton)
            made.on(1)
                .layout()
                ->shapes()
                .addShape("ellipse", 365, 90, 10, 10)
                ->setFill(Fill::solid(Color::fromRgb(plum)));
        for (const int number : {1, 2}) {
            made.on(number).setFollowMasterBackground(false);
            made.on(number).background().item(1)->setFill(Fill::solid(Color::fromRgb(white)));
        }
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1), &made.on(2)}, SlideMemory::Colors, [&] {
                panel.setFrame(panel.frame().adjusted(0, 0, 0, taller));
                return panel.setFill(Fill::solid(Color::fromRgb(plum)));
            });
        }),
                  S_OK);
        // 370 across lies in the gap, and 200 down lies below the button, which ends at 100. So
        // the pixel is the panel's or the page's.
        const auto isPlum = [&](int slide) { // between the photos
            const QImage page = made.painted(slide);
            return page.pixel(page.width() * 370 / 960, page.height() * 200 / 540) == plum;
        };
        EXPECT_EQ(isPlum(1), !goes) << std::hex << former << taller;
        EXPECT_TRUE(isPlum(2));
        EXPECT_EQ(made.on(2).layout(), layout);
    }
}
