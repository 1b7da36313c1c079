/*
 * Plays a change of look on small slides and checks which colours the things on them end in.
 * Except for the last test, which asks accentsLike directly, the path is the same: build shapes in
 * their former colours, take a ShapeContrasts of the slide, recolour shapes or page as a new
 * design would, then pass that record to keepShapesVisible and read the colours back. The record
 * has to be taken before the recolouring, or the former colours would be lost. Each test builds
 * its own decks, so none depends on another.
 */
#include "zenpando/document/slides/colours/shared_colors.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/visible_shapes.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;

namespace
{

constexpr QRgb orange = 0xFFED7703, red = 0xFFFF0000, green = 0xFF00B050;

Font fontOf(const Shape& shape)
{
    return shape.textFrame().textRange().font();
}

Color lineOf(const Shape& shape)
{
    return shape.line().fill()->color();
}

// Works on a copy of the outline, which reaches the shape with setLine at the end. The width is 2
// before and after a recolouring, so it can't be what makes an arrow weaker.
void setLine(Shape& shape, const Color& color)
{
    drawing::Outline line = shape.line();
    line.setFill(Fill::solid(color));
    line.setWidth(2);
    shape.setLine(line);
}

Shape& addArrow(Deck& made, double y, const Color& color)
{
    Shape& arrow = *made.on(1).shapes().addLine(500, y, 700, y + 20);
    setLine(arrow, color);
    return arrow;
}

} // namespace

TEST(SharedColors, whatSharedAColourSharesOneAgain)
{
    Deck made = deck().slide();
    std::vector<Shape*> nodes;
    for (int i = 0; i < 3; ++i)
        nodes.push_back(&made.shape().at(20 + 60 * i, 20, 40, 40).fill(Color::fromRgb(orange)).lastShape());
    Shape& arrow = addArrow(made, 40, Color::fromRgb(orange));
    Shape& label = made.textBox("Copies").at(20, 100, 200, 40).lastShape();
    fontOf(label).setColor(Color::fromRgb(orange));
    // The orange goes to the six letters of the first paragraph alone, so this colour belongs to a
    // stretch of a text and not to a whole shape.
    const TextRange heading =
        made.textBox("Copies\rOne for each").at(20, 200, 200, 80).lastShape().textFrame().textRange().characters(0, 6);
    heading.font().setColor(Color::fromRgb(orange));
    const ShapeContrasts before(made.on(1));

    // One orange is scattered over accents 1, 3 and 6 and the text colour. Two of the three equal
    // nodes get accent 1, and that is where all six things have to meet again.
    nodes[0]->setFill(Fill::solid(accent(1)));
    nodes[1]->setFill(Fill::solid(accent(3)));
    nodes[2]->setFill(Fill::solid(accent(1)));
    setLine(arrow, accent(6));
    fontOf(label).setColor(Color(Color::Text1));
    heading.font().setColor(accent(3));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    for (const Shape* node : nodes)
        EXPECT_EQ(node->fill().color(), accent(1));
    // Compares the accent without its brightness, so the arrow may end in a darker or lighter
    // shade of it, while the nodes and the words must match exactly.
    EXPECT_EQ(lineOf(arrow).getScheme(), Color::Accent1);
    EXPECT_EQ(fontOf(label).color(), accent(1));
    EXPECT_EQ(heading.font().color(), accent(1));
}

// Shape and heading start in the same Text1, and the shape alone is moved to accent 2. Sharing a
// former colour would pull the heading along, which must not happen with the colour that ordinary
// words have.
TEST(SharedColors, aHeadingInTheColourOfAllTextsDoesntFollowAnArrow)
{
    Deck made = deck().slide();
    drawing::ThemeColorScheme yellow = made.on(1).colorScheme();
    yellow.setColor(0, Color::fromRgb(0xFFB08000));
    ASSERT_EQ(made.on(1).setColorScheme(yellow), S_OK);
    Shape& arrow = made.shape().at(20, 200, 140, 140).fill(Color(Color::Text1)).lastShape();
    Shape& heading = made.textBox("The cycle").at(20, 20, 600, 60).lastShape();
    fontOf(heading).setColor(Color(Color::Text1));
    const ShapeContrasts before(made.on(1));

    arrow.setFill(Fill::solid(accent(2)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    EXPECT_EQ(fontOf(heading).color(), Color(Color::Text1));
}

// By count there is a tie, three discs in accent 2 against two cards and a bar in accent 1. By
// area there is none: 2 x 400 x 150 + 960 x 20 = 139200 against 3 x 40 x 40 = 4800. The bar has to
// stay with the cards, whichever colour these end in.
TEST(SharedColors, aBarStaysInTheColourOfLargeCards)
{
    Deck made = deck().slide();
    std::vector<Shape*> cards, discs;
    for (int i = 0; i < 2; ++i)
        cards.push_back(&made.shape().at(300, 20 + 200 * i, 400, 150).fill(Color::fromRgb(orange)).lastShape());
    for (int i = 0; i < 3; ++i)
        discs.push_back(&made.shape().at(20, 20 + 80 * i, 40, 40).fill(Color::fromRgb(orange)).lastShape());
    Shape& bar = made.shape().at(0, 520, 960, 20).fill(Color::fromRgb(orange)).lastShape();
    const ShapeContrasts before(made.on(1));
    for (Shape* disc : discs)
        disc->setFill(Fill::solid(accent(2)));
    for (Shape* one : {cards[0], cards[1], &bar})
        one->setFill(Fill::solid(accent(1)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    EXPECT_EQ(bar.fill(), cards[0]->fill());
}

// Red counts as a sign here when green stands beside it. In the second round the other arrow was
// orange, and the red one must not go back to its red.
TEST(SharedColors, redAndGreenGoOnSayingNoAndYes)
{
    for (const bool areBoth : {true, false}) {
        Deck made = deck().slide();
        Shape& wrong = addArrow(made, 40, Color::fromRgb(red));
        Shape& right = addArrow(made, 80, Color::fromRgb(areBoth ? green : orange));
        const ShapeContrasts before(made.on(1));
        setLine(wrong, accent(1));
        setLine(right, accent(5));
        ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
        EXPECT_EQ(lineOf(wrong) == Color::fromRgb(red), areBoth);
        EXPECT_EQ(lineOf(right) == Color::fromRgb(green), areBoth);
    }
}

// There is no green on this slide, yet the red must return: the cross covers the disc with 10 to
// spare on each side, and both get accent 2, in which the cross couldn't be told from the disc.
TEST(SharedColors, aRedCrossNeverTakesTheColourOfWhatItCrossesOut)
{
    Deck made = deck().slide();
    Shape& disc = *made.on(1).shapes().addShape("ellipse", 100, 100, 60, 60);
    Shape& cross = *made.on(1).shapes().addShape("mathMultiply", 90, 90, 80, 80);
    disc.setFill(Fill::solid(Color::fromRgb(orange)));
    cross.setFill(Fill::solid(Color::fromRgb(red)));
    const ShapeContrasts before(made.on(1));
    for (Shape* shape : {&disc, &cross})
        shape->setFill(Fill::solid(accent(2)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    EXPECT_EQ(cross.fill().color(), Color::fromRgb(red));
}

// The former magenta has a contrast of about 6.7 to white. The new accent may stay, but not at a
// brightness of 0.6: the shade has to be strong enough to read by.
TEST(SharedColors, strongArrowsStayStrongInTheirNewColour)
{
    Deck made = deck().slide();
    Shape& arrow = addArrow(made, 40, Color::fromRgb(0xFFAF007C));
    const ShapeContrasts before(made.on(1));
    Color pale = accent(1);
    pale.setBrightness(0.6);
    setLine(arrow, pale);
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    EXPECT_EQ(lineOf(arrow).getScheme(), Color::Accent1);
    EXPECT_GE(drawing::contrast(lineOf(arrow).toRgb(made.on(1).themeAgent().interpreter()), 0xFFFFFFFF),
              drawing::readableContrast);
}

// On white the slate reaches a contrast of about 9.9 and the new coral about 3.9. The untouched
// arrow still has the slate, so the changed one returns to it rather than drawing its fellow into
// the coral.
TEST(SharedColors, aFaintLineTakesTheClearColourOfItsFellows)
{
    constexpr QRgb slate = 0xFF3C4353;
    Deck made = deck().slide();
    const Shape& clear = addArrow(made, 40, Color::fromRgb(slate));
    Shape& faint = addArrow(made, 140, Color::fromRgb(slate));
    const ShapeContrasts before(made.on(1));
    setLine(faint, Color::fromRgb(0xFFE0503F));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    EXPECT_EQ(lineOf(clear), Color::fromRgb(slate));
    EXPECT_EQ(lineOf(faint), Color::fromRgb(slate));
}

TEST(SharedColors, greyArrowsStandOutOnADarkPageAsWell)
{
    constexpr QRgb navy = 0xFF0F172A, grey = 0xFF666666;
    Deck made = deck().slide();
    const Shape& arrow = addArrow(made, 40, Color::fromRgb(grey));
    const ShapeContrasts before(made.on(1));
    made.on(1).background().item(1)->setFill(Fill::solid(Color::fromRgb(navy)));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    // On white the grey has a contrast of about 5.7, so at least 4.0 is asked for on the navy.
    // Left as it is, the grey would have about 3.1 there and fail.
    EXPECT_GE(drawing::contrast(lineOf(arrow).toRgb(), navy), 0.7f * drawing::contrast(grey, 0xFFFFFFFF));
}

TEST(SharedColors, onALightPageAYellowRouteShinesAndAGreyOneStaysGrey)
{
    constexpr QRgb yellow = 0xFFFFC000, grey = 0xFFA5A5A5, olive = 0xFF806000;
    Deck made = deck().slide();
    // The page's first fill is kept to be put back later: here the former look is the dark one,
    // and the change leads to the light page.
    const Fill white = made.on(1).background().item(1)->fill();
    made.on(1).background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFF0F172A)));
    const Shape &next = addArrow(made, 40, Color::fromRgb(yellow)), &old = addArrow(made, 140, Color::fromRgb(grey));
    const ShapeContrasts before(made.on(1));
    made.on(1).background().item(1)->setFill(white);
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    EXPECT_GE(drawing::contrast(lineOf(next).toRgb(), 0xFFFFFFFF), drawing::visibleContrast);
    // Olive is the yellow at half its channels, with 128 between the highest and the lowest.
    // Merely darkening the yellow that far would make it visible but dull, so more chroma than
    // that is required.
    EXPECT_GT(chromaOf(lineOf(next).toRgb()), chromaOf(olive));
    EXPECT_FALSE(lineOf(old).isScheme()) << "whose words may be purple";
    EXPECT_GE(drawing::contrast(lineOf(old).toRgb(), 0xFFFFFFFF), drawing::visibleContrast);
}

// Both signs get accent 1 at a brightness of -0.6 while the page turns dark. The one without
// letters must rise above -0.5 to stand out from the page; the one with letters has to stay at
// -0.5 or below, as its words need the dark ground.
TEST(SharedColors, signsWithoutWhiteLettersAreBrighterOnADarkPage)
{
    constexpr QRgb night = 0xFF0F172A;
    for (const bool bearsLetters : {false, true}) {
        Deck made = deck().slide();
        Shape& page = *made.on(1).background().item(1);
        page.setFill(Fill::solid(Color::fromRgb(0xFFFFFFFF)));
        Shape& sign = made.shape().at(100, 100, 80, 80).fill(Color::fromRgb(0xFFC4161C)).lastShape();
        if (bearsLetters)
            sign.textFrame().textRange().setText("112");
        const ShapeContrasts before(made.on(1));
        Color shade = accent(1);
        shade.setBrightness(-0.6);
        sign.setFill(Fill::solid(shade));
        page.setFill(Fill::solid(Color::fromRgb(night)));
        ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
        EXPECT_EQ(sign.fill().color().brightness() > -0.5, !bearsLetters);
    }
}

// Two labels turn from teal to a red about 9 degrees of hue away from the warning's. They
// outnumber the warning, which wasn't recoloured, and still it must keep its exact colour.
TEST(SharedColors, aWarningThatHasStayedRedGivesNoWayToWhatTurnsRed)
{
    const Color warning = Color::fromRgb(0xFFB83227), teal = Color::fromRgb(0xFF1F4E5F);
    Deck made = deck().slide();
    std::vector<Shape*> labels;
    for (const float top : {100, 200, 300}) {
        labels.push_back(&made.textBox("In time").at(20, top, 300, 40).lastShape());
        fontOf(*labels.back()).setColor(top == 300 ? warning : teal);
    }
    const ShapeContrasts before(made.on(1));
    fontOf(*labels[0]).setColor(Color::fromRgb(0xFFC0303A));
    fontOf(*labels[1]).setColor(Color::fromRgb(0xFFC0303A));
    ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
    EXPECT_EQ(fontOf(*labels[2]).color(), warning);
}

// Accent 2 has 71 between its channels and accent 5 has 109, with hues only about 26 degrees
// apart. Asked for accent 2's own value, the order must go by nearness of hue and not let the more
// vivid neighbour come first.
TEST(SharedColors, anAccentIsTheMostLikeItselfHoweverDull)
{
    Deck made = deck().slide();
    drawing::ThemeColorScheme scheme = made.on(1).colorScheme();
    scheme.setColor(Color::Accent2, Color::fromRgb(0xFF84CBC3));
    scheme.setColor(Color::Accent5, Color::fromRgb(0xFF7FC9EC));
    ASSERT_EQ(made.tool().change([&] { return made.on(1).master()->setColorScheme(scheme); }), S_OK);
    EXPECT_EQ(accentsLike(0xFF84CBC3, made.on(1).themeAgent().interpreter()).front(), Color(Color::Accent2));
}
