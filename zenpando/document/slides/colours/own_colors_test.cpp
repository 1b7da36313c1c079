/*
 * Plays changes of a slide's look in turn and checks that the user's colours come back. Where a
 * whole change is played, its order counts: the contrasts are measured while the old look still
 * stands, returnOwnColors then takes back former corrections, the new scheme or fill is set, and
 * the keep functions correct what would be lost. One test leaves out the look and drives OwnColors
 * by hand, to see what two corrections in a row leave noted.
 */
#include "zenpando/document/slides/colours/own_colors.h"

#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/document/slides/visible_shapes.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;

TEST(OwnColors, coloursTriedInTurnLeaveNoTrace)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& page = *slide.background().item(1);
    page.setFill(Fill::solid(Color(Color::Light2)));
    Shape& card = made.shape().at(20, 20, 200, 200).fill(accent(1)).text("01").lastShape();
    card.textFrame().textRange().font().setColor(Color::fromRgb(0xFFFFFFFF));
    card.textFrame().textRange().font().setSize(32);
    Shape& panel = made.shape().at(300, 0, 600, 540).fill(accent(2)).lastShape();
    Shape& other = made.shape().at(20, 300, 200, 200).fill(accent(1)).text("02").lastShape();
    other.textFrame().textRange().font().setColor(Color::fromRgb(0xFFFFFFFF));
    const auto schemeOf = [&](QRgb ground, QRgb cards, QRgb panels) {
        drawing::ThemeColorScheme scheme = slide.colorScheme();
        for (const auto& [slot, color] :
             {std::pair(Color::Light2, ground), {Color::Accent1, cards}, {Color::Accent2, panels}})
            scheme.setColor(slot, Color::fromRgb(color));
        return scheme;
    };
    // An ASSERT that fails here leaves only this lambda, so the test itself goes on to its next
    // expectations.
    const auto change = [&](const drawing::ThemeColorScheme& scheme) {
        const ShapeContrasts before(slide);
        ASSERT_EQ(returnOwnColors(slide), S_OK);
        ASSERT_EQ(slide.setColorScheme(scheme), S_OK);
        ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
    };
    const drawing::ThemeColorScheme calm = schemeOf(0xFFE4DFC8, 0xFF2F6080, 0xFF94857B);
    ASSERT_EQ(slide.setColorScheme(calm), S_OK);
    const std::vector<Fill> own{page.fill(), card.fill(), panel.fill()};

    change(schemeOf(0xFF8FB0FF, 0xFFD9B26A, 0xFFF05010));
    // Without these three the test could pass though nothing had been corrected, and the return to
    // the calm scheme would prove nothing.
    EXPECT_NE(page.fill(), own[0]);
    EXPECT_NE(card.fill(), own[1]);
    EXPECT_NE(panel.fill(), own[2]);
    const Fill chosen = Fill::solid(Color::fromRgb(0xFF801010));
    // Set between two changes, as by the user: the next returnOwnColors must take it for theirs
    // and not bring back the accent.
    other.setFill(chosen);
    change(calm);
    EXPECT_EQ(page.fill(), own[0]);
    EXPECT_EQ(card.fill(), own[1]);
    EXPECT_EQ(panel.fill(), own[2]);
    EXPECT_EQ(other.fill(), chosen) << "the user has given it another colour meanwhile";
}

TEST(OwnColors, comeBackAfterTwoCorrectionsInOneChange)
{
    Deck made = deck().slide();
    Shape& card = made.shape().fill(accent(1)).lastShape();
    for (const int corrected : {2, 3}) {
        // Made anew in each turn and before setFill, since it holds what the card has at that
        // moment. The second one therefore sees accent 2, which is only a correction; the return
        // must still lead to accent 1.
        const OwnColors former(card);
        card.setFill(Fill::solid(accent(corrected)));
        ASSERT_EQ(former.note(), S_OK);
    }
    ASSERT_EQ(returnOwnColors(made.on(1)), S_OK);
    EXPECT_EQ(card.fill().color(), accent(1));
}

TEST(OwnColors, whiteWordsThatTurnedBlackAreWhiteOnTheNextDarkGround)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& page = *slide.background().item(1);
    page.setFill(Fill::solid(Color::fromRgb(0xFF203050)));
    Font font = made.textBox("Harvest").lastShape().textFrame().textRange().font();
    font.setSize(40);
    const auto change = [&](QRgb ground) {
        const TextContrasts before(slide);
        ASSERT_EQ(returnOwnColors(slide), S_OK);
        page.setFill(Fill::solid(Color::fromRgb(ground)));
        ASSERT_EQ(keepTextsReadable(slide, before), S_OK);
    };
    const Color white = Color::fromRgb(0xFFFFFFFF);
    font.setColor(white);
    // White has a contrast of only about 2.1 on this orange, so the words have to give way.
    change(0xFFF5A030);
    EXPECT_NE(font.color(), white);
    // On this red white has about 6.5 and black about 3.2. The words start from the user's white
    // again, not from the black of the turn before.
    change(0xFFC00000);
    EXPECT_EQ(font.color(), white) << "though black can be read, too";
}

TEST(OwnColors, aCardLooksTheSameWheneverItsColoursComeAgain)
{
    const QRgb yellow = 0xFFF5D04C, orange = 0xFFF2A20C, green = 0xFF4C7A34;
    for (const QRgb ink : {0xFFFFFFFF, 0xFF000000}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        Shape& card = made.shape().at(100, 100, 200, 200).fill(Color::fromRgb(yellow)).text("Harvest").lastShape();
        card.textFrame().textRange().font().setColor(Color::fromRgb(ink));
        // Returns the colour in which the card ends. As it returns a value it can't use ASSERT,
        // which needs a void function.
        const auto change = [&](QRgb color) {
            const ShapeContrasts shapes(slide);
            const TextContrasts texts(slide);
            EXPECT_EQ(returnOwnColors(slide), S_OK);
            card.setFill(Fill::solid(Color::fromRgb(color)));
            EXPECT_EQ(keepShapesVisible(slide, shapes), S_OK);
            EXPECT_EQ(keepTextsReadable(slide, texts), S_OK);
            return card.fill().color();
        };
        // Orange is reached from yellow here, but from green in the loop below. The result must
        // not depend on which colour came before.
        const Color first = change(orange), second = change(green);
        for (int turn = 0; turn < 2; ++turn) {
            EXPECT_EQ(change(orange), first) << std::hex << ink;
            EXPECT_EQ(change(green), second) << std::hex << ink;
        }
    }
}
