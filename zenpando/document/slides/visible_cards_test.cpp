/*
 * Builds small slides and checks what keepShapesVisible does to the fills of cards, boxes and
 * panels once their page, theme or own colour has changed. The tests share one course: draw the
 * former state, take ShapeContrasts of it, recolour, call keepShapesVisible with that snapshot,
 * then look at the fill that is left. The snapshot has to come before the recolouring, since the
 * former look is known from nowhere else. Where a range of contrasts is expected, its lower limit
 * says that a card is seen, its upper one that it doesn't glare.
 */
#include "zenpando/document/slides/visible_shapes.h"

#include "zenpando/document/base/color_contrast.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/contrast.h"
#include "host/testing/deck.h"

#include <QPainter>

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;

// The same white disc is tried twice on a night that turns white. With the text box, which lies
// wholly inside its frame (320 to 440 across in 300 to 460), it bears something and may sink, so
// it stays white. Bare, it would be lost and has to take another colour.
TEST(VisibleShapes, aLargeDiscIsACardOnlyWhereItBearsSomething)
{
    const Color white = Color::fromRgb(0xFFFFFFFF);
    for (const bool bearsWords : {false, true}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        Shape& night = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFF101830)).lastShape();
        Shape& disc = *slide.shapes().addShape("ellipse", 300, 200, 160, 160);
        disc.setFill(Fill::solid(white));
        // An outline would keep the disc in sight by itself, and keepVisible could then leave the
        // fill alone in both runs.
        drawing::Outline none;
        none.setFill(Fill(drawing::FillType::None));
        disc.setLine(none);
        if (bearsWords)
            made.textBox("Supernova").at(320, 260, 120, 40);
        const ShapeContrasts before(slide);

        night.setFill(Fill::solid(white));
        ASSERT_EQ(keepShapesVisible(slide, before), S_OK);

        EXPECT_EQ(disc.fill().color() == white, bearsWords);
    }
}

// The last step of a plan, in the colour of the years above it.
TEST(VisibleShapes, aBarStandsOutAlsoWhereWordsInItsColourHavePaleCards)
{
    const Color navy = Color::fromRgb(0xFF00007D);
    drawing::Outline none;
    none.setFill(Fill(drawing::FillType::None));
    Deck made = deck().slide();
    for (const char* words : {"2026", "2027", "2028", ""})
        made.shape().at(100, 100, 43, 26).fill(navy).text(words).lastShape().setLine(none);
    const std::vector<Shape*> shapes = made.on(1).shapes().range().shapes();
    // The bars were all made at one place. Set 100 apart and 43 wide, they leave 57 points between
    // them, so that none becomes the ground of another.
    for (size_t i = 0; i < shapes.size(); ++i)
        shapes[i]->setLeft(100 + 100 * float(i));
    const ShapeContrasts before(made.on(1));

    Color ofCards(Color::Background2);
    ofCards.setBrightness(-0.05);
    for (Shape* shape : shapes) {
        shape->setFill(Fill::solid(ofCards));
        shape->textFrame().textRange().font().setColor(Color(Color::Text1));
    }
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);

    const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
    EXPECT_GT(drawing::contrast(shapes.back()->fill().color().toRgb(theme), 0xFFFFFFFF), 2);
}

TEST(VisibleShapes, paleCardsDontGlareInTheTintOfAVividColour)
{
    constexpr int quiet = 56; // between the channels
    Deck made = deck().slide();
    Shape& card = made.shape().at(400, 20, 300, 200).fill(Color::fromRgb(0xFFF5E9DB)).lastShape();
    card.lineFormat().setVisible(false);
    const ShapeContrasts before(made.on(1));
    Color tint = accent(2);
    tint.setBrightness(0.6);
    card.setFill(Fill::solid(tint));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    // The scheme colour has to survive: a fixed colour could be as quiet, but wouldn't follow the
    // theme any more.
    EXPECT_EQ(card.fill().color().getScheme(), Color::Accent2);
    EXPECT_LT(chromaOf(card.fill().color().toRgb(made.on(1).themeAgent().interpreter())), quiet);
}

// Page and card end in the very same colour, although the card was a little lighter than its page
// before. It has to come back faintly, with a contrast between 1.05 and 1.3: lighter than a dark
// page, but darker than a light one.
TEST(VisibleShapes, paleCardsDontMeltIntoTheirGround)
{
    for (const bool isLighter : {true, false}) { // on dark ground, on a light one
        Deck made = deck().slide();
        if (isLighter)
            made.theme("dark");
        Shape& page = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFFEFF0EB)).lastShape();
        Shape& card = made.shape().at(100, 100, 700, 300).fill(Color::fromRgb(0xFFFFFFFF)).lastShape();
        for (Shape* shape : {&page, &card})
            shape->lineFormat().setVisible(false);
        const ShapeContrasts before(made.on(1));
        const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
        const QRgb present = Color(Color::Background1).toRgb(theme);
        page.setFill(Fill::solid(Color(Color::Background1)));
        card.setFill(Fill::solid(Color(Color::Background1)));
        ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
        const QRgb now = card.fill().color().toRgb(theme);
        EXPECT_GT(drawing::contrast(now, present), 1.05) << isLighter;
        EXPECT_LT(drawing::contrast(now, present), 1.3) << isLighter;
        EXPECT_EQ(qGray(now) > qGray(present), isLighter);
    }
}

// The card at the top lies on the page, the other one on art of its own colour, from which it
// never stood out. Once all four shapes are navy, only the first gives a reason to be raised; the
// second gets the same colour through keepCardsAlike.
TEST(VisibleShapes, equalCardsKeepOneColourWhereSomeLieOnArtAsFaint)
{
    constexpr QRgb faint = 0xFF2B3235, navy = 0xFF0F2C52;
    Deck made = deck().slide();
    Shape& page = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFF202426)).lastShape();
    Shape& art = made.shape().at(0, 290, 400, 250).fill(Color::fromRgb(faint)).lastShape();
    Shape& card = made.shape().at(40, 40, 276, 160).fill(Color::fromRgb(faint)).lastShape();
    Shape& other = made.shape().at(40, 320, 276, 160).fill(Color::fromRgb(faint)).lastShape();
    for (Shape* shape : {&page, &art, &card, &other})
        shape->lineFormat().setVisible(false);
    const ShapeContrasts before(made.on(1));
    for (Shape* shape : {&page, &art, &card, &other})
        shape->setFill(Fill::solid(Color::fromRgb(navy)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
    EXPECT_GT(drawing::contrast(card.fill().color().toRgb(theme), navy), 1.05);
    EXPECT_EQ(other.fill(), card.fill());
}

TEST(VisibleShapes, strongBoxesWithWordsAreClearlySeenOnADarkPageAndPanelsStayDarkThere)
{
    for (const auto& [words, least, most] : {std::tuple("Ring the bell", 1.7F, 2.5F), {"", 1.35F, 1.6F}}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        Shape& box = made.shape().at(100, 100, 300, 200).fill(Color::fromRgb(0xFF3B4256)).text(words).lastShape();
        box.lineFormat().setVisible(false);
        const ShapeContrasts before(slide);
        const QRgb night = 0xFF0F172E;
        // The mapping has to turn along with the page: keepVisible asks whether Background1 is
        // dark, and wouldn't take the slide for a dark one by its background fill alone.
        slide.setColorMapping(drawing::SchemeColorMapping::dark());
        slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(night)));
        // words[0] is the closing zero where there are no letters. Such a box gets exactly the
        // colour of the page, the other one a shade slightly above it.
        box.setFill(Fill::solid(Color::fromRgb(words[0] ? 0xFF1B2747 : night)));
        ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
        const float now = drawing::contrast(box.fill().color().toRgb(slide.themeAgent().interpreter()), night);
        EXPECT_GE(now, least) << words;
        EXPECT_LE(now, most) << words;
    }
}

TEST(VisibleShapes, likeCardsGoOnBearingWhiteWords)
{
    Deck made = deck().slide();
    std::vector<Shape*> cards;
    for (const QRgb color : {0xFF2F6080, 0xFF86A8C4}) {
        Shape& card = made.shape().at(20 + 300 * int(cards.size()), 20, 200, 200).text("01").lastShape();
        card.setFill(Fill::solid(Color::fromRgb(color)));
        card.textFrame().textRange().font().setColor(Color(Color::Background1));
        card.textFrame().textRange().font().setSize(32);
        cards.push_back(&card);
    }
    const ShapeContrasts before(made.on(1));
    cards[0]->setFill(Fill::solid(Color::fromRgb(0xFFD9B26A)));
    cards[1]->setFill(Fill::solid(Color::fromRgb(0xFFA0C4B4)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    for (const Shape* card : cards)
        EXPECT_GE(drawing::contrast(card->fill().color().toRgb(), 0xFFFFFFFF), drawing::visibleContrast);
}

// Dark words ask for a pale card, so the accent has to end light enough for black to have a
// contrast of 6.5 on it. In the second run the words have turned to Background1 meanwhile; the
// page is still light, and the card has to end pale all the same.
TEST(VisibleShapes, paleCardsStayPaleUnderDarkWords)
{
    for (const bool haveWordsTurned : {false, true}) {
        Deck made = deck().slide();
        Shape& card = made.shape().at(20, 20, 200, 200).text("Plan").lastShape();
        card.setFill(Fill::solid(Color::fromRgb(haveWordsTurned ? 0xFFC3D69B : 0xFFF2B005)));
        Font words = card.textFrame().textRange().font();
        words.setColor(Color(Color::Text1));
        const ShapeContrasts before(made.on(1));
        card.setFill(Fill::solid(accent(1)));
        words.setColor(Color(haveWordsTurned ? Color::Background1 : Color::Text1));
        ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
        EXPECT_EQ(card.fill().color().getScheme(), Color::Accent1);
        EXPECT_GE(drawing::contrast(card.fill().color().toRgb(made.on(1).themeAgent().interpreter()), 0xFF000000), 6.5);
    }
}

// On a blue that is neither, whatever the colour that a change has given the words meanwhile.
TEST(VisibleShapes, cardsGrowDarkForSmallLightWordsAndLightForDarkOnes)
{
    constexpr QRgb wine = 0xFF7A1F2B, orange = 0xFFF4A71D, white = 0xFFFFFFFF, black = 0xFF000000;
    Color blue = accent(1);
    blue.setBrightness(0.15);
    for (const auto& [former, words] : {std::pair(wine, white), {orange, black}}) {
        Deck made = deck().slide();
        Shape& card = made.shape().at(20, 20, 200, 60).text("Plan").fill(Color::fromRgb(former)).lastShape();
        Font letters = card.textFrame().textRange().font();
        letters.setSize(14);
        letters.setColor(Color::fromRgb(words));
        const ShapeContrasts before(made.on(1));
        card.setFill(Fill::solid(blue));
        // White is set in both runs, also where the words were black. If the present colour
        // counted, the second card would grow dark and miss the 7 that black needs.
        letters.setColor(Color::fromRgb(white));
        ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
        const QRgb now = card.fill().color().toRgb(made.on(1).themeAgent().interpreter());
        EXPECT_GE(drawing::contrast(now, words), words == white ? 4.5 : 7);
    }
}

// At 13 points white words need readableContrast, at 32 points 2.5 is enough. So the teal has to
// be darkened in the first run and left exactly as it is in the second.
TEST(VisibleShapes, anAccentOfTheThemeGrowsDarkForSmallWhiteWordsOnly)
{
    for (const auto& [size, needed] : {std::pair(13, drawing::readableContrast), {32, 2.5F}}) {
        Deck made = deck().slide();
        drawing::ThemeColorScheme colors = made.on(1).colorScheme();
        colors.setColor(Color::Accent2, Color::fromRgb(0xFF8E2F5C));
        ASSERT_EQ(made.on(1).setColorScheme(colors), S_OK);
        Shape& card = made.shape().at(20, 20, 200, 80).text("Winter").fill(accent(2)).lastShape();
        card.textFrame().textRange().font().setSize(float(size));
        card.textFrame().textRange().font().setColor(Color::fromRgb(0xFFFFFFFF));
        const ShapeContrasts before(made.on(1));
        constexpr QRgb teal = 0xFF2A9D9B;
        colors.setColor(Color::Accent2, Color::fromRgb(teal));
        ASSERT_EQ(made.on(1).setColorScheme(colors), S_OK);
        ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
        const QRgb now = card.fill().color().toRgb(made.on(1).themeAgent().interpreter());
        EXPECT_GE(drawing::contrast(now, 0xFFFFFFFF), needed);
        EXPECT_EQ(now == teal, size == 32);
    }
}

// Beside a dark neighbour the cyan card grows darker for its small white words. Beside one in
// exactly the shade that it would take, it has to stay cyan, or two steps would look like one;
// wouldJoinAnother is asked about this.
TEST(VisibleShapes, anAccentDoesntTakeTheShadeOfTheStepBesideIt)
{
    constexpr QRgb cyan = 0xFF16A0D0;
    // Lives outside the loop, as the first run finds the shade that the second one gives to the
    // neighbour. The runs can't be swapped.
    QRgb shade = 0xFF1B2A41;
    for (const bool isBesideItsShade : {false, true}) {
        Deck made = deck().slide();
        drawing::ThemeColorScheme colors = made.on(1).colorScheme();
        colors.setColor(Color::Accent2, Color::fromRgb(0xFF2E75B6));
        ASSERT_EQ(made.on(1).setColorScheme(colors), S_OK);
        Shape& first = made.shape().at(20, 20, 200, 80).text("").fill(Color::fromRgb(0xFF5B9BD5)).lastShape();
        Shape& next = made.shape().at(240, 20, 200, 80).text("Then").fill(accent(2)).lastShape();
        next.textFrame().textRange().font().setSize(13);
        next.textFrame().textRange().font().setColor(Color::fromRgb(0xFFFFFFFF));
        const ShapeContrasts before(made.on(1));
        first.setFill(Fill::solid(Color::fromRgb(shade)));
        colors.setColor(Color::Accent2, Color::fromRgb(cyan));
        ASSERT_EQ(made.on(1).setColorScheme(colors), S_OK);
        ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
        shade = next.fill().color().toRgb(made.on(1).themeAgent().interpreter());
        EXPECT_EQ(shade == cyan, isBesideItsShade);
    }
}

// The panel has no words. What asks for a pale ground is the black bar in the transparent picture,
// which ShapeContrasts counts like dark words on the panel's colour.
TEST(VisibleShapes, panelsStayPaleUnderDrawingsInDarkLines)
{
    QImage lines(400, 300, QImage::Format_ARGB32);
    lines.fill(Qt::transparent);
    // The painter is a temporary and ends with this statement, so the image is finished when the
    // slide takes it.
    QPainter(&lines).fillRect(20, 20, 360, 4, Qt::black);
    Deck made = deck().slide();
    Shape& panel = made.shape().at(100, 60, 700, 440).fill(Color::fromRgb(0xFF54C4ED)).lastShape();
    made.picture(lines).at(200, 100, 400, 300);
    const ShapeContrasts before(made.on(1));
    panel.setFill(Fill::solid(accent(1)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    EXPECT_GE(drawing::contrast(panel.fill().color().toRgb(made.on(1).themeAgent().interpreter()), 0xFF000000), 6.5);
}

// Whose ground runs from white to a colour.
TEST(VisibleShapes, whiteBoxesAndSpeechBubblesOfADarkPageAreSeenOnAWhiteOne)
{
    // The upper limits follow from the lower ones: the box has to end between 1.1 and 1.3 against
    // white, the bubble between 1.25 and 1.45.
    for (const auto& [form, least] : {std::pair("rect", 1.1f), {"wedgeRoundRectCallout", 1.25f}}) {
        SCOPED_TRACE(form);
        Deck made = deck().slide();
        Shape& page = *made.on(1).background().item(1);
        page.setFill(Fill::solid(Color::fromRgb(0xFF14284B)));
        Shape& card = *made.on(1).shapes().addShape(form, 100, 100, 200, 120);
        card.textFrame().textRange().setText("Due in May");
        card.setFill(Fill::solid(Color::fromRgb(0xFFFFFFFF)));
        card.lineFormat().setVisible(false);
        const ShapeContrasts before(made.on(1));
        page.setFill(Fill::solid(Color(Color::Background1)));
        ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
        const QRgb now = card.fill().color().toRgb(made.on(1).themeAgent().interpreter());
        EXPECT_GT(drawing::contrast(now, 0xFFFFFFFF), least);
        EXPECT_LT(drawing::contrast(now, 0xFFFFFFFF), least + 0.2f);
    }
}

// The page takes the colour of the card, but the blue line still shows where it ends. So the fill
// must not be raised: it stays the scheme colour itself, not a grey near it.
TEST(VisibleShapes, whiteCardsWithAnEdgeStayEqual)
{
    Deck made = deck().slide();
    Shape& page = *made.on(1).background().item(1);
    page.setFill(Fill::solid(Color::fromRgb(0xFFEAF0DC)));
    Shape& card = made.shape().at(20, 20, 200, 200).text("Plan").fill(Color(Color::Background1)).lastShape();
    drawing::Outline line = card.line();
    line.setFill(Fill::solid(Color::fromRgb(0xFF205080)));
    card.setLine(line);
    const ShapeContrasts before(made.on(1));
    page.setFill(Fill::solid(Color(Color::Background1)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    EXPECT_EQ(card.fill().color(), Color(Color::Background1));
}

// The floor leaves 15 points of wall on each side, as 130 - 115 = 15 and 715 - 700 = 15. The walls
// lie between the night and the white floor, so their new colour needs a contrast of 3 to both;
// one close to either would lose an edge.
TEST(VisibleShapes, blackWallsAroundAWhiteFloorStandOutOnADarkPage)
{
    const Color white = Color::fromRgb(0xFFFFFFFF);
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& page = *slide.background().item(1);
    page.setFill(Fill::solid(white));
    Shape& walls = made.shape().at(115, 122, 600, 300).fill(Color::fromRgb(0xFF222222)).lastShape();
    walls.lineFormat().setVisible(false);
    made.shape().at(130, 137, 570, 270).fill(white);
    const ShapeContrasts before(slide);
    const QRgb night = 0xFF101830;
    slide.setColorMapping(drawing::SchemeColorMapping::dark());
    page.setFill(Fill::solid(Color::fromRgb(night)));
    ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
    const QRgb now = walls.fill().color().toRgb(slide.themeAgent().interpreter());
    EXPECT_GE(drawing::contrast(now, night), 3);
    EXPECT_GE(drawing::contrast(now, 0xFFFFFFFF), 3);
}
