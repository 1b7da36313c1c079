/*
 * Records a slide in EdgeBands, adds a band as a new look would, and checks where keepOff leaves
 * the words. The order matters: what belongs to the user has to be there before the object is
 * made, since a shape that comes later counts as part of the look. One test is about regainSteps
 * instead, which brings back the relation between two sizes of letters.
 */
#include "zenpando/beautify/apply/memory/grounds/edge_bands.h"
#include "zenpando/beautify/apply/memory/words/regained_sizes.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

using BEAUTIFYDOCUMENT::shapeWordBounds;

TEST(EdgeBands, wordsMoveOffANewOneTogether)
{
    Deck made = deck().slide(LayoutBlank);
    Shape& heading = made.textBox("Challenges").at(12, 60, 400, 40).lastShape();
    Shape& text = made.textBox("Little memory").at(16, 160, 400, 40).lastShape();
    Shape& aside = made.textBox("Far away").at(500, 160, 200, 40).lastShape();
    const double left = heading.left();
    const EdgeBands before(made.on(1));
    // Without a band the gaps are far greater than needed, so nothing moves.
    before.keepOff(made.on(1));
    EXPECT_EQ(heading.left(), left) << "there is none";

    // 14 wide and as high as the page, it is a left band. The heading and the text begin within 12
    // points of each other, so both move by the same way and keep their 4 points; the one at 500
    // is out of reach.
    made.shape().at(0, 0, 14, 540).fill(drawing::Color::fromRgb(0xFFC6521A));
    before.keepOff(made.on(1));
    EXPECT_GT(heading.left(), left + 3);
    EXPECT_NEAR(text.left() - heading.left(), 4, 0.1);
    EXPECT_EQ(aside.left(), 500);
}

TEST(RegainedSizes, theSmallerLineOfAHeadingIsSmallerAgain)
{
    const QString name("Promenade"), rest("- for pages on the web -");
    // The former text has either two paragraphs or one with two line breaks. Both must lead to the
    // same sizes in the new one.
    for (const QString former : {"\r", "\v\v"}) { // a look makes a paragraph of each
        const Deck before = deck().slide(LayoutBlank).textBox(name + former + rest).at(20, 20, 800, 200);
        const Deck now = deck().slide(LayoutBlank).textBox(name + '\r' + rest).at(20, 20, 800, 200);
        const auto textOf = [](const Deck& made) {
            return made.on(1).shapes().range().item(1)->textFrame().textRange();
        };
        textOf(before).font().setSize(24);
        // The name has twice the size of the rest. From an even 36 in the new look this must give
        // 36 and 18.
        textOf(before).characters(0, int(name.size())).font().setSize(48);
        textOf(now).font().setSize(36);
        regainSteps(before.on(1), now.on(1));
        EXPECT_EQ(textOf(now).paragraph(1).font().size(), 36);
        EXPECT_EQ(textOf(now).paragraph(2).font().size(), 18);
    }
}

TEST(EdgeBands, footersMoveOffANewOneAtTheFoot)
{
    Deck made = deck().slide(LayoutBlank).textBox("Sales, March").at(40, 505, 300, 20);
    Shape& footer = made.lastShape();
    footer.textFrame().textRange().font().setSize(11);
    const EdgeBands before(made.on(1));
    // The new strip begins 2 points below the letters. At a size of 11 they need 8, so they lack
    // 6; the test asks for at least 5.
    const double gap = 2, foot = shapeWordBounds(footer).bottom();
    made.on(1).layout()->shapes().addShape("rect", 0, float(foot + gap), 960, float(540 - foot - gap));
    // 60 high and as wide as the page, it covers the strip of the layout. It begins at 480, above
    // the 507.6 where bottom bands start, so it is no band itself.
    Shape& wave = made.shape().at(0, 480, 960, 60).lastShape();
    before.keepOff(made.on(1));
    EXPECT_EQ(shapeWordBounds(footer).bottom(), foot) << "it stands on a strip that hides the new one";
    wave.remove();
    before.keepOff(made.on(1));
    EXPECT_GE(foot - shapeWordBounds(footer).bottom(), 5);
}

TEST(EdgeBands, aTitleOfTwoLinesGetsSmallerBeforeItRunsIntoTheTextBelow)
{
    Deck made = deck().slide(LayoutBlank);
    Shape& title = made.textBox("What I would tell you\rover a juice").at(100, 10, 600, 100).lastShape();
    title.textFrame().textRange().font().setSize(36);
    const double foot = shapeWordBounds(title).bottom();
    // It begins 4 points above the foot of the title and leaves no way down, so the title has to
    // get smaller. Two lines also rule out the search for a subtitle.
    Shape& text = made.textBox("Start with files").at(100, float(foot) - 4, 600, 40).lastShape();
    const EdgeBands before(made.on(1));
    made.shape().at(0, 0, 960, 14).fill(drawing::Color::fromRgb(0xFFC6521A));

    ASSERT_EQ(made.tool().change([&] { return before.keepOff(made.on(1)), S_OK; }), S_OK);

    // The band ends at 14, and letters of 36 points need 9 more. Smaller ones still need at least
    // 8, which stays above 20.
    EXPECT_GT(shapeWordBounds(title).top(), 20);
    EXPECT_LT(shapeWordBounds(title).bottom(), foot + 1.5);
    EXPECT_EQ(text.frame().top(), float(foot) - 4);
}

TEST(EdgeBands, aTitleThatJustFitsAboveAPhotoKeepsItsSizeAndStandsHalfWay)
{
    // 47 points lie between the band and the photo. The letters fit in, but without the full gap
    // on both sides, so they must end up centred at 37.5.
    constexpr double edge = 14, photo = 61;
    Deck made = deck().slide(LayoutBlank);
    Shape& title = made.textBox("Heating circuit").at(100, 2, 600, 59).lastShape();
    title.textFrame().textRange().font().setSize(32);
    made.picture(plainImage(Qt::darkGreen)).at(100, photo, 600, 290);
    const double height = shapeWordBounds(title).height();
    // These two make sure that the case is the meant one: the title has room without shrinking,
    // and it starts within the band, so it has to move.
    ASSERT_LT(height, photo - edge);
    ASSERT_LT(shapeWordBounds(title).top(), edge);
    const EdgeBands before(made.on(1));
    made.shape().at(0, 0, 960, edge).fill(drawing::Color::fromRgb(0xFFC6521A));

    ASSERT_EQ(made.tool().change([&] { return before.keepOff(made.on(1)), S_OK; }), S_OK);

    EXPECT_EQ(shapeWordBounds(title).height(), height);
    EXPECT_NEAR(shapeWordBounds(title).center().y(), (edge + photo) / 2, 0.1);
}

TEST(EdgeBands, aTitleTakesItsDotAlongAndKeepsItsDistanceToThePhotoBelow)
{
    Deck made = deck().slide(LayoutBlank);
    Shape& title = made.textBox("Last year's trip").at(60, 10, 600, 34).lastShape();
    const auto words = [&] { return shapeWordBounds(title); };
    const double before = words().center().y(), photo = words().bottom() + 10;
    // Its centre is level with that of the words, so it is a mark beside them. Both must still be
    // level after the move.
    const Shape& dot = made.shape().at(40, float(before) - 9, 18, 18).lastShape();
    made.picture(plainImage(Qt::darkGreen)).at(60, float(photo), 400, 300);
    const EdgeBands bands(made.on(1));
    // The gap above is 2 and the room below 10. The title lacks at least 6, but half the
    // difference allows 4, which leaves 6 on both sides.
    const double edge = words().top() - 2;
    made.shape().at(0, 0, 960, float(edge)).fill(drawing::Color::fromRgb(0xFFC6521A));

    bands.keepOff(made.on(1));

    EXPECT_GT(words().center().y(), before + 2);
    EXPECT_NEAR(dot.frame().center().y(), words().center().y(), 0.1);
    EXPECT_NEAR(photo - words().bottom(), words().top() - edge, 0.1);
}

TEST(EdgeBands, aPhotoBesideALongTextStaysInLineWithTheBoxBelowIt)
{
    Deck made = deck().slide(LayoutBlank).textBox("Receipts" + QString("\rKeep the paper").repeated(12));
    made.at(12, 60, 260, 400).lastShape().textFrame().textRange().font().setSize(16);
    const Shape& text = made.lastShape();
    // It was there before the look and stands beside the text, so it is among the shapes searched
    // for marks. It must not be taken for one and has to stay at 300.
    const Shape& photo = made.picture(plainImage(Qt::darkGreen)).at(300, 90, 300, 200).lastShape();
    const EdgeBands before(made.on(1));
    made.shape().at(0, 0, 14, 540).fill(drawing::Color::fromRgb(0xFFC6521A));
    before.keepOff(made.on(1));
    EXPECT_GT(text.left(), 14);
    EXPECT_EQ(photo.left(), 300);
}

TEST(EdgeBands, aTitleTakesItsSubtitleAlong)
{
    constexpr double edge = 14;
    Deck made = deck().slide(LayoutBlank);
    Shape& title = made.textBox("Who we are").at(10, 6, 600, 44).lastShape();
    // A quarter of 28 is 7, raised to the least gap of 8. The check below allows a tenth for
    // rounding.
    title.textFrame().textRange().font().setSize(28);
    Shape& subtitle = made.textBox("Four neighbours").at(10, 46, 600, 34).lastShape();
    subtitle.textFrame().textRange().font().setSize(20);
    made.picture(plainImage(Qt::darkGreen)).at(40, 110, 200, 200);
    // The subtitle begins below the band and would not have to move for its own sake. The
    // unchanged step shows that it went along with the title.
    const double step = subtitle.top() - title.top();
    const EdgeBands before(made.on(1));
    made.shape().at(0, 0, 960, edge).fill(drawing::Color::fromRgb(0xFFC6521A));

    before.keepOff(made.on(1));

    EXPECT_GE(shapeWordBounds(title).top(), edge + 7.9);
    EXPECT_NEAR(subtitle.top() - title.top(), step, 0.1);
}
