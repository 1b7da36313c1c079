/*
 * Builds small decks and checks where the lines above a title end up once a new look has moved the
 * title and its neighbours. Each test lays out the former slide, records it in a FormerContent,
 * moves or rewrites the shapes by hand as a template would, and then calls keepLinesAboveTitle.
 * The record has to be taken before the move, or it would hold the new places as the former ones.
 */
#include "zenpando/theme/template/slide/lines_above_title.h"

#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/theme/template/slide/leftovers.h"

#include "host/document/slide.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

using namespace theme_template;

TEST(TitlesAndFeet, linesThatLedToATitleStandAboveItAgain)
{
    // A title at 200 leaves room for a line above it; one at 30 doesn't, and then the text must
    // stay as it is.
    for (const double top : {200.0, 30.0}) {
        Deck made = deck().slide(LayoutTitleOnly);
        _Slide& slide = made.on(1);
        Shape& title = made.shape(1, 1);
        title.textFrame().textRange().setText("Beans");
        title.setFrame({100, 200, 760, 80});
        made.textBox("A thesis on\r").at(100, 100, 760, 40);
        Shape& names = made.lastShape();
        const FormerContent former(slide);
        title.setFrame({100, top, 760, 80});
        // The line that led to the title now stands behind the names, after an empty paragraph, as
        // if the two texts had been joined.
        names.textFrame().textRange().setText("Ann Lee\r\rA thesis on");
        text::PropertySet link;
        link.put(
            text::RunClickLink,
            text::WrittenElement{R"(<a:hlinkClick r:id="" action="ppaction://hlinkshowjump?jump=lastslide"/>)", {}});
        // "Ann Lee" and two returns take 9 characters and "A " two more, so the 6 characters from
        // 11 on are "thesis".
        names.drawing().textBody()->apply(link, 11, 6);
        names.setFrame({100, 320, 760, 80});
        keepLinesAboveTitle(slide, former);
        const bool hasRoom = top > 100;
        EXPECT_EQ(names.textFrame().textRange().text(), hasRoom ? "Ann Lee\r" : "Ann Lee\r\rA thesis on");
        ASSERT_EQ(slide.shapes().count(), hasRoom ? 3 : 2);
        // With room this is the new text above the title, without it the names; the link must be
        // on "thesis" in either case.
        const Shape& last = *slide.shapes().range().shapes().back();
        EXPECT_EQ(last.frame().top() < top, hasRoom);
        EXPECT_TRUE(last.drawing()
                        .textBody()
                        ->runProperties(last.textFrame().textRange().text().indexOf("thesis"))
                        .has(text::RunClickLink));
    }
}

TEST(TitlesAndFeet, textsThatBeganHigherBesideATitleStayBelowIt)
{
    Deck made = deck().slide(LayoutTitleOnly);
    Shape& title = made.shape(1, 1);
    title.textFrame().textRange().setText("Beans");
    // The title ends at 310 and the other text begins at 400, so that text began higher, at 200
    // against 240, but never stood above the title.
    title.setFrame({60, 240, 250, 60});
    made.textBox("Whoever plants them late\rhas them late\r\rAnn Lee").at(400, 200, 400, 120);
    const FormerContent former(made.on(1));
    title.setFrame({60, 240, 760, 60});
    made.lastShape().setFrame({60, 320, 760, 120});
    keepLinesAboveTitle(made.on(1), former);
    EXPECT_EQ(made.on(1).shapes().count(), 2);
    EXPECT_EQ(made.shape(1, 2).top(), 320);
}

TEST(TitlesAndFeet, linesAboveATitleKeepTheirOrderInOneText)
{
    Deck made = deck().slide(LayoutTitleOnly);
    Shape& title = made.shape(1, 1);
    title.textFrame().textRange().setText("Beans");
    title.setFrame({100, 300, 760, 80});
    const QString words = "Ann Lee\rThe orchard behind the school, and what has grown there in all these years\r2024";
    made.textBox(words).at(100, 30, 760, 80);
    made.lastShape().textFrame().textRange().font().setSize(12);
    const FormerContent former(made.on(1));
    title.setFrame({100, 200, 760, 80});
    made.lastShape().setFrame({100, 320, 760, 80});
    keepLinesAboveTitle(made.on(1), former);
    // Still two shapes: the whole box went up, and nothing was split off into a text of its own.
    ASSERT_EQ(made.on(1).shapes().count(), 2);
    Shape& names = *made.on(1).shapes().range().shapes().back();
    EXPECT_EQ(names.textFrame().textRange().text(), words);
    EXPECT_GT(seenRect(title).top() - seenRect(names).bottom(), 20) << "they stood far from it";
}

// The name of a school in its corner.
TEST(LinesAboveTitle, whatStoodByItselfNeverComesBetweenTitleAndSubtitle)
{
    for (const bool isFree : {true, false}) {
        Deck made = deck().slide(LayoutTitle);
        _Slide& slide = made.on(1);
        Shape &title = made.shape(1, 1), &subtitle = made.shape(1, 2);
        title.textFrame().textRange().setText("Beans");
        title.setFrame({100, 200, 760, 80});
        subtitle.textFrame().textRange().setText("Ann Lee");
        subtitle.setFrame({100, 300, 760, 120});
        made.textBox("Orchard School").at(700, 30, 200, 30);
        const FormerContent former(slide);
        // Added after the record was taken, this picture spans 60 to 900 and 10 to 200, and so
        // covers the corner at 700, 30 where the name stood.
        if (!isFree)
            made.picture(plainImage(Qt::darkGreen)).at(60, 10, 840, 190);

        // Joining comes first and puts the name under the subtitle's words; the second call takes
        // it out again if its corner is free.
        ASSERT_EQ(made.tool().change([&] {
            joinLeftoverTexts(slide, former);
            keepLinesAboveTitle(slide, former);
            return S_OK;
        }),
                  S_OK);

        EXPECT_EQ(subtitle.textFrame().textRange().text(), isFree ? "Ann Lee" : "Ann Lee\rOrchard School");
        if (isFree) {
            const QRectF name = BEAUTIFYDOCUMENT::shapeWordBounds(*slide.shapes().range().shapes().back());
            EXPECT_TRUE(QRectF(650, 20, 260, 50).contains(name)) << name.left() << ' ' << name.top();
        }
    }
}
