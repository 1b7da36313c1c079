/*
 * Checks where the shapes of a slide end up when its look changes and the title's place, and with
 * it the margins, is another. Most tests build a deck with deckWithTitleAt, add shapes, and hand
 * the new title place to takeLookWithTitleAt, which runs the change in a transaction; a few call
 * changeLook themselves to change more than the layout meanwhile. The references to shapes are
 * taken before the change and read after it. Each test sets up the runtime and the application
 * before it makes a deck.
 */
#include "zenpando/beautify/apply/memory/other_layout_test.h"

#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/pictureatom.h"
#include "host/testing/testruntime.h"
#include "host/text/textbody.h"

#include <gtest/gtest.h>

using BEAUTIFYDOCUMENT::shapeWordBounds;

// The frame goes to the placeholder on the layout, not to the title on the slide. So the title has
// no frame of its own from here and starts where its layout puts it; tests that need one set it
// afterwards.
static Deck deckWithTitleAt(const QRectF& place, int layoutCode)
{
    Deck made = deck().slide(layoutCode);
    made.on(1).layout()->shapes().item(1)->setFrame(place);
    made.shape(1, 1).textFrame().textRange().setText("Harvest");
    return made;
}

// Another layout that differs in this alone.
static HRESULT takeLookWithTitleAt(const QRectF& place, _Slide& slide)
{
    // A copy, because the former layout has to keep its title place: the way that things go is the
    // difference between the two.
    CustomLayout* look = slide.layout()->copyTo(*slide.master(), -1);
    if (!look)
        return E_FAIL;
    // Set before the change begins, so that the slide goes from the former look straight to the
    // finished one. The callback then does nothing but assign it, and its result comes back
    // through the transaction to the test.
    look->shapes().item(1)->setFrame(place);
    return slide.presentation().transactionTool().change(
        [&] { return changeLook({&slide}, SlideMemory::Design, [&] { return slide.setLayoutOnly(*look); }); });
}

// The order counts: the first test compares with < BesideTitle to tell where the title may go out.
// A new value has to be put on the right side of it.
enum class Taken { Nothing, BesideText, BesideTitle, ByPanel, ByLogo, ByPhotoBehindAll };

TEST(PageMargins, contentsGoOutToThoseOfANewLookUnlessSomethingIsThere)
{
    const TestRuntime runtime;
    testApplication();
    // The number stands at 100 and the new margin is at 50, so it can go only 50, and the text
    // behind it goes the same 50 instead of 150.
    constexpr double way = 150, wayOfNumber = 50; // which takes the text beside it along
    // Title and photo both end at 900, the right margin, which stays. The text ends at 530, 30
    // before the photo.
    const QRectF titlePlace(200, 30, 700, 60), textPlace(200, 120, 330, 200), photoPlace(560, 130, 340, 200);
    for (const Taken taken : {Taken::Nothing, Taken::BesideText, Taken::BesideTitle, Taken::ByPanel, Taken::ByLogo,
                              Taken::ByPhotoBehindAll}) {
        Deck made = deck().slide(LayoutObject);
        _Slide& slide = made.on(1);
        Shape& title = made.shape(1, 1);
        Shape& text = made.shape(1, 2);
        CustomLayout& former = *slide.layout();
        former.shapes().item(1)->setFrame(titlePlace);
        title.textFrame().textRange().setText("Harvest");
        text.textFrame().textRange().setText("Apples\rPears");
        text.setFrame(textPlace);
        const Shape& photo = made.picture(plainImage(Qt::darkGreen)).at(560, 130, 340, 200).lastShape();
        // The panel is put on the former layout before that is copied, so both looks have it. It
        // reaches from 190 to 540 and from 110 to 330, just around the text, which would leave it
        // if it went out.
        if (taken == Taken::ByPanel)
            ASSERT_TRUE(former.shapes().addShape("rect", 190, 110, 350, 220));
        else if (taken == Taken::BesideText || taken == Taken::BesideTitle)
            made.textBox("7").at(100, taken == Taken::BesideTitle ? 40 : 130, 40, 40);
        else if (taken == Taken::ByPhotoBehindAll)
            made.picture(plainImage(Qt::darkGray)).at(0, 0, 960, 540).lastShape().setZOrderPosition(1);
        // Copied only after the shapes above are in place; what was added to the layout later
        // would be missing in the new look.
        CustomLayout* look = former.copyTo(*slide.master(), -1);
        ASSERT_TRUE(look);
        // Only the left edge moves, from 200 to 50. The right one stays at 900.
        look->shapes().item(1)->setFrame(titlePlace.adjusted(-way, 0, 0, 0));

        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Design, [&] {
                // Added within the change, so it belongs to the new look alone and wasn't there
                // when the former places were taken. From 5 to 45 and from 10 down to 360, it
                // stands beside both title and text.
                if (taken == Taken::ByLogo)
                    made.picture(plainImage(Qt::darkRed)).at(5, 10, 40, 350).tagged(theme_color::keptLogoTag, "logo");
                return slide.setLayoutOnly(*look);
            });
        }),
                  S_OK);
        // At 50 with nothing in the way or only a number beside the text; at 200 in the other
        // cases.
        EXPECT_NEAR(title.left(), titlePlace.left() - (taken < Taken::BesideTitle ? way : 0), 0.1);
        // The text ends up at 50, at 150 behind the number, or at 200 where it has to stay.
        const double wayOfText = taken == Taken::Nothing ? way : taken == Taken::BesideText ? wayOfNumber : 0;
        EXPECT_NEAR(text.left(), textPlace.left() - wayOfText, 0.1);
        // Compared exactly, as the photo already ends at the right margin and has no reason to
        // move at all, in any of the cases.
        EXPECT_EQ(photo.frame(), photoPlace);
        // A text that goes out may get broader, but not so far that it runs into the photo at 560.
        EXPECT_LT(text.frame().right(), photoPlace.left());
    }
}

TEST(PageMargins, aShortTitleStaysInLineWithLongerOnesBesideALogo)
{
    const TestRuntime runtime;
    testApplication();
    // The frame's middle is at a height of 65, and the logo reaches from 0 to 80, so the title
    // stands beside it. A title as short as this one would have room enough at the right of the
    // logo; it is to stay at 300 all the same, where longer ones have to begin.
    const QRectF titlePlace(300, 20, 600, 90);
    Deck made = deckWithTitleAt(titlePlace, LayoutTitleOnly);
    made.shape(1, 1).textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
    made.shape().at(100, 200, 700, 200).fill(accent(1));
    made.picture(plainImage(Qt::darkRed)).at(0, 0, 270, 80).tagged(theme_color::keptLogoTag, "logo");
    ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-250, 0, 0, 0), made.on(1)), S_OK);
    EXPECT_NEAR(made.shape(1, 1).left(), titlePlace.left(), 0.1);
}

TEST(PageMargins, aLineInABoxStaysInLineWithATitleThatGoesOutALittle)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    // The new place is 28 wider at both sides, from 72 to 888. So small a way is easily lost among
    // tolerances, which is why the words are compared within half a point below.
    const QRectF titlePlace(100, 30, 760, 60);
    slide.layout()->shapes().item(1)->setFrame(titlePlace);
    made.shape(1, 1).textFrame().textRange().setText("Harvest");
    const Shape& line = made.textBox("See you on Saturday").at(100, 400, 300, 40).lastShape();
    const Shape& behindBlank = made.textBox("Bring boots").at(92, 300, 700, 40).lastShape();
    // A blank as bullet can't be seen but takes its room. The first line hangs back by as much as
    // the paragraph is indented, so the blank stands at the start of the box and the words behind
    // it. The box begins at 92 for that reason, 8 before the one with the plain line.
    text::PropertySet blank(text::PropertySet::Kind::Paragraph);
    blank.setBulletKind(BulletCharacter);
    blank.set(text::BulletCharacterProperty, ' ');
    blank.set(text::LeftIndent, 8 * 20);
    blank.set(text::FirstLineIndent, -8 * 20);
    behindBlank.drawing().textBody()->apply(blank, 0, 1);
    ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-28, 0, 28, 0), slide), S_OK);

    EXPECT_NEAR(made.shape(1, 1).left(), 72, 0.1);
    // The words are compared, not the frames: the frames of the two boxes begin 8 points apart
    // though their words are in line.
    EXPECT_NEAR(shapeWordBounds(line).left(), shapeWordBounds(made.shape(1, 1)).left(), 0.5);
    EXPECT_NEAR(shapeWordBounds(behindBlank).left(), shapeWordBounds(made.shape(1, 1)).left(), 0.5);
}

TEST(PageMargins, whatStoodInTheOldMarginGoesToTheNewOneWithTheWordsBelowIt)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF titlePlace(200, 30, 700, 60);
    Deck made = deckWithTitleAt(titlePlace, LayoutTitleOnly);
    _Slide& slide = made.on(1);
    Shape& title = made.shape(1, 1);
    // The title now begins at 188, not at the margin of 200. It still has to end up at the place
    // of the new look, 60, and not 12 beside it.
    title.setFrame(titlePlace.translated(-12, 0)); // as it is where somebody has typed it into a box
    const Shape& label =
        made.textBox("Rain").at(100, 130, 100, 40).fill(drawing::Color::fromRgb(0xFFC6521A)).lastShape();
    const Shape& photo = made.picture(plainImage(Qt::darkGreen)).at(300, 130, 400, 250).lastShape();
    const Shape& caption = made.textBox("The orchard in May").at(300, 390, 600, 30).lastShape();
    ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-140, 0, 0, 0), slide), S_OK);

    // The title goes 128, from 188 to 60. The label goes only about 33, from 100 to 67.2, where
    // the title's words begin, 7.2 inside its frame. Photo and caption take the label's way, not
    // the title's, and so keep their 200 points from it.
    EXPECT_NEAR(title.left(), 60, 0.1);
    EXPECT_NEAR(label.left(), 67.2, 1);
    EXPECT_NEAR(photo.left() - label.left(), 200, 0.1);
    EXPECT_NEAR(caption.left(), photo.left(), 0.1);
}

TEST(PageMargins, wordsThatGoOnBehindATitleGoOutWithIt)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF titlePlace(200, 30, 700, 60);
    Deck made = deckWithTitleAt(titlePlace, LayoutObject);
    _Slide& slide = made.on(1);
    // The stroke at the end shows that the title goes on in the box behind it, which stands at the
    // same height, from 40 to 80.
    made.shape(1, 1).textFrame().textRange().setText("Harvest |");
    made.shape(1, 2).textFrame().textRange().setText("Apples\rPears");
    made.shape(1, 2).setFrame({200, 120, 330, 200});
    // It ends at 80, and the text would begin at 50 in the new margin, so the text can't follow
    // the title here.
    made.textBox("7").at(40, 130, 40, 40); // keeps the text where it is
    const Shape& behind = made.textBox("of this year").at(600, 40, 200, 40).lastShape();
    ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-150, 0, 0, 0), slide), S_OK);

    EXPECT_NEAR(made.shape(1, 1).left(), 50, 0.1);
    // Title and box both go 150, from 200 to 50 and from 600 to 450, so the gap between them stays
    // the same.
    EXPECT_NEAR(behind.left(), 450, 0.1);
    EXPECT_NEAR(made.shape(1, 2).left(), 200, 0.1);
}

TEST(PageMargins, signsBetweenWordsBesideATitleStayThere)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF titlePlace(200, 200, 700, 60);
    // One line beside the title, then five that reach above and below it. The blanks behind each
    // number leave the gap that the sign stands in.
    for (const char* words :
         {"1     Apples", "1     Apples\r2     Pears\r3     Plums\r4     Cherries\r5     Quinces"}) {
        Deck made = deckWithTitleAt(titlePlace, LayoutTitleOnly);
        _Slide& slide = made.on(1);
        Shape& title = made.shape(1, 1);
        const bool isList = QString(words).contains('\r');
        const Shape& text = made.textBox(words).at(600, isList ? 150 : 210, 300, 40).lastShape();
        // The sign begins 25 behind the start of the box and is 8 wide. If it went another way
        // than the box, it would lie on a number or a word.
        const Shape& sign = made.shape().at(625, isList ? 160 : 220, 8, 20).lastShape();
        ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-150, 0, 0, 0), slide), S_OK);
        // Holds whether the two move or not: what counts is the distance, not the place.
        EXPECT_NEAR(sign.left() - text.left(), 25, 0.1) << words;
        if (isList)
            EXPECT_NEAR(title.left(), 200, 0.1); // they stand side by side as one figure
    }
}

TEST(PageMargins, aNarrowTitleWithItsTextGoesOutBesideAPicture)
{
    const TestRuntime runtime;
    testApplication();
    constexpr double way = 150;
    const QRectF titlePlace(200, 30, 270, 60), photoPlace(500, 130, 400, 300);
    Deck made = deckWithTitleAt(titlePlace, LayoutObject);
    _Slide& slide = made.on(1);
    // The layout's text place goes on to 900, while the text on the slide ends at 470 to leave
    // room for the photo. The narrow frame belongs to the slide, not to the layout.
    slide.layout()->shapes().item(2)->setFrame({200, 120, 700, 300});
    Shape& text = made.shape(1, 2);
    text.textFrame().textRange().setText("Apples\rPears");
    text.setFrame({200, 120, 270, 300});
    const Shape& photo = made.picture(plainImage(Qt::darkGreen)).at(500, 130, 400, 300).lastShape();
    // Unlike in most tests, the right edge moves too: the title's place ended at 470 and now ends
    // at 900, where the photo does.
    ASSERT_EQ(takeLookWithTitleAt({titlePlace.left() - way, 30, 850, 60}, slide), S_OK);
    EXPECT_NEAR(made.shape(1, 1).left(), titlePlace.left() - way, 0.1);
    EXPECT_NEAR(text.left(), titlePlace.left() - way, 0.1);
    // The text may use the room it has gained at the left, but must end before the photo at 500.
    EXPECT_LT(text.frame().right(), photoPlace.left());
    EXPECT_EQ(photo.frame(), photoPlace);
}

TEST(PageMargins, aPictureAtTheRightMarginStaysThereBesideWideWordsToo)
{
    const TestRuntime runtime;
    testApplication();
    // The photo ends at 900, as the title's place does both before and after, so its margin
    // doesn't change.
    const QRectF titlePlace(200, 30, 700, 60), photoPlace(500, 130, 400, 300);
    Deck made = deckWithTitleAt(titlePlace, LayoutObject);
    Shape& text = made.shape(1, 2);
    // Enough words to fill more than one line of a frame 270 wide, unlike the two short ones of
    // the test before.
    text.textFrame().textRange().setText("Apples, pears and all the plums of the orchard behind the house");
    text.setFrame({200, 120, 270, 300});
    const Shape& photo = made.picture(plainImage(Qt::darkGreen)).at(500, 130, 400, 300).lastShape();
    ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-150, 0, 0, 0), made.on(1)), S_OK);
    EXPECT_NEAR(text.left(), 50, 0.1);
    EXPECT_EQ(photo.frame(), photoPlace);
}

TEST(PageMargins, wordsStayBelowThePictureThatTheyStoodBelow)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF titlePlace(200, 300, 700, 60);
    // At the same place, the longer words reach further to the right, so that they may stand below
    // the picture that begins at 520, while the short ones end before it.
    for (const char* words : {"Harvest", "Harvest in the orchard"}) {
        Deck made = deckWithTitleAt(titlePlace, LayoutTitleOnly);
        _Slide& slide = made.on(1);
        Shape& title = made.shape(1, 1);
        title.textFrame().textRange().setText(words);
        title.textFrame().textRange().font().setSize(36);
        made.picture(plainImage(Qt::darkGreen)).at(520, 40, 300, 220);
        // Measured before the change, since the words move with it. Which case it is depends on
        // the width of the font, so it is asked here rather than taken for granted.
        const bool isBelow = shapeWordBounds(title).right() > 520;
        ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-150, 0, 0, 0), slide), S_OK);
        // Below the picture the title stays at 200, as going out by 150 would take it away from
        // there; otherwise it goes to 50.
        EXPECT_NEAR(title.left(), isBelow ? 200 : 50, 0.1) << words;
    }
}

TEST(PageMargins, aTitleThatIsACaptionKeepsTheMiddleOfThePageWithItsPicture)
{
    const TestRuntime runtime;
    testApplication();
    // Both are 600 wide and begin at 180, so their middle is at 480, that of a page 960 wide.
    const QRectF titlePlace(180, 380, 600, 40), photoPlace(180, 40, 600, 320);
    Deck made = deckWithTitleAt(titlePlace, LayoutTitleOnly);
    // Gives the title a frame of its own, one point lower at the top than its place on the layout.
    // Without it the title would simply take the new place, from 60 to 900.
    made.shape(1, 1).setFrame(titlePlace.adjusted(0, 1, 0, 0));
    const Shape& photo = made.picture(plainImage(Qt::darkGreen)).at(180, 40, 600, 320).lastShape();
    ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-120, 0, 120, 0), made.on(1)), S_OK);
    EXPECT_EQ(photo.frame(), photoPlace);
    EXPECT_NEAR(made.shape(1, 1).left(), titlePlace.left(), 0.1);
}

TEST(PageMargins, wordsBelowAPictureStayInLineWithItUnderACentredTitle)
{
    const TestRuntime runtime;
    testApplication();
    // The title's place has its middle at 480 before and after, from 120 to 840 and then from 50
    // to 910, so a centred title can go out at once.
    const QRectF titlePlace(120, 30, 720, 60);
    Deck made = deckWithTitleAt(titlePlace, LayoutTitleOnly);
    made.shape(1, 1).textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
    const Shape& picture = made.picture(plainImage(Qt::darkGreen)).at(114, 150, 350, 200).lastShape();
    const Shape& words = made.textBox("Apples and pears").at(120, 380, 540, 60).lastShape();
    ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-70, 0, 70, 0), made.on(1)), S_OK);
    // The picture stands 6 further out than the box of words. That difference is kept, neither
    // evened out nor made wider.
    EXPECT_NEAR(words.left() - picture.left(), 6, 0.1);
}

TEST(PageMargins, aFewWordsStayInTheMiddleBelowTheirPicture)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF titlePlace(315, 30, 597, 60);
    Deck made = deckWithTitleAt(titlePlace, LayoutTitleOnly);
    // Even without a title on the slide, the title places of the two layouts give the old and the
    // new margin, here 315 and 55.
    made.shape(1, 1).remove();
    const Shape& picture = made.picture(plainImage(Qt::darkGreen)).at(333, 100, 294, 300).lastShape();
    // Box and picture both have their middle at 480, but one begins at 200 and the other at 333.
    // Lined up by their left edges, they would lose that middle.
    const Shape& words = made.textBox("Write to the orchard").at(200, 420, 560, 50).lastShape();
    words.textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
    ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-260, 0, 0, 0), made.on(1)), S_OK);
    EXPECT_NEAR(words.frame().center().x(), picture.frame().center().x(), 0.1);
}

TEST(PageMargins, aLineAcrossThePageStaysInLineWithTheCaptionAboveIt)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF titlePlace(200, 30, 700, 60);
    Deck made = deckWithTitleAt(titlePlace, LayoutTitleOnly);
    made.shape(1, 1).remove();
    // The two pictures reach from 160 to 920, over the margins of 200 and 900 at both sides, so
    // what stands below them began outside the margin as well.
    made.picture(plainImage(Qt::darkGreen))
        .at(160, 40, 470, 300)
        .picture(plainImage(Qt::darkRed))
        .at(650, 60, 270, 290);
    const Shape& caption = made.textBox("Apples and pears").at(170, 364, 470, 40).lastShape();
    const Shape& line = made.textBox("Harvest").at(170, 426, 720, 60).lastShape();
    ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-150, 0, 0, 0), made.on(1)), S_OK);
    // The caption has to move by more than 20, otherwise the next check would hold for things that
    // simply stayed where they were.
    EXPECT_LT(caption.left(), 150);
    EXPECT_NEAR(line.left(), caption.left(), 0.1);
}

TEST(PageMargins, headingsGoWithThePicturesBelowThem)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF titlePlace(100, 30, 700, 60);
    Deck made = deckWithTitleAt(titlePlace, LayoutComparison);
    made.shape(1, 1).textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
    // The two headings of the comparison are numbers 2 and 4. Each gets a picture that begins
    // where it does but is 40 narrower, so the pairs have their left edges in common and not their
    // right ones.
    for (const auto& [number, left] : {std::pair(2, 130.0), {4, 460.0}}) {
        made.shape(1, number).setFrame({left, 145, 320, 40});
        made.shape(1, number).textFrame().textRange().setText("Apples");
        made.shape(1, number).textFrame().textRange().font().setSize(18);
        made.picture(plainImage(Qt::darkGreen)).at(float(left), 190, 280, 200);
    }
    // The last shape made is the second picture, the one below heading 4.
    const Shape &heading = made.shape(1, 4), &photo = made.lastShape();
    ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-40, 0, 40, 0), made.on(1)), S_OK);

    // It has to go out by more than 10, so that the heading is seen to follow it and not just to
    // stand still.
    EXPECT_LT(photo.left(), 450);
    EXPECT_NEAR(heading.left(), photo.left(), 0.1);
}

TEST(PageMargins, aHeadingStaysInLineWithTheWordsBehindTheMarksBelowIt)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF titlePlace(200, 30, 700, 60);
    Deck made = deckWithTitleAt(titlePlace, LayoutComparison);
    Shape &heading = made.shape(1, 2), &list = made.shape(1, 4);
    for (Shape* text : {&heading, &list}) {
        text->textFrame().textRange().setText("Apples");
        text->textFrame().textRange().font().setSize(18);
    }
    // The heading begins 27 right of the list. That is where the words of the list begin, behind
    // their marks, so the two are in line for the eye though their frames aren't.
    heading.setFrame({587, 145, 315, 40});
    list.setFrame({560, 200, 340, 200});
    ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-150, 0, 0, 0), made.on(1)), S_OK);
    // Makes sure that the list has moved, by more than 20; the heading must then have gone just as
    // far.
    EXPECT_LT(list.left(), 540);
    EXPECT_NEAR(heading.left() - list.left(), 27, 0.1);
}

TEST(PageMargins, aPictureAsWideAsTheTextGoesOutWithItsTitle)
{
    const TestRuntime runtime;
    testApplication();
    constexpr double way = 150;
    const QRectF titlePlace(200, 30, 700, 60);
    for (const int alignment : {AlignLeft, AlignCenter}) {
        Deck made = deckWithTitleAt(titlePlace, LayoutObject);
        _Slide& slide = made.on(1);
        // Makes the text's place on the layout as wide as the title's and only 60 high, which
        // leaves the room from 170 downwards to the photo.
        slide.layout()->shapes().item(2)->setFrame({200, 110, 700, 60});
        made.shape(1, 1).textFrame().textRange().paragraphFormat().setAlignment(alignment);
        made.shape(1, 2).textFrame().textRange().setText("Apples");
        // From 190 to 880 it is nearly as wide as the title's place, from 200 to 900, but begins
        // and ends a little further left.
        const Shape& photo = made.picture(plainImage(Qt::darkGreen)).at(190, 200, 690, 300).lastShape();
        ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-way, 0, 0, 0), slide), S_OK);
        EXPECT_NEAR(made.shape(1, 1).left(), titlePlace.left() - way, 0.1);
        // Below a title at the left the photo begins at the new margin, 50. Below a centred one it
        // goes half of the way there, 140 / 2 = 70, to 120. The 8 points leave room for whether it
        // lines up with the frame or with the words.
        EXPECT_NEAR(photo.left(), alignment == AlignLeft ? titlePlace.left() - way : 190 - (190 - 50) / 2., 8);
    }
}

TEST(PageMargins, aCentredTitleStaysInTheMiddleOfThePage)
{
    const TestRuntime runtime;
    testApplication();
    // The middle is at 480. In the new place, from 60 to 840, it would be at 450: 30 off, just
    // more than the 28.8 that leavesMiddle lets a centred title go on a page of 960.
    const QRectF titlePlace(120, 90, 720, 190);
    for (const int alignment : {AlignLeft, AlignCenter}) {
        Deck made = deckWithTitleAt(titlePlace, LayoutTitleOnly);
        _Slide& slide = made.on(1);
        Shape& title = made.shape(1, 1);
        title.textFrame().textRange().paragraphFormat().setAlignment(alignment);
        ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-60, 0, 0, 0), slide), S_OK);
        // At the left the title takes the new place, 60. Centred, it keeps its 120.
        EXPECT_NEAR(title.left(), titlePlace.left() - (alignment == AlignLeft ? 60 : 0), 0.1);
    }
}

TEST(PageMargins, aCentredTitleDoesntLeaveTheMiddleWithThePictureBelowIt)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF titlePlace(200, 200, 700, 180);
    Deck made = deckWithTitleAt(titlePlace, LayoutTitleOnly);
    Shape& title = made.shape(1, 1);
    title.textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
    // Its own frame has its middle at 460, only 20 off that of the page. The new place, from 60 to
    // 560, would have it at 310, 170 off.
    title.setFrame({210, 30, 500, 60});
    const Shape& photo = made.picture(plainImage(Qt::darkGreen)).at(270, 115, 450, 350).lastShape();
    ASSERT_EQ(takeLookWithTitleAt({60, 100, 500, 190}, made.on(1)), S_OK);
    EXPECT_NEAR(title.left(), 210, 0.1);
    // The photo stands below the title and reaches beyond it, from 270 to 720. It would leave the
    // title if it went alone, so it stays as well.
    EXPECT_NEAR(photo.left(), 270, 0.1);
}

TEST(PageMargins, aPhotoBelowACentredTitleStaysInTheMiddle)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF titlePlace(120, 30, 720, 60);
    Deck made = deckWithTitleAt(titlePlace, LayoutTitleOnly);
    _Slide& slide = made.on(1);
    made.shape(1, 1).textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
    // Its middle is at 470, not quite that of the page. It stays there to the point instead of
    // being put right.
    const Shape& photo = made.picture(plainImage(Qt::darkGreen)).at(350, 150, 240, 200).lastShape();
    ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-70, 0, 70, 0), slide), S_OK);
    EXPECT_NEAR(made.shape(1, 1).left(), 50, 0.1);
    EXPECT_NEAR(photo.left(), 350, 0.1);
}

TEST(PageMargins, photosWithoutATitleThatFilledTheRoomTakeTheMiddleOfThePage)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF titlePlace(200, 30, 700, 60);
    for (const bool fillsRoom : {true, false}) {
        Deck made = deckWithTitleAt(titlePlace, LayoutTitleOnly);
        _Slide& slide = made.on(1);
        made.shape(1, 1).remove();
        // With the first photo at 200, the two reach from 200 to 900 and fill the room. At 560 it
        // lies almost wholly below the second one, and all the room at the left is free.
        const Shape& first =
            made.picture(plainImage(Qt::darkGreen)).at(fillsRoom ? 200 : 560, 100, 330, 300).lastShape();
        const double left = first.left();
        made.picture(plainImage(Qt::darkRed)).at(570, 100, 330, 300);
        ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-150, 0, 0, 0), slide), S_OK);
        // Without a title to line up with, the pair goes from the middle of its room, 550, to that
        // of the page, 480. That is 70, so the first photo ends up at 130 and the second ends at
        // 830.
        const double way = fillsRoom ? titlePlace.center().x() - slide.size().width() / 2 : 0;
        EXPECT_NEAR(first.left(), left - way, 0.1);
    }
}

// What stands before the title once the look has changed: the mark itself, a number in its stead,
// or nothing.
enum class Before { Mark, Number, Nothing };

TEST(PageMargins, aTitleWithItsTextGoesToWhereAMarkBeforeItHasGone)
{
    const TestRuntime runtime;
    testApplication();
    // The mark ends at 84, just before the title at 90, and at the same height. It is what keeps
    // the title from the layout's margin at 50.
    const QRectF titlePlace(90, 30, 700, 40), textPlace(90, 120, 700, 200), markPlace(60, 38, 24, 24);
    for (const Before left : {Before::Mark, Before::Number, Before::Nothing}) {
        Deck made = deck().slide(LayoutObject);
        _Slide& slide = made.on(1);
        CustomLayout& former = *slide.layout();
        former.shapes().item(1)->setFrame({50, 30, 800, 60});
        Shape& title = made.shape(1, 1);
        Shape& text = made.shape(1, 2);
        title.textFrame().textRange().setText("Harvest");
        text.textFrame().textRange().setText("Apples\rPears");
        title.setFrame(titlePlace);
        text.setFrame(textPlace);
        Shape* mark = slide.shapes().addShape("ellipse", markPlace.left(), markPlace.top(), markPlace.width(),
                                              markPlace.height());
        ASSERT_TRUE(mark);
        if (left == Before::Number)
            made.textBox("7").at(10, 30, 40, 40);
        // The copy stays as it is, with the title at the same place. So what moves here does so
        // because the mark has gone, not because the margin is another.
        CustomLayout* look = former.copyTo(*slide.master(), -1);
        ASSERT_TRUE(look);

        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Design, [&] {
                // Taken away within the change, so the former look still has the mark and the new
                // one doesn't. The pointer isn't used after that.
                if (left != Before::Mark)
                    mark->remove();
                return slide.setLayoutOnly(*look);
            });
        }),
                  S_OK);
        // With nothing left there, the words begin where the mark did, at 60. With the mark or the
        // number still there, the title keeps its frame at 90, and the words begin behind its
        // inner margin.
        const double start =
            left == Before::Nothing ? markPlace.left() : titlePlace.left() + title.textFrame().marginLeft();
        EXPECT_NEAR(shapeWordBounds(title).left(), start, 1);
        // Whatever the title does, the text goes with it: their frames began together at 90.
        EXPECT_NEAR(text.left(), title.left(), 0.1);
    }
}

TEST(PageMargins, whatCantGoOutByItselfGoesAsOneFigureWithItsTitle)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF titlePlace(200, 30, 700, 60);
    for (const int alignment : {AlignLeft, AlignCenter}) {
        Deck made = deckWithTitleAt(titlePlace, LayoutTitleOnly);
        _Slide& slide = made.on(1);
        Shape& title = made.shape(1, 1);
        title.textFrame().textRange().paragraphFormat().setAlignment(alignment);
        // The three fit into each other: the first photo ends at 550 beside the other at 600, and
        // the words below it end close to 595, where the other photo begins. If one of them took
        // another way, it would come apart from the rest.
        const Shape& photo = made.picture(plainImage(Qt::darkGreen)).at(200, 120, 350, 180).lastShape();
        const Shape& other = made.picture(plainImage(Qt::darkRed)).at(600, 220, 300, 180).lastShape();
        const Shape& text = made.textBox("Apples").at(200, 320, 395, 40).lastShape();
        text.textFrame().textRange().paragraphFormat().setAlignment(AlignRight); // up to the other photo
        ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-150, 0, 0, 0), slide), S_OK);
        // As one figure all three go 150 below a title at the left. Below a centred one they all
        // stay.
        const double left = alignment == AlignLeft ? 50 : 200;
        EXPECT_NEAR(photo.left(), left, 0.1);
        EXPECT_NEAR(text.left(), left, 0.1);
        // The other photo began 400 right of the first, and still has to.
        EXPECT_NEAR(other.left(), left + 400, 0.1);
    }
}

TEST(PageMargins, aTitleGoesOutOverADrawingWhoseInnerPartsBeganWhereItDid)
{
    const TestRuntime runtime;
    testApplication();
    // The title's words begin at about 207, and so does the small box inside the drawing, while
    // the drawing itself begins at 120.
    const QRectF titlePlace(200, 30, 700, 60);
    Deck made = deckWithTitleAt(titlePlace, LayoutTitleOnly);
    _Slide& slide = made.on(1);
    const Shape& orchard = made.shape().at(120, 150, 600, 250).fill(accent(1)).lastShape();
    made.shape().at(207, 200, 30, 30).fill(accent(2));
    ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-150, 0, 0, 0), slide), S_OK);
    EXPECT_NEAR(made.shape(1, 1).left(), 50, 0.1);
    // The drawing goes about 63, the title 150. If the small box had to stay in line with the
    // title, the drawing would have to go 150 too, and would begin at -30, off the page.
    EXPECT_NEAR(orchard.left(), 57.2, 1) << "where the title's words begin";
}

TEST(PageMargins, whatFilledTheRoomBelowATitleIsAtTheSidesOrInTheMiddleOfTheNewOne)
{
    const TestRuntime runtime;
    testApplication();
    constexpr double way = 150;
    const QRectF titlePlace(200, 30, 700, 60);
    // A shape's left edge and width before the change, and how far it should go to the left.
    struct Thing {
        double left, width, wayToLeft;
    };
    // The new room reaches from 50 to 900, with its middle at 475. Figure and pair reach from 210
    // to 880, middle 545, and go 70. In the row the first goes all the way, the last stays at the
    // right margin and the one between them goes half, which keeps the gaps even.
    const std::vector<Thing> figure{{210, 670, 70}}, pair{{210, 320, 70}, {560, 320, 70}},
        row{{210, 180, way}, {455, 180, way / 2}, {700, 180, 0}},
        columns{{210, 30, way}, {260, 180, way}, {600, 60, way}}, // of a list that ends before
        middle{{370, 220, 0}},                                    // of the page
        inLine{{230, 500, way}};                                  // with the title, and in the middle by chance
    for (const std::vector<Thing>& things : {figure, pair, row, columns, middle, inLine}) {
        Deck made = deckWithTitleAt(titlePlace, LayoutTitleOnly);
        std::vector<const Shape*> shapes;
        for (const Thing& thing : things)
            shapes.push_back(&made.shape().at(float(thing.left), 150, float(thing.width), 200).lastShape());
        ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-way, 0, 0, 0), made.on(1)), S_OK);
        EXPECT_NEAR(made.shape(1, 1).left(), 50, 0.1);
        // The 4 points allow for things that line up with the title's words instead of its frame.
        // The number of things and the index tell which case failed.
        for (size_t i = 0; i < things.size(); ++i)
            EXPECT_NEAR(things[i].left - shapes[i]->left(), things[i].wayToLeft, 4) << things.size() << ' ' << i;
    }
}

TEST(PageMargins, photosWithQuotesBesideThemBeginWhereTheirTitleDoes)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF titlePlace(200, 30, 700, 60);
    Deck made = deckWithTitleAt(titlePlace, LayoutTitleOnly);
    const Shape& photo = made.picture(plainImage(Qt::darkGreen)).at(200, 150, 150, 150).lastShape();
    // Long enough to break into lines, so that the quote stands beside the photo as a text of its
    // own, from 370 to 870.
    const Shape& quote = made.textBox("Nobody had told us how many apples a tree of that age would bear")
                             .at(370, 150, 500, 60)
                             .lastShape();
    ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-150, 0, 0, 0), made.on(1)), S_OK);
    EXPECT_NEAR(photo.left(), 57.2, 8) << "where the title's words begin";
    // The photo is held to 57.2 only roughly, but the distance to the quote exactly: both have to
    // go the same way.
    EXPECT_NEAR(quote.left() - photo.left(), 170, 0.1);
}

TEST(PageMargins, aPhotoAboveTheWordsOfACoverStaysAtTheRight)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF titlePlace(200, 320, 700, 60);
    Deck made = deckWithTitleAt(titlePlace, LayoutObject);
    // The words are at the foot of the cover, from 320 downwards, and long enough to reach below
    // the photo that begins at 540.
    made.shape(1, 1).textFrame().textRange().setText("What an orchard asks of those who have one");
    made.shape(1, 2).textFrame().textRange().setText("Ann Lee, who has looked after ours for many years");
    made.shape(1, 2).setFrame({200, 390, 700, 60});
    // It ends at 900, at the margin that doesn't move, and at 270, above both texts.
    const Shape& photo = made.picture(plainImage(Qt::darkGreen)).at(540, 30, 360, 240).lastShape();
    ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-150, 0, 0, 0), made.on(1)), S_OK);
    EXPECT_NEAR(made.shape(1, 1).left(), 50, 0.1);
    EXPECT_NEAR(photo.left(), 540, 0.1);
}

TEST(PageMargins, aPhotoGoesOnHidingASignThatItHidesInPart)
{
    enum Below { Nothing, Sign, Label };
    const TestRuntime runtime;
    testApplication();
    const QRectF titlePlace(200, 30, 700, 60);
    for (const Below below : {Nothing, Sign, Label}) {
        Deck made = deckWithTitleAt(titlePlace, LayoutTitleOnly);
        // A picture, or a filled box with or without words. The next call to at() places whichever
        // was made last, so both branches need it.
        if (below == Sign)
            made.picture(plainImage(Qt::darkRed));
        else
            made.textBox(below == Label ? "7" : "").fill(drawing::Color::fromRgb(0xFFC0C0C0));
        // At 330 it lies 80 wide and 20 high below the photo, which ends at 880 and 350: 1600
        // square points. If the photo went a single point to the left, 20 more of the sign would
        // be seen, over the 16 that coverOthers allows. At 400 the two don't touch.
        made.at(800, below == Nothing ? 400 : 330, 160, 60); // at the edge of the page
        const Shape& photo = made.picture(plainImage(Qt::darkGreen)).at(210, 150, 670, 200).lastShape();
        ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-150, 0, 0, 0), made.on(1)), S_OK);
        // Only the sign holds the photo. The label lies just as far below it, but has words, and
        // such pairs aren't measured by what they hide.
        EXPECT_EQ(photo.left() < 210, below != Sign) << below;
    }
}

TEST(PageMargins, aNoteDoesntReadOnInTheCaptionBesideIt)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF titlePlace(200, 30, 700, 60);
    Deck made = deckWithTitleAt(titlePlace, LayoutTitleOnly);
    made.picture(plainImage(Qt::darkGreen)).at(200, 120, 165, 100);
    made.picture(plainImage(Qt::darkRed)).at(438, 120, 440, 100);
    // The caption's frame begins at 410 and the note's ends at 415, so the frames overlap by 5
    // from the start. Only the words tell whether there is a gap.
    const Shape& caption = made.textBox("Pears").at(410, 300, 120, 40).lastShape();
    made.textBox("Pick your rhubarb until Midsummernight, not later").at(200, 300, 215, 60);
    // Measures anew at each call, so the same function serves before and after the change. The
    // note was made last and has to stay so.
    const auto gap = [&] { return shapeWordBounds(caption).left() - shapeWordBounds(made.lastShape()).right(); };
    // A condition of the test rather than a result: if the font left no gap to begin with, the
    // check after the change would prove nothing.
    ASSERT_GT(gap(), 12);
    ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-150, 0, 0, 0), made.on(1)), S_OK);
    EXPECT_GT(gap(), 12);
}

TEST(PageMargins, aBadgeInTheCornerStaysThereOnAllSlides)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF titlePlace(200, 30, 700, 60);
    Deck made = deckWithTitleAt(titlePlace, LayoutTitleOnly);
    // The slides are copied before anything is drawn on them, so that each gets its own plate
    // below and the rectangle ends up on the first one only.
    while (made.presentation().slides().count() < 3)
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
    // The same plate at the same place on all three slides, from 880 to 930, which is over the
    // title's right margin at 900.
    for (const int number : {1, 2, 3}) {
        Shape* plate = made.on(number).shapes().addShape("ellipse", 880, 20, 50, 50);
        plate->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF8A2010)));
        plate->textFrame().textRange().setText("AL");
    }
    made.on(1).shapes().addShape("rect", 200, 150, 400, 200)->setFill(drawing::Fill::solid(accent(1)));
    // The rectangle was added last, so the plate is the one before it, and badge + 1 is the
    // rectangle.
    const int badge = made.on(1).shapes().count() - 1;
    ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-150, 0, 0, 0), made.on(1)), S_OK);
    // Shows that the first slide did change: what stood at the old margin has gone out, while the
    // plate beside it didn't move.
    EXPECT_LT(made.shape(1, badge + 1).left(), 190);
    EXPECT_NEAR(made.shape(1, badge).left(), 880, 0.1);
}

TEST(PageMargins, aRowKeepsItsEvenGapsWhereTheMarginsGetALittleWider)
{
    const TestRuntime runtime;
    testApplication();
    // Both margins get 40 wider, from 80 to 40 and from 880 to 920. The photos begin every 280
    // points, with gaps of 120, and don't reach the margin at either side.
    Deck made = deckWithTitleAt({80, 30, 800, 60}, LayoutTitleOnly);
    std::vector<const Shape*> photos;
    for (const float left : {110, 390, 670})
        photos.push_back(&made.picture(plainImage(Qt::darkGreen)).at(left, 150, 160, 190).lastShape());
    ASSERT_EQ(takeLookWithTitleAt({40, 30, 880, 60}, made.on(1)), S_OK);
    EXPECT_LT(photos[0]->left(), 110);
    // The steps may grow with the room, but both by the same. If only the outer photos went to the
    // margins, each by its own way, the middle one could end up nearer to one of them.
    EXPECT_NEAR(photos[1]->left() - photos[0]->left(), photos[2]->left() - photos[1]->left(), 1);
}

TEST(PageMargins, aBarBelowCardsStaysAsWideAsThey)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF titlePlace(200, 30, 700, 60);
    Deck made = deckWithTitleAt(titlePlace, LayoutTitleOnly);
    // Three cards of 220 with gaps of 16, from 207 to 899. The bar below has just the same ends.
    for (const double left : {207, 443, 679})
        made.shape().at(left, 160, 220, 200).fill(accent(1));
    // Number 4 because the title is the first shape; the bar comes after it.
    const Shape& lastCard = made.shape(1, 4);
    Shape& bar = made.shape().at(207, 380, 692, 40).fill(accent(2)).lastShape();
    bar.textFrame().textRange().setText("What do you think?");
    ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-150, 0, 0, 0), made.on(1)), S_OK);
    // The last card began at 679 and has to go at least 79, so the bar has to follow its right
    // edge and can't simply keep the old one.
    EXPECT_LT(lastCard.left(), 600);
    EXPECT_NEAR(bar.frame().right(), lastCard.frame().right(), 0.1);
}

TEST(PageMargins, aLineThatBeganInTheOldMarginStaysAsWide)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF titlePlace(200, 30, 700, 60);
    Deck made = deckWithTitleAt(titlePlace, LayoutTitleOnly);
    // Begins at 40, outside the old margin and the new one, which is at 50. Drawn in to the margin
    // with its right end kept, it would get narrower than its 660.
    const Shape& line = made.textBox("The orchard in May").at(40, 400, 660, 40).lastShape();
    const Shape& bar = made.shape().at(200, 460, 700, 40).fill(accent(1)).lastShape();
    bar.textFrame().textRange().setText("In May");
    ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-150, 0, 0, 0), made.on(1)), S_OK);
    EXPECT_GE(line.width(), 660);
    // The bar filled the old room, 700 wide. The new one is 850 wide, and more than 840 shows that
    // the bar was stretched and not only moved.
    EXPECT_GT(bar.width(), 840) << "it goes along below all";
}

TEST(PageMargins, aNoteInTheCornerOfADrawingGoesToTheMiddleWithIt)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF titlePlace(200, 30, 700, 60);
    Deck made = deckWithTitleAt(titlePlace, LayoutTitleOnly);
    std::vector<Shape*> boxes;
    // Five boxes of a grid three wide and two high; its lower left place is free for the note.
    // They reach from 190 to 890, with their middle at 540.
    for (const QPointF& place :
         {QPointF(190, 150), QPointF(440, 150), QPointF(690, 150), QPointF(690, 350), QPointF(440, 350)}) {
        boxes.push_back(&made.shape().at(float(place.x()), float(place.y()), 200, 120).fill(accent(1)).lastShape());
        boxes.back()->textFrame().textRange().setText("Apples");
    }
    // It begins in line with the first box but is 30 wider than the boxes, up to 420, still before
    // the next one at 440.
    const Shape& note = made.textBox("Pears in May, and what the birds leave").at(190, 350, 230, 90).lastShape();
    ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-150, 0, 0, 0), made.on(1)), S_OK);
    // Left and right edge add up to twice the middle, so 960 is a middle of 480. The 20 points are
    // 10 in the middle; before the change the sum was 1080.
    EXPECT_NEAR(boxes[0]->left() + boxes[2]->frame().right(), 960, 20);
    // Without this, the boxes could go to the middle and leave the note behind at the old place.
    EXPECT_NEAR(note.left(), boxes[0]->left(), 0.1);
}

TEST(PageMargins, aTitleThatStoodBesideItsTextStaysThere)
{
    const TestRuntime runtime;
    testApplication();
    // The text fills the upper left, from 50 to 520 and from 40 to 240. The new title place begins
    // at the same 50 and at a height of 30, so the title would land on the text.
    const QRectF titlePlace(600, 300, 300, 60), textPlace(50, 40, 470, 200);
    for (const bool hasOwnBox : {false, true}) {
        Deck made = deckWithTitleAt(titlePlace, hasOwnBox ? LayoutTitleOnly : LayoutObject);
        // Once the text stands in the layout's own place, once in a box that the layout knows
        // nothing of. Neither may let the title go.
        Shape& text = hasOwnBox ? made.textBox("").lastShape() : made.shape(1, 2);
        text.textFrame().textRange().setText("Apples and pears from the old orchard\rPlums");
        text.setFrame(textPlace);
        ASSERT_EQ(takeLookWithTitleAt({50, 30, 850, 60}, made.on(1)), S_OK);
        EXPECT_NEAR(made.shape(1, 1).left(), titlePlace.left(), 0.1) << hasOwnBox;
    }
}

TEST(PageMargins, aTitleAtTheRightStaysFlushWithTheWordsBelowIt)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF titlePlace(500, 60, 380, 90);
    Deck made = deckWithTitleAt(titlePlace, LayoutTitleOnly);
    // The first box ends at 880, as the title does. The second is off to the left and is no part
    // of the line at the right.
    made.textBox("Ring us").at(515, 170, 365, 80).textBox("Ann Lee").at(66, 250, 320, 80);
    // Right-aligned, so what the two have in common is the end of their words. Their frames begin
    // at 500 and 515.
    for (const int text : {1, 2})
        made.shape(1, text).textFrame().textRange().paragraphFormat().setAlignment(AlignRight);
    made.picture(plainImage(Qt::darkGreen)).at(110, 350, 300, 190);

    // The new place ends at 900, not at 880. The title may take that only if the words below it
    // come along.
    ASSERT_EQ(takeLookWithTitleAt({50, 60, 850, 90}, made.on(1)), S_OK);

    // Checks that the two still end together, not where, so both may have moved or stayed.
    EXPECT_NEAR(shapeWordBounds(made.shape(1, 1)).right(), shapeWordBounds(made.shape(1, 2)).right(), 2);
}

TEST(PageMargins, wordsThatReachOverTheMarginGoNoNearerToTheEdge)
{
    const TestRuntime runtime;
    testApplication();
    // The text ends at 940, 140 over the title's right margin and 20 from the edge of the page.
    const QRectF titlePlace(100, 30, 700, 60), textPlace(600, 300, 340, 60);
    Deck made = deckWithTitleAt(titlePlace, LayoutObject);
    Shape& text = made.shape(1, 2);
    text.textFrame().textRange().setText("Apples");
    text.textFrame().textRange().paragraphFormat().setAlignment(AlignRight);
    text.setFrame(textPlace);
    // The right margin goes from 800 to 860. If the text took that way too, it would end at 1000,
    // beyond the page.
    ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-60, 0, 60, 0), made.on(1)), S_OK);
    EXPECT_NEAR(made.shape(1, 1).left(), titlePlace.left() - 60, 0.1);
    EXPECT_NEAR(text.left(), textPlace.left(), 0.1);
}

// Three of its words fill a line, and four in the broader frame, which ends where it did.
TEST(PageMargins, aTextWhoseFrameReachesOverTheMarginGoesOutWithItsTitle)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF titlePlace(210, 30, 690, 60);
    Deck made = deckWithTitleAt(titlePlace, LayoutTitleOnly);
    // The frame reaches from 180 to 945, over both margins, which are at 210 and 900. The words
    // are long and few, so that a little more width changes how many of them fit into a line.
    const Shape& text = made.textBox((QString(18, 'm') + ' ').repeated(4)).at(180, 110, 765, 300).lastShape();
    text.textFrame().textRange().font().setSize(14.3);
    ASSERT_EQ(takeLookWithTitleAt(titlePlace.adjusted(-160, 0, 0, 0), made.on(1)), S_OK);
    EXPECT_NEAR(made.shape(1, 1).left(), titlePlace.left() - 160, 0.1);
    // Going as far as the title would bring it to 20. The check leaves the exact place open, but
    // asks for more than 100 of the way.
    EXPECT_LT(text.left(), 80);
}

TEST(PageMargins, labelsInTheirPlacesStayBelowTheirPictures)
{
    const TestRuntime runtime;
    testApplication();
    for (const float indent : {0.f, 22.f}) { // by which they stand aside
        Deck made = deckWithTitleAt({110, 30, 516, 60}, LayoutComparison);
        // The higher number first: once 3 was gone, the last one would no longer be number 5. What
        // remains is the title and two headings, now numbers 2 and 3.
        for (const int list : {5, 3})
            made.shape(1, list).remove();
        made.shape(1, 1).textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
        std::vector<std::pair<const Shape*, const Shape*>> pairs;
        for (const float left : {157.f, 370.f, 583.f}) {
            Shape& photo = made.picture(plainImage(Qt::darkGreen)).at(left, 110, 120, 120).lastShape();
            // The smaller photo is 38 further right and 44 wide, so its middle is still at left +
            // 60, the same as that of the one 120 wide.
            if (indent > 0)
                photo.setFrame({left + 38, 110, 44, 44});
            // The first photo has no label, as there are only two headings for three photos.
            if (left < 160)
                continue;
            // Number 2 for the first pair and 3 for the second, as the list grows by one each
            // time.
            Shape& label = made.shape(1, 2 + int(pairs.size()));
            label.textFrame().textRange().setText("Pears");
            ParagraphFormat format = label.textFrame().textRange().paragraphFormat();
            format.setBulletKind(BulletNone);
            format.setFirstLineIndent(0);
            format.setLeftIndent(indent);
            format.setAlignment(AlignCenter);
            // How far the label goes beyond the photo's place at each side. As it is the same at
            // both, the middle stays at left + 60.
            const float beyond = indent > 0 ? 14 : 32;
            label.setFrame({left - beyond, 250, 120 + 2 * beyond, 36});
            label.textFrame().textRange().font().setSize(16);
            pairs.emplace_back(&photo, &label);
        }
        ASSERT_EQ(takeLookWithTitleAt({50, 30, 860, 60}, made.on(1)), S_OK);
        EXPECT_GT(pairs.back().first->left(), 600);
        // An indent of 22 narrows the line from the left only, so centred words stand 11 right of
        // the middle of their frame. That much is expected here, and 0 without an indent.
        for (const auto& [photo, label] : pairs)
            EXPECT_NEAR(shapeWordBounds(*label).center().x() - photo->frame().center().x(), indent / 2, 2);
    }
}

TEST(PageMargins, aNameStaysOnOneMiddleWithTheQuotationAboveIt)
{
    const TestRuntime runtime;
    testApplication();
    // No title on the slide nor a place for one to copy and move, so the margins come from the
    // master's title.
    Deck made = deck().slide(LayoutBlank);
    _Slide& slide = made.on(1);
    slide.master()->shapes().item(1)->setFrame({118, 60, 732, 80});
    // The sentence four times over takes several lines at size 32, the name below it is a single
    // small one. Their frames are alike, from 130 to 830, with their middle at 480.
    made.textBox(QString("We take off the time of others. ").repeated(4))
        .at(130, 120, 700, 180)
        .textBox("Olga Lebedeva, who has restored pictures in the museum for 41 years")
        .at(130, 330, 700, 50);
    for (const int text : {1, 2}) {
        made.shape(1, text).textFrame().textRange().font().setSize(text == 1 ? 32 : 16);
        made.shape(1, text).textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
    }
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Design, [&] {
            // The master itself is changed within the callback instead of assigning another
            // layout; the result of setFrame is what the change reports. The title's place goes
            // from a middle of 484 to one of 480.
            return slide.master()->shapes().item(1)->setFrame({56, 60, 848, 80});
        });
    }),
              S_OK);
    // The words are measured, not the frames, and against the middle of the page. So it doesn't
    // suffice that the two agree with each other.
    for (const int text : {1, 2})
        EXPECT_NEAR(shapeWordBounds(made.shape(1, text)).center().x(), 480, 1);
}
