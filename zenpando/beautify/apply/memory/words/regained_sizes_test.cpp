/*
 * Builds small slides of a heading, some words and often a picture, lets the functions for sizes,
 * weights and whole words work on them, and reads back sizes, line counts and the bounds of the
 * words. For regainSizes the former sizes are mostly given by hand, keyed by the words of a
 * paragraph, while the slide shows smaller letters. Functions that need a step of the caller run
 * within change(), whose result must be S_OK. Many cases first assert how the lines break, because
 * the expectation means nothing from another start. Loops over widths, heights or sizes move the
 * place where a line breaks.
 */
#include "zenpando/beautify/apply/memory/words/regained_sizes.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "host/text/textbody.h"

#include <gtest/gtest.h>

using BEAUTIFYDOCUMENT::shapeWordBounds;

// The photo begins 4 points right of the text box, so letters that go from 14 towards 32 have to
// break the lines rather than widen the box. Six widths put the breaks at different words.
TEST(RegainedSizes, noNumberIsTornForLargerLetters)
{
    const TestRuntime runtime;
    testApplication();
    const QString number = "Questions? Call Ann Lee, 06 - 1234 5678", date = "Next rehearsal on Tuesday, 8 pm";
    for (const float width : {340.f, 360.f, 380.f, 400.f, 420.f, 440.f}) {
        Deck made = deck().slide(LayoutBlank).textBox("See you!").at(260, 60, width, 60);
        made.shape(1, 1).textFrame().textRange().font().setSize(44);
        made.textBox(number + '\r' + date).at(260, 200, width, 60);
        made.shape(1, 2).textFrame().textRange().font().setSize(14);
        made.picture(plainImage(Qt::darkGreen)).at(264 + width, 180, 690 - width, 340);
        const TextSizes former{{"See you!", 44}, {number, 32}, {date, 32}};
        ASSERT_EQ(made.tool().change([&] { return regainSizes(former, made.on(1)), S_OK; }), S_OK);
        const TextRange first = made.shape(1, 2).textFrame().textRange().paragraph(1);
        // "1234 5678" has 9 characters. A last line no longer than that would hold just the end of
        // the phone number, parted from its beginning.
        EXPECT_GT(first.line(first.lineCount()).length(), 9) << width;
    }
}

// The address has hyphens and full stops at which a line might break, and at 36 points it is too
// wide for a box of 400. It must come out on one line, which keepWordsWhole reaches by smaller
// letters.
TEST(RegainedSizes, aMailAddressIsOneWord)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    Shape& title = made.shape(1, 1);
    title.setFrame({60, 120, 400, 200});
    TextRange words = title.textFrame().textRange();
    words.setText("anna.lee@the-old-orchard.example");
    words.font().setSize(36);
    ASSERT_EQ(made.tool().change([&] { return keepWordsWhole(title), S_OK; }), S_OK);
    EXPECT_EQ(words.lineCount(), 1);
}

// The recorded sizes equal the present ones, so nothing has to grow here: the case is about where
// lines break. A break between the sign and its number would make a line begin with "14".
TEST(RegainedSizes, aNumberStaysWithItsSign)
{
    const TestRuntime runtime;
    testApplication();
    const QString names = QStringLiteral("Ann Lee from the Riverside School № 14, Hollow Ash");
    // Steps of 5 points carry the break along the text, so that at some width it would fall right
    // at the number.
    for (int width = 240; width <= 340; width += 5) {
        Deck made = deck().slide(LayoutBlank).textBox("Harvest").at(72, 60, width, 60);
        made.shape(1, 1).textFrame().textRange().font().setSize(44);
        made.textBox(names).at(72, 200, width, 80);
        made.picture(plainImage(Qt::darkGreen)).at(76 + width, 40, 860 - width, 460);
        const TextRange text = made.shape(1, 2).textFrame().textRange();
        text.font().setSize(18);
        const TextSizes former{{"Harvest", 44}, {names, 18}};
        ASSERT_EQ(made.tool().change([&] { return regainSizes(former, made.on(1)), S_OK; }), S_OK);
        for (int line = 1; line <= text.lineCount(); ++line)
            EXPECT_FALSE(text.line(line).text().startsWith("14")) << width;
    }
}

// The title is one line of nine words typed twice with a soft break between, 18 words in all. The
// small text must still be treated as one on a cover of few words.
TEST(RegainedSizes, aTitleTypedInTwoLinesCountsOnceAmongTheFewWordsOfACover)
{
    const TestRuntime runtime;
    testApplication();
    const QString line = QStringLiteral("Harvest ").repeated(9).trimmed();
    // Both decks come from here and differ in the size of the second text alone, 14 before and 10
    // now.
    const auto cover = [&](float size) {
        Deck made = deck().slide(LayoutBlank).textBox(line + '\v' + line).at(60, 60, 840, 80);
        made.shape(1, 1).textFrame().textRange().font().setSize(20);
        made.textBox("Apples and pears").at(60, 260, 500, 40);
        made.shape(1, 2).textFrame().textRange().font().setSize(size);
        return made;
    };
    const Deck former = cover(14), now = cover(10);
    // Here the sizes come from sizesBeforeLooks instead of a table by hand, so this case covers
    // both functions in a row.
    ASSERT_EQ(now.tool().change([&] { return regainSizes(sizesBeforeLooks(former.on(1)), now.on(1)), S_OK; }), S_OK);
    // More than 13 means that the text is nearly back at 14.
    EXPECT_GT(now.shape(1, 2).textFrame().textRange().font().size(), 13);
}

// The recorded 32 is twice the present 16, and the photo stands 8 points beside the box. Growth
// has to stop before one of the three typed lines breaks, even if 32 is not reached.
TEST(RegainedSizes, linesThatWereTypedAreNotBrokenForLargerLetters)
{
    const TestRuntime runtime;
    testApplication();
    const QString course = "Evening class for beginners, part 1 of 4", date = "Tuesday 10 February, 7 pm, room 12",
                  name = "Margaret Hollis, gardener";
    for (const float width : {340.f, 380.f, 420.f}) {
        Deck made = deck().slide(LayoutBlank).textBox("Harvest").at(72, 60, width, 60);
        made.shape(1, 1).textFrame().textRange().font().setSize(44);
        made.textBox(course + '\r' + date + '\r' + name).at(72, 200, width, 60);
        const TextRange lines = made.shape(1, 2).textFrame().textRange();
        lines.font().setSize(16);
        made.picture(plainImage(Qt::darkGreen)).at(80 + width, 0, 880 - width, 540);
        // At 16 points each typed line fits on one line; without this start the count below would
        // prove nothing.
        ASSERT_EQ(lines.lineCount(), 3);

        const TextSizes former{{"Harvest", 44}, {course, 32}, {date, 32}, {name, 32}};
        ASSERT_EQ(made.tool().change([&] { return regainSizes(former, made.on(1)), S_OK; }), S_OK);

        EXPECT_EQ(lines.lineCount(), 3) << width;
    }
}

// The counterpart to the case of typed lines that must not break: here a long sentence stands
// above a short line, and it may take a second line to come back from 14 to nearly 20.
TEST(RegainedSizes, aLongLineAboveANameAndADateMayBreakToBeAsLargeAsItWas)
{
    const TestRuntime runtime;
    testApplication();
    const QString subject = "Look after your trees: an evening for all who have some", name = "Tim Barlow | April";
    Deck made = deck().slide(LayoutBlank).textBox("Harvest").at(54, 160, 378, 100);
    made.shape(1, 1).textFrame().textRange().font().setSize(60);
    made.textBox(subject + '\r' + name).at(54, 300, 378, 54);
    const TextRange lines = made.shape(1, 2).textFrame().textRange();
    lines.font().setSize(14);
    made.picture(plainImage(Qt::darkGreen)).at(461, 0, 499, 540);
    ASSERT_EQ(lines.lineCount(), 2);
    const TextSizes former{{"Harvest", 60}, {subject, 20}, {name, 20}};
    ASSERT_EQ(made.tool().change([&] { return regainSizes(former, made.on(1)), S_OK; }), S_OK);
    EXPECT_GT(lines.font().size(), 18);
    // The break is granted to the sentence alone, so the name and date below it stay on one line.
    EXPECT_EQ(lines.paragraph(2).lineCount(), 1);
}

// The names end at 370 and the address begins at 490, which leaves 120 points for them to grow
// from 16 towards 32. The address has no recorded size, and it must not be pushed down to make
// room.
TEST(RegainedSizes, namesGrowAboveAnAddressAtTheFootOfThePage)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutBlank).textBox("Harvest").at(60, 200, 500, 80);
    made.shape(1, 1).textFrame().textRange().font().setSize(60);
    made.textBox("Ann Lee\rTim Barlow").at(60, 320, 400, 50);
    const TextRange names = made.shape(1, 2).textFrame().textRange();
    names.font().setSize(16);
    made.textBox("ann.lee@the-old-orchard.example").at(60, 490, 500, 30);
    // Read before the change, so that the comparison below is with the place where the address
    // really stood.
    const float foot = made.shape(1, 3).top();
    const TextSizes former{{"Harvest", 60}, {"Ann Lee", 32}, {"Tim Barlow", 32}};
    ASSERT_EQ(made.tool().change([&] { return regainSizes(former, made.on(1)), S_OK; }), S_OK);
    EXPECT_GT(names.font().size(), 28);
    EXPECT_EQ(made.shape(1, 3).top(), foot);
}

// Both lines are long for a box of 360 points, and the photo is 8 points away. At 32 points both
// would break.
TEST(RegainedSizes, aNameAndADateAreNotBothBrokenForLargerLetters)
{
    const TestRuntime runtime;
    testApplication();
    const QString name = "Margaret Hollis, Hollow Ash Gardeners", date = "Gardeners' Association, Tuesday 14 May";
    Deck made = deck().slide(LayoutBlank).textBox("Harvest").at(72, 60, 360, 60);
    made.shape(1, 1).textFrame().textRange().font().setSize(44);
    made.textBox(name + '\r' + date).at(72, 200, 360, 60);
    const TextRange lines = made.shape(1, 2).textFrame().textRange();
    lines.font().setSize(18);
    made.picture(plainImage(Qt::darkGreen)).at(440, 0, 520, 540);
    ASSERT_EQ(lines.lineCount(), 2);

    ASSERT_EQ(made.tool().change([&] {
        return regainSizes({{"Harvest", 44}, {name, 32}, {date, 32}}, made.on(1)), S_OK;
    }),
              S_OK);

    // Two typed lines and at most one break make three; a fourth line would mean that both are
    // broken, or one of them twice.
    EXPECT_LT(lines.lineCount(), 4);
}

// Lines that miss their room by a hair should lose a few points of size rather than break. Three
// short typed lines and one long line with a divider are tried, with the photo beside the box or
// reaching into it.
TEST(RegainedSizes, linesThatWereTypedShrinkALittleBeforeTheyBreak)
{
    const TestRuntime runtime;
    testApplication();
    const QString place = "Open evening on 16 November, Linden Hall", name = "Margaret Hollis, gardener",
                  town = "Hollow Ash", names = name + "  |  Linden Hall, 40 minutes";
    // The second number is the distance from the box to the photo: 8 leaves a gap, -36 lets the
    // photo cover the last 36 points of the box.
    const std::pair<QStringList, float> cases[] = {
        {{place, name, town}, 8}, {{names}, 8}, {{place, name, town}, -36}}; // typed, gap before a photo
    for (const auto& [typed, gap] : cases) {
        Deck made = deck().slide(LayoutBlank).textBox("Harvest").at(72, 60, 340, 60);
        made.shape(1, 1).textFrame().textRange().font().setSize(44);
        made.textBox(typed.join('\r')).at(72, 200, 500, 120);
        Shape& text = made.shape(1, 2);
        const TextRange lines = text.textFrame().textRange();
        lines.font().setSize(20);
        // Narrows the box by 2 points at a time until the first break, so the text is at most 2
        // points short of its room at size 20.
        while (lines.lineCount() == typed.size())
            text.setWidth(text.width() - 2);
        made.picture(plainImage(Qt::darkGreen)).at(text.left() + text.width() + gap, 0, 400, 540);

        const TextSizes former{{"Harvest", 44}, {place, 20}, {name, 20}, {town, 20}, {names, 20}};
        ASSERT_EQ(made.tool().change([&] { return regainSizes(former, made.on(1)), S_OK; }), S_OK);

        EXPECT_EQ(lines.lineCount(), typed.size());
        // Between 17 and the former 20: the lines are whole again at a cost of less than 3 points.
        EXPECT_GT(lines.font().size(), 17);
        // Words have to end more than 4 points before the photo, also where the box itself goes on
        // beneath it.
        EXPECT_LT(shapeWordBounds(text).right(), made.lastShape().left() - 4);
    }
}

// The recorded 18 is the present size, so it is not growth that is asked for. One word has slipped
// to a second line for want of a little width, and it should come back.
TEST(RegainedSizes, aLineShrinksALittleBeforeItsLastWordStandsAlone)
{
    const TestRuntime runtime;
    testApplication();
    const QString line = QStringLiteral("An evening for new owners. Dr Ann Lee, Hollow Ash");
    Deck made = deck().slide(LayoutBlank).textBox("Harvest").at(72, 60, 400, 60).textBox(line).at(72, 200, 800, 60);
    made.shape(1, 1).textFrame().textRange().font().setSize(44);
    Shape& text = made.shape(1, 2);
    text.textFrame().textRange().font().setSize(18);
    // The words are measured while the box is still 800 wide and they stand on one line. Five
    // points more than that are too few for the box, as the assertion on two lines confirms.
    text.setFrame({72, 200, shapeWordBounds(text).width() + 5, 60});
    made.picture(plainImage(Qt::darkGreen)).at(float(text.frame().right() + 8), 40, 300, 460);
    ASSERT_EQ(text.textFrame().textRange().lineCount(), 2);
    ASSERT_EQ(made.tool().change([&] { return regainSizes({{"Harvest", 44}, {line, 18}}, made.on(1)), S_OK; }), S_OK);
    EXPECT_EQ(text.textFrame().textRange().lineCount(), 1);
}

// Unlike a line that is just too long, this one is far below its former 20 points: 15 is 75
// percent of it and 16.5 is 82.5 percent. Here a second line is the better price, and the full
// size must come back.
TEST(RegainedSizes, aLineThatIsClearlySmallerBesideArtTakesTwoToBeAsLargeAsItWas)
{
    const TestRuntime runtime;
    testApplication();
    const QString course = "Evening class for beginners, part 1 of 4";
    for (const float size : {15.f, 16.5f}) {
        Deck made = deck().slide(LayoutBlank).textBox("Harvest").at(72, 60, 330, 60);
        made.textBox(course).at(72, 200, 330, 30);
        made.shape(1, 1).textFrame().textRange().font().setSize(44);
        const TextRange line = made.shape(1, 2).textFrame().textRange();
        line.font().setSize(size);
        // Measured after the size is set, so the art is 22 points from the words at 15 as well as
        // at 16.5.
        const float art = float(shapeWordBounds(made.shape(1, 2)).right()) + 22;
        made.picture(plainImage(Qt::darkGreen)).at(art, 0, 960 - art, 540);
        ASSERT_EQ(line.lineCount(), 1);

        const TextSizes former{{"Harvest", 44}, {course, 20}};
        ASSERT_EQ(made.tool().change([&] { return regainSizes(former, made.on(1)), S_OK; }), S_OK);

        EXPECT_EQ(line.lineCount(), 2) << size;
        EXPECT_NEAR(line.font().size(), 20, 0.1) << size;
    }
}

// The same line stands beside three kinds of neighbour, all with the same outline: a shape without
// fill, a filled one and a photo. Beside the unfilled one the line may go back to 20, beside the
// others it stays at 18.
TEST(RegainedSizes, wordsComeCloserToAHairlineThanToOtherArt)
{
    const TestRuntime runtime;
    testApplication();
    const QString course = "Evening class for beginners";
    enum Art { Ring, Card, FramedPhoto };
    for (const Art art : {Ring, Card, FramedPhoto}) {
        Deck made = deck().slide(LayoutBlank).textBox("Harvest").at(72, 60, 330, 60);
        made.textBox(course).at(72, 200, 400, 30);
        made.shape(1, 1).textFrame().textRange().font().setSize(44);
        const TextRange line = made.shape(1, 2).textFrame().textRange();
        line.font().setSize(20);
        // Taken at 20 points, before the letters are set to 18, so the neighbour begins 12 points
        // after the place where the regained words would end.
        const float right = float(shapeWordBounds(made.shape(1, 2)).right());
        line.font().setSize(18);
        art == FramedPhoto ? made.picture(plainImage(Qt::darkGreen)) : made.shape();
        Shape& beside = made.at(right + 12, 100, 300, 300).lastShape();
        if (art == Ring)
            beside.setFill({});
        drawing::Outline hairline;
        hairline.setFill(drawing::Fill::solid(drawing::Color(drawing::Color::Accent1)));
        beside.setLine(hairline);

        const TextSizes former{{"Harvest", 44}, {course, 20}};
        ASSERT_EQ(made.tool().change([&] { return regainSizes(former, made.on(1)), S_OK; }), S_OK);

        EXPECT_NEAR(line.font().size(), art == Ring ? 20 : 18, 0.1) << art;
    }
}

// No art stands beside the line, which is in two parts merely because its box is 230 wide. If the
// text below takes 600, the upper one may use that room too and needs one line; if both are 230
// wide, the break stays.
TEST(RegainedSizes, noLineBreaksInANarrowerPlaceThanThoseBelowItTake)
{
    const TestRuntime runtime;
    testApplication();
    const QString course = "Evening class for beginners, part 1 of 4",
                  name = "Margaret Hollis, gardener at Linden Park";
    for (const float widthBelow : {230.f, 600.f}) {
        Deck made = deck().slide(LayoutBlank).textBox("Harvest").at(72, 60, 600, 60);
        made.shape(1, 1).textFrame().textRange().font().setSize(44);
        made.textBox(course).at(72, 200, 230, 60).textBox(name).at(72, 270, widthBelow, 60);
        made.shape(1, 2).textFrame().textRange().font().setSize(20);
        made.shape(1, 3).textFrame().textRange().font().setSize(20);
        ASSERT_EQ(made.shape(1, 2).textFrame().textRange().lineCount(), 2);
        const TextSizes former{{"Harvest", 44}, {course, 20}, {name, 20}};
        ASSERT_EQ(made.tool().change([&] { return regainSizes(former, made.on(1)), S_OK; }), S_OK);
        EXPECT_EQ(made.shape(1, 2).textFrame().textRange().lineCount(), widthBelow > 230 ? 1 : 2);
    }
}

// The same contacts are joined once by a dot and once by a mere space, in a box of 250 points with
// free room to its right. Both start in two lines.
TEST(RegainedSizes, noLineEndsAtADividerBesideFreeRoom)
{
    const TestRuntime runtime;
    testApplication();
    for (const QString& divider : {" \u00b7 ", " "}) {
        const QString contacts = "Ann Lee, gardener" + divider + "ann@hollow-ash.example";
        Deck made = deck().slide(LayoutBlank).textBox("Harvest").at(72, 60, 600, 60).textBox(contacts);
        made.at(72, 200, 250, 60).lastShape().textFrame().textRange().font().setSize(20);
        made.shape(1, 1).textFrame().textRange().font().setSize(44);
        const TextRange text = made.lastShape().textFrame().textRange();
        ASSERT_EQ(text.lineCount(), 2);
        const TextSizes former{{"Harvest", 44}, {contacts, 20}};
        ASSERT_EQ(made.tool().change([&] { return regainSizes(former, made.on(1)), S_OK; }), S_OK);
        // A break at the dot would leave the divider at the end of a line, so that text is made
        // one line. A break at a plain space leaves nothing odd behind and stays.
        EXPECT_EQ(text.lineCount(), divider == " " ? 2 : 1);
    }
}

// Pictures end at 100 and begin at 300, so the title cannot gain height. It is set at 52 points
// but shown smaller by the shrinking of the text box, and its first 40 characters are bold.
TEST(RegainedSizes, aLongTitleTakesItsOwnSizeBeforeItsLinesGetTight)
{
    const TestRuntime runtime;
    testApplication();
    const QString title = "Data protection for small firms: what the law actually requires of you";
    Deck made = deck().slide(LayoutBlank).textBox(title).at(72, 112, 450, 176);
    made.picture(plainImage(Qt::darkGreen)).at(72, 50, 450, 50).picture(plainImage(Qt::darkGreen)).at(72, 300, 450, 50);
    Shape& text = made.shape(1, 1);
    text.textFrame().textRange().font().setSize(52);
    text.textFrame().textRange().characters(0, 40).font().setBold(true);
    text.textFrame().setAutoSize(FitShrinkText);
    text.setFrame({72, 112, 450, 176});
    const text::TextBody& body = *text.drawing().textBody();
    // The case needs a title that is scaled down at the start.
    ASSERT_LT(body.shownFontScale(), 1);

    ASSERT_EQ(made.tool().change([&] { return regainSizes({{title, 36}}, made.on(1)), S_OK; }), S_OK);

    // The title must be set at 36 or more and shown without scaling, rather than keep 52 with a
    // scale that also tightens its lines.
    EXPECT_EQ(body.shownFontScale(), 1);
    EXPECT_GE(text.textFrame().textRange().font().size(), 36);
}

// The box ends at 522 and the photo begins at 547, a gap of 25 points. Whichever of the five sizes
// the title aims at, its words must end more than 19 points before the photo.
TEST(RegainedSizes, aTitleThatGrowsKeepsAClearDistanceToThePhotoBesideIt)
{
    const TestRuntime runtime;
    testApplication();
    const QString title = "First talk with a customer, step by step";
    for (const float size : {34.f, 36.f, 38.f, 40.f, 42.f}) {
        Deck made = deck().slide(LayoutBlank).textBox(title).at(72, 112, 450, 176);
        Shape& text = made.lastShape();
        text.textFrame().textRange().font().setSize(30);
        made.picture(plainImage(Qt::darkGreen)).at(547, 0, 413, 540);
        ASSERT_EQ(made.tool().change([&] { return regainSizes({{title, size}}, made.on(1)), S_OK; }), S_OK);
        EXPECT_LT(shapeWordBounds(text).right(), 547 - 19) << size;
    }
}

// At 60 points in a box of 380 the two typed lines fall apart: four words on more than three lines
// are a column of single words. Fewer than four lines must be left, though the recorded size of
// the first line is the present 60.
TEST(RegainedSizes, aTitleBesideArtStandsInNoColumnOfSingleWords)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitle);
    Shape& shape = *made.on(1).shapes().item(1);
    shape.textFrame().textRange().setText("Introduction to\vGarden Products");
    shape.textFrame().textRange().font().setSize(60);
    shape.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
    shape.setFrame({60, 100, 380, 340});
    made.picture(plainImage(Qt::darkGreen)).at(450, 0, 510, 540);
    ASSERT_GT(shape.textFrame().textRange().lineCount(), 3);

    ASSERT_EQ(made.tool().change([&] { return regainSizes({{"Introduction to", 60}}, made.on(1)), S_OK; }), S_OK);

    EXPECT_LT(shape.textFrame().textRange().lineCount(), 4);
}

// The circle has its centre at 900, 0 and a radius of 200. Its frame begins at 700 and ends at
// 200, so it overlaps the corner of the text box, but at the top of the box, at 150, the circle
// itself begins near 768, right of the box's edge at 760. The frame alone must not hold the words
// back from nearly 32.
TEST(RegainedSizes, longLinesGrowPastRoundArtThatShortOnesEndBeside)
{
    const TestRuntime runtime;
    testApplication();
    const QString thanks = "Thank you!", address = "Questions? Ask Ann Lee in the orchard on Tuesday";
    Deck made = deck().slide(LayoutBlank).textBox(thanks + "\r\r" + address).at(200, 150, 560, 120);
    const TextRange words = made.lastShape().textFrame().textRange();
    words.paragraphFormat().setAlignment(AlignCenter);
    words.font().setSize(20);
    made.shape().at(700, -200, 400, 400).lastShape().drawing().setGeometry(drawing::Geometry2D(QByteArray("ellipse")));

    ASSERT_EQ(made.tool().change([&] { return regainSizes({{thanks, 32}, {address, 32}}, made.on(1)), S_OK; }), S_OK);

    EXPECT_GT(words.font().size(), 30);
}

// The slide of before has a bold first paragraph, in the one of now both are bold. The second has
// to lose its weight while the first keeps it.
TEST(RegainedSizes, theLighterLineOfAHeadingIsLightAgain)
{
    const QString words("Small loans,\rMicro loans in Kenya");
    const Deck before = deck().slide(LayoutBlank).textBox(words).at(20, 20, 800, 200);
    const Deck now = deck().slide(LayoutBlank).textBox(words).at(20, 20, 800, 200);
    const auto textOf = [](const Deck& made) { return made.on(1).shapes().range().item(1)->textFrame().textRange(); };
    textOf(before).paragraph(1).font().setBold(true);
    textOf(now).font().setBold(true);
    regainWeights(before.on(1), now.on(1));
    EXPECT_EQ(textOf(now).paragraph(1).font().bold(), TriTrue);
    EXPECT_EQ(textOf(now).paragraph(2).font().bold(), TriFalse);
}

// Two boxes have become two paragraphs of one box, so the bold line can be found by its words
// alone. The plain name beside it matters: had all lines been bold, regainStress would leave at
// once.
TEST(RegainedSizes, aBoldLineAmongPlainOnesIsBoldAgain)
{
    const Deck before = deck().slide(LayoutBlank).textBox("Ann Lee").textBox("Next course: 20 September");
    const Deck now = deck().slide(LayoutBlank).textBox("Ann Lee\rNext course: 20 September");
    before.shape(1, 2).textFrame().textRange().font().setBold(true);
    regainStress(before.on(1), now.on(1));
    const TextRange lines = now.shape(1, 1).textFrame().textRange();
    EXPECT_EQ(lines.paragraph(1).font().bold(), TriFalse);
    EXPECT_EQ(lines.paragraph(2).font().bold(), TriTrue);
}

// The same title is given one line and then two, in a box of 340 points before a photo at 420.
// With one line it stays at 43 or less, with two it goes back to nearly 44.
TEST(RegainedSizes, aTitleStandsInAsManyLinesAsItHadRatherThanInSmallLetters)
{
    const TestRuntime runtime;
    testApplication();
    const QString words = "Your first hour on air";
    for (const int lines : {1, 2}) {
        Deck made = deck().slide(LayoutTitleOnly);
        made.picture(plainImage(Qt::darkGreen)).at(420, 0, 540, 540);
        Shape& title = made.shape(1, 1);
        title.setFrame({50, 200, 340, 60});
        title.textFrame().textRange().setText(words);
        title.textFrame().textRange().font().setSize(30);
        ASSERT_EQ(made.tool().change([&] { return regainSizes({{words, 44}}, made.on(1), lines), S_OK; }), S_OK);
        EXPECT_EQ(title.textFrame().textRange().lineCount(), lines);
        EXPECT_EQ(title.textFrame().textRange().font().size() > 43, lines == 2);
    }
}

// The line count passed in is the one the quotation has at 23 points, yet it ends with more lines
// than that. For so long a title the count is no strict limit if the letters would otherwise stay
// small.
TEST(RegainedSizes, aQuotationTakesALineMoreRatherThanSmallLetters)
{
    const TestRuntime runtime;
    testApplication();
    const QString words =
        "The length of a walk should be directly matched to the endurance of its children in the rain";
    Deck made = deck().slide(LayoutTitleOnly);
    made.picture(plainImage(Qt::darkGreen)).at(450, 0, 510, 540);
    Shape& title = made.shape(1, 1);
    title.setFrame({50, 120, 380, 100});
    title.textFrame().textRange().setText(words);
    title.textFrame().textRange().font().setSize(23);
    const int lines = title.textFrame().textRange().lineCount();
    ASSERT_EQ(made.tool().change([&] { return regainSizes({{words, 29}}, made.on(1), lines), S_OK; }), S_OK);
    EXPECT_GT(title.textFrame().textRange().lineCount(), lines);
    EXPECT_GT(title.textFrame().textRange().font().size(), 26);
}

// The title is anchored to its bottom, and a rule lies 6 points below its box, so larger letters
// can go upwards alone, where the course line stands. That line has to move up for them, and how
// far it can go depends on top.
TEST(RegainedSizes, aLineAboveTheTitleMakesRoomForItsLettersBelowTheHeadOfThePage)
{
    const TestRuntime runtime;
    testApplication();
    const QString words = "Your first hour on air", course = "Evening class for beginners, part 1 of 4";
    for (const float top : {200.f, 80.f}) {
        Deck made = deck().slide(LayoutTitleOnly).textBox(course).at(50, top, 360, 30);
        made.picture(plainImage(Qt::darkGreen)).at(440, 0, 520, 540);
        made.shape().at(50, top + 86, 60, 4); // a rule below the title
        Shape &title = made.shape(1, 1), &line = made.shape(1, 2);
        title.textFrame().setAnchor(AnchorBottom);
        title.textFrame().textRange().setText(words);
        title.textFrame().textRange().font().setSize(30);
        title.setFrame({50, top + 30, 360, 50});
        line.textFrame().textRange().font().setSize(16);
        ASSERT_EQ(made.tool().change([&] { return regainSizes({{words, 70}, {course, 32}}, made.on(1)), S_OK; }), S_OK);
        // From 200 there is room for a title of more than 50 points; from 80 there is not, and the
        // title has to stay at 50 or less.
        EXPECT_EQ(title.textFrame().textRange().font().size() > 50, top == 200);
        EXPECT_EQ(line.textFrame().textRange().lineCount(), 1);
        EXPECT_LT(shapeWordBounds(line).bottom(), shapeWordBounds(title).top());
        // The course line must not be pushed into the top 50 points of the page in either case.
        EXPECT_GT(shapeWordBounds(line).top(), 50);
    }
}

// The first two lines shared a box before and are in two now, at 20 and 16, so the larger comes
// down to 16. The date had a box of its own before and keeps its 24.
TEST(RegainedSizes, linesOfOneTextStayAsLargeAsEachOtherInTwoPlaces)
{
    const TestRuntime runtime;
    testApplication();
    const Deck former = deck().slide(LayoutBlank).textBox("Ann Lee\rA school").textBox("18 June");
    Deck now = deck().slide(LayoutBlank).textBox("Ann Lee").textBox("A school").textBox("18 June");
    for (const auto& [number, size] : {std::pair(1, 20.f), {2, 16.f}, {3, 24.f}})
        now.shape(1, number).textFrame().textRange().font().setSize(size);
    ASSERT_EQ(now.tool().change([&] { return levelLines(former.on(1), now.on(1)), S_OK; }), S_OK);
    for (const auto& [number, size] : {std::pair(1, 16.f), {2, 16.f}, {3, 24.f}})
        EXPECT_EQ(now.shape(1, number).textFrame().textRange().font().size(), size) << number;
}

// The list shrinks to fit its box, so the size that is set and the size that is shown differ.
// Fifteen heights from 60 to 130 give different scales, and under each the three lines must be
// shown alike although they are to grow from 24 towards 36.
TEST(RegainedSizes, theLinesOfAListStayAsLargeAsEachOtherWhereItShrinksToFit)
{
    const TestRuntime runtime;
    testApplication();
    const QStringList steps{"Apples and pears", "Plums from the old garden", "Cherries"};
    for (int height = 60; height <= 130; height += 5) {
        Deck made = deck().slide(LayoutBlank).textBox("Harvest").at(72, 60, 600, 60);
        made.shape(1, 1).textFrame().textRange().font().setSize(60);
        Shape& list = made.textBox(steps.join('\r')).lastShape();
        const TextRange words = list.textFrame().textRange();
        words.font().setSize(24);
        words.paragraphFormat().setBulletKind(BulletCharacter);
        words.paragraphFormat().setLeftIndent(60);
        // The bullet hangs 60 points left of the words, which leaves at most 200 of the 260 points
        // for the letters.
        words.paragraphFormat().setFirstLineIndent(-60);
        list.textFrame().setAutoSize(FitShrinkText);
        list.setFrame({72, 200, 260, double(height)});

        const TextSizes former{{"Harvest", 60}, {steps[0], 36}, {steps[1], 36}, {steps[2], 36}};
        ASSERT_EQ(made.tool().change([&] { return regainSizes(former, made.on(1)), S_OK; }), S_OK);

        // The tolerance of 0.1 leaves room for rounding but not for a line that was scaled apart
        // from the others.
        for (const int number : {2, 3})
            EXPECT_NEAR(words.paragraph(number).font().size(), words.paragraph(1).font().size(), 0.1) << height;
    }
}
