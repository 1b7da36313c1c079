/*
 * Lays a picture on a white card, turns the page dark and the card to an accent, and looks whether
 * the card is white afterwards. One run has paper of the card's colour, the other green paper.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <QPainter>

#include <gtest/gtest.h>

using drawing::Color;
using drawing::Fill;

TEST(PictureCards, stayWhiteBehindAPictureOnWhitePaper)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb white = 0xFFFFFFFF;
    for (const bool hasWhitePaper : {true, false}) {
        QImage picture = plainImage(hasWhitePaper ? Qt::white : Qt::darkGreen, 120, 180);
        // Leaves 20 pixels of paper on every side, so the rim shows paper alone. The painter ends
        // with this statement, before the picture is used.
        QPainter(&picture).fillRect(20, 20, 80, 140, Qt::darkGray);
        Deck made = deck().slide();
        Shape& card = made.shape().at(100, 100, 200, 200).fill(Color::fromRgb(white)).lastShape();
        made.picture(picture).at(140, 110, 120, 180);
        const auto setPage = [&](QRgb color) {
            made.on(1).setFollowMasterBackground(false);
            made.on(1).background().item(1)->setFill(Fill::solid(Color::fromRgb(color)));
        };
        setPage(0xFFE0EFF2);

        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
                setPage(0xFF101830);
                return card.setFill(Fill::solid(accent(1)));
            });
        }),
                  S_OK);

        // Green paper does not match the card, so there the card must not be white again.
        EXPECT_EQ(card.fill() == Fill::solid(Color::fromRgb(white)), hasWhitePaper);
    }
}
