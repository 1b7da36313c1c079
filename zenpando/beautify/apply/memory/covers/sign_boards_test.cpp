/*
 * Checks that a sign gets its layout's board behind it in a new look, with a fitting place and
 * size. The former deck gets a diamond on its layout, 80 wide and centred on the sign's letters,
 * and the new deck's layout does not. After the run, the number of shapes tells whether a board
 * came, and its position in the stack tells whether it lies behind the sign.
 */
#include "zenpando/beautify/apply/memory/covers/sign_boards.h"

#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;

TEST(SignBoards, comeAlongFromTheLayoutBehindTheirSign)
{
    const TestRuntime runtime;
    testApplication();
    // The name is no sign, so it gets no board although the same diamond lies behind it.
    for (const QString& text : {QStringLiteral("?"), QStringLiteral("A name")}) {
        Deck made = deck().slide().textBox(text).at(440, 100, 80, 50);
        const QPointF middle = shapeWordBounds(made.shape(1, 1)).center();
        // Copied before the diamond is added, so that only the former layout has it.
        Deck now = deckFrom(made.saved());
        made.on(1).layout()->shapes().addShape("diamond", middle.x() - 40, middle.y() - 40, 80, 80);

        ASSERT_EQ(now.tool().change([&] { return bringSignBoards(made.on(1), now.on(1)); }), S_OK);

        const ShapeRange shapes = now.on(1).shapes().range();
        ASSERT_EQ(shapes.count(), text == "?" ? 2 : 1);
        EXPECT_TRUE(shapes.item(shapes.count())->drawing().hasText()) << "its board would hide it";

        // A second run starts from a slide that already carries a tagged board. The displaced one
        // has to be removed and replaced by a copy from the slide before, at the same frame and
        // without a second one beside it.
        Deck next = deckFrom(now.saved());
        const QRectF board = next.shape(1, 1).frame();
        if (text == "?")
            next.shape(1, 1).setFrame({100, 300, 20, 20}); // left over by the next look
        ASSERT_EQ(next.tool().change([&] { return bringSignBoards(now.on(1), next.on(1)); }), S_OK);
        EXPECT_EQ(next.on(1).shapes().count(), shapes.count());
        EXPECT_EQ(next.shape(1, 1).frame(), board);
    }
}

TEST(SignBoards, comeDownFromTheHeadOfThePageWithTheTitleThatStandsFarAboveItsText)
{
    const TestRuntime runtime;
    testApplication();
    const auto end = [](const QString& words, double sign, double title, double text) {
        Deck made = deck().slide(LayoutTitleOnly).textBox("?").at(440, sign, 80, 50);
        made.textBox("Ask Ann Lee in the orchard").at(100, text, 760, 40);
        made.shape(1, 1).textFrame().textRange().setText(words);
        made.shape(1, 1).setFrame({100, title, 760, 60});
        made.shape(1, 1).textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
        made.shape(1, 1).textFrame().textRange().font().setSize(24);
        return made;
    };
    // With the title at 80, the words can go down far enough for a board under the rim, even with
    // two lines. At 30 its frame overlaps that of the sign, 10 to 60, so no board fits and any
    // lowering has to be undone with the step.
    const struct {
        const char* words;
        double title;
        bool hasRoom;
    } cases[] = {{"Questions", 80, true}, {"Questions\rand answers", 80, true}, {"Questions", 30, false}};
    for (const auto& one : cases) {
        const Deck former = end(one.words, 130, 200, 280);
        const QPointF middle = shapeWordBounds(former.shape(1, 2)).center();
        former.on(1).layout()->shapes().addShape("diamond", middle.x() - 40, middle.y() - 40, 80, 80);
        Deck now = end(one.words, 10, one.title, 240);
        ASSERT_EQ(now.tool().change([&] { return bringSignBoards(former.on(1), now.on(1)); }), S_OK);
        // Title, board, sign and text, or the same without the board.
        ASSERT_EQ(now.on(1).shapes().count(), one.hasRoom ? 4 : 3);
        const Shape& title = now.shape(1, 1);
        // The board is the second shape, as it took the position of the sign. Its top is expected
        // near the rim, 54 on a page 540 high.
        if (one.hasRoom)
            EXPECT_GT(now.on(1).shapes().range().item(2)->top(), 50) << one.words;
        else
            EXPECT_EQ(title.top(), one.title) << "it made room for nothing";
        // Lowering must not push the title into the text that begins at 240.
        EXPECT_LT(shapeWordBounds(title).bottom(), 240);
    }
}

TEST(SignBoards, stayBesideATitleThatIsNotBelowTheirSign)
{
    const TestRuntime runtime;
    testApplication();
    const auto end = [](float size, double sign) {
        // The number at the foot of the page is the next text below the sign, so no title is found
        // there and the sign must not grow towards it.
        Deck made =
            deck().slide(LayoutTitleOnly).textBox("?").at(200, sign, 560, 40).textBox("12").at(860, 500, 60, 30);
        made.shape(1, 1).textFrame().textRange().setText("Questions");
        made.shape(1, 1).setFrame({200, 120, 560, 60});
        made.shape(1, 2).textFrame().textRange().font().setSize(size);
        return made;
    };
    const Deck former = end(32, 250);
    const QPointF middle = shapeWordBounds(former.shape(1, 2)).center();
    former.on(1).layout()->shapes().addShape("diamond", middle.x() - 40, middle.y() - 40, 80, 80);
    Deck now = end(14, 220);
    ASSERT_EQ(now.tool().change([&] { return bringSignBoards(former.on(1), now.on(1)); }), S_OK);
    ASSERT_EQ(now.on(1).shapes().count(), 4);
    // The sign is now third, after the title and the board. Moved to just above the number, it
    // would be near 500 instead of 220.
    EXPECT_LT(shapeWordBounds(now.shape(1, 3)).top(), 300);
}

TEST(SignBoards, areAsLargeAsBeforeAboveATitleAndBeginWhereItDoes)
{
    const TestRuntime runtime;
    testApplication();
    const auto end = [](float size, Alignment alignment) {
        Deck made = deck().slide(LayoutTitleOnly).textBox("?").at(200, 180, 560, 40);
        made.shape(1, 1).textFrame().textRange().setText("Questions");
        made.shape(1, 1).setFrame({200, 240, 560, 60});
        made.shape(1, 2).textFrame().textRange().font().setSize(size);
        for (const int text : {1, 2})
            made.shape(1, text).textFrame().textRange().paragraphFormat().setAlignment(alignment);
        return made;
    };
    const Deck former = end(32, AlignCenter);
    const QPointF middle = shapeWordBounds(former.shape(1, 2)).center();
    former.on(1).layout()->shapes().addShape("diamond", middle.x() - 40, middle.y() - 40, 80, 80);
    // The former sign is centred both times; only the alignment in the new look decides where the
    // board begins.
    for (const Alignment alignment : {AlignCenter, AlignLeft}) {
        Deck now = end(14, alignment);
        ASSERT_EQ(now.tool().change([&] { return bringSignBoards(former.on(1), now.on(1)); }), S_OK);
        const QRectF board = now.on(1).shapes().range().item(2)->frame(), title = shapeWordBounds(now.shape(1, 1));
        // Growing from 14 back to 32 brings the diamond to its full 80. There is room for it: with
        // 8 points of gap above a title at 240 it begins at 152, well under the rim.
        EXPECT_NEAR(board.height(), 80, 1);
        EXPECT_LT(board.bottom(), title.top());
        // Left-aligned text shares its left edge with the board, and centred text its middle.
        EXPECT_NEAR(alignment == AlignLeft ? board.left() : board.center().x(),
                    alignment == AlignLeft ? title.left() : title.center().x(), 1);
    }
}
