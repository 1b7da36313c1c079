/*
 * Checks on small decks that titles and logos get out of each other's way, and that an attempt
 * without success leaves the slide as it was. Apart from the place that placeAboveCover returns,
 * results show in the shapes that were moved, so the tests read word bounds and frames afterwards.
 * The calls run inside a change step, as the functions expect.
 */
#include "zenpando/beautify/apply/memory/logos/title_beside_logo.h"

#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;

TEST(TitleBesideLogo, endsBeforeItWhereItsWordsHaveRoom)
{
    const QRectF place(60, 20, 840, 80);
    // The title runs from 60 to 900. With the logo at 840 it would end at 828, with 820 at 808:
    // these 20 points decide whether nine words still fit in one line at 0.95 of their size. A
    // logo at 40 leaves a left-aligned title no room at all.
    const struct {
        int alignment;
        double logoAt;
        int words;
        bool givesWay;
    } cases[] = {{AlignLeft, 820, 11, true},
                 {AlignCenter, 820, 11, true},
                 {AlignLeft, 40, 11, false},
                 {AlignLeft, 840, 9, true},   // in letters that are hardly smaller
                 {AlignLeft, 820, 9, false}}; // its only line would break
    for (const auto& [alignment, logoAt, words, givesWay] : cases) {
        const QRectF logo(logoAt, 20, 60, 40);
        Deck made = deck().slide(LayoutTitleOnly);
        Shape& title = made.shape(1, 1);
        title.setFrame(place);
        title.textFrame().textRange().setText(QStringLiteral("Beans ").repeated(words));
        title.textFrame().textRange().paragraphFormat().setAlignment(alignment);
        title.textFrame().textRange().font().setSize(28);
        // Without this premise keepTitleOff would skip the title and the case would prove nothing.
        ASSERT_TRUE(shapeWordBounds(title).intersects(logo));
        ASSERT_EQ(made.tool().change([&] { return keepTitleOff(logo, made.on(1)), S_OK; }), S_OK);
        EXPECT_NE(shapeWordBounds(title).intersects(logo), givesWay);
        // A centred title loses the same width on both sides, and one that doesn't give way keeps
        // its frame.
        EXPECT_EQ(title.frame().center().x() == place.center().x(), alignment == AlignCenter || !givesWay);
    }
}

TEST(TitleBesideLogo, standsAsHighOnAWidePictureAsItDidUnlessOthersStandThere)
{
    for (const bool isTaken : {false, true}) {
        Deck made = deck().slide(LayoutTitleOnly);
        Shape& title = made.shape(1, 1);
        title.textFrame().textRange().setText("Beans");
        title.setFrame({60, 100, 600, 60});
        const QRectF former = wordsOfTitle(made.on(1));
        // The title goes 100 points down and has to come back to 100. The other text stands just
        // there, so in that case the move is taken back.
        title.setFrame({60, 200, 600, 60});
        if (isTaken)
            made.textBox("The orchard").at(60, 100, 600, 60);
        ASSERT_EQ(made.tool().change([&] { return keepTitleOn(former, made.on(1)), S_OK; }), S_OK);
        EXPECT_NEAR(title.frame().top(), isTaken ? 200 : 100, 1);
    }
}

TEST(TitleBesideLogo, inLettersOfTwoSizesIsNoWiderThanItWas)
{
    Deck made = deck().slide(LayoutTitleOnly);
    Shape& title = made.shape(1, 1);
    title.textFrame().textRange().setText("Beans and barley");
    title.textFrame().textRange().font().setSize(20);
    title.textFrame().textRange().characters(0, 5).font().setSize(30);
    const QRectF former = wordsOfTitle(made.on(1));
    // Growing by 1.3 asks for a share of about 0.77, which is above the floor of 0.7. Both letter
    // sizes have to shrink by the same factor for the width to come out.
    identify::layout::scaleShapeFonts(title, 1.3);
    ASSERT_EQ(made.tool().change([&] { return keepTitleOn(former, made.on(1)), S_OK; }), S_OK);
    EXPECT_NEAR(wordsOfTitle(made.on(1)).width(), former.width(), 2);
}

TEST(TitleBesideLogo, theWordsOfACoverMakeRoomForALargeOneWhichGetsSmaller)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitle);
    for (const auto& [number, top] : {std::pair(1, 100), {2, 200}}) {
        made.shape(1, number).setFrame({60, float(top), 840, 60});
        made.shape(1, number).textFrame().textRange().setText("Beans");
    }
    // From 380 down the art is in the way. At full size the logo ends at 310, so the title would
    // go to about 322 and the subtitle some 100 below it, into the art.
    made.shape().at(200, 380, 560, 400).fill(accent(1)); // art of the look
    QRectF place;
    ASSERT_EQ(made.tool().change([&] { return place = placeAboveCover({350, 60, 250, 250}, made.on(1)), S_OK; }), S_OK);
    EXPECT_LT(place.width(), 250);
    // The middle of the logo that was asked for, 350 + 125, which shrinking must keep.
    EXPECT_EQ(place.center().x(), 475);
    EXPECT_LT(place.bottom(), wordsOfTitle(made.on(1)).top());
}

TEST(TitleBesideLogo, theWordsOfACoverBeginBesideAnUprightOneTogether)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasRoom : {true, false}) {
        Deck made = deck().slide(LayoutTitle);
        for (const auto& [number, top] : {std::pair(1, 200), {2, 300}}) {
            made.shape(1, number).setFrame({60, float(top), 600, 60});
            made.shape(1, number).textFrame().textRange().setText("Beans");
            made.shape(1, number).textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
        }
        if (!hasRoom)
            made.shape().at(180, 180, 40, 200).fill(accent(1));
        // Almost seven times as high as wide. It ends at 100, so the words go to 124 or a little
        // beyond, unless the shape at 180 is in their way.
        const QRectF name(40, 30, 60, 400);
        ASSERT_EQ(made.tool().change([&] { return keepTitleOff(name, made.on(1)), S_OK; }), S_OK);
        for (const int number : {1, 2})
            EXPECT_EQ(shapeWordBounds(made.shape(1, number)).left() > name.right(), hasRoom);
        EXPECT_EQ(made.shape(1, 1).left(), made.shape(1, 2).left());
        // The same top in both cases shows that the cover wasn't lowered instead.
        EXPECT_EQ(made.shape(1, 1).top(), 200);
    }
}
