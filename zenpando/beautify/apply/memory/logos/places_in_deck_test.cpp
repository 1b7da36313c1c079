/*
 * Builds pairs of small decks, before and now, lets keepPlacesInDeck work on them inside a change,
 * and checks the frames of the slide that differs. The first test covers single texts and a lost
 * one, the other two logos made of two pictures.
 */
#include "zenpando/beautify/apply/memory/logos/places_in_deck.h"

#include "zenpando/beautify/apply/memory/titles_of_deck.h"
#include "zenpando/theme/colour/charts_test.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "host/document/design.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

// The order matters: for the values before Content the sign is expected to move, for the others to
// stay.
enum class There { Nothing, EmptyRoomOfChart, Content, PlateElsewhere };

TEST(PlacesInDeck, areThoseOfMostSlidesUnlessContentLiesThereOrASignHasItsPlate)
{
    // Three of the five slides have the text at the usual place, a majority even with the lost one
    // counted, as 6 > 5.
    constexpr int count = 5, jumping = 4, lost = 5;
    constexpr float usual = 40, other = 700;
    const TestRuntime runtime;
    testApplication();
    for (const There there : {There::Nothing, There::EmptyRoomOfChart, There::Content, There::PlateElsewhere}) {
        Deck former = deck(), now = deck();
        for (int number = 1; number <= count; ++number) {
            former.slide();
            now.slide();
            if (number != lost)
                now.textBox("Harvest")
                    .at(number == jumping ? other : usual, 480, 200, 30)
                    .tagged(theme_color::keptLogoTag, "words");
            // Spans 30 to 330 across and 400 to 520 down, right over the usual place, on both the
            // jumping and the lost slide. The first three slides lack it, so it isn't forgiven as
            // a common band.
            if (there == There::Content && number >= jumping)
                now.picture(plainImage(Qt::red)).at(30, 400, 300, 120);
            // The frame reaches down to 490 and so overlaps the text at 480, but the pie leaves
            // that corner empty.
            if (there == There::EmptyRoomOfChart && number == jumping)
                addChart(now.on(number), "<c:pieChart>" + series(0) + "</c:pieChart>").setFrame({30, 90, 800, 400});
            // Holds the whole sign at 700 and lies far from the usual place, so leavesItsPlate
            // keeps the sign there.
            if (there == There::PlateElsewhere && number == jumping)
                now.shape().at(other - 10, 470, 220, 50);
        }
        // Gives the text a former frame, without which addLost would bring nothing back. That it
        // stood at 500 and not 480 doesn't matter, since the majority outranks the distance.
        former.on(1).layout()->shapes().addTextBox(usual, 500, 200, 30)->textFrame().textRange().setText("Harvest");
        std::vector<SlideBeforeAndNow> slides;
        for (int number = 1; number <= count; ++number)
            slides.push_back({&former.on(number), &now.on(number)});

        ASSERT_TRUE(succeeded(now.tool().change([&] { return keepPlacesInDeck(slides); })));

        EXPECT_EQ(now.shape(jumping, 1).left(), there < There::Content ? usual : other);
        EXPECT_EQ(now.on(lost).shapes().count(), 1);
        // The only shape there is either the copied text or, with Content, the picture that left
        // no room for it.
        EXPECT_EQ(now.shape(lost, 1).drawing().hasText(), there != There::Content);
    }
}

TEST(PlacesInDeck, ofALogoInSeveralPartsAreTheSameForAllOfThem)
{
    constexpr int count = 5, smaller = 4;
    const TestRuntime runtime;
    testApplication();
    Deck former = deck(), now = deck();
    std::vector<SlideBeforeAndNow> slides;
    for (int number = 1; number <= count; ++number) {
        former.slide();
        now.slide();
        const float scale = number == smaller ? 0.8F : 1;
        for (const float top : {440.F, 480.F}) // a sign, and its name below
            now.picture(plainImage(Qt::darkRed))
                .at(20, 520 - scale * (520 - top), 60 * scale, 30 * scale)
                .tagged(theme_color::keptLogoTag, "ab");
    }
    for (int number = 1; number <= count; ++number)
        slides.push_back({&former.on(number), &now.on(number)});

    ASSERT_EQ(now.tool().change([&] { return keepPlacesInDeck(slides); }), S_OK);

    for (const int part : {1, 2})
        EXPECT_EQ(now.shape(smaller, part).frame(), now.shape(1, part).frame());
}

TEST(PlacesInDeck, ofASloganThatStandsAboveItsNameOnOneSlideAreNotMixedUp)
{
    // Three is the smallest group that groupsOf accepts, and two of three are a majority.
    constexpr int count = 3, jumping = 3;
    const TestRuntime runtime;
    testApplication();
    Deck former = deck(), now = deck();
    std::vector<SlideBeforeAndNow> slides;
    for (int number = 1; number <= count; ++number) {
        former.slide();
        now.slide();
        now.picture(plainImage(Qt::darkRed)).at(20, 40, 40, 300).tagged(theme_color::keptLogoTag, "ab");
        // On the last slide the slogan is at the top, above the other part. Sorted by height the
        // parts would swap their frames there, while their ids keep the order in which they were
        // added.
        now.picture(plainImage(Qt::darkRed))
            .at(number == jumping ? 700 : 20, number == jumping ? 10 : 480, 200, 20)
            .tagged(theme_color::keptLogoTag, "ab");
    }
    for (int number = 1; number <= count; ++number)
        slides.push_back({&former.on(number), &now.on(number)});

    ASSERT_EQ(now.tool().change([&] { return keepPlacesInDeck(slides); }), S_OK);

    for (const int part : {1, 2})
        EXPECT_EQ(now.shape(jumping, part).frame(), now.shape(1, part).frame());
}
