/*
 * Checks how list marks fare when the page, the words or the marks themselves change colour. The
 * tests give the marks a colour of their own, record ShapeContrasts, make the change and call
 * keepShapesVisible. The outcome is read from BulletColorFollows, which is 1 once a mark takes the
 * colour of its words.
 */
#include "zenpando/document/slides/visible_shapes.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/text/textbody.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;

// Its marks have a colour of their own.
static text::PropertySet numberedIn(const Color& color)
{
    text::PropertySet look(text::PropertySet::Kind::Paragraph);
    look.setBulletKind(BulletNumbered);
    look.set(text::LeftIndent, 40 * 20);
    // Takes back the left indent for the first line, so the number stands out to the left of its
    // words.
    look.set(text::FirstLineIndent, -40 * 20);
    look.put(text::BulletColor, color);
    // Switched off explicitly, so that a 1 found later can only have been set after this.
    look.put(text::BulletColorFollows, 0);
    return look;
}

TEST(VisibleShapes, hiddenMarksOfListsStayHidden)
{
    Deck made = deck().slide().textBox("Beside a picture of a tick");
    text::TextBody& body = *made.lastShape().drawing().textBody();
    body.apply(numberedIn(Color(Color::Background1)), 0, body.length());
    const auto followsText = [&] { return body.paragraphProperties(0).get(text::BulletColorFollows) == 1; };

    // Nothing changes between the record and the call: marks in the background colour were hidden
    // before and have to remain so.
    ASSERT_EQ(keepShapesVisible(made.on(1), ShapeContrasts(made.on(1))), S_OK);
    EXPECT_FALSE(followsText());
    Shape& night = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFF101830)).lastShape();
    ASSERT_EQ(night.zOrder(Shape::ToBack), S_OK);
    // A new record is needed, because the same marks can be seen on the dark panel. When the panel
    // then takes their colour they would vanish, and this time they have to follow their words.
    const ShapeContrasts before(made.on(1));
    night.setFill(Fill::solid(Color(Color::Background1)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    EXPECT_TRUE(followsText()) << "they could be seen";
}

TEST(VisibleShapes, marksOfListsFollowTheirWordsAndNoCardVanishes)
{
    Deck made = deck().slide();
    Shape& page = *made.on(1).background().item(1);
    page.setFill(Fill::solid(Color::fromRgb(0xFFFFFFFF)));
    Shape& card = made.shape().at(20, 400, 60, 60).fill(Color::fromRgb(0xFF101830)).lastShape();
    // Without an outline, the card can show by its fill alone.
    card.lineFormat().setVisible(false);
    text::TextBody& body = *made.textBox("Apples").lastShape().drawing().textBody();
    body.apply(numberedIn(Color::fromRgb(0xFF101830)), 0, body.length());
    const ShapeContrasts before(made.on(1));
    // The page takes the very colour of the marks and of the card, so both would disappear if
    // nothing were done.
    page.setFill(Fill::solid(Color::fromRgb(0xFF101830)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    EXPECT_EQ(body.paragraphProperties(0).get(text::BulletColorFollows), 1);
    EXPECT_NE(card.fill().color(), Color::fromRgb(0xFF101830));
}

TEST(VisibleShapes, marksInTheColourOfTheirWordsChangeWithThem)
{
    // The marks are to follow in the two cases where they began in the colour of the words, with
    // or without a panel behind them.
    for (const auto& [wereAlike, isOnPanel] : {std::pair(true, false), {false, false}, {true, true}}) {
        const Color maroon = Color::fromRgb(0xFF990033);
        Deck made = deck().slide().textBox("Apples");
        Shape& list = made.lastShape();
        if (isOnPanel)
            list.setFill(Fill::solid(Color::fromRgb(0xFFFFFFFF)));
        list.textFrame().textRange().font().setColor(wereAlike ? maroon : Color::fromRgb(0xFF000000));
        text::TextBody& body = *list.drawing().textBody();
        body.apply(numberedIn(maroon), 0, body.length());
        const ShapeContrasts before(made.on(1));
        // Marks and ground stay as they were, so the contrast of the marks is as good as before.
        // What can make them follow is that they no longer match their words.
        list.textFrame().textRange().font().setColor(Color::fromRgb(0xFF1F4E9C));
        ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
        EXPECT_EQ(body.paragraphProperties(0).get(text::BulletColorFollows) == 1, wereAlike);
    }
}

TEST(VisibleShapes, theNumberOfALineOnABarFollowsItsWords)
{
    // The bar reaches from 100 to 144 and the list begins at 100 with words of size 32, so the
    // first line lies on the bar and the last one on the page.
    Deck made = deck().slide().shape().at(0, 100, 960, 44).fill(Color::fromRgb(0xFFFFD966));
    Shape& list = made.textBox("Apples\rPears\rPlums\rQuinces").at(40, 100, 600, 300).lastShape();
    text::TextBody& body = *list.drawing().textBody();
    list.textFrame().textRange().font().setSize(32);
    body.apply(numberedIn(Color(Color::Text1)), 0, body.length());
    const ShapeContrasts before(made.on(1));
    // The dark mapping makes Text1 light: weak on the yellow bar, but clear on the page, which has
    // turned dark.
    ASSERT_EQ(made.on(1).setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
    made.on(1).background().item(1)->setFill(Fill::solid(Color(Color::Background1)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    EXPECT_EQ(body.paragraphProperties(0).get(text::BulletColorFollows), 1);
    // Two places before the end is within the last paragraph. Its number shows well and keeps its
    // own colour, although the first one has given it up.
    EXPECT_NE(body.paragraphProperties(body.length() - 2).get(text::BulletColorFollows), 1);
}

TEST(VisibleShapes, colouredMarksOfListsChangeTogether)
{
    Deck made = deck().slide().shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFF101830));
    // The panel begins at 140 and the second list at 100, so that list starts on the dark ground
    // and runs on over the lighter one. The first list ends at 80 and lies on the dark ground
    // alone.
    made.shape().at(0, 140, 960, 400).fill(Color::fromRgb(0xFF2050A0)); // the ground is lighter below
    text::TextBody& above = *made.textBox("Fruit").at(40, 20, 600, 60).lastShape().drawing().textBody();
    text::TextBody& body =
        *made.textBox("Apples\rPears\rPlums\rQuinces").at(40, 100, 600, 300).lastShape().drawing().textBody();
    // The two panels were added first, so the text boxes are shapes 3 and 4.
    for (const int shape : {3, 4}) {
        made.shape(1, shape).textFrame().textRange().font().setSize(32);
        made.shape(1, shape).textFrame().textRange().font().setColor(Color::fromRgb(0xFFFFFFFF));
    }
    const auto colorMarks = [&](QRgb color) {
        for (text::TextBody* list : {&above, &body})
            list->apply(numberedIn(Color::fromRgb(color)), 0, list->length());
    };
    colorMarks(0xFFFFFF00);
    const ShapeContrasts before(made.on(1));
    // This blue is weak on the lighter panel but stands out from the dark one. One weak mark has
    // to be enough to change the whole list and the other list too.
    colorMarks(0xFF4080D0);
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    for (const int place : {0, body.length() - 2})
        EXPECT_EQ(body.paragraphProperties(place).get(text::BulletColorFollows), 1) << place;
    EXPECT_EQ(above.paragraphProperties(0).get(text::BulletColorFollows), 1);
}

TEST(VisibleShapes, hiddenMarksStayHiddenWhereVisibleOnesOfTheirColourFollowTheirWords)
{
    const Color red = Color::fromRgb(0xFFC00000);
    Deck made = deck().slide();
    Shape& page = *made.on(1).background().item(1);
    page.setFill(Fill::solid(Color::fromRgb(0xFFFFFFFF)));
    // Red marks on the red panel are hidden from the start, while those of the second list can be
    // seen on the white page.
    made.textBox("On a red panel").at(40, 40, 400, 60).fill(red).textBox("Apples").at(40, 300, 400, 60);
    const auto followsText = [&](int shape) {
        return made.shape(1, shape).drawing().textBody()->paragraphProperties(0).get(text::BulletColorFollows) == 1;
    };
    for (const int shape : {1, 2}) {
        text::TextBody& body = *made.shape(1, shape).drawing().textBody();
        body.apply(numberedIn(red), 0, body.length());
    }
    const ShapeContrasts before(made.on(1));
    // On the dark red page the second list gives up its red, which puts that colour among the
    // followed ones. The first list has the same red and must be spared because its marks were
    // hidden.
    page.setFill(Fill::solid(Color::fromRgb(0xFF901010)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    EXPECT_FALSE(followsText(1));
    EXPECT_TRUE(followsText(2));
}
