/*
 * Checks both ways in which a title makes up for a lost bar: a small one takes the first accent,
 * and those of a deck become bold and larger together. Each test also has cases without such a
 * loss, where the title must stay as it was.
 */
#include "zenpando/beautify/apply/memory/covers/title_bar.h"
#include "zenpando/beautify/apply/memory/former_slides.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

using drawing::Color;

TEST(TitleBar, leavesItsColourToATitleThatIsAsSmallAsTheText)
{
    enum Change { BarGoes, BarStays, GoesFromALargeTitle };
    for (const Change change : {BarGoes, BarStays, GoesFromALargeTitle}) {
        Deck made = deck().slide(LayoutObject);
        Shape& title = made.shape(1, 1);
        title.textFrame().textRange().setText("What are they?");
        title.setFrame({60, 20, 500, 50});
        Font font = title.textFrame().textRange().font();
        font.setSize(change == GoesFromALargeTitle ? 44 : 24);
        // The bar belongs to the layout and not to the slide, as it would in a design. It covers
        // the title's frame and ends just below it, so the rest of the page differs from it.
        Shape* bar = made.on(1).layout()->shapes().addShape("rect", 0, 20, 600, 50);
        bar->setFill(drawing::Fill::solid(Color::fromRgb(0xFFF2C02C)));

        // Must be made while the bar is still there; removing it afterwards plays the part of the
        // new look.
        const TitleBar before(made.on(1));
        if (change != BarStays)
            bar->remove();
        // The comma drops the result of follow, which is S_FALSE in the cases where nothing is to
        // be done.
        ASSERT_EQ(made.tool().change([&] { return before.follow(made.on(1)), S_OK; }), S_OK);

        EXPECT_EQ(font.color().getScheme() == Color::Accent1, change == BarGoes) << change;
    }
}

TEST(TitleBar, leavesItsWeightToTheTitlesOfADeck)
{
    constexpr QRgb blue = 0xFF4285F4;
    for (const bool hadBar : {true, false}) {
        Deck before = deck(), now = deck();
        std::vector<SlideInLook> slides;
        for (const int number : {1, 2})
            for (Deck* one : {&before, &now}) {
                Shape& title = one->slide(LayoutTitleOnly).shape(number, 1);
                title.textFrame().textRange().setText(number == 1 ? "Clubs" : "Clubs and all that they need this term");
                title.setFrame({60, 20, 700, 60});
                title.textFrame().textRange().font().setSize(18);
                title.placeholderSource()->textFrame().textRange().font().setBold(true);
                // Filled in the last round, when both decks have their two slides.
                if (number == 2 && one == &now)
                    slides = {{&before.on(1), &now.on(1), true}, {&before.on(2), &now.on(2), true}};
            }
        _Master& design = *before.on(1).master();
        // Here the bar is what a white sheet from 90 downwards leaves free of a blue page. On a
        // white page the same sheet leaves nothing that is coloured.
        design.background().item(1)->setFill(drawing::Fill::solid(Color::fromRgb(hadBar ? blue : 0xFFFFFFFF)));
        before.on(1)
            .layout()
            ->shapes()
            .addShape("rect", 0, 90, 960, 450)
            ->setFill(drawing::Fill::solid(Color::fromRgb(0xFFFFFFFF)));

        ASSERT_FALSE(failed(now.tool().change([&] { return strengthenTitlesWithoutBar(slides); })));

        const Font first = now.shape(1, 1).textFrame().textRange().font();
        EXPECT_EQ(first.bold() == TriTrue, hadBar);
        EXPECT_EQ(first.size() > 18, hadBar);
        // The short title would have room for larger letters, but has to stop at the size that the
        // long one can take.
        EXPECT_EQ(first.size(), now.shape(2, 1).textFrame().textRange().font().size());
    }
}
