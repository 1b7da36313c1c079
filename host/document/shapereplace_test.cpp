/*
 * Checks that a shape which takes over another's content paints like that other one and yet stays
 * the same object on its page. The first test compares images of the whole page after the commit
 * and again after reopening, then undoes the edit. The second takes its source from another
 * presentation and reads single properties back. Both get the source from addCard.
 */
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

namespace
{

// A card with words of two sizes, which leaves much to the presentation's defaults.
Shape& addCard(Deck& deck, const QString& text)
{
    deck.textBox(text).at(200, 120, 400, 160).tagged("style", "card");
    Shape& card = deck.lastShape();
    card.setFill(drawing::Fill::solid(accent(2)));
    // Only three characters get size 31, so a replacement that gave the whole text one size would
    // show in the image.
    card.textFrame().textRange().characters(0, 3).font().setSize(31);
    return card;
}

} // namespace

TEST(ShapeReplacement, showsAsTheOtherDidWhateverTheLayoutSays)
{
    struct Case {
        const char* name;
        int layout;
        int shape; // which of the layout's placeholders takes the card's place
        bool dark;
    };
    for (const Case& one : {Case{"title of a cover", LayoutTitle, 1, false}, Case{"subtitle", LayoutTitle, 2, true},
                            Case{"body", LayoutObject, 2, false}, Case{"title", LayoutObject, 1, true}}) {
        SCOPED_TRACE(one.name);
        Deck deck = ::deck();
        if (one.dark)
            deck.theme("dark");
        deck.slide(one.layout);
        Shape& shape = deck.shape(1, one.shape);
        shape.textFrame().textRange().setText("Old words");
        const int id = shape.id();
        Shape& card = addCard(deck, "One card\rwith two lines");
        // The expected image is the page without the placeholder, so that is hidden just for the
        // painting.
        deck.tool().change([&] { return shape.setVisible(false); });
        const QImage wanted = deck.painted(1);
        shape.setVisible(true);

        // Replacement and removal share one transaction, so that undo(1) below is enough to bring
        // the old words back.
        deck.tool().begin();
        ASSERT_EQ(shape.replaceWith(card), S_OK);
        ASSERT_EQ(card.remove(), S_OK);
        ASSERT_EQ(deck.tool().commit("style"), S_OK);

        EXPECT_EQ(deck.painted(1), wanted);
        EXPECT_TRUE(shape.isPlaceholder());
        EXPECT_EQ(shape.id(), id);
        EXPECT_EQ(shape.tags().value("style"), "card");
        EXPECT_EQ(deck.reopened().painted(1), wanted);

        ASSERT_EQ(deck.tool().undo(1), S_OK);
        EXPECT_EQ(shape.textFrame().textRange().text(), "Old words");
        EXPECT_FALSE(shape.tags().contains("style"));
    }
}

TEST(ShapeReplacement, staysTheShapeThatItWas)
{
    Deck deck = ::deck().slide().textBox("Mine").at(10, 10, 100, 30).tagged("own", "1");
    Shape& shape = deck.lastShape();
    deck.shape("Above");
    shape.setRotation(90);
    shape.setName("Heading");
    Deck other = ::deck().theme("dark").slide();
    const Shape& card = addCard(other, "Card");

    ASSERT_EQ(shape.replaceWith(card), S_OK);

    // The frame comes from the card, while rotation, name and the shape's own tag stay.
    EXPECT_EQ(shape.frame(), card.frame());
    EXPECT_EQ(shape.rotation(), 90);
    EXPECT_EQ(shape.name(), "Heading");
    EXPECT_EQ(shape.tags().value("own"), "1");
    EXPECT_EQ(shape.zOrderPosition(), 0);
    EXPECT_EQ(deck.on(1).shapes().count(), 2);
    EXPECT_EQ(shape.textFrame().textRange().text(), "Card");
    // A shape as its own source changes nothing; a line, written without a text body, is refused.
    EXPECT_EQ(shape.replaceWith(shape), S_FALSE);
    EXPECT_EQ(shape.replaceWith(*deck.on(1).shapes().addLine(0, 0, 9, 9)), E_FAIL);
}
