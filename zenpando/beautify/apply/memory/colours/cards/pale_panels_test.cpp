/*
 * Lays out a plan of two rows, one with two blue rooms and one with an orange and a grey room, and
 * counts what panelsBesideGreyOnes takes along.
 */
#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"

#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(PalePanels, thoseOfAPlanGoWithTheGreyOneInAllItsRows)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb blue = 0xFFDCE6F2, orange = 0xFFFDE4CC, grey = 0xFFEEEEEE;
    Deck made = deck().slide();
    for (const auto& [frame, color] : {std::pair(QRectF(50, 110, 210, 120), blue),
                                       {QRectF(290, 110, 210, 120), blue},
                                       {QRectF(50, 300, 320, 110), orange},
                                       {QRectF(400, 300, 320, 110), grey}})
        made.shape().text("Hall").fill(drawing::Color::fromRgb(color)).lastShape().setFrame(frame);
    _Slide& slide = made.on(1);

    const std::vector<colored::Thing> things = colored::thingsOf(slide, slide.themeAgent().interpreter());

    // The grey room reaches the orange one in its row, that one the blue room above at the same
    // left edge, and this the other blue one. The grey room itself is not counted.
    EXPECT_EQ(colored::panelsBesideGreyOnes(things).size(), 3);
}
