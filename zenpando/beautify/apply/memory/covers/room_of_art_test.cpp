/*
 * Checks that the title and text of a cover move left or down when their page has lost its art,
 * and stay put otherwise. Two decks are built alike except for a rectangle on the layout, since
 * art on the slide itself would not be painted as ground.
 */
#include "zenpando/beautify/apply/memory/covers/room_of_art.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

TEST(RoomOfArt, goesToTheWordsOfACoverThatStoodBesideOrAboveIt)
{
    const QRectF curtain(0, 0, 380, 540), meadow(0, 260, 960, 280), none;
    const QRectF beside(400, 160, 500, 80), above(64, 40, 500, 80);
    // The curtain also fills 380 / 960 = 0.4 of the strip under the words, more than the 0.3 that
    // counts as art. Still they do not go down, as their frames span 160 to 340 and so have their
    // middle near the height aimed at.
    const struct {
        QRectF former, now, title;
        bool movesAside, movesDown;
        const char* text = "Ann Lee";
    } cases[] = {{curtain, none, beside, true, false},
                 {meadow, none, above, false, true},
                 {meadow, none, above, false, false, "Apples\rPears\rPlums"},
                 {curtain, curtain, beside, false, false},
                 {none, none, beside, false, false}};
    for (const auto& one : cases) {
        const auto cover = [&](const QRectF& art) {
            Deck made = deck().slide(LayoutObject);
            made.shape(1, 1).textFrame().textRange().setText("Harvest");
            made.shape(1, 1).setFrame(one.title);
            made.shape(1, 2).textFrame().textRange().setText(one.text);
            made.shape(1, 2).setFrame(one.title.translated(0, 100));
            if (!art.isNull())
                made.on(1).layout()->shapes().addShape("rect", art.x(), art.y(), art.width(), art.height());
            return made;
        };
        const Deck former = cover(one.former), now = cover(one.now);

        ASSERT_EQ(now.tool().change([&] { return takeRoomOfArt(former.on(1), now.on(1)), S_OK; }), S_OK);

        const QPointF way = now.shape(1, 1).frame().topLeft() - one.title.topLeft();
        EXPECT_EQ(way.x() < -100, one.movesAside) << way.x();
        EXPECT_EQ(way.y() > 50, one.movesDown) << way.y();
        // Both texts move by one distance, so the 100 between them has to remain.
        EXPECT_NEAR(now.shape(1, 2).top() - now.shape(1, 1).top(), 100, 0.01);
    }
}
