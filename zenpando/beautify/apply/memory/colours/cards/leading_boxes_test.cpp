/*
 * Checks the leading boxes through changeLook, without calling the class itself. Each test builds
 * a slide in its first look, then paints a dark background and switches to the dark colour mapping
 * inside the callback. The fills are read after the change has ended, so they show what was kept
 * or replaced on top of the new look.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/slide.h"
#include "host/drawing/contrast.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

#include <optional>
#include <utility>
#include <vector>

using drawing::Color;
using drawing::Fill;

TEST(LeadingBoxes, theHeadOfAChartDoesntSinkIntoADarkPageAboveBrightNames)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& head = made.shape().at(380, 98, 200, 58).text("Product").fill(Color::fromRgb(0xFF5B3A1E)).lastShape();
    std::vector<Shape*> names;
    // Three names are enough others for the single head to lead.
    for (const float left : {40.F, 270.F, 500.F})
        names.push_back(&made.shape().at(left, 222, 180, 54).text("Team").fill(Color::fromRgb(0xFFF5A11F)).lastShape());
    constexpr QRgb night = 0xFF0F1830;
    // The callback recolours the names but not the head, which would stay a dark brown on a dark
    // page if nothing else touched it.
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors, [&] {
            slide.setFollowMasterBackground(false);
            slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(night)));
            for (Shape* name : names)
                name->setFill(Fill::solid(Color::fromRgb(0xFF8FD8F4)));
            return slide.setColorMapping(drawing::SchemeColorMapping::dark());
        });
    }),
              S_OK);
    // Only the contrast is checked, so an accent passes as well as the colour of letters.
    EXPECT_GE(drawing::contrast(head.fill().color().toRgb(slide.themeAgent().interpreter()), night),
              drawing::readableContrast);
}

// Also where the page was a sheet, which turns dark, too.
TEST(LeadingBoxes, theBlackestAmongColouredOnesIsTheClearestOnADarkPageToo)
{
    using Page = std::optional<QRgb>; // around a white sheet
    using Colors = std::vector<QRgb>;
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb slate = 0xFF3B4257, blue = 0xFF2255FF;
    // The last colour of each list is the one expected to lead. The first row has two colours, the
    // second three, so each takes its own way through the choice of a new colour. In the second
    // the last box has the very colour of the background, and can lead only because it is measured
    // against the white sheet.
    for (const auto& [page, colors] : {std::pair(Page(), Colors{blue, blue, blue, 0xFF17181E}),
                                       {Page(slate), Colors{0xFFFFC926, 0xFF7C88A8, slate}}}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        slide.setFollowMasterBackground(!page);
        if (page) {
            slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(*page)));
            made.shape().at(24, 22, 912, 486).fill(Color::fromRgb(0xFFFFFFFF));
        }
        // Fetched before the boxes are added, as after that the last shape would be one of them.
        Shape* sheet = page ? &made.lastShape() : nullptr;
        std::vector<Shape*> boxes;
        for (const QRgb color : colors)
            boxes.push_back(&made.shape()
                                 .at(40 + 220 * float(boxes.size()), 200, 180, 60)
                                 .text("Step")
                                 .fill(Color::fromRgb(color))
                                 .lastShape());
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors, [&] {
                slide.setFollowMasterBackground(false);
                slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFF0F1830)));
                if (sheet)
                    sheet->setFill(Fill::solid(Color::fromRgb(0xFF182549)));
                return slide.setColorMapping(drawing::SchemeColorMapping::dark());
            });
        }),
                  S_OK);
        // The fill expected is the scheme's text colour and not a fixed white, so it goes on
        // following the theme. The first box must keep its own colour.
        EXPECT_EQ(boxes.back()->fill(), Fill::solid(Color(Color::Text1)));
        EXPECT_EQ(boxes.front()->fill(), Fill::solid(Color::fromRgb(colors.front())));
    }
}

TEST(LeadingBoxes, aBlackOneThatIsCalledSoDoesntTurnWhiteOnADarkPage)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    for (const float left : {40.F, 270.F, 500.F})
        made.shape().at(left, 222, 180, 54).text("Paper").fill(Color::fromRgb(0xFF4E7D32));
    // The dark grey is the strongest colour beside three green boxes, so it would lead if its text
    // didn't name a colour.
    Shape& bin = made.shape().at(730, 222, 180, 54).text("Black bin").fill(Color::fromRgb(0xFF333333)).lastShape();
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors, [&] {
            slide.setFollowMasterBackground(false);
            slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFF0F1830)));
            return slide.setColorMapping(drawing::SchemeColorMapping::dark());
        });
    }),
              S_OK);
    // Letters are light under the dark mapping, so a bin that took their colour would be far above
    // this limit.
    EXPECT_LT(drawing::relativeLuminance(bin.fill().color().toRgb(slide.themeAgent().interpreter())), 0.15);
}
