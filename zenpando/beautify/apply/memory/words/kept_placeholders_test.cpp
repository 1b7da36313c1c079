/*
 * Puts empty places through a change of the slide and checks what KeptPlaceholders makes of them:
 * a title's place goes back off the art, and a lost subtitle's place returns unless other words
 * stand there. In both tests the record is made before the change.
 */
#include "zenpando/beautify/apply/memory/words/kept_placeholders.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

// Beside a band at the side, within one at the top, below a logo whose height its frame reaches.
TEST(KeptPlaceholders, anEmptyPlaceForATitleIsNotLeftOnTheArtOfItsDeck)
{
    const TestRuntime runtime;
    testApplication();
    struct Case {
        QRectF art, former, now;
    };
    for (const auto& [art, former, now] : {Case{{0, 0, 280, 540}, {300, 30, 600, 60}, {40, 30, 860, 60}},
                                           Case{{0, 0, 960, 60}, {100, 5, 600, 50}, {40, 30, 860, 60}},
                                           Case{{20, 20, 200, 30}, {60, 20, 600, 140}, {40, 20, 860, 60}}}) {
        Deck made = deck().slide(LayoutTitleOnly).shape().at(art.x(), art.y(), art.width(), art.height());
        // At the back the art is also first in the range, so back() below is the title's place.
        made.lastShape().zOrder(Shape::ToBack);
        Shape& place = *made.on(1).shapes().range().shapes().back();
        // In the last case the words are centred at 90 in their former frame, below the logo's
        // foot at 50, but at 50 in the new one.
        place.textFrame().setAnchor(AnchorMiddle);
        place.setFrame(former);
        const KeptPlaceholders before(made.on(1));
        ASSERT_EQ(made.tool().change([&] {
            place.setFrame(now);
            before.clearOfArt(made.on(1));
            return S_OK;
        }),
                  S_OK);
        EXPECT_EQ(place.frame(), former) << art.width();
    }
}

TEST(KeptPlaceholders, theNamesOnACoverCanStillBeTypedWhereNothingElseStands)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isTaken : {false, true}) {
        Deck made = deck().slide(LayoutTitle);
        _Slide& slide = made.on(1);
        made.shape(1, 1).textFrame().textRange().setText("Beans");
        Shape& subtitle = made.shape(1, 2);
        const QRectF frame = subtitle.frame();
        const KeptPlaceholders before(slide);
        ASSERT_EQ(subtitle.remove(), S_OK);
        if (isTaken)
            made.textBox("Ann Lee").at(frame.x() + 20, frame.y() + 10, 200, 30);
        // Counted after the text box is added, so that any difference comes from restore() alone.
        const int count = slide.shapes().count();
        ASSERT_EQ(before.restore(slide), isTaken ? S_FALSE : S_OK);
        EXPECT_EQ(slide.shapes().count(), count + !isTaken);
    }
}
