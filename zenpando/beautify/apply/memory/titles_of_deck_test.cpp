/*
 * Checks where alignTitlesAgain leaves titles and the texts near them. Each test builds two decks,
 * one for the slides as they were and one for the slides as they are, and makes them differ by a
 * few points or by a line of the look. Slides with the same number go in as pairs, inside a step
 * of the later deck's tool, and the places in that deck are then measured.
 */
#include "zenpando/beautify/apply/memory/titles_of_deck.h"

#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "host/text/textbody.h"
#include "host/text/textstyle.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;

// Makes two slides alike, so that a test need only move what should differ. Shape 1 is the title,
// 60 high, and shape 2 the text from 160 down, with the same left edge.
static Deck titleAndText(double left, double top)
{
    Deck made = deck().slide(LayoutObject).slide(LayoutObject);
    for (const int slide : {1, 2}) {
        Shape &title = made.shape(slide, 1), &text = made.shape(slide, 2);
        title.textFrame().textRange().setText("Harvest");
        title.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
        title.setFrame({left, top, 700, 60});
        text.textFrame().textRange().setText("Ann Lee");
        text.setFrame({left, 160, 700, 200});
    }
    return made;
}

TEST(TitlesOfDeck, takeTheirTextsAlongToTheOthers)
{
    const TestRuntime runtime;
    testApplication();
    // Slide 1 alone has left the common 46, by 18 or 9 points, and its title is also 15 lower.
    // Slide 2 still stands there, so both shapes of slide 1 must come back to 46.
    for (const float left : {64, 55}) {
        Deck former = titleAndText(46, 30), now = titleAndText(46, 30);
        now.shape(1, 1).setFrame({left, 45, 700, 60});
        now.shape(1, 2).setLeft(left);
        // alignTitlesAgain returns nothing, so the comma ends the step with S_OK once it has run.
        ASSERT_EQ(now.tool().change([&] {
            return alignTitlesAgain({{&former.on(1), &now.on(1)}, {&former.on(2), &now.on(2)}}), S_OK;
        }),
                  S_OK);
        for (const int text : {1, 2})
            EXPECT_NEAR(now.shape(1, text).left(), 46, 0.1) << left;
    }
}

TEST(TitlesOfDeck, comeNoCloserToALogoAboveThem)
{
    const TestRuntime runtime;
    testApplication();
    Deck former = titleAndText(60, 70), now = titleAndText(60, 62);
    // The logo ends 2 points above the former words. The title is now 8 points higher, so the logo
    // reaches 6 points into its words until the title comes down.
    const double bottom = shapeWordBounds(former.shape(2, 1)).top() - 2;
    for (Deck* one : {&former, &now})
        one->shape().at(20, float(bottom - 40), 60, 40).fill(accent(1));
    ASSERT_EQ(now.tool().change([&] { return alignTitlesAgain({{&former.on(2), &now.on(2)}}), S_OK; }), S_OK);
    EXPECT_GE(shapeWordBounds(now.shape(2, 1)).top(), bottom);
}

TEST(TitlesOfDeck, goDownAgainFromALineAboveThemWhereTheyHaveRoom)
{
    const TestRuntime runtime;
    testApplication();
    // Back at 60 the title ends at 120. That leaves 40 points to a text at 160, as before, but
    // only 10 to one at 130, so there the title stays at 48.
    for (const bool hasRoom : {true, false}) {
        Deck former = titleAndText(60, 60), now = titleAndText(60, 48);
        for (Deck* one : {&former, &now})
            one->textBox("Part 1").at(60, 18, 400, 30);
        if (!hasRoom)
            now.shape(2, 2).setTop(130);
        ASSERT_EQ(now.tool().change([&] { return alignTitlesAgain({{&former.on(2), &now.on(2)}}), S_OK; }), S_OK);
        EXPECT_NEAR(now.shape(2, 1).top(), hasRoom ? 60 : 48, 0.1);
    }
}

TEST(TitlesOfDeck, goDownFromALineOfTheLookTowardsItsPlaceForThem)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasLine : {true, false}) {
        Deck former = titleAndText(40, 16), now = titleAndText(40, 16);
        CustomLayout& layout = *now.on(2).layout();
        // The title has a frame of its own and doesn't follow its placeholder by itself. Only with
        // the line does it go there, its middle at 30 + 72 / 2 = 66; without, it stays at 16 + 60
        // / 2 = 46.
        now.shape(2, 1).placeholderSource()->setFrame({56, 30, 848, 72});
        if (hasLine)
            layout.shapes().addShape("rect", 56, shapeWordBounds(now.shape(2, 1)).top() - 6, 848, 3);
        ASSERT_EQ(now.tool().change([&] { return alignTitlesAgain({{&former.on(2), &now.on(2)}}), S_OK; }), S_OK);
        EXPECT_NEAR(now.shape(2, 1).left(), hasLine ? 56 : 40, 0.1);
        EXPECT_NEAR(shapeWordBounds(now.shape(2, 1)).center().y(), hasLine ? 66 : 46, 2);
    }
}

TEST(TitlesOfDeck, stayWithTheOthersWhereALineOfTheLookIsCloseToOneAlone)
{
    const TestRuntime runtime;
    testApplication();
    Deck former = titleAndText(40, 16), now = titleAndText(40, 16);
    for (Deck* one : {&former, &now})
        one->shape(2, 1).textFrame().textRange().setText("Harvest of apples and pears");
    now.shape(2, 1).placeholderSource()->setFrame({56, 30, 848, 72});
    const QRectF words = shapeWordBounds(now.shape(2, 1));
    // The line begins 20 points before the end of the longer title, so it lies above that one's
    // last letters and beyond the short title of slide 1. Giving way on one slide would part the
    // two.
    now.on(2).layout()->shapes().addShape("rect", float(words.right() - 20), float(words.top() - 6), 300, 3);
    ASSERT_EQ(now.tool().change([&] {
        return alignTitlesAgain({{&former.on(1), &now.on(1)}, {&former.on(2), &now.on(2)}}), S_OK;
    }),
              S_OK);
    EXPECT_NEAR(now.shape(2, 1).top(), 16, 0.1);
}

TEST(TitlesOfDeck, stayInLineWithASubtitleThatOnlyMovedOffAMark)
{
    const TestRuntime runtime;
    testApplication();
    // The title goes from 14 to 50 each time. The subtitle has stayed, moved 12 points or slipped
    // by a hundredth, and must end at 50, 50 and 55, as far from the title's edge as it was.
    for (const auto& [beside, moved] : {std::pair(0.0F, 0.0F), {0.0F, 12.0F}, {5.0F, -0.01F}}) {
        Deck former = deck().slide(LayoutTitleOnly), now = deck().slide(LayoutTitleOnly);
        for (Deck* one : {&former, &now}) {
            one->shape(1, 1).textFrame().textRange().setText("Harvest");
            one->shape(1, 1).textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
            one->shape(1, 1).setFrame({one == &now ? 50.0 : 14.0, 10, 700, 46});
            one->textBox("of apples").at(14 + beside + (one == &now ? moved : 0), 54, 700, 30);
        }
        ASSERT_EQ(now.tool().change([&] { return alignTitlesAgain({{&former.on(1), &now.on(1)}}), S_OK; }), S_OK);
        EXPECT_NEAR(now.shape(1, 2).left(), now.shape(1, 1).left() + beside, 0.1) << moved;
    }
}

TEST(TitlesOfDeck, leaveALargeFigureAboveItsLabel)
{
    const TestRuntime runtime;
    testApplication();
    Deck former = deck().slide(LayoutTitleOnly), now = deck().slide(LayoutTitleOnly);
    for (Deck* one : {&former, &now}) {
        one->shape(1, 1).textFrame().textRange().setText("Harvest");
        one->shape(1, 1).textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
        one->shape(1, 1).setFrame({one == &now ? 50.0 : 14.0, 10, 700, 46});
        // The figure is 5 points off the title's edge, like the last subtitle above, but shares
        // its left edge with the label 30 points below it. Moved alone it would part from that, so
        // it stays at exactly 19.
        one->textBox("15 t").at(19, 54, 300, 30).textBox("of apples").at(19, 84, 300, 30);
    }
    ASSERT_EQ(now.tool().change([&] { return alignTitlesAgain({{&former.on(1), &now.on(1)}}), S_OK; }), S_OK);
    EXPECT_EQ(now.shape(1, 2).left(), 19);
}

TEST(TitlesOfDeck, leaveAFrameOfWordsBelowItsHead)
{
    const TestRuntime runtime;
    testApplication();
    Deck former = deck().slide(LayoutTitleOnly), now = deck().slide(LayoutTitleOnly);
    for (Deck* one : {&former, &now}) {
        one->shape(1, 1).textFrame().textRange().setText("Harvest");
        one->shape(1, 1).textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
        one->shape(1, 1).setFrame({one == &now ? 50.0 : 14.0, 10, 700, 46});
        // Three paragraphs in a visible outline are a block of their own, which stays though the
        // title above it has moved 36 points.
        one->textBox("Apples\rPears\rPlums").at(19, 60, 300, 120);
        one->lastShape().lineFormat().setVisible(true);
    }
    ASSERT_EQ(now.tool().change([&] { return alignTitlesAgain({{&former.on(1), &now.on(1)}}), S_OK; }), S_OK);
    EXPECT_EQ(now.shape(1, 2).left(), 19);
}

TEST(TitlesOfDeck, stayInLineWithAListThatHadABlankForItsBullet)
{
    const TestRuntime runtime;
    testApplication();
    Deck former = titleAndText(86, 30), now = titleAndText(64, 30);
    former.shape(1, 1).setLeft(93);
    for (const Deck* one : {&former, &now})
        one->shape(1, 2).setTop(90);
    text::PropertySet blank(text::PropertySet::Kind::Paragraph);
    blank.setBulletKind(BulletCharacter);
    blank.set(text::BulletCharacterProperty, ' ');
    // The hanging indent puts the blank bullet at the frame's edge and the words 140 twips, or 7
    // points, further in. They began at 86 + 7 = 93, right below the former title, though the two
    // frames were not in line.
    blank.set(text::LeftIndent, 140);
    blank.set(text::FirstLineIndent, -140);
    text::TextBody& list = *former.shape(1, 2).drawing().textBody();
    list.apply(blank, 0, list.length());
    list.layoutNow();
    ASSERT_EQ(now.tool().change([&] { return alignTitlesAgain({{&former.on(1), &now.on(1)}}), S_OK; }), S_OK);
    EXPECT_NEAR(now.shape(1, 2).left(), now.shape(1, 1).left(), 0.1);
}

TEST(TitlesOfDeck, stayLevelWithWhatStandsBesideOrBehindThem)
{
    const TestRuntime runtime;
    testApplication();
    // The mark begins at 20: with a width of 20 it ends before the title at 60, with 900 it runs
    // behind it. Only a mark level with the former words brings the title back from 36 to 30; one
    // 30 points lower doesn't.
    for (const auto& [isLevel, width] : {std::pair(true, 20), {true, 900}, {false, 20}}) {
        Deck former = titleAndText(60, 30), now = titleAndText(60, 36);
        const double middle = shapeWordBounds(former.shape(2, 1)).center().y() + (isLevel ? 0 : 30);
        for (Deck* one : {&former, &now})
            one->shape().at(20, float(middle - 10), float(width), 20).fill(accent(1));
        ASSERT_EQ(now.tool().change([&] { return alignTitlesAgain({{&former.on(2), &now.on(2)}}), S_OK; }), S_OK);
        EXPECT_NEAR(now.shape(2, 1).top(), isLevel ? 30 : 36, 0.1);
    }
}
