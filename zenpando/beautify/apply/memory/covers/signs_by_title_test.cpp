/*
 * Moves the title in one of two equal decks and checks whether the picture behind its words goes
 * along. Each case sets the gap and what stands at the new place, hides and brings back the
 * picture within one change of the deck, then measures from the end of the moved words.
 */
#include "zenpando/beautify/apply/memory/covers/signs_by_title.h"

#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using BEAUTIFYDOCUMENT::shapeWordBounds;

TEST(SignsByTitle, followItsWordsUnlessSomethingStandsThere)
{
    const TestRuntime runtime;
    testApplication();
    enum Obstacle { None, Art, Words, ArtAndTitle };
    const struct {
        const char* what;
        double gap; // behind the words
        Obstacle obstacle;
        bool follows;
    } cases[] = {{"a question mark", 4, None, true},
                 {"a logo further on", 120, None, false},
                 {"no room", 4, Art, false},
                 {"among words", 4, Words, false},
                 {"the title lies where it stood", 4, ArtAndTitle, true}};
    for (const auto& [what, gap, obstacle, follows] : cases) {
        Deck former = deck().slide(LayoutTitleOnly), now = deck().slide(LayoutTitleOnly);
        // Equal steps give the picture the same id and name in both decks, without which it would
        // not be taken for a sign.
        for (Deck* one : {&former, &now}) {
            Shape& title = one->shape(1, 1);
            title.textFrame().textRange().setText("Questions");
            title.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
            title.setFrame({300, 200, 500, 80});
        }
        const QRectF words = shapeWordBounds(former.shape(1, 1));
        for (Deck* one : {&former, &now})
            one->picture(plainImage(Qt::darkGreen)).at(words.right() + gap, words.top(), 50, 50);
        Shape &title = now.shape(1, 1), &sign = now.lastShape();
        const double left = sign.left();
        // In the last case the words come to lie where the sign stood, so that even a place on art
        // is better.
        title.setFrame({obstacle == ArtAndTitle ? left - 60 : 60, obstacle == ArtAndTitle ? 200. : 300., 500, 80});
        const double target = shapeWordBounds(title).right() + gap;
        if (obstacle == Words) {
            now.textBox(QString("Have we all that we need? ").repeated(20)).at(40, 240, 880, 240);
            now.lastShape().textFrame().textRange().font().setSize(24);
        } else if (obstacle != None) {
            // The sign would reach from target to target + 50, so a bar that starts at target + 20
            // is in its way at either height of the title.
            now.shape().at(float(target) + 20, 150, 30, 300).fill(accent(2));
        }

        ASSERT_EQ(now.tool().change([&] {
            SignsByTitle(former.on(1), now.on(1)).bringBack();
            return S_OK;
        }),
                  S_OK);

        // The title keeps its size, so the scale is 1 and the gap stays as it was.
        EXPECT_NEAR(sign.left(), follows ? shapeWordBounds(title).right() + gap : left, 1) << what;
        EXPECT_TRUE(sign.visible());
    }
}
