/*
 * Checks how a restyled cover regains what its words had: icons beside names, sizes of letters,
 * and room among pictures and drawings. Each test builds a small deck and, but for the last, runs
 * one function inside a change of the deck's tool, then measures the outcome. Where places matter,
 * the bounds of the drawn words are compared, since a frame may be larger than its words. Many
 * tests loop over cases that differ in one feature, to show both when the effect comes and when it
 * must stay away.
 */
#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/beautify/apply/memory/covers/regained_icons.h"
#include "zenpando/beautify/apply/memory/covers/room_beside_drawings.h"
#include "zenpando/beautify/apply/memory/words/regained_sizes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "host/document/design.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

// Slide 1 is the former cover, with an icon at the left edge of the name, and slide 2 the new one
// with the same name elsewhere. Centred words get the icon back as a second shape; words set to
// the left get none.
TEST(FormerSlides, iconsGoWithTheirNamesToTheMiddleOfACover)
{
    const TestRuntime runtime;
    testApplication();
    for (const int alignment : {AlignCenter, AlignLeft}) {
        Deck made = deck().slide().textBox("Ann Lee").at(100, 400, 200, 30);
        made.shape().at(90, 407, 14, 14).fill(accent(1));
        made.slide().textBox("Ann Lee").at(300, 200, 360, 30);
        const TextRange words = made.lastShape().textFrame().textRange();
        words.paragraphFormat().setAlignment(alignment);
        ASSERT_EQ(made.tool().change([&] {
            regainIcons(made.on(1), made.on(2));
            return S_OK;
        }),
                  S_OK);
        ASSERT_EQ(made.on(2).shapes().count(), alignment == AlignCenter ? 2 : 1);
        if (alignment == AlignLeft)
            continue;
        const QRectF icon = made.shape(2, 2).frame();
        // The place is measured from the drawn words, as the box is 360 wide and its centred name
        // begins well inside it.
        EXPECT_NEAR(icon.right(), words.boundLeft(), 10);
        EXPECT_NEAR(icon.center().y(), words.boundTop() + words.boundHeight() / 2, 5);
    }
}

TEST(FormerSlides, namesBehindIconsStandInTheirRowAgainInTheMiddleOfACover)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool wereInRow : {true, false}) {
        Deck made = deck().slide().textBox("Ann Lee").at(100, 400, 200, 30);
        // Either beside the first name on one line, or 40 points below it.
        made.textBox("Pear Street").at(wereInRow ? 400 : 100, wereInRow ? 400 : 440, 200, 30);
        for (const int number : {1, 2}) {
            const QRectF name = made.shape(1, number).frame();
            made.shape().at(name.left() - 10, name.top() + 7, 14, 14).fill(accent(1));
        }
        made.slide().textBox("Hall 3\rAnn Lee\rPear Street").at(300, 200, 360, 90);
        const Shape& text = made.lastShape();
        text.textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);

        ASSERT_EQ(made.tool().change([&] { return regainIcons(made.on(1), made.on(2)), S_OK; }), S_OK);

        // Names that shared a row leave the common box, which keeps the remaining line; names that
        // stood one below the other stay in the text.
        EXPECT_EQ(text.textFrame().textRange().text(), wereInRow ? "Hall 3" : "Hall 3\rAnn Lee\rPear Street");
        // In a row there are the old box, two new boxes for the names and two icons, which makes
        // 5. Otherwise the two icons join the one box, which makes 3.
        ASSERT_EQ(made.on(2).shapes().count(), wereInRow ? 5 : 3) << "with both icons";
        if (!wereInRow)
            continue;
        const QRectF first = BEAUTIFYDOCUMENT::shapeWordBounds(made.shape(2, 2)),
                     second = BEAUTIFYDOCUMENT::shapeWordBounds(made.shape(2, 3));
        // The second icon stands between the names, so the gap has to be wider than a mere space.
        EXPECT_GT(second.left(), first.right() + 20);
        EXPECT_NEAR(second.top(), first.top(), 1);
        // The row is centred as a whole, from the left of the first icon to the end of the second
        // name; 480 is the middle of a page 960 wide.
        EXPECT_NEAR((made.shape(2, 4).left() + second.right()) / 2, 480, 15);
    }
}

TEST(SlideMemory, wordsOfACoverAreAsLargeAsTheyWereWhereThereIsRoom)
{
    const TestRuntime runtime;
    testApplication();
    // Both decks get the same words in the same places and differ in the sizes alone, so that the
    // former sizes can be found by the words.
    const auto cover = [](float title, float names) {
        Deck made = deck().slide(LayoutBlank);
        made.textBox("Harvest").at(100, 100, 500, 60).textBox("Apples and pears").at(100, 180, 500, 40);
        made.shape(1, 1).textFrame().textRange().font().setSize(title);
        made.shape(1, 2).textFrame().textRange().font().setSize(names);
        return made;
    };
    Deck former = cover(60, 24);
    for (const bool isFree : {true, false}) {
        Deck now = cover(36, 12);
        // The pictures end at 96 and begin at 205, which leaves 109 points of height for both
        // texts: too little for 60 and 24.
        if (!isFree)
            now.picture(plainImage(Qt::darkGreen))
                .at(100, 205, 700, 300)
                .picture(plainImage(Qt::darkGreen))
                .at(100, 0, 700, 96);
        ASSERT_EQ(now.tool().change([&] { return regainSizes(sizesBeforeLooks(former.on(1)), now.on(1)), S_OK; }),
                  S_OK);

        const Shape &title = now.shape(1, 1), &names = now.shape(1, 2);
        const float size = title.textFrame().textRange().font().size();
        EXPECT_EQ(size > 58, isFree) << size;
        // Without room the title may stay as it is, but trying for more must not make it smaller.
        EXPECT_GE(size, 36);
        EXPECT_EQ(names.textFrame().textRange().font().size() > 22, isFree);
        EXPECT_FALSE(BEAUTIFYDOCUMENT::shapeWordBounds(title).intersects(BEAUTIFYDOCUMENT::shapeWordBounds(names)));
    }
}

// Low on the left, and as high as their frame on the right.
static drawing::Geometry2D hills()
{
    // The path is 4 by 4 units with y running down: the crest is level at 3 as far as x 2, then
    // climbs to 0 at x 4. In a frame 390 high that begins at 150, the level part lies at 150 + 390
    // * 3 / 4 = 442.5.
    pugi::xml_document outline;
    outline.load_string("<p:spPr><a:custGeom><a:pathLst><a:path w='4' h='4'><a:moveTo><a:pt x='0' y='3'/></a:moveTo>"
                        "<a:lnTo><a:pt x='2' y='3'/></a:lnTo><a:lnTo><a:pt x='4' y='0'/></a:lnTo><a:lnTo>"
                        "<a:pt x='4' y='4'/></a:lnTo><a:lnTo><a:pt x='0' y='4'/></a:lnTo><a:close/></a:path>"
                        "</a:pathLst></a:custGeom></p:spPr>");
    return drawing::Geometry2D::readFrom(outline.first_child());
}

TEST(FormerSlides, aSignStandsAboveTheHeadlineOfACoverAgain)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isDisc : {false, true}) { // an ornament
        Deck made = deck().slide(LayoutBlank).textBox("Harvest").at(200, 200, 560, 60);
        made.lastShape().textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
        // Its middle is at 480, as is that of the headline, and it ends at 180, 20 points above
        // the headline's frame.
        Shape& sign = made.shape().at(460, 130, 40, 50).fill(accent(1)).lastShape();
        sign.drawing().setGeometry(isDisc ? drawing::Geometry2D("ellipse") : hills());
        made.slide(LayoutBlank).textBox("Harvest").at(60, 300, 560, 60);
        made.lastShape().textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
        for (const int slide : {1, 2})
            made.shape(slide, 1).textFrame().textRange().font().setSize(40);
        ASSERT_EQ(made.tool().change([&] { return regainIcons(made.on(1), made.on(2)), S_OK; }), S_OK);
        // The hills outline is taken for a sign and comes back; the disc isn't, so the headline
        // remains the only shape.
        ASSERT_EQ(made.on(2).shapes().count(), isDisc ? 1 : 2);
        if (!isDisc) {
            // The new headline is set to the left, so the sign begins where its words begin
            // instead of standing over their middle.
            EXPECT_NEAR(made.shape(2, 2).left(), BEAUTIFYDOCUMENT::shapeWordBounds(made.shape(2, 1)).left(), 2);
            EXPECT_LT(made.shape(2, 2).frame().bottom(), BEAUTIFYDOCUMENT::shapeWordBounds(made.shape(2, 1)).top());
        }
    }
}

TEST(SlideMemory, wordsOfACoverThatStandAmongHillsMayGoDownOntoThem)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutBlank).textBox("Harvest").at(60, 200, 300, 60);
    made.shape().at(0, 150, 960, 390).lastShape().drawing().setGeometry(hills());
    const CoverWords words(made.on(1));
    // The frame from 200 to 260 would reach from 430 to 490, across the level crest at 442.5.
    // Moved by 250 it begins at 450, wholly on the hills.
    EXPECT_NE(made.tool().change([&] { return words.move(230); }), S_OK); // half of them above the crest
    EXPECT_EQ(made.tool().change([&] { return words.move(250); }), S_OK);
}

TEST(SlideMemory, namesOnACoverHaveTheRoomAboveTheLowerPartOfHills)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool areHills : {true, false}) {
        Deck made = deck().slide(LayoutBlank);
        made.textBox("Harvest").at(60, 25, 400, 70).textBox("Apples and pears").at(60, 115, 400, 30);
        // The frame begins 5 points below the names, so a full rectangle leaves them no room to
        // grow. With the hills outline the ground on the left, where the names stand, begins only
        // at 442.5.
        made.shape().at(0, 150, 960, 390).fill(accent(1));
        if (areHills)
            made.lastShape().drawing().setGeometry(hills());
        made.shape(1, 1).textFrame().textRange().font().setSize(48);
        made.shape(1, 2).textFrame().textRange().font().setSize(12);
        // Former sizes are looked up by the words themselves, so these keys must match the text of
        // the boxes.
        const TextSizes former{{"Harvest", 48}, {"Apples and pears", 28}};
        ASSERT_EQ(made.tool().change([&] { return regainSizes(former, made.on(1)), S_OK; }), S_OK);
        EXPECT_EQ(made.shape(1, 2).textFrame().textRange().font().size() > 27, areHills);
    }
}

TEST(SlideMemory, wordsOfACoverBesideArtGrowInEvenLinesAndOthersTakeTheRoomOfThePage)
{
    const TestRuntime runtime;
    testApplication();
    const QString title = "How we keep the harvest fresh from tree to shop",
                  names = "The growers of the valley, spring 2026";
    // No picture at all, one with some page around it, and one that reaches the top, right and
    // bottom edges of the page.
    for (const QRectF& art : {QRectF(), QRectF(440, 60, 500, 420), QRectF(440, 0, 520, 540)}) {
        const bool hasArt = !art.isEmpty();
        Deck made = deck().slide(LayoutBlank);
        Shape& above = made.textBox(title).at(60, 60, 360, 200).lastShape();
        Shape& below = made.textBox(names + "\rPear Hall").at(60, 300, 360, 60).lastShape();
        above.textFrame().textRange().font().setSize(44);
        below.textFrame().textRange().font().setSize(16);
        if (hasArt)
            made.picture(plainImage(Qt::darkGreen)).at(art.x(), art.y(), art.width(), art.height());
        // Counted before the change, as the title may then take fewer lines only where no picture
        // stands beside it.
        const int lines = above.textFrame().textRange().lineCount();

        ASSERT_EQ(made.tool().change([&] {
            // The names and the hall share a box but have sizes of their own: each paragraph is
            // looked up separately.
            return regainSizes({{title, 44}, {names, 30}, {"Pear Hall", 16}}, made.on(1)), S_OK;
        }),
                  S_OK);

        EXPECT_EQ(above.textFrame().textRange().lineCount() < lines, !hasArt);
        const TextRange words = below.textFrame().textRange();
        EXPECT_GT(words.paragraph(1).font().size(), 23);
        EXPECT_NEAR(words.paragraph(2).font().size(), 16, 0.5) << "it wasn't larger";
        // Beside a picture the names break into two lines and the hall is the third; with the
        // whole page free each paragraph fits on one line.
        EXPECT_EQ(words.lineCount(), hasArt ? 3 : 2);
        // Even lines: the second must have more than half the letters of the first. Without a
        // picture the second line is the hall, and it need only not be empty.
        EXPECT_GT(2 * words.line(2).length(), hasArt ? words.line(1).length() : 0);
    }
}

TEST(SlideMemory, wordsOfACoverGoUpOutOfASunThatRisesBelowThem)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutBlank);
    Shape& sun = made.shape().at(280, 250, 400, 400).lastShape();
    sun.drawing().setGeometry(drawing::Geometry2D(QByteArray("ellipse")));
    Shape& title = made.textBox("Harvest").at(300, 150, 400, 60).lastShape();
    // The frame from 235 to 265 crosses the top of the sun at 250, so larger names have to move up
    // instead of growing in place.
    Shape& names = made.textBox("Apples and pears").at(300, 235, 400, 30).lastShape();
    Shape& ofPage = made.textBox("The orchard").at(40, 500, 100, 20).lastShape();
    // This tag sets the box apart from the words of the cover, so it must still be at 500 when the
    // others have moved.
    ofPage.tags().add(theme_color::keptLogoTag, QString());
    title.textFrame().textRange().font().setSize(36);
    names.textFrame().textRange().font().setSize(12);

    ASSERT_EQ(made.tool().change([&] {
        return regainSizes({{"Harvest", 36}, {"Apples and pears", 24}}, made.on(1)), S_OK;
    }),
              S_OK);

    EXPECT_GT(names.textFrame().textRange().font().size(), 22);
    const QRectF words = BEAUTIFYDOCUMENT::shapeWordBounds(names);
    EXPECT_LT(words.bottom(), sun.top());
    EXPECT_GT(words.top(), BEAUTIFYDOCUMENT::shapeWordBounds(title).bottom());
    EXPECT_EQ(ofPage.top(), 500);
}

TEST(SlideMemory, wordsOfACoverDontGoUpFromARuleBelowThem)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasRule : {false, true}) {
        Deck made = deck().slide(LayoutBlank).shape("Sun").at(280, 180, 400, 400);
        // The title ends at 210, 30 points below the top of the shape behind it, and the rule
        // follows 12 points later. Alone the title goes up; with the rule it has to stay, or the
        // two would come apart.
        if (hasRule)
            made.shape("Rule").at(300, 222, 56, 4);
        const Shape& title = made.textBox("Harvest").at(300, 150, 400, 60).lastShape();
        made.lastShape().textFrame().textRange().font().setSize(36);

        ASSERT_EQ(made.tool().change([&] { return regainSizes({{"Harvest", 36}}, made.on(1)), S_OK; }), S_OK);

        EXPECT_EQ(title.top() < 150, !hasRule);
    }
}

TEST(SlideMemory, wordsOfACoverStayOnTheirCardAndOffTheLineBelow)
{
    const TestRuntime runtime;
    testApplication();
    // A card that holds the names, and a line of no height just above them.
    for (const QRectF& drawn : {QRectF(90, 178, 520, 34), QRectF(90, 175, 520, 0)}) {
        Deck made = deck().slide(LayoutBlank);
        made.shape("Drawn").at(drawn.x(), drawn.y(), drawn.width(), drawn.height());
        Shape& title = made.textBox("Harvest").at(100, 100, 500, 60).lastShape();
        Shape& names = made.textBox("Apples and pears").at(100, 180, 500, 30).lastShape();
        title.textFrame().textRange().font().setSize(36);
        names.textFrame().textRange().font().setSize(12);
        // Two answers: whether the title ends above the drawn shape, and whether the names lie
        // within it. A line can't hold words, so the second is true for it. The frame is read anew
        // at each call because the change may move or stretch the shape.
        const auto places = [&] {
            const QRectF card = made.shape(1, 1).frame();
            const QRectF above = BEAUTIFYDOCUMENT::shapeWordBounds(title),
                         on = BEAUTIFYDOCUMENT::shapeWordBounds(names);
            return std::vector<bool>{above.bottom() < card.top(), card.height() < 1 || card.contains(on)};
        };
        ASSERT_EQ(places(), std::vector<bool>({true, true}));
        // Asks for 90 where the title has 36, far more than fits above the drawn shape, to press
        // the title against it.
        ASSERT_EQ(made.tool().change([&] { return regainSizes({{"Harvest", 90}}, made.on(1)), S_OK; }), S_OK);
        EXPECT_EQ(places(), std::vector<bool>({true, true})) << drawn.height();
    }
}

TEST(SlideMemory, wordsOfACoverForgetTheirSizeWhenTheUserChoosesAnother)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isChosen : {false, true}) {
        Deck made = deck().slide(LayoutBlank).textBox("Harvest").at(100, 100, 500, 60);
        // Kept so that the user's choice can be written through it after the change.
        Font font = made.shape(1, 1).textFrame().textRange().font();
        font.setSize(36);
        // Between 96 and 150 there are 54 points, too few for the former 60, so the size wanted
        // and the size reached differ.
        made.picture(plainImage(Qt::darkGreen))
            .at(100, 150, 700, 300)
            .picture(plainImage(Qt::darkGreen))
            .at(100, 0, 700, 96);
        ASSERT_EQ(made.tool().change([&] { return regainSizes({{"Harvest", 60}}, made.on(1)), S_OK; }), S_OK);
        ASSERT_LT(font.size(), 58);
        int copies = 0;
        // The wanted size is remembered in the file, but the words must not be stored with it: the
        // one copy is the text itself.
        for (const QByteArray& part : partsOf(made.saved()))
            copies += part.count("Harvest");
        EXPECT_EQ(copies, 1) << "the user may delete it";

        if (isChosen)
            font.setSize(20);
        const TextSizes former = sizesBeforeLooks(made.on(1));
        // An untouched title still reports the 60 it once had, not the smaller size it was given.
        // A size chosen since then replaces that memory.
        EXPECT_NEAR(former.value("Harvest"), isChosen ? 20 : 60, 0.1);
    }
}

TEST(SlideMemory, longWordsOfACoverStayWholeWithWhatFollowsThem)
{
    const TestRuntime runtime;
    testApplication();
    const QString words = "Counterrevolutionaries: what now?";
    Deck made = deck().slide(LayoutTitleOnly);
    Shape& title = made.shape(1, 1);
    title.textFrame().textRange().setText(words);
    title.setFrame({60, 120, 340, 200});
    title.textFrame().textRange().font().setSize(44);
    // The title's frame ends at 400 and the picture begins at 410, so the long word can't be made
    // whole by widening the box.
    made.picture(plainImage(Qt::darkGreen)).at(410, 0, 550, 540);
    // Makes sure that the word is broken at first; otherwise the test would prove nothing.
    ASSERT_GT(BEAUTIFYDOCUMENT::brokenWordCount(title), 0);

    ASSERT_EQ(made.tool().change([&] { return regainSizes({{words, 40}}, made.on(1)), S_OK; }), S_OK);

    // The first section up to a space includes the colon, which must not be left to begin a line
    // of its own.
    EXPECT_EQ(title.textFrame().textRange().line(1).text().simplified(), words.section(' ', 0, 0));
}

TEST(SlideMemory, centredWordsOfACoverTakeTheRoomThatADrawingBesideThemLeaves)
{
    const TestRuntime runtime;
    testApplication();
    for (const double left : {620.0, 800.0}) {
        Deck made = deck().slide(LayoutBlank).textBox("Harvest of the year").at(300, 150, 360, 60);
        made.lastShape().textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
        made.lastShape().textFrame().textRange().font().setSize(32);
        made.textBox("Ann Lee").at(300, 250, 360, 40);
        made.lastShape().textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
        const Shape& rule = made.shape().at(452, 232, 56, 4).lastShape();
        // Beginning at 620 it cuts into the text frame, which ends at 660; at 800 it leaves the
        // frame alone.
        made.shape().at(left, 60, 900 - left, 400);
        ASSERT_EQ(made.tool().change([&] { return takeRoomBesideDrawings(made.on(1), made.on(1)), S_OK; }), S_OK);
        const double middle = BEAUTIFYDOCUMENT::shapeWordBounds(made.shape(1, 1)).center().x();
        // In the first case the words go to the middle between a margin of 48 and the drawing: (48
        // + 620) / 2 = 334. In the second they stay at 480, and the rule goes with them in both.
        EXPECT_NEAR(middle, left < 700 ? (48 + left) / 2 : 480, 2);
        EXPECT_NEAR(rule.frame().center().x(), middle, 2);
    }
}

TEST(SlideMemory, aLineOfHardSpacesOnACoverHasNoSize)
{
    const TestRuntime runtime;
    testApplication();
    // The middle line holds nothing but hard spaces; it must not be entered under an empty key.
    const Deck made = deck().slide(LayoutBlank).textBox("Harvest\v" + QString(3, QChar::Nbsp) + "\vApples");
    const TextSizes sizes = sizesBeforeLooks(made.on(1));
    EXPECT_TRUE(sizes.contains("Apples"));
    EXPECT_FALSE(sizes.contains(QString()));
}
