/*
 * Checks the arrangements that are offered for small slides built in code. A test places the
 * shapes, asks rearrangementsOf for its offers and compares their frames with the former ones;
 * some apply an offer to the slide first, because the bounds of the words can only be measured
 * there. Shapes of a deck are counted from 1 but frames of an offer from 0, so offer[1] belongs to
 * made.shape(1, 2). Tests that loop over the offers would pass without one, which is why several
 * assert first that there are some.
 */
#include "zenpando/beautify/apply/rearranging/rearranging_test.h"

#include "host/document/fillformat.h"
#include "host/drawing/pictureatom.h"
#include "zenpando/beautify/apply/rearranging/blocks.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/shapes/shape_geometry.h"

using namespace BEAUTIFYDOCUMENT;

TEST_F(Rearranging, KeepsTextsBesideAPictureAsHighAsThatAndAsFarFromEachOther)
{
    Deck made = textBesidePicture();
    made.shape(1, 1).setFrame({60, 40, 300, 60});
    made.shape(1, 2).setFrame({420, 150, 400, 100});
    made.shape(1, 3).setFrame({60, 150, 300, 280});
    made.textBox("Water every day").lastShape().setFrame({420, 320, 400, 40});
    const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
    ASSERT_FALSE(offers.empty());
    const ShapeFrames& first = offers.front();
    const QMarginsF margins = marginsOf(made.shape(1, 2));
    // The frame begins above its words by the margin, so it is the words that must be level with
    // the picture.
    EXPECT_NEAR(first[1].top() + margins.top(), first[2].top(), 6);
    const QRectF text = boundsOf(made.shape(1, 2).textFrame().textRange());
    // The former distance is counted from the end of the words and their margin, not from the
    // frame's bottom at 250, as the frame may be higher than its words.
    EXPECT_NEAR(first[3].top() - first[1].bottom(), made.shape(1, 4).frame().top() - text.bottom() - margins.bottom(),
                1);
}

TEST_F(Rearranging, StandsTextsFromBothSidesOfAPictureInOneColumn)
{
    Deck made = textBesidePicture();
    made.shape(1, 1).setFrame({80, 40, 300, 60});
    // The picture from 340 to 580 stands between the two texts, 40 points from either.
    made.shape(1, 2).setFrame({60, 150, 240, 200}); // further out than the title
    made.shape(1, 3).setFrame({340, 150, 240, 280});
    made.textBox("Peas. " + words).lastShape().setFrame({620, 150, 240, 200});
    const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
    // One offer is enough. Texts that were no neighbours get at most 28 points between them, so 30
    // is a close bound.
    EXPECT_TRUE(std::ranges::any_of(offers, [](const ShapeFrames& offer) {
        return std::abs(offer[1].left() - offer[3].left()) < 0.1 && offer[3].top() > offer[1].bottom() &&
               offer[3].top() < offer[1].bottom() + 30;
    }));
}

TEST_F(Rearranging, RaisesNoTextToAPictureWithItsCaption)
{
    Deck made = textBesidePicture();
    made.shape(1, 1).setFrame({60, 40, 300, 60});
    made.shape(1, 2).setFrame({60, 220, 400, 100});
    made.textBox("Beans in July").lastShape().setFrame({520, 365, 300, 30});
    const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
    ASSERT_FALSE(offers.empty());
    // Offers with the text above or below the picture pass. Beside it, the text from 220 may rise
    // by less than 5 points.
    for (const ShapeFrames& offer : offers)
        EXPECT_TRUE(!areSideBySide(offer[1], offer[2]) || offer[1].top() > 215);
}

TEST_F(Rearranging, LeavesCentredTextsTheirLinesWhereItCan)
{
    Deck made = textBesidePicture();
    made.shape(1, 1).setFrame({60, 40, 300, 60});
    TextRange text = made.shape(1, 2).textFrame().textRange();
    text.setText("Gardens along the river, from May to June");
    text.paragraphFormat().setAlignment(AlignCenter);
    text.font().setSize(24);
    made.shape(1, 2).setFrame({60, 180, 500, 40});
    made.shape(1, 3).setFrame({620, 180, 200, 150});
    // Taken before the offers are made, as the measure of the lines the text has now.
    const double height = boundsOf(text).height();
    const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
    ASSERT_FALSE(offers.empty());
    // One line that becomes two doubles the height, and two that become three give 1.5 times,
    // which the strict comparison refuses as well.
    EXPECT_LT(offers.front()[1].height(), 1.5 * height);
}

TEST_F(Rearranging, LeavesTheLogoOfTheDeckFree)
{
    const QRectF logo(400, 10, 200, 80);
    Deck made = deck().slide(LayoutBlank);
    made.picture(plainImage(Qt::darkGreen)).at(230, 100, 300, 310);
    made.textBox("The gardeners of the river").at(230, 440, 360, 40);
    QImage image = plainImage(Qt::white, 200, 80); // but for a sign and small letters below it
    for (int x = 0; x < 200; ++x)
        for (int y = 0; y < 60; ++y)
            image.setPixel(x, y, qRgb(200, 0, 0));
    // The sign fills rows 0 to 59. This pixel in row 78 makes what is drawn reach almost to the
    // lower edge at 80.
    image.setPixel(60, 78, qRgb(200, 0, 0));
    // The logo belongs to the layout and not to the slide, so it has no frame in the offers: 0 is
    // the picture and 1 the text.
    ASSERT_TRUE(made.on(1).layout()->shapes().addPicture(drawing::PictureAtom::fromImage(image), logo));
    const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
    ASSERT_FALSE(offers.empty());
    for (const ShapeFrames& offer : offers)
        EXPECT_FALSE(offer[0].intersects(logo) || offer[1].intersects(logo));
}

TEST_F(Rearranging, CoversNoWordsOfTheDeck)
{
    for (const bool hasWords : {false, true}) {
        Deck made = textBesidePicture();
        made.shape(1, 1).setFrame({40, 60, 400, 60});
        made.shape(1, 2).setFrame({40, 160, 400, 200});
        // The picture fills the right half of the page from top to bottom. At the left it would
        // cover 0 to 480, and with that the words at 0 to 150 near the lower edge.
        made.shape(1, 3).setFrame({480, 0, 480, 540});
        if (hasWords) {
            Shape* mark = made.on(1).layout()->shapes().addTextBox(0, 515, 150, 20);
            mark->textFrame().textRange().setText("For the gardeners");
            mark->textFrame().textRange().font().setSize(6);
        }
        // Checks both ways: there must be offers without the words, and none with them.
        EXPECT_EQ(rearrangementsOf(made.on(1)).empty(), hasWords);
    }
}

TEST_F(Rearranging, MovesTheTitleOfACoverWithTheWordsBelowIt)
{
    Deck made = textBesidePicture();
    made.shape(1, 1).setFrame({60, 180, 400, 60});
    made.shape(1, 2).setFrame({60, 260, 400, 80});
    made.shape(1, 3).setFrame({620, 270, 250, 200});
    const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
    ASSERT_FALSE(offers.empty());
    EXPECT_LT(offers[0][2].right(), offers[0][1].left());
    // The words began at 260 and the title at 180, so both must have moved by the same amount to
    // stay exactly 80 apart.
    EXPECT_EQ(offers[0][1].topLeft() - offers[0][0].topLeft(), QPointF(0, 80));
}

TEST_F(Rearranging, LeavesATextThatChangesSidesWithItsPictureItsLinesAndDistance)
{
    Deck made = textBesidePicture();
    made.shape(1, 1).setFrame({60, 40, 840, 60});
    made.shape(1, 1).textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
    made.shape(1, 2).setFrame({470, 160, 280, 200});
    made.shape(1, 3).setFrame({110, 160, 320, 220});
    const TextRange text = made.shape(1, 2).textFrame().textRange();
    const QRectF former = boundsOf(text);
    int exchanged = 0;
    // The offers are made once, before the loop, and then applied one after the other to the same
    // slide.
    for (const ShapeFrames& offer : rearrangementsOf(made.on(1))) {
        // Counts the offers in which the text, formerly at the right, now stands at the left of
        // the picture.
        if (!areSideBySide(offer[1], offer[2]) || offer[1].left() > offer[2].left())
            continue;
        ++exchanged;
        ASSERT_EQ(inStep(made.presentation(), "Layout", [&] { return rearrange(made.on(1), offer); }), S_OK);
        const QRectF now = boundsOf(text);
        EXPECT_NEAR(now.height(), former.height(), 1);
        // The picture ended at 430, that is 110 + 320. The air from there to the words must now
        // lie between the words and the picture's left edge.
        EXPECT_NEAR(made.shape(1, 3).left() - now.right(), former.left() - 430, 2);
    }
    // Without an exchange the loop would have checked nothing.
    EXPECT_GT(exchanged, 0);
}

TEST_F(Rearranging, BreaksNoLineForALargerPicture)
{
    Deck made = deck().slide(LayoutBlank);
    made.textBox("Gardens along the river\rWhat a small bed, some water and a bit of perseverance");
    made.lastShape().setFrame({42, 130, 876, 200});
    const TextRange text = made.lastShape().textFrame().textRange();
    text.paragraphFormat().setAlignment(AlignCenter);
    text.font().setSize(24);
    // Scales the letters until the longest line is 835 points wide: if it were 668 at size 24, the
    // size would become 30. That leaves hardly any width to give away before a line breaks.
    text.font().setSize(float(24 * 835 / text.boundWidth())); // as wide as the page allows
    made.picture(plainImage(Qt::darkGreen)).lastShape().setFrame({380, 330, 200, 150});
    const double height = text.boundHeight();
    for (const ShapeFrames& offer : rearrangementsOf(made.on(1))) {
        ASSERT_EQ(inStep(made.presentation(), "Layout", [&] { return rearrange(made.on(1), offer); }), S_OK);
        EXPECT_NEAR(text.boundHeight(), height, 1);
    }
}

TEST_F(Rearranging, KeepsWordsOffSmallMarksOfThePage)
{
    Deck made = textBesidePicture();
    made.shape(1, 2).setFrame({520, 160, 360, 200});
    made.shape(1, 3).setFrame({60, 160, 400, 250});
    const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
    const auto atLeft = std::ranges::find_if(offers, [](const ShapeFrames& offer) { return offer[1].left() < 400; });
    // The mark below is placed by this offer, so the test can't go on without one.
    ASSERT_NE(atLeft, offers.end());
    const QRectF place = (*atLeft)[1];
    // Reaches from 4 points before the text's frame to 2 points inside it.
    const QRectF mark(place.left() - 4, place.top() + 30, 6, 6); // right before the words
    Shape& dot = *made.on(1).layout()->shapes().addShape("rect", mark.x(), mark.y(), mark.width(), mark.height());
    dot.setFill(drawing::Fill::solid(drawing::Color::fromRgb(qRgb(200, 0, 0))));
    // Asks anew, now with the mark on the layout. The frame is widened by 4 points at both sides,
    // so a text right next to the mark fails too.
    for (const ShapeFrames& offer : rearrangementsOf(made.on(1)))
        EXPECT_FALSE(offer[1].adjusted(-4, 0, 4, 0).intersects(mark));
}
