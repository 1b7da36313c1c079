/*
 * Checks how titles return to what they were on the former slides: keepAirBesideTitle on a single
 * cover, alignTitlesAgain over pairs of slides, and breakTitleBetweenPhrases for the place of a
 * line break. Most cases build the same slide in a former and a present deck, change the present
 * one as a look would, and expect the title's size, place or lines afterwards. Calls are made
 * inside change, since they edit the slide.
 */
#include "zenpando/beautify/apply/memory/covers/regained_title.h"
#include "zenpando/beautify/apply/memory/covers/title_breaks.h"
#include "zenpando/beautify/apply/memory/titles_of_deck.h"

#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;

TEST(RegainedTitle, keepsItsTwoLinesAndTheAirBesideAPhoto)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly).picture(plainImage(Qt::darkGreen, 300, 225)).at(560, 150, 300, 225);
    TextRange title = made.shape(1, 1).textFrame().textRange();
    title.setText("Mended, not thrown away");
    made.shape(1, 1).setFrame({60, 150, 300, 200});
    ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
    Shape& now = made.shape(2, 1);
    now.setFrame({60, 150, 800, 200});
    // 5 points are less than the 24 that are wanted, so the frame has to end 19 points before the
    // present end of the words. They no longer fit on one line and break as on the first slide.
    made.shape(2, 2).setLeft(float(shapeWordBounds(now).right() + 5));
    ASSERT_EQ(title.lineCount(), 2);
    ASSERT_EQ(now.textFrame().textRange().lineCount(), 1);

    ASSERT_EQ(made.tool().change([&] { return keepAirBesideTitle(made.on(1), made.on(2)), S_OK; }), S_OK);

    EXPECT_EQ(now.textFrame().textRange().lineCount(), 2);
}

TEST(RegainedTitle, isAsLargeAsOnOtherSlidesWhereTheseHaveKeptTheirSize)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool haveOthersKeptIt : {true, false}) {
        Deck former = deck(), now = deck();
        std::vector<SlideBeforeAndNow> slides;
        for (const int slide : {1, 2, 3}) {
            for (Deck* one : {&former, &now}) {
                one->slide(LayoutTitleOnly).shape(slide, 1).textFrame().textRange().setText("Harvest");
                one->shape(slide, 1).textFrame().textRange().font().setSize(34);
            }
            // In the first round just the third title has grown to 40, and it goes back to the 34
            // that the others kept. In the second round all three have grown, and the size stays.
            if (slide == 3 || !haveOthersKeptIt)
                now.shape(slide, 1).textFrame().textRange().font().setSize(40);
            slides.push_back({&former.on(slide), &now.on(slide)});
        }
        ASSERT_EQ(now.tool().change([&] { return alignTitlesAgain(slides), S_OK; }), S_OK);
        EXPECT_NEAR(now.shape(3, 1).textFrame().textRange().font().size(), haveOthersKeptIt ? 34 : 40, 0.1);
    }
}

TEST(RegainedTitle, standsAsHighAsMostOfTheOthersThatStoodThereWithIt)
{
    const TestRuntime runtime;
    testApplication();
    Deck former = deck(), now = deck();
    std::vector<SlideBeforeAndNow> slides;
    for (const int slide : {1, 2, 3}) {
        for (Deck* one : {&former, &now}) {
            // The manual break gives the third title an empty second line. The anchor at the top
            // keeps the first lines comparable all the same.
            one->slide(LayoutTitleOnly).shape(slide, 1).textFrame().textRange().setText(slide == 3 ? "Wool\v" : "Silk");
            one->shape(slide, 1).textFrame().setAnchor(AnchorTop);
            // All stood at 40 before. Two are at 30 now and the third at 60, so it is expected at
            // 30: where most of the others stand now counts more than where it stood itself.
            one->shape(slide, 1).setFrame({60, one == &former ? 40.f : slide == 3 ? 60.f : 30.f, 700, 130});
        }
        slides.push_back({&former.on(slide), &now.on(slide)});
    }
    ASSERT_EQ(now.tool().change([&] { return alignTitlesAgain(slides), S_OK; }), S_OK);
    EXPECT_NEAR(now.shape(3, 1).top(), 30, 1);
}

TEST(RegainedTitle, goesOutToWiderMarginsOnlyWithMostOfTheOthers)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF before(200, 40, 700, 60), wider(50, 40, 850, 60);
    // One title of three that has gone out comes back, two of three stay out. One alone also stays
    // out if a picture in line with it has moved the same way.
    struct Case {
        int out;
        bool hasPictureInLine; // which has gone with it
        QRectF first;
    };
    for (const auto& [out, hasPictureInLine, first] :
         {Case{1, false, before}, Case{2, false, wider}, Case{1, true, wider}}) {
        Deck former = deck(), now = deck();
        std::vector<SlideBeforeAndNow> slides;
        for (const int slide : {1, 2, 3}) {
            for (Deck* one : {&former, &now}) {
                Shape& title = one->slide(LayoutTitleOnly).shape(slide, 1);
                title.textFrame().textRange().setText("Harvest");
                title.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
                title.setFrame(one == &now && slide <= out ? wider : before);
                // The picture takes its left edge from the title of its own slide, so on the
                // present first slide it stands at 50 and on the former one at 200.
                if (hasPictureInLine)
                    one->picture(plainImage(Qt::darkGreen)).at(float(title.left()), 200, 300, 200);
            }
            slides.push_back({&former.on(slide), &now.on(slide)});
        }
        ASSERT_EQ(now.tool().change([&] { return alignTitlesAgain(slides), S_OK; }), S_OK);
        EXPECT_EQ(now.shape(1, 1).frame(), first);
    }
}

TEST(RegainedTitle, goesBackToItsPlaceAboveAnEmptyOneForTexts)
{
    const TestRuntime runtime;
    testApplication();
    Deck former = deck(), now = deck();
    for (const int slide : {1, 2})
        for (Deck* one : {&former, &now}) {
            const float top = one == &now && slide == 2 ? 40 : 80;
            one->slide(LayoutObject).shape(slide, 1).textFrame().textRange().setText("Harvest");
            one->shape(slide, 1).setFrame({60, top, 700, 60});
            // This placeholder gets no text. It begins 10 points below the title, so the title's
            // way back from 40 to 80 ends at 140, across the placeholder's top at 110. Being
            // empty, it mustn't hold the title back.
            one->shape(slide, 2).setFrame({60, top + 70, 700, 200});
        }
    ASSERT_EQ(now.tool().change([&] {
        return alignTitlesAgain({{&former.on(1), &now.on(1)}, {&former.on(2), &now.on(2)}}), S_OK;
    }),
              S_OK);
    EXPECT_NEAR(now.shape(2, 1).top(), 80, 0.1);
}

TEST(RegainedTitle, aLookThatBeginsFurtherInDoesNotPushItUpToAPhoto)
{
    const TestRuntime runtime;
    testApplication();
    const auto cover = [](float left) {
        Deck made = deck().slide(LayoutTitleOnly);
        Shape& title = made.shape(1, 1);
        title.textFrame().textRange().setText("Harvest");
        title.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
        title.setFrame({left, 200, 400, 80});
        made.textBox("Ann Lee").at(left, 300, 400, 40);
        return made;
    };
    Deck former = cover(60), now = cover(120);
    // The photo begins 10 points after the present words, less than the 24 wanted. The title has
    // one line on both slides, so it can't be narrowed into more and has to move back to 60. The
    // name below begins in line with it and has to follow.
    const double edge = shapeWordBounds(now.shape(1, 1)).right() + 10;
    for (Deck* one : {&former, &now})
        one->picture(plainImage(Qt::darkGreen)).at(float(edge), 0, 960 - float(edge), 540);
    ASSERT_EQ(now.tool().change([&] { return keepAirBesideTitle(former.on(1), now.on(1)), S_OK; }), S_OK);
    for (const int text : {1, 2})
        EXPECT_NEAR(now.shape(1, text).left(), 60, 0.1);
}

TEST(RegainedTitle, takesItsSubtitleAlongWhereItHasGoneOutALittle)
{
    const TestRuntime runtime;
    testApplication();
    Deck former = deck(), now = deck();
    for (Deck* one : {&former, &now}) {
        one->slide(LayoutTitleOnly).shape(1, 1).textFrame().textRange().setText("Harvest");
        one->shape(1, 1).textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
        // The title has gone 10 points to the left, from 66 to 56. The subtitle right below it
        // takes the same way, from 70 to 60, while the line far down at 300 keeps its 70.
        one->shape(1, 1).setFrame({one == &now ? 56. : 66., 30, 800, 60});
        one->textBox("Apples and pears").at(70, 90, 700, 40).textBox("Saturday").at(70, 300, 700, 40);
    }
    ASSERT_EQ(now.tool().change([&] { return alignTitlesAgain({{&former.on(1), &now.on(1)}}), S_OK; }), S_OK);
    EXPECT_NEAR(now.shape(1, 2).left(), 60, 0.1);
    EXPECT_NEAR(now.shape(1, 3).left(), 70, 0.1);
}

TEST(RegainedTitle, isBrokenBetweenItsPhrases)
{
    const TestRuntime runtime;
    testApplication();
    const struct {
        const char16_t* words;
        // Characters on the first line after the call. The comma is the seventh character of the
        // first text, so the break moves back to stand behind it. The second text has no
        // punctuation, and its break stays after eight.
        int firstLine;
    } cases[] = {{u"拿不准的时候，先打电话", 7}, {u"拿不准的时候先打电话吧", 8}};
    for (const auto& [words, firstLine] : cases) {
        Deck made = deck().slide(LayoutTitleOnly);
        Shape& title = made.shape(1, 1);
        TextRange text = title.textFrame().textRange();
        text.setText(QString::fromUtf16(words));
        text.font().setSize(40);
        // These characters are as wide as their size, so 8.5 times 40 between the margins holds
        // eight of them, and the ninth begins the second line. The assertion below makes sure of
        // this starting point.
        title.setFrame({60, 150, 8.5 * 40 + title.textFrame().marginLeft() + title.textFrame().marginRight(), 200});
        ASSERT_EQ(text.line(2).start() - 1, 8);
        ASSERT_EQ(made.tool().change([&] { return breakTitleBetweenPhrases(made.on(1)), S_OK; }), S_OK);
        EXPECT_EQ(text.line(2).start() - 1, firstLine);
    }
}
