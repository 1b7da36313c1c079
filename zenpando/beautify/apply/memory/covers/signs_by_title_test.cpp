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
    const struct {
        const char* what;
        double gap; // behind the words
        bool isFree, follows;
    } cases[] = {
        {"a question mark", 4, true, true}, {"a logo further on", 120, true, false}, {"no room", 4, false, false}};
    for (const auto& [what, gap, isFree, follows] : cases) {
        Deck former = deck().slide(LayoutTitleOnly), now = deck().slide(LayoutTitleOnly);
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
        title.setFrame({60, 300, 500, 80});
        if (!isFree)
            now.shape().at(0, 250, 960, 90).fill(accent(2)).shape().at(words.right() - 230, 250, 30, 200);

        ASSERT_EQ(now.tool().change([&] {
            SignsByTitle(former.on(1), now.on(1)).bringBack();
            return S_OK;
        }),
                  S_OK);

        EXPECT_NEAR(sign.left(), follows ? shapeWordBounds(title).right() + gap : left, 1) << what;
        EXPECT_TRUE(sign.visible());
    }
}
