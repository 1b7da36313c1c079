/*
 * Pairs of small decks stand for a slide as it was and as a new look has left it, and each test
 * checks what comes back: distances between lines, places, letter sizes, line breaks or the left
 * edges of titles. A test builds both decks, spoils one, runs the function in question and
 * measures. Distances are mostly taken between the bounds of the words, since a frame may be
 * higher than its text. What works on one slide runs within a change of the deck's tool, while
 * alignTitlesAgain takes pairs of former and present slides and is called outside of one.
 */
#include "zenpando/beautify/apply/memory/covers/regained_gaps.h"

#include "zenpando/beautify/apply/memory/covers/regained_cover.h"
#include "zenpando/beautify/apply/memory/covers/regained_title.h"
#include "zenpando/beautify/apply/memory/titles_of_deck.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slidereference.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// The title is shape 1 and spans 100 to 180 from the top; the text boxes follow as shapes 2, 3 and
// so on in the order of the names, each 40 high. The list of tops needs at least one entry for
// each name, since the iterator moves on without a check.
Deck cover(const QStringList& names, std::initializer_list<double> tops)
{
    Deck made = deck().slide(LayoutTitleOnly);
    made.shape(1, 1).textFrame().textRange().setText("Harvest");
    made.shape(1, 1).setFrame({100, 100, 760, 80});
    auto top = tops.begin();
    for (const QString& one : names)
        made.textBox(one).at(100, *top++, 760, 40);
    return made;
}

} // namespace

// What was one text of two lines is now in two texts, which begin either too close or too far
// apart for the gap of one line, so the lower one has to be able to move both ways. The second
// half turns to a text that is still whole but has lost its empty line.
TEST(CoverLines, standAsFarApartAsTheyDid)
{
    struct Case {
        QString former;
        double gap; // in lines
    };
    for (const Case& one : {Case{"Ann Lee\rThe orchard", 0}, Case{"Ann Lee\r\rThe orchard", 1}}) {
        Deck former = cover({one.former}, {200});
        for (const double top : {240.0, 320.0}) {
            Deck now = cover({"Ann Lee", "The orchard"}, {200, top});
            ASSERT_EQ(now.tool().change([&] { return regainGaps(former.on(1), now.on(1)), S_OK; }), S_OK);
            const QRectF above = shapeWordBounds(now.shape(1, 2)), below = shapeWordBounds(now.shape(1, 3));
            // The upper text has a single line, so its height is the unit: without an empty line
            // between them the words nearly touch, with one they stand a line's height apart. The
            // result must not depend on whether the lower text began at 240 or 320.
            EXPECT_NEAR(below.top() - above.bottom(), one.gap * above.height(), 2) << top;
        }
        Deck joined = cover({"Ann Lee\rThe orchard"}, {200});
        const double before = shapeWordBounds(joined.shape(1, 2)).height();
        ASSERT_EQ(joined.tool().change([&] { return regainGaps(former.on(1), joined.on(1)), S_OK; }), S_OK);
        // Two lines make up the height before. An empty line that is missing counts for half of
        // that, so the text grows to 1.5 times its height; with a gap of 0 it keeps its height.
        EXPECT_NEAR(shapeWordBounds(joined.shape(1, 2)).height(), before * (1 + one.gap / 2), 3);
    }
}

// The title has a place of 110 but only one line in size 40. Anchored at the top, it leaves the
// empty part below its words, and the text at 330 comes up past 300. Anchored at the bottom, its
// words already stand next to that text, so nothing has to move.
TEST(CoverLines, comeUpToATitleThatLeavesHalfOfItsPlaceEmpty)
{
    for (const int anchor : {AnchorTop, AnchorBottom}) {
        Deck made = deck().slide(LayoutTitle);
        Shape &title = made.shape(1, 1), &below = made.shape(1, 2);
        title.textFrame().textRange().setText("Harvest");
        title.textFrame().textRange().font().setSize(40);
        title.textFrame().setAnchor(anchor);
        title.setFrame({100, 200, 760, 110});
        below.textFrame().textRange().setText("Ann Lee");
        below.setFrame({100, 330, 760, 60});
        ASSERT_EQ(made.tool().change([&] { return closeGapOfShortTitle(made.on(1)), S_OK; }), S_OK);
        EXPECT_EQ(below.top() < 300, anchor == AnchorTop);
        // Holds for both anchors: closing the gap must leave more than 10 between the words of the
        // title and the frame below.
        EXPECT_GT(below.top(), shapeWordBounds(title).bottom() + 10);
    }
}

// The line now stands at 300, well below the title that ends at 180. It comes up only if it
// formerly stood close, at 170, and if nothing lies between: of the four cases this is one.
TEST(CoverLines, belowTheTitleComeBackToItWhereTheyStoodClose)
{
    for (const double formerTop : {170.0, 300.0}) {
        const Deck former = cover({"Ann Lee"}, {formerTop});
        for (const bool hasRule : {false, true}) {
            Deck now = cover({"Ann Lee"}, {300});
            // The rule lies at 240, between the foot of the title and the line at 300. A line that
            // came up would jump over it, so it stays.
            if (hasRule)
                now.shape("Rule").at(100, 240, 760, 4);
            ASSERT_EQ(now.tool().change([&] { return regainGaps(former.on(1), now.on(1)), S_OK; }), S_OK);
            EXPECT_EQ(now.shape(1, 2).top() < 240, formerTop < 200 && !hasRule) << formerTop;
        }
    }
    Deck chapter = deck().slide(LayoutTitle); // which has a place for them
    chapter.shape(1, 1).textFrame().textRange().setText("Harvest");
    chapter.shape(1, 1).setFrame({100, 100, 760, 80});
    chapter.shape(1, 2).textFrame().textRange().setText("Ann Lee");
    chapter.shape(1, 2).textFrame().textRange().font().setSize(12);
    chapter.shape(1, 2).setFrame({100, 225, 760, 40});
    chapter.tool().change([&] { return regainGaps(cover({"Ann Lee"}, {170}).on(1), chapter.on(1)), S_OK; });
    // This line fills a place of its layout, and there the distance of the design counts: it keeps
    // its 225 exactly, though the former line began at 170.
    EXPECT_EQ(chapter.shape(1, 2).top(), 225);
}

// The number fills much more of its place than the short title above does, yet the line below
// still has to come up. The limit of 270 lies inside the place of the number, which ends at 280,
// so the distance must be reckoned from the words and not from the frame.
TEST(CoverLines, comeUpToALargeNumberByALineOfTheirOwn)
{
    Deck made = deck().slide(LayoutTitle);
    Shape &number = made.shape(1, 1), &below = made.shape(1, 2);
    number.textFrame().textRange().setText("6 of 20");
    number.textFrame().textRange().font().setSize(110);
    number.textFrame().setAnchor(AnchorTop);
    number.setFrame({100, 100, 760, 180});
    below.textFrame().textRange().setText("cats are never registered");
    below.textFrame().textRange().font().setSize(20);
    below.setFrame({100, 290, 760, 60});
    ASSERT_EQ(made.tool().change([&] { return closeGapOfShortTitle(made.on(1)), S_OK; }), S_OK);
    EXPECT_LT(below.top(), 270);
}

// Three lines with air between them have been split into a text of one line and a text of two. The
// air must return both between the two texts and between the paragraphs of the lower one, and look
// the same in both places.
TEST(CoverLines, haveTheSameAirBetweenThemAgain)
{
    Deck former = cover({"Ann Lee\rThe orchard\r14 November"}, {200});
    for (const int line : {2, 3}) {
        ParagraphFormat format = former.shape(1, 2).textFrame().textRange().paragraph(line).paragraphFormat();
        // With this rule the space counts in lines, so 0.4 is two fifths of a line and not a
        // fraction of a point.
        format.setRuleBefore(true);
        format.setSpaceBefore(0.4f);
    }
    Deck now = cover({"Ann Lee", "The orchard\r14 November"}, {200, 280});
    ASSERT_EQ(now.tool().change([&] { return regainGaps(former.on(1), now.on(1)), S_OK; }), S_OK);
    const TextRange lower = now.shape(1, 3).textFrame().textRange();
    const double first = shapeWordBounds(now.shape(1, 3)).top() - shapeWordBounds(now.shape(1, 2)).bottom();
    const double second =
        lower.paragraph(2).boundTop() - lower.paragraph(1).boundTop() - lower.paragraph(1).boundHeight();
    // Two gaps of nothing would also be equal, so the first must be shown to be there before the
    // two are compared.
    EXPECT_GT(first, 5);
    EXPECT_NEAR(first, second, 1.5);
}

// The former text has 0.6 of a line before its second and third paragraphs, the present one has
// none. The title can't go up and a filled shape stands close below, so only part of the air fits,
// and it must be shared out evenly instead of being spent on the first gap.
TEST(CoverLines, standEvenlyWhereThereIsNoRoomForAllTheirAir)
{
    const QString lines = QStringLiteral("Ann Lee\rThe orchard\r14 November");
    Deck former = cover({lines}, {200}), now = cover({lines}, {200});
    for (const int line : {2, 3}) {
        ParagraphFormat format = former.shape(1, 2).textFrame().textRange().paragraph(line).paragraphFormat();
        format.setRuleBefore(true);
        format.setSpaceBefore(0.6f);
    }
    Shape& title = now.shape(1, 1); // as high as it can stand
    // Moves the frame so that the words, not the frame, begin at 22. If the words stood 20 below
    // the top of the frame, the frame would go to 2.
    title.setTop(title.top() - float(shapeWordBounds(title).top()) + 22);
    const QRectF before = shapeWordBounds(now.shape(1, 2));
    now.shape().at(100, float(before.bottom()) + 24, 760, 60).fill(accent(1));
    ASSERT_EQ(now.tool().change([&] { return regainGaps(former.on(1), now.on(1)), S_OK; }), S_OK);
    const TextRange text = now.shape(1, 2).textFrame().textRange();
    // From foot to foot is one line and the air before it, so equal steps mean equal air.
    const auto foot = [&](int line) { return text.paragraph(line).boundTop() + text.paragraph(line).boundHeight(); };
    EXPECT_GT(shapeWordBounds(now.shape(1, 2)).height(), before.height() + 5);
    EXPECT_NEAR(foot(2) - foot(1), foot(3) - foot(2), 1);
}

// The empty line is still in the text, and the former third paragraph has half a line of space
// before it as well. Only that space may be added: counting the empty line as missing too would
// make the text higher than it was.
TEST(CoverLines, standNoFurtherApartForAnEmptyOneThatIsStillThere)
{
    Deck former = cover({"Ann Lee\r\rThe orchard"}, {200}), now = cover({"Ann Lee\r\rThe orchard"}, {200});
    ParagraphFormat format = former.shape(1, 2).textFrame().textRange().paragraph(3).paragraphFormat();
    format.setRuleBefore(true);
    format.setSpaceBefore(0.5f);
    ASSERT_EQ(now.tool().change([&] { return regainGaps(former.on(1), now.on(1)), S_OK; }), S_OK);
    EXPECT_NEAR(shapeWordBounds(now.shape(1, 2)).height(), shapeWordBounds(former.shape(1, 2)).height(), 2);
}

// The former title has an empty line before its last one, which the present title lacks. Three
// lines that become four grow by about a third, hence the factor of 1.2 with some tolerance.
TEST(CoverLines, growDownWhereTheTitleStandsCloseToTheTop)
{
    const QString lines = QStringLiteral("Harvest\rThe orchard\r%1harvest.example");
    Deck former = cover({"Ann Lee"}, {400}), now = cover({"Ann Lee"}, {200});
    former.shape(1, 1).textFrame().textRange().setText(lines.arg("\r"));
    Shape& title = now.shape(1, 1);
    title.textFrame().textRange().setText(lines.arg(""));
    title.textFrame().setAnchor(AnchorBottom);
    // The frame is just as high as the words and begins 30 below the edge of the page. Text
    // anchored at the bottom grows upwards, so without moving down it would run off the page.
    title.setFrame({100, 30, 760, shapeWordBounds(title).height()});
    const QRectF before = shapeWordBounds(title);
    ASSERT_EQ(now.tool().change([&] { return regainGaps(former.on(1), now.on(1)), S_OK; }), S_OK);
    EXPECT_GT(shapeWordBounds(title).height(), 1.2 * before.height());
    EXPECT_GT(shapeWordBounds(now.shape(1, 2)).top(), shapeWordBounds(title).bottom());
}

// The slide serves as its own former state, so its distances are already right. The band spans the
// whole width at the foot and must not be taken for one of the lines that move with the title.
TEST(CoverLines, goUpWithoutTheBandAtTheFootOfThePage)
{
    Deck now = cover({"Ann Lee"}, {330});
    now.shape(1, 1).setFrame({100, 240, 760, 80});
    const Shape& band = now.shape().at(0, 500, 960, 40).fill(accent(1)).text("harvest.example").lastShape();
    ASSERT_EQ(now.tool().change([&] { return regainGaps(now.on(1), now.on(1)), S_OK; }), S_OK);
    EXPECT_EQ(band.top(), 500);
}

// Formerly the line began 50 above the title, at 50 and 100. With the title now at 200 it belongs
// at 150: from 50 it comes down by 100, from 170 it goes up by 20. The title itself stays, with
// the line at 485 low on the page below it.
TEST(CoverLines, aboveATitleComeDownToItOrMakeRoomWhereNothingCanGoDown)
{
    for (const double top : {50.0, 170.0}) {
        Deck former = cover({"Ann Lee", "Room 4"}, {50, 485}), now = cover({"Ann Lee", "Room 4"}, {top, 485});
        now.shape(1, 1).setTop(200);
        ASSERT_EQ(now.tool().change([&] { return regainGaps(former.on(1), now.on(1)), S_OK; }), S_OK);
        EXPECT_EQ(now.shape(1, 1).top(), 200);
        EXPECT_NEAR(now.shape(1, 2).top(), 150, 1) << top;
    }
}

TEST(CoverLines, thatStoodBesideATitleDontTouchItFromAbove)
{
    Deck former = cover({"Ann Lee"}, {85}), now = cover({"Ann Lee"}, {85});
    const auto gapIn = [](const Deck& made) {
        return shapeWordBounds(made.shape(1, 1)).top() - shapeWordBounds(made.shape(1, 2)).bottom();
    };
    // Moving the line down by its gap and 2 more lets the foot of its words reach 2 below the top
    // of the title's words, so the gap becomes -2 in both decks. Such an overlap is not a distance
    // to restore: afterwards more than 8 must lie between them.
    for (const Deck* made : {&former, &now})
        made->shape(1, 2).setTop(made->shape(1, 2).top() + float(gapIn(*made)) + 2);
    ASSERT_EQ(now.tool().change([&] { return regainGaps(former.on(1), now.on(1)), S_OK; }), S_OK);
    EXPECT_GT(gapIn(now), 8);
}

TEST(CoverLines, leaveTheLogoAboveThemWhereThereIsRoom)
{
    Deck former = cover({"Ann Lee"}, {340}), now = cover({"Ann Lee"}, {150});
    former.shape(1, 1).setTop(240);
    now.shape(1, 1).setTop(70);
    const double words = shapeWordBounds(now.shape(1, 1)).top();
    // The height is chosen so that the picture, which begins at 10, ends 5 above the words of the
    // title.
    now.picture(plainImage(Qt::darkGreen)).at(20, 10, 150, float(words - 15));
    ASSERT_EQ(now.tool().change([&] { return regainGaps(former.on(1), now.on(1)), S_OK; }), S_OK);
    EXPECT_GT(shapeWordBounds(now.shape(1, 1)).top(), words + 50);
    // The title comes down from the logo and takes its line along: their tops stay 80 apart, as 70
    // and 150 were.
    EXPECT_NEAR(now.shape(1, 2).top() - now.shape(1, 1).top(), 80, 1);
}

// The note stood 250 below the line above it, either under it or further to the right. Joined with
// that line into one text, it is set apart by air within the text; in a text of its own, it is
// moved away. Both ways of putting the words must lead to a clear gap.
TEST(CoverLines, aNoteThatStoodByItselfStaysApartFromTheLinesAboveIt)
{
    for (const float left : {100.0F, 600.0F}) { // below them or further aside
        Deck former = cover({"Ann Lee", "Please sign the list"}, {200, 450});
        former.shape(1, 3).setLeft(left);
        Deck now = cover({"Ann Lee\rPlease sign the list"}, {200});
        const double before = shapeWordBounds(now.shape(1, 2)).height();
        ASSERT_EQ(now.tool().change([&] { return regainGaps(former.on(1), now.on(1)), S_OK; }), S_OK);
        EXPECT_GT(shapeWordBounds(now.shape(1, 2)).height(), 1.5 * before) << left;

        Deck parted = cover({"Ann Lee", "Please sign the list"}, {200, 235});
        ASSERT_EQ(parted.tool().change([&] { return regainGaps(former.on(1), parted.on(1)), S_OK; }), S_OK);
        EXPECT_GT(shapeWordBounds(parted.shape(1, 3)).top(), shapeWordBounds(parted.shape(1, 2)).bottom() + 20);
    }
}

// With one line or with three, the words go back to the top that the layout gives them, not to the
// 200 of the former slide.
TEST(CoverLines, linesBelowTheTitleStandWhereTheirDesignHasTheFirstOne)
{
    for (const QString& lines : {"Next report: 1 July", "Next report: 1 July\rRoom 4\rann@harvest.example"}) {
        Deck made = deck().slide(LayoutTitle);
        Shape &title = made.shape(1, 1), &below = made.shape(1, 2);
        title.textFrame().textRange().setText("Questions?");
        below.textFrame().textRange().setText(lines);
        // Both tops are read before anything moves, as they are the design's own and the measure
        // for the end.
        const float top = below.top(), ofTitle = title.top();
        Deck former = cover({lines}, {200});
        // Puts the words at the foot of the page, 30 above its edge, as a look might have left
        // them.
        below.setTop(made.on(1).size().height() - shapeWordBounds(below).height() - 30);
        ASSERT_EQ(made.tool().change([&] { return regainCover(former.on(1), made.on(1)); }), S_OK);
        EXPECT_NEAR(below.top(), top, 1);
        EXPECT_NEAR(title.top(), ofTitle, 1) << "its line is the design's";
    }
}

TEST(CoverLines, aLineThatLeavesTheFootOfThePageHasItsSizeAgain)
{
    constexpr float small = 12, own = 20;
    Deck made = deck().slide(LayoutTitle);
    made.shape(1, 1).textFrame().textRange().setText("Questions?");
    Shape& line = made.shape(1, 2);
    line.textFrame().textRange().setText("Next report: 1 July");
    line.textFrame().textRange().font().setSize(small);
    Deck former = cover({"Next report: 1 July"}, {200});
    former.shape(1, 2).textFrame().textRange().font().setSize(own);
    line.setFrame({line.left(), line.top() + 80, line.width(), 24});
    const QRectF words = shapeWordBounds(line);
    // The picture lies 2 below the words and is as wide as they are, so letters of 20 instead of
    // 12 have no room here. The size can come back only once the line has left this spot.
    made.picture(plainImage(Qt::darkGreen)).at(words.left(), words.bottom() + 2, words.width(), 30);

    ASSERT_EQ(made.tool().change([&] { return regainCover(former.on(1), made.on(1)); }), S_OK);

    EXPECT_NEAR(line.textFrame().textRange().font().size(), own, 0.5);
}

TEST(CoverLines, aTitleIsOnOneLineAgainWhereThePageHasRoom)
{
    Deck former = cover({}, {}), now = cover({}, {});
    for (const bool hasRoom : {false, true}) {
        for (Deck* one : {&former, &now})
            one->shape(1, 1).textFrame().textRange().setText("Portable fire extinguishers");
        // Too narrow for the title on one line. Set anew in each pass, since the call before may
        // have changed the frame.
        now.shape(1, 1).setFrame({100, 100, 250, 160});
        // The art begins at 400, so the title, which begins at 100, can grow to a width of 300 at
        // most. It is removed before the call where there should be room, otherwise after the
        // check, so that the next pass starts without it.
        Shape& art = *now.on(1).shapes().addShape("rect", 400, 60, 300, 300);
        if (hasRoom)
            art.remove();
        ASSERT_EQ(now.tool().change([&] { return regainTitleLine(former.on(1), now.on(1)), S_OK; }), S_OK);
        EXPECT_EQ(now.shape(1, 1).textFrame().textRange().lineCount() == 1, hasRoom);
        if (!hasRoom)
            art.remove();
    }
}

// Here one line is out of reach, as the art begins 10 to the right of the title's frame. Letters
// may shrink from the 48 of the look to save a line, but not below the 32 they formerly had.
TEST(CoverLines, aTitleBesideArtTakesTwoLinesInLettersThatAreNoSmallerThanTheyWere)
{
    const TestRuntime runtime;
    testApplication();
    constexpr float own = 32, ofLook = 48;
    Deck former = cover({}, {}), now = cover({}, {});
    for (Deck* one : {&former, &now}) {
        TextRange words = one->shape(1, 1).textFrame().textRange();
        words.setText("A new reading room for Millbrook");
        words.font().setSize(one == &now ? ofLook : own);
    }
    now.shape(1, 1).setFrame({100, 100, 330, 200});
    now.on(1).shapes().addShape("rect", 440, 60, 400, 300);
    const TextRange title = now.shape(1, 1).textFrame().textRange();
    // The premise of the test: if the title did not break into three lines here, two lines at the
    // end would prove nothing.
    ASSERT_EQ(title.lineCount(), 3);
    ASSERT_EQ(now.tool().change([&] { return regainTitleLine(former.on(1), now.on(1)), S_OK; }), S_OK);
    EXPECT_EQ(title.lineCount(), 2);
    EXPECT_GE(title.characters(0, 1).font().size(), own);
}

TEST(CoverLines, areReadFromAFormerSlideThatStaysAsItIs)
{
    Deck former = cover({"Ann Lee"}, {200}), now = cover({"Ann Lee"}, {200});
    ASSERT_EQ(former.shape(1, 1).textFrame().setAutoSize(FitShrinkText), S_OK);
    // The letters come from the layout, so at 140 the title no longer fits its frame of 80, and
    // with shrinking switched on, anything that lays it out anew could change its size. Reading
    // the former slide must not leave such a trace.
    for (Shape* title : former.on(1).layout()->shapes().range())
        if (title->isTitle()) // the slide's own had no reason yet to be fitted to its letters
            title->textFrame().textRange().font().setSize(140);
    // Taken after all the preparations, because these change the slide as well.
    const SlideReference usersOwn(&former.on(1));
    ASSERT_EQ(now.tool().change([&] { return regainCover(former.on(1), now.on(1)); }), S_OK);
    EXPECT_TRUE(usersOwn.isUnchanged());
}

// The look has moved the titles from 50 to 62 or 33, so the way back leads left or right. They
// return if the text below begins at 50, where the former title did; with that text at 90 there
// was no common line, and the look's place stays. The second slide follows the first in both
// cases.
TEST(CoverLines, titlesOfADeckBeginInLineAgainWithWhatStandsBelowThem)
{
    for (const float ofLook : {62.f, 33.f})
        for (const bool areInLine : {true, false}) {
            Deck former = deck().slide(LayoutObject).slide(LayoutObject),
                 now = deck().slide(LayoutObject).slide(LayoutObject);
            for (Deck* one : {&former, &now})
                for (const int slide : {1, 2})
                    one->shape(slide, 1).setFrame({one == &now ? ofLook : 50.f, 30, 700, 60});
            for (Deck* one : {&former, &now}) // the second slide has nothing there
                one->shape(1, 2).setFrame({areInLine ? 50.f : 90.f, 120, 400, 200});
            alignTitlesAgain({{&former.on(1), &now.on(1)}, {&former.on(2), &now.on(2)}});
            for (const int slide : {1, 2})
                EXPECT_NEAR(now.shape(slide, 1).left(), areInLine ? 50 : ofLook, 0.1) << slide;
        }
}

TEST(CoverLines, titlesInThePlaceOfTheirDesignBeginWhereEachDid)
{
    for (const float second : {50.f, 80.f}) {
        Deck former = deck().slide(LayoutObject).slide(LayoutObject),
             now = deck().slide(LayoutObject).slide(LayoutObject);
        // The present titles get no frame of their own, so they stand where the layout has them,
        // at 62.
        now.on(1).layout()->shapes().item(1)->setFrame({62, 30, 700, 60});
        for (const int slide : {1, 2}) {
            const float left = slide == 1 ? 50 : second;
            former.shape(slide, 1).setFrame({left, 30, 700, 60});
            for (Deck* one : {&former, &now})
                one->shape(slide, 2).setFrame({left, 120, 400, 200});
        }
        alignTitlesAgain({{&former.on(1), &now.on(1)}, {&former.on(2), &now.on(2)}});
        // Each title returns to its own former edge: with 50 and 80, the second is not drawn to
        // the first.
        EXPECT_NEAR(now.shape(1, 1).left(), 50, 0.1) << second;
        EXPECT_NEAR(now.shape(2, 1).left(), second, 0.1);
    }
}

// The title is only 4.8 away from its line at 43.2. On a page 720 wide that is as much as 6.4 on
// one of 960, so the way that counts as worth correcting must go by the size of the page.
TEST(CoverLines, onASmallPageTitlesBeginInLineAgainAfterAShorterWay)
{
    Deck former = deck().slide(LayoutObject), now = deck().slide(LayoutObject);
    for (Deck* one : {&former, &now}) {
        one->presentation().pageSetup().setSize(720, 405);
        one->shape(1, 1).setFrame({one == &now ? 48.f : 43.2f, 20, 600, 50});
        one->shape(1, 2).setFrame({43.2f, 90, 400, 200});
    }
    alignTitlesAgain({{&former.on(1), &now.on(1)}});
    EXPECT_NEAR(now.shape(1, 1).left(), 43.2, 0.1);
}

// Titles that stood at one place on both slides should still do so. If only the first was moved,
// it goes back to the second, with its text; if both were moved alike, they still agree and stay.
TEST(CoverLines, titlesOfADeckDoNotJumpFromSlideToSlide)
{
    enum Case { OneHasStayed, NoneHasStayed, ArtIsThere };
    for (const Case one : {OneHasStayed, NoneHasStayed, ArtIsThere}) {
        const bool goesBack = one == OneHasStayed;
        Deck former = deck().slide(LayoutObject).slide(LayoutObject),
             now = deck().slide(LayoutObject).slide(LayoutObject);
        // This bar reaches from 105 to 125. A title back at 80 with a height of 60 would end at
        // 140 and run across it, so the first slide keeps its new place.
        if (one == ArtIsThere)
            now.on(1).layout()->shapes().addShape("rect", 0, 105, 960, 20);
        for (Deck* made : {&former, &now})
            for (const int slide : {1, 2}) {
                made->shape(slide, 1).textFrame().textRange().setText("Harvest");
                made->shape(slide, 1).setFrame({90, 80, 700, 60});
                made->shape(slide, 2).textFrame().textRange().setText("Ann Lee");
                made->shape(slide, 2).setFrame({90, 160, 700, 200});
            }
        // The first slide is moved in all three cases, the second only where none has stayed.
        for (const int slide : {1, 2})
            if (one == NoneHasStayed || slide == 1) {
                now.shape(slide, 1).setFrame({60, 40, 700, 60});
                now.shape(slide, 2).setFrame({60, 110, 700, 200});
            }
        alignTitlesAgain({{&former.on(1), &now.on(1)}, {&former.on(2), &now.on(2)}});
        EXPECT_NEAR(now.shape(1, 1).left(), goesBack ? 90 : 60, 0.1) << one;
        EXPECT_NEAR(now.shape(1, 1).top(), goesBack ? 80 : 40, 0.1) << one;
        EXPECT_NEAR(now.shape(1, 2).top(), goesBack ? 160 : 110, 0.1) << one;
    }
}

TEST(CoverLines, aTitleThatBeginsInLineAgainBreaksWhereItDid)
{
    Deck former = deck().slide(LayoutObject), now = deck().slide(LayoutObject);
    for (Deck* one : {&former, &now}) {
        one->shape(1, 1).textFrame().textRange().setText("Portable fire extinguishers");
        one->shape(1, 1).textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
        one->shape(1, 1).setFrame({one == &now ? 62.f : 50.f, 30, 700, 100});
        one->shape(1, 2).textFrame().textRange().setText("One on each floor");
        one->shape(1, 2).setFrame({50, 140, 400, 200});
    }
    Shape &before = former.shape(1, 1), &title = now.shape(1, 1);
    const auto linesOf = [](const Shape& shape) { return shape.textFrame().textRange().lineCount(); };
    ASSERT_EQ(linesOf(title), 1);
    // Stops at the first width that is too narrow, at most 2 short of one line. Moving the left
    // edge from 62 to 50 while the right edge stays would add 12 and bring the title back to one
    // line, which the end of the test rules out.
    while (linesOf(title) == 1)
        title.setWidth(title.width() - 2);
    before.setWidth(title.width());
    ASSERT_EQ(linesOf(before), 2);

    alignTitlesAgain({{&former.on(1), &now.on(1)}});

    EXPECT_NEAR(title.left(), 50, 0.1);
    EXPECT_EQ(linesOf(title), 2);
}

TEST(CoverLines, aTitleStaysInLineWithWordsThatItsDesignHasBrought)
{
    Deck former = cover({}, {}).slide(LayoutObject), now = cover({}, {}).slide(LayoutObject);
    // Only the present slide has these words, and they begin at 72 like its title. Returning to 90
    // would break that line, so the title stays, while on the second slide the text at 90 draws
    // the title back.
    now.on(1).shapes().addTextBox(72, 200, 700, 40)->textFrame().textRange().setText("Ann Lee");
    for (Deck* one : {&former, &now}) {
        const float left = one == &now ? 72 : 90;
        for (const int slide : {1, 2}) {
            one->shape(slide, 1).setLeft(left);
            one->shape(slide, 1).textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
        }
        one->shape(2, 1).textFrame().textRange().setText("Apples");
        one->shape(2, 2).textFrame().textRange().setText("Many are red");
        one->shape(2, 2).setFrame({90, 220, 400, 200});
    }
    alignTitlesAgain({{&former.on(1), &now.on(1)}, {&former.on(2), &now.on(2)}});
    EXPECT_NEAR(now.shape(1, 1).left(), 72, 0.1);
    EXPECT_NEAR(now.shape(2, 1).left(), 90, 0.1);
}

// The parameter is the layout of the first slide; the second slide has LayoutObject in both runs.
class CoverLinesOfDesign : public testing::TestWithParam<LayoutCode>
{
};

INSTANTIATE_TEST_SUITE_P(, CoverLinesOfDesign, testing::Values(LayoutTitle, LayoutObject));

TEST_P(CoverLinesOfDesign, aTitleStaysInLineWithItsWords)
{
    Deck former = deck().slide(GetParam()).slide(LayoutObject), now = deck().slide(GetParam()).slide(LayoutObject);
    for (Deck* one : {&former, &now})
        for (const int slide : {1, 2}) {
            const float left = one == &now ? 62 : 50;
            one->shape(slide, 1).textFrame().textRange().setText("Harvest");
            one->shape(slide, 1).textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
            one->shape(slide, 1).setFrame({left, 30, 700, 60});
            one->shape(slide, 2).textFrame().textRange().setText("Ann Lee");
            // On the first slide the look has moved title and words together; on the second the
            // words stayed at 50 and the title alone left them.
            one->shape(slide, 2).setFrame({slide == 1 ? left : 50, 120, 400, 200});
        }
    alignTitlesAgain({{&former.on(1), &now.on(1)}, {&former.on(2), &now.on(2)}});
    const double first = GetParam() == LayoutTitle ? 62 : 50; // covers stand apart
    // Title and words are both checked, because on a slide that goes back to 50 the words have to
    // come along.
    for (const int text : {1, 2})
        EXPECT_NEAR(now.shape(1, text).left(), first, 0.1);
    EXPECT_NEAR(now.shape(2, 1).left(), 50, 0.1);
}
