/*
 * Runs regainLineAboveTitle between two covers: one with a centred title and a line above it, one
 * with the title aligned left and the line far below at 480. The first test takes a plain text
 * box, the second a filled shape, since the two are set above the title in different ways.
 */
#include "zenpando/beautify/apply/memory/covers/line_above_title.h"

#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using BEAUTIFYDOCUMENT::shapeWordBounds;

TEST(LineAboveTitle, goesAlongWithTheTitleOfACover)
{
    const TestRuntime runtime;
    testApplication();
    const auto cover = [](const QRectF& title, int alignment) {
        Deck made = deck().slide(LayoutTitleOnly);
        Shape& heading = made.shape(1, 1);
        heading.textFrame().textRange().setText("Beans by the river");
        heading.textFrame().textRange().paragraphFormat().setAlignment(alignment);
        heading.setFrame(title);
        return made;
    };
    const auto addLine = [](SlideBase& page, float top) {
        Shape* line = page.shapes().addTextBox(280, top, 400, 30);
        line->textFrame().textRange().setText("The orchard school");
        line->textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
        return line;
    };
    // The title's box and the line both have their middle at 480, so they count as in line.
    const Deck before = cover({80, 200, 800, 100}, AlignCenter);
    // It goes on the layout, not on the slide, so it has to be found through the parent page.
    addLine(*before.on(1).layout(), 60);
    for (const double top : {20, 200}) { // where there is room above the title, and where it has to make some
        const Deck now = cover({60, top, 500, 100}, AlignLeft);
        const Shape* line = addLine(now.on(1), 480);
        ASSERT_EQ(now.tool().change([&] { return regainLineAboveTitle(before.on(1), now.on(1)), S_OK; }), S_OK);

        const QRectF words = shapeWordBounds(*line), title = shapeWordBounds(now.shape(1, 1));
        EXPECT_NEAR(words.left(), title.left(), 5) << top;
        EXPECT_LT(words.bottom(), title.top()) << top;
        EXPECT_GT(words.top(), 0) << top;
    }
}

TEST(LineAboveTitle, aNameOnItsOwnBoxStaysAsItIsThere)
{
    const TestRuntime runtime;
    testApplication();
    const auto cover = [](const QRectF& title, int alignment, float top) {
        Deck made = deck().slide(LayoutTitleOnly).shape().at(320, top, 320, 60).fill(accent(1)).text("Spoke");
        made.lastShape().textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
        made.shape(1, 1).textFrame().textRange().setText("Keep rolling");
        made.shape(1, 1).textFrame().textRange().paragraphFormat().setAlignment(alignment);
        made.shape(1, 1).setFrame(title);
        return made;
    };
    // The box, 320 wide from 320, is centred on 480 as the former title is. On the present cover
    // its top at 480 lies far below the title's box, which ends at 300.
    const Deck before = cover({80, 200, 800, 100}, AlignCenter, 60), now = cover({60, 200, 500, 100}, AlignLeft, 480);
    const Shape& box = now.shape(1, 2);
    // Read before the call, for the check that the box doesn't take the title's colour.
    const drawing::Color ink = box.textFrame().textRange().font().color();
    ASSERT_EQ(now.tool().change([&] { return regainLineAboveTitle(before.on(1), now.on(1)), S_OK; }), S_OK);
    const QRectF title = shapeWordBounds(now.shape(1, 1));
    EXPECT_NEAR(box.left(), title.left(), 1);
    EXPECT_LT(box.frame().bottom(), title.top());
    // A plain line would have taken the title's width and alignment; a box only moves.
    EXPECT_EQ(box.frame().size(), QSizeF(320, 60));
    EXPECT_EQ(box.textFrame().textRange().paragraphFormat().alignment(), AlignCenter);
    EXPECT_EQ(box.textFrame().textRange().font().color(), ink);
}
