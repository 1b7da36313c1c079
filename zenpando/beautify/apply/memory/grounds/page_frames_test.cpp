/*
 * Paints a slide before and after its look changes and judges by single pixels whether a strong
 * page beside a white sheet lives on. Inside changeLook the slide goes back to the ground of its
 * master, which would wipe out the strong colour if nothing kept it. One test varies the sheet,
 * the other runs through dark looks in turn.
 */
#include "zenpando/theme/colour/colours_test.h"

#include "host/document/slide.h"
#include "host/drawing/contrast.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;
using drawing::Fill;

TEST(PageFrame, aWhiteSheetInADarkFrameIsNoGreyBoxOnAWhitePage)
{
    const TestRuntime runtime;
    testApplication();
    for (const auto& [place, isFrame] : {std::pair(QRectF(24, 22, 912, 486), true),
                                         {QRectF(24, 22, 500, 486), false}, // a card
                                         {QRectF(0, 0, 600, 540), true}}) { // beside a panel
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        slide.setFollowMasterBackground(false);
        slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFF3B4257)));
        made.shape().at(place.x(), place.y(), place.width(), place.height()).fill(Color::fromRgb(0xFFFFFFFF));
        // The follow flag is set inside the inner change, so that changeLook sees the slide's own
        // ground first and the master's after it.
        const auto takeLook = [&] {
            EXPECT_TRUE(succeeded(made.tool().change([&] {
                return changeLook({&slide}, SlideMemory::Colors, [&] { return slide.setFollowMasterBackground(true); });
            })));
            return made.painted(1);
        };
        const QImage seen = takeLook();
        // The corner lies outside the three sheets. Where a frame is due it must stand out from
        // white, and for the card it mustn't.
        EXPECT_EQ(drawing::contrast(seen.pixel(seen.width() - 4, 4), 0xFFFFFFFF) >= drawing::visibleContrast, isFrame);
        EXPECT_EQ(seen.pixelColor(seen.width() / 4, seen.height() / 2) == QColor(Qt::white), isFrame);
        EXPECT_EQ(takeLook().pixel(seen.width() - 4, 4), seen.pixel(seen.width() - 4, 4)) << "the same look once more";
    }
}

TEST(PageFrame, aStrongPanelStaysOneInDarkLooksTriedInTurn)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    slide.setFollowMasterBackground(false);
    slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFF2256FF)));
    made.shape().at(0, 0, 600, 540).fill(Color::fromRgb(0xFFFFFFFF));
    // The third look repeats the first, so a colour left over from wine would show.
    for (const QVector<QColor>& colors : {sea, wine, sea}) {
        EXPECT_TRUE(succeeded(changeLook({&slide}, SlideMemory::Colors, [&] {
            const HRESULT code = slide.setFollowMasterBackground(true);
            return failed(code) ? code : applyThemeColorsToMaster(slide.master(), colors, BackgroundDark1);
        })));
        const QImage seen = made.painted(1);
        // This corner lies on the sheet, which has to take the dark colour of the page, while the
        // panel at the right still differs from it.
        EXPECT_EQ(seen.pixel(4, 4), colors[0].rgb());
        EXPECT_GT(drawing::contrast(seen.pixel(seen.width() - 4, 4), colors[0].rgb()), 1.5);
    }
}
