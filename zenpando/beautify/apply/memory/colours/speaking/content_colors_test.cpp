/*
 * Builds small decks and checks which colours on a slide survive a new look and which give way to
 * it. A test draws its shapes first, then recolours them or turns the page inside a callback given
 * to changeColors or changeLook, which plays the part of the look, and reads the same shapes again
 * once that call has returned. The outcome hangs on the whole slide: how often a colour comes
 * back, whether the master, the title or other slides show it too, and what lies beside or below.
 * So a shape that no assertion mentions still decides the result.
 */
#include "zenpando/beautify/apply/memory/changed_colors_test.h"
#include "zenpando/beautify/apply/memory/colours/look_colors.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/document/base/color_contrast.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shapenode.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

#include <array>

using drawing::Color;
using drawing::Fill;

namespace
{

constexpr QRgb blue = 0xFF2E75B6, orange = 0xFFF39200;

// Gives a fixed RGB value that refers to no theme colour, in contrast to the accents that the
// looks below hand out. A shape that equals plain() of its first colour after the change has
// therefore got that colour back.
Fill plain(QRgb color)
{
    return Fill::solid(Color::fromRgb(color));
}

// Adds a shape and returns a reference to it, which tests keep while they add more shapes and
// change the look. The edge has a colour of its own because a "line" has nothing else to show:
// there the fill stays empty and `edge` carries the colour. For solid forms most callers pass the
// same colour twice, so that no second one comes into play.
Shape& draw(Deck& made, const char* form, const QRectF& frame, const Fill& fill, QRgb edge)
{
    Shape& shape = made.shape().lastShape();
    shape.setFrame(frame);
    shape.drawing().setGeometry(drawing::Geometry2D(QByteArray(form)));
    shape.setFill(fill);
    drawing::Outline line;
    line.setFill(plain(edge));
    // Outline widths are in EMU, 12700 to the point, so this is 76200. Tests that need a thinner
    // line set it again afterwards.
    line.setWidth(6 * 12700); // points
    shape.setLine(line);
    return shape;
}

} // namespace

TEST(ContentColors, theNameOfACurveStaysInTheDarkerShadeOfItsColour)
{
    // Declared before the deck, so it is destroyed after it: locals go in reverse order.
    const TestRuntime runtime;
    testApplication();
    // Equal to none of the lines, only a darker orange. A search for the very same value would
    // find no partner for the name.
    constexpr QRgb darkOrange = 0xFFC46A00;
    Deck made = deck().slide();
    // The step is added before use, so the lines start at 140, 180, 220 and 260. The orange pair
    // comes first and has the name, at 150 to 190, to its right. Two lines to a colour make both
    // colours come back.
    double top = 100;
    for (const QRgb color : {orange, orange, blue, blue})
        draw(made, "line", {100, top += 40, 300, 30}, Fill(), color);
    Font name = made.textBox("One more episode").at(450, 150, 150, 40).lastShape().textFrame().textRange().font();
    name.setColor(Color::fromRgb(darkOrange));
    ASSERT_EQ(changeColors(made, [&] { return name.setColor(accent(1)); }), S_OK);
    // The font handle was taken before the change and is read after it, so this sees what the text
    // has now.
    EXPECT_EQ(name.color(), Color::fromRgb(darkOrange));
}

TEST(ContentColors, panelsThatAProgramHasLaidThereFollowEachLook)
{
    const TestRuntime runtime;
    testApplication();
    // The extension that marks a shape as a design element. It is the only difference between the
    // two runs: the strips have the same colours, places and new accents in both.
    const char* mark = "<p:extLst><p:ext uri=\"{386F3935-93C4-4BCD-93E2-E3B085C9AB24}\"><p16:designElem "
                       "xmlns:p16=\"http://schemas.microsoft.com/office/powerpoint/2015/main\" val=\"1\"/></p:ext>"
                       "</p:extLst>";
    for (const bool isMarked : {false, true}) {
        Deck made = deck().slide();
        std::vector<Shape*> strips;
        for (const QRgb color : {blue, blue, orange})
            strips.push_back(
                &draw(made, "rect", {60 + 280.0 * double(strips.size()), 40, 270, 20}, plain(color), color));
        // The mark is set in a change of its own, finished before the look starts, so that it
        // already belongs to the slide as it was. The run without marks makes the same change with
        // nothing in it.
        ASSERT_EQ(made.tool().change([&] {
            for (const Shape* strip : strips)
                if (isMarked)
                    made.on(1).journal().insertXml(shapenode::applicationProperties(strip->node()), mark);
            return S_OK;
        }),
                  S_OK);
        ASSERT_EQ(changeColors(made,
                               [&] {
                                   // The first two strips share an accent and the third gets
                                   // another, so the look itself still tells them apart as before.
                                   for (size_t i = 0; i < strips.size(); ++i)
                                       strips[i]->setFill(Fill::solid(accent(i < 2 ? 5 : 6)));
                                   return S_OK;
                               }),
                  S_OK);
        // One comparison for both runs: without the mark the strip must be blue again, with it the
        // strip must be anything but blue.
        EXPECT_EQ(strips[0]->fill() == plain(blue), !isMarked);
    }
}

TEST(ContentColors, accentsThatALookHasGivenGoWithIt)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isGiven : {false, true}) {
        Deck made = deck().slide();
        // Two boxes in one accent and one in another: the pattern that would otherwise be kept,
        // here in theme colours instead of fixed ones.
        for (const int number : {1, 1, 2})
            made.shape().at(60 + 280 * made.on(1).shapes().count(), 200, 200, 100).fill(accent(number));
        ASSERT_EQ(made.tool().change([&] {
            // The tag on the master is what tells that a look has given these accents. It has to
            // be there before changeColors.
            if (isGiven)
                made.on(1).master()->tags().add(recoloredCopy, "1");
            return S_OK;
        }),
                  S_OK);
        // The last box, the one in accent 2. Only this one is recoloured.
        Shape& box = *made.on(1).shapes().range().shapes().back();
        ASSERT_EQ(changeColors(made,
                               [&] {
                                   box.setFill(Fill::solid(accent(5)));
                                   return S_OK;
                               }),
                  S_OK);
        // With the tag the new accent stays. Without it the box must have lost accent 5 again; the
        // test leaves open in what form its former colour is written.
        EXPECT_EQ(box.fill() == Fill::solid(accent(5)), isGiven);
    }
}

TEST(ContentColors, theDarkMouthOfAJugStaysDarkInItsBrightRim)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb dark = 0xFF4A1F30, green = 0xFFA5BF6B, rim = 0xFFD9416B;
    Deck made = deck().slide();
    // The only shape here whose edge differs from its fill. It ends at 130, just where the body of
    // the jug begins, so the two touch.
    Shape& mouth = draw(made, "ellipse", {100, 100, 100, 30}, plain(dark), rim);
    draw(made, "rect", {110, 130, 80, 160}, plain(green), green);
    // Two triangles in one blue give the slide a colour that comes back, apart from the jug.
    draw(made, "triangle", {300, 60, 90, 38}, plain(blue), blue);
    draw(made, "triangle", {300, 160, 90, 38}, plain(blue), blue);
    ASSERT_EQ(changeColors(made,
                           [&] {
                               // The slide needs a background of its own before that can be
                               // filled, as it shows the master's until then. The new page is
                               // nearly as dark as the mouth, which must nevertheless not be
                               // brightened, since the rim sets it off.
                               made.on(1).setFollowMasterBackground(false);
                               made.on(1).background().item(1)->setFill(plain(0xFF0F1830));
                               mouth.setFill(Fill::solid(accent(1)));
                               return made.on(1).setColorMapping(drawing::SchemeColorMapping::dark());
                           }),
              S_OK);
    EXPECT_EQ(mouth.fill(), plain(dark));
}

TEST(ContentColors, theLastStepInAnotherColourLetsTheOthersFollowTheDeck)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb green = 0xFF2F5D50;
    Deck made = deck().slide();
    // The band on the master makes green a colour of the deck, although three steps share it. That
    // leaves orange as the only colour that the deck hasn't, and it occurs once.
    made.on(1).master()->shapes().addShape("rect", 0, 0, 960, 60)->setFill(plain(green));
    std::vector<Shape*> steps;
    for (const QRgb color : {green, green, green, orange})
        steps.push_back(&draw(made, "homePlate", {40 + 200 * double(steps.size()), 200, 180, 80}, plain(color), color));
    ASSERT_EQ(changeColors(made,
                           [&] {
                               for (int i = 0; i < 3; ++i)
                                   steps[size_t(i)]->setFill(Fill::solid(accent(1)));
                               return S_OK;
                           }),
              S_OK);
    // Says only that green has gone, not which colour has come, so a shade fitted to the new look
    // would pass too.
    EXPECT_NE(steps.front()->fill(), plain(green));
}

TEST(ContentColors, numbersInTheDecksColourAndAGreyTakeTurnsInAnyLook)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb grey = 0xFF3B3B3B, ofTitle = 0xFFC8102E;
    for (const bool isOfTheme : {true, false}) {
        Deck made = deck().slide(LayoutTitleOnly);
        // The accent as the theme resolves it now, written as a fixed value. The alpha byte is
        // filled in so that the value can be compared with and used like the constants, which all
        // have FF there.
        const QRgb main = Color(Color::Accent1).toRgb(made.on(1).themeAgent().interpreter()) | 0xFF000000;
        // In one run the colour is the deck's through the theme, in the other through the title
        // alone. Both must lead to the same result.
        const QRgb own = isOfTheme ? main : ofTitle;
        TextRange title = made.on(1).shapes().item(1)->textFrame().textRange();
        title.setText("Whom to call");
        title.font().setColor(Color::fromRgb(own));
        std::vector<Shape*> numbers;
        for (const QRgb color : {own, grey, own, grey, own})
            numbers.push_back(
                &draw(made, "ellipse", {350, 120 + 80 * double(numbers.size()), 50, 50}, plain(color), color));
        ASSERT_EQ(changeColors(made,
                               [&] {
                                   // Only the coloured numbers are changed. The grey ones at 1 and
                                   // 3 are left alone by the look, and the check on number 1 makes
                                   // sure that nothing else touches them either.
                                   for (const size_t number : {0, 2, 4})
                                       numbers[number]->setFill(Fill::solid(accent(2)));
                                   return S_OK;
                               }),
                  S_OK);
        EXPECT_EQ(numbers[0]->fill(), Fill::solid(accent(2))) << isOfTheme;
        EXPECT_EQ(numbers[1]->fill(), plain(grey));
    }
}

TEST(ContentColors, theSunTheMoonAndTheEarthKeepTheirColours)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb grey = 0xFF8C8583;
    Deck made = deck().slide();
    // Orange belongs to the deck here, so the sun alone would follow the look. Grey and blue
    // don't, and the sun is told apart by them, which brings its orange back as well. No colour
    // occurs twice among the three.
    made.on(1).master()->shapes().addShape("rect", 0, 0, 960, 60)->setFill(plain(orange));
    Shape& sun = draw(made, "ellipse", {60, 120, 220, 220}, plain(orange), orange);
    draw(made, "ellipse", {500, 190, 80, 80}, plain(grey), grey);
    Shape& earth = draw(made, "ellipse", {700, 180, 110, 110}, plain(blue), blue);
    ASSERT_EQ(changeColors(made,
                           [&] {
                               sun.setFill(Fill::solid(accent(1)));
                               return earth.setFill(Fill::solid(accent(2)));
                           }),
              S_OK);
    EXPECT_EQ(sun.fill(), plain(orange));
    EXPECT_EQ(earth.fill(), plain(blue));
}

TEST(ContentColors, moonsKeepTheirDullColoursWhateverOtherSlidesShow)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb yellow = 0xFFE8C65A, cream = 0xFFDCD6C8, tan = 0xFFA79A88, stone = 0xFF6F6A66;
    Deck made = deck().slide();
    // `moons` are on the first slide, `others` on slides 2 to 4, where the yellow of the first
    // moon is repeated until it looks like the deck's own.
    std::vector<Shape*> moons, others;
    double size = 100;
    // Braces evaluate from left to right, so the width adds 10 and the height then reads the new
    // value: 110 by 110, 120 by 120 and so on, circles of four different sizes. With round
    // brackets that order would not be guaranteed.
    for (const QRgb color : {yellow, cream, tan, stone})
        moons.push_back(
            &draw(made, "ellipse", {100 + 200 * double(moons.size()), 200, size += 10, size}, plain(color), color));
    for (int slide = 2; slide <= 4; ++slide)
        others.push_back(&draw(made.slide(), "rect", {60, 200, 300, 100}, plain(yellow), yellow));
    ASSERT_EQ(made.tool().change([&] {
        // The look goes over all slides at once, so the yellow boxes change together with the
        // moons.
        return changeLook(made.presentation().slides().all(), SlideMemory::Colors, [&] {
            // One white for all four wipes out every difference between them, so the colours can
            // come only from what was remembered.
            for (Shape* moon : moons)
                moon->setFill(plain(0xFFFFFFFF));
            for (Shape* other : others)
                other->setFill(Fill::solid(accent(1)));
            return S_OK;
        });
    }),
              S_OK);
    // Runs along with the colours, which must be in the order in which the moons were drawn.
    size_t next = 0;
    for (const QRgb color : {yellow, cream, tan, stone})
        EXPECT_EQ(moons[next++]->fill(), plain(color)) << QColor(color).name().toStdString();
}

TEST(ContentColors, stepsInWhatMostSlidesShowFollowTheDeckBesideBlackOnes)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb black = 0xFF17161C;
    // The first slide is the same in both runs. Only the ellipses on slides 2 to 5 differ: in
    // orange they make it the usual colour of the deck, in blue they leave it to the steps.
    for (const bool isUsual : {true, false}) {
        Deck made = deck().slide();
        std::vector<Shape*> steps;
        for (const QRgb color : {orange, black, orange, black}) {
            const QRectF place(60 + 220 * double(steps.size()), 200, 200, 100);
            steps.push_back(&draw(made, "homePlate", place, plain(color), color));
            steps.back()->textFrame().textRange().setText("Wash hands");
        }
        for (int slide = 2; slide <= 5; ++slide)
            draw(made.slide(), "ellipse", {60.0 * slide, 200, 80, 80}, plain(isUsual ? orange : blue), black);
        ASSERT_EQ(changeColors(made,
                               [&] {
                                   steps[0]->setFill(Fill::solid(accent(2)));
                                   return steps[2]->setFill(Fill::solid(accent(2)));
                               }),
                  S_OK);
        // If orange is usual, the accent stays. If not, it must have been replaced, as the orange
        // tells these steps from the black ones.
        EXPECT_EQ(steps[0]->fill() == Fill::solid(accent(2)), isUsual);
    }
}

TEST(ContentColors, anArrowKeepsTheColourOfTheBoxesThatItJoins)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb green = 0xFF4E8542, cable = 0xFFF07F09, night = 0xFF202020;
    Deck made = deck().slide();
    // Used for the dark page at the start and again as the look itself, which changes nothing but
    // the page.
    const auto turnPage = [&](QRgb color) {
        made.on(1).setFollowMasterBackground(false);
        return made.on(1).background().item(1)->setFill(plain(color));
    };
    turnPage(night);
    double left = 40;
    // The boxes start at 40, 260, 480 and 700 and are 140 wide. The first two, both in `cable`,
    // leave a gap from 180 to 260.
    for (const QRgb color : {cable, cable, green, green}) {
        draw(made, "rect", {left, 200, 140, 60}, plain(color), color);
        left += 220;
    }
    // Fills that gap exactly: 80 wide from 180, at 230, half the height of the boxes. Moved
    // elsewhere it would no longer join them.
    Shape& arrow = draw(made, "line", {180, 230, 80, 0}, Fill(), cable);
    // The outline is changed on the side and takes effect only when it is set again.
    drawing::Outline line = arrow.line();
    line.setWidth(3 * 12700);
    arrow.setLine(line);
    ASSERT_EQ(changeColors(made, [&] { return turnPage(0xFFFFFFFF); }), S_OK);
    EXPECT_EQ(arrow.line().fill(), plain(cable));
}

TEST(ContentColors, aHeadInTheDecksColourFollowsItBesideAGreyOne)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb grey = 0xFF7F7F7F;
    Deck made = deck().slide();
    // Blue is on the master and in a text of the slide as well, so it counts as the deck's. The
    // other head is a mere grey, which is no second colour to tell things apart by.
    made.on(1).master()->shapes().addShape("rect", 0, 0, 960, 60)->setFill(plain(blue));
    draw(made, "rect", {40, 120, 420, 46}, plain(grey), grey);
    Shape& head = draw(made, "rect", {500, 120, 420, 46}, plain(blue), blue);
    made.textBox("212 are for it")
        .at(40, 400, 500, 40)
        .lastShape()
        .textFrame()
        .textRange()
        .font()
        .setColor(Color::fromRgb(blue));
    ASSERT_EQ(changeColors(made, [&] { return head.setFill(Fill::solid(accent(1))); }), S_OK);
    EXPECT_NE(head.fill(), plain(blue));
}

TEST(ContentColors, anArrowInTheColourOfTheThemesTextsStaysAmongThoseThatDo)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    std::vector<Shape*> steps;
    // The third arrow refers to the theme's text colour, while its neighbours have fixed values.
    // It must count among them all the same.
    for (const Fill& fill : {plain(blue), plain(orange), Fill::solid(Color(Color::Text2)), plain(blue)})
        steps.push_back(&draw(made, "chevron", {40 + 200 * double(steps.size()), 200, 180, 80}, fill, blue));
    // Read before the look, as afterwards the fill no longer says what it was.
    const QRgb former = steps[2]->fill().color().toRgb(made.on(1).themeAgent().interpreter());
    ASSERT_EQ(changeColors(made,
                           [&] {
                               steps[2]->setFill(Fill::solid(accent(3)));
                               return S_OK;
                           }),
              S_OK);
    // Compares what is seen, not the fill itself. No theme is passed here, so the arrow is
    // expected to have come back with a fixed value in place of the reference.
    EXPECT_EQ(steps[2]->fill().color().toRgb(), former);
}

TEST(ContentColors, aGreyPanelStaysGreyBesideTheBlueOneOfWhatHasReplacedIt)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb grey = 0xFFF2F2F2, paleBlue = 0xFFDDE7F1, darkGrey = 0xFF595959;
    for (const bool isDark : {false, true}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        Shape* before = nullptr;
        // Two cards of the same build: a panel, two texts and a head. They differ only in colour,
        // grey on the left and blue on the right.
        for (const auto& [left, panel, head] : {std::tuple(40.0, grey, darkGrey), {490.0, paleBlue, blue}}) {
            Shape& card = made.shape().at(left, 110, 420, 350).fill(Color::fromRgb(panel)).lastShape();
            // Keeps the first card, the grey one, and ignores the second.
            before = before ? before : &card;
            made.textBox("Four people").at(left + 20, 180, 380, 60);
            made.textBox("52 minutes").at(left + 20, 300, 380, 60);
            made.lastShape().textFrame().textRange().font().setColor(Color::fromRgb(head));
            made.shape().at(left, 110, 420, 46).fill(Color::fromRgb(head)).text("Change");
        }
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors, [&] {
                // In the dark run the page turns as well, so the panel has to become a dark grey
                // instead of its old light one.
                if (isDark)
                    slide.master()->setColorMapping(drawing::SchemeColorMapping::dark());
                return before->setFill(Fill::solid(accent(1)));
            });
        }),
                  S_OK);
        // This point is inside the first card, which spans 40 to 460 across and 110 to 460 down,
        // and below its texts, which end at 360. So it shows the bare panel.
        const QColor seen = made.painted(1).pixelColor(60, 440);
        // Low saturation means that no tint of the accent or of the blue neighbour has got in. The
        // lightness then tells the dark run from the bright one.
        EXPECT_LT(seen.saturation(), 10) << isDark;
        EXPECT_EQ(seen.lightness() < 80, isDark);
    }
}

TEST(ContentColors, aCreamPanelTurnsDarkWithAWhiteOne)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    // Cream and white are both just pale grounds for text, and neither comes back. The cream one
    // is first and is the one looked at below.
    for (const auto& [left, color] : {std::pair(40, 0xFFFFF3C4), {490, 0xFFFFFFFF}}) {
        made.shape().at(left, 110, 420, 350).fill(Color::fromRgb(color));
        made.textBox("Seen 18 miles").at(left + 20, 180, 380, 60);
        made.lastShape().textFrame().textRange().font().setColor(Color::fromRgb(0xFF000000));
    }
    ASSERT_EQ(changeColors(made,
                           [&] {
                               made.on(1).master()->setColorMapping(drawing::SchemeColorMapping::dark());
                               return S_OK;
                           }),
              S_OK);
    // The same point as for the grey panel above: in the first card, under its text.
    EXPECT_LT(made.painted(1).pixelColor(60, 440).lightness(), 80);
}

TEST(ContentColors, aFlowChartInTheColoursOfTheDecksArtFollowsIt)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb grey = 0xFF8CA0A8;
    Deck made = deck().slide();
    // Two bars side by side, 0 to 480 and 480 to 960, put both blue and orange into the master's
    // art. Of the colours in the chart only the grey is not there.
    for (const QRgb color : {blue, orange})
        made.on(1).master()->shapes().addShape("rect", color == blue ? 0 : 480, 0, 480, 10)->setFill(plain(color));
    std::vector<Shape*> steps;
    for (const QRgb color : {grey, blue, orange, blue, grey}) {
        steps.push_back(&draw(made, "rect", {20 + 190 * double(steps.size()), 200, 160, 60}, plain(color), color));
        steps.back()->textFrame().textRange().setText("Measure");
    }
    ASSERT_EQ(changeColors(made,
                           [&] {
                               // Grey gets accent 3, blue accent 1 and orange accent 2, so that
                               // steps which were alike are alike in the look too.
                               for (size_t i = 0; i < steps.size(); ++i)
                                   steps[i]->setFill(Fill::solid(accent(i == 2 ? 2 : i % 2 ? 1 : 3)));
                               return S_OK;
                           }),
              S_OK);
    EXPECT_NE(steps[1]->fill(), plain(blue));
    // Following the deck must not part the two blue steps, whichever colour they end in.
    EXPECT_EQ(steps[1]->fill(), steps[3]->fill());
    EXPECT_EQ(steps[0]->fill(), plain(grey)) << "which goes with any look";
}

TEST(ContentColors, equalBoxesStayEqualWhereThePageIsLighterBelowOne)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    std::vector<Shape*> steps;
    for (const QRgb color : {blue, blue, blue, orange, orange}) {
        steps.push_back(&draw(made, "rect", {20 + 190 * double(steps.size()), 200, 160, 60}, plain(color), color));
        steps.back()->textFrame().textRange().setText("Step");
    }
    ASSERT_EQ(
        changeColors(made,
                     [&] {
                         made.on(1).master()->shapes().addShape("rect", 0, 0, 960, 540)->setFill(plain(0xFF101830));
                         // Lies above the dark ground and reaches to 190, so it is below the first
                         // box (20 to 180) but not the second, which starts at 210. A shade chosen
                         // for each box by its own ground could come out differently for the two.
                         made.on(1).master()->shapes().addShape("rect", 0, 150, 190, 200)->setFill(plain(0xFF2A3A5A));
                         return made.on(1).setColorMapping(drawing::SchemeColorMapping::dark());
                     }),
        S_OK);
    EXPECT_EQ(steps[0]->fill(), steps[1]->fill());
}

TEST(ContentColors, boxesOfOneColourStayAlikeWhereALongNameMadeOneLarger)
{
    const TestRuntime runtime;
    testApplication();
    // A reference to the theme, given to the first and the last box; the three between them have
    // fixed colours.
    const Fill ofPage = Fill::solid(Color(Color::Text2));
    Deck made = deck().slide();
    std::vector<Shape*> boxes;
    for (const Fill& fill : {ofPage, plain(orange), plain(blue), plain(blue), ofPage}) {
        // True for the fifth box only, as the size is read before it is added: 180 by 70 instead
        // of 90 by 46.
        const bool isLarger = boxes.size() == 4;
        boxes.push_back(&made.shape()
                             .at(20 + 130 * float(boxes.size()), 170, isLarger ? 180 : 90, isLarger ? 70 : 46)
                             .text("Computer")
                             .lastShape());
        boxes.back()->setFill(fill);
    }
    ASSERT_EQ(changeColors(made,
                           [&] {
                               // All five get the same colour, so the look leaves nothing by which
                               // they could be told apart.
                               for (Shape* box : boxes)
                                   box->setFill(plain(0xFF0F2C52));
                               return S_OK;
                           }),
              S_OK);
    EXPECT_EQ(boxes.back()->fill(), boxes.front()->fill());
}

TEST(ContentColors, blackArrowsAndBoxesTakeTheColoursOfADarkPage)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb black = 0xFF17161C, night = 0xFF0F172E;
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    std::vector<Shape*> steps;
    for (const QRgb color : {blue, blue, orange, black, black, black})
        steps.push_back(&made.shape()
                             .at(20 + 140 * float(steps.size()), 170, 90, 90)
                             .text("May")
                             .fill(Color::fromRgb(color))
                             .lastShape());
    // The colour of the last three boxes, but only as a thin line. The look never touches it:
    // black would simply vanish on the new page.
    Shape& arrow = draw(made, "line", {112, 300, 46, 30}, Fill(), black);
    drawing::Outline thin = arrow.line();
    thin.setWidth(2 * 12700); // points
    arrow.setLine(thin);
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors, [&] {
            slide.setFollowMasterBackground(false);
            slide.background().item(1)->setFill(plain(night));
            return slide.setColorMapping(drawing::SchemeColorMapping::dark());
        });
    }),
              S_OK);
    // Fetched after the change, because the dark mapping decides what theme colours now stand for.
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    // The arrow has to turn bright to be seen, whereas the box in the same black has to stay dark
    // like the page. One replacement for both would fail one of these checks.
    EXPECT_GE(drawing::contrast(arrow.line().fill()->color().toRgb(theme) | 0xFF000000, night), 10);
    EXPECT_TRUE(BEAUTIFYDOCUMENT::isDarkColor(QColor(steps.back()->fill().color().toRgb(theme))));
}

TEST(ContentColors, aGreyBladeStaysGreyWithItsHandle)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb steel = 0xFFD0D6DE, wood = 0xFF7B4A22;
    Deck made = deck().slide().slide().slide().slide().slide();
    // Spans 250 to 630, and the handle starts at 628, so the two overlap by 2 and form one thing.
    // That ties the grey to the wood.
    Shape& blade = made.shape().at(250, 210, 380, 150).fill(Color::fromRgb(steel)).lastShape();
    Shape& handle = made.shape().at(628, 222, 190, 40).fill(Color::fromRgb(wood)).lastShape();
    made.shape().at(60, 420, 170, 30).text("The tip").fill(accent(1));
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(5)}, SlideMemory::Colors, [&] {
            blade.setFill(plain(blue));
            handle.setFill(plain(blue));
            return S_OK;
        });
    }),
              S_OK);
    EXPECT_EQ(handle.fill(), plain(wood));
    EXPECT_EQ(blade.fill(), plain(steel));
}

TEST(ContentColors, boxesInShadesOfTheirPageGoWithItIntoAnotherColour)
{
    const TestRuntime runtime;
    testApplication();
    // The accent at half its brightness, so the page is a darker relative of the boxes in the same
    // accent.
    const auto shadeOf = [](int number) {
        Color shade = accent(number);
        shade.setBrightness(-0.5);
        return Fill::solid(shade);
    };
    // With 1 the page is given the shade that it already has; with 2 it moves to another accent.
    // Only the second is a real change of the page's colour.
    for (const int next : {1, 2}) {
        Deck made = deck().slide();
        Shape& page = *made.on(1).master()->background().item(1);
        page.setFill(shadeOf(1));
        std::vector<Shape*> boxes;
        for (const int number : {1, 1, 1, 2, 2}) {
            boxes.push_back(&made.shape().at(20 + 190 * float(boxes.size()), 200, 160, 60).text("Farm").lastShape());
            boxes.back()->setFill(Fill::solid(accent(number)));
        }
        ASSERT_EQ(changeColors(made,
                               [&] {
                                   page.setFill(shadeOf(next));
                                   for (Shape* box : boxes)
                                       box->setFill(Fill::solid(accent(box == boxes.front() ? 4 : 5)));
                                   return S_OK;
                               }),
                  S_OK);
        // Kept colours are written as fixed values, so a box that is no longer a theme colour has
        // been kept. It must be one only where the page has changed its hue.
        EXPECT_EQ(boxes.front()->fill().color().isScheme(), next == 2);
    }
}

TEST(ContentColors, theGapsBetweenBoxesTurnWithThePage)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb black = 0xFF000000, white = 0xFFFFFFFF;
    constexpr std::array colors{0xFFD9D9D9, 0xFFC00000, 0xFFA9D18E, 0xFFFFD966, 0xFF843C0C, 0xFF595959};
    Deck made = deck().slide();
    const auto turnPage = [&](QRgb color, const drawing::SchemeColorMapping& mapping) {
        made.on(1).setFollowMasterBackground(false);
        made.on(1).background().item(1)->setFill(plain(color));
        return made.on(1).setColorMapping(mapping);
    };
    turnPage(black, drawing::SchemeColorMapping::dark());
    std::vector<Shape*> boxes;
    // Two rows of six boxes that touch each other. Their thick edges in the black of the page are
    // what looks like gaps.
    for (const double top : {125, 268}) {
        double left = 40, width = 40;
        for (const QRgb color : colors) {
            boxes.push_back(&draw(made, "rect", {left, top, width, 62}, plain(color), black));
            // The old width moves the next box on before it grows, so they start at 40, 80, 140,
            // 220, 320 and 440 without a space between.
            left += width;
            width += 20;
        }
    }
    ASSERT_EQ(changeColors(made, [&] { return turnPage(white, drawing::SchemeColorMapping::light()); }), S_OK);
    // Each edge is held against the last one. This asks that all turn alike, not which colour they
    // take.
    for (const Shape* box : boxes)
        EXPECT_EQ(box->line().fill(), boxes.back()->line().fill());
}

TEST(ContentColors, labelsAndLanesInTheColourOfThePageTurnWithIt)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb cream = 0xFFFBF7EE, red = 0xFFB42318;
    const auto turnPage = [&](Deck& made, QRgb color, const drawing::SchemeColorMapping& mapping) {
        made.on(1).setFollowMasterBackground(false);
        made.on(1).background().item(1)->setFill(plain(color));
        return made.on(1).setColorMapping(mapping);
    };
    for (const bool isLabel : {true, false}) {
        Deck made = deck().slide();
        turnPage(made, cream, drawing::SchemeColorMapping::light());
        std::vector<const Shape*> ofPage;
        if (isLabel) {
            // Filled with exactly the colour of the page, unlike the lanes in the other run, which
            // are a pale grey of their own on it.
            for (const double left : {100, 400, 700})
                made.textBox("40").at(left, 200, 60, 30).fill(Color::fromRgb(cream));
            for (const int shape : {1, 2, 3})
                ofPage.push_back(&made.shape(1, shape));
        } else {
            // Each lane is 80 high and starts where the last one ends, so they cover 100 to 420 as
            // one area.
            for (const double top : {100, 180, 260, 340})
                ofPage.push_back(&made.shape().at(40, top, 700, 80).fill(Color::fromRgb(0xFFF5F5F5)).lastShape());
        }
        double left = 100, top = 270; // scattered over one of the lanes
        // `top` switches before use: 300, 270, 300, 270, 300, which is within the third lane, from
        // 260 to 340. Red and blue come back among the dots, so these keep their meaning while
        // what lies around them turns.
        for (const QRgb color : {red, blue, orange, red, blue})
            made.shape().at(left += 90, top == 270 ? top = 300 : top = 270, 24, 24).fill(Color::fromRgb(color));
        ASSERT_EQ(changeColors(made, [&] { return turnPage(made, 0xFF101830, drawing::SchemeColorMapping::dark()); }),
                  S_OK);
        for (const Shape* shape : ofPage)
            EXPECT_TRUE(
                BEAUTIFYDOCUMENT::isDarkColor(shape->fill().color().toRgb(made.on(1).themeAgent().interpreter())))
                << isLabel;
    }
}

TEST(ContentColors, aWhiteCardStaysWhiteOnAScreenThatGetsDarker)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb white = 0xFFFFFFFF, navy = 0xFF1B1F3B;
    Deck made = deck().slide();
    const auto turnPage = [&](QRgb color, const drawing::SchemeColorMapping& mapping) {
        made.on(1).setFollowMasterBackground(false);
        made.on(1).background().item(1)->setFill(plain(color));
        return made.on(1).setColorMapping(mapping);
    };
    turnPage(navy, drawing::SchemeColorMapping::dark());
    // The return type is spelled out because a plain deduced one would give a copy, which would
    // not show what the look does to the shape on the slide.
    const auto add = [&](const QRectF& place, QRgb color) -> Shape& {
        Shape& shape = made.shape().fill(Color::fromRgb(color)).lastShape();
        shape.setFrame(place);
        // An outline with an empty fill, so that only the areas have colours here.
        drawing::Outline none;
        none.setFill(Fill());
        shape.setLine(none);
        return shape;
    };
    // The case around the screen, 8 wider on the left and at the top, in the same navy as the page
    // at the start.
    add({662, 68, 198, 406}, navy);
    const Shape& screen = add({670, 76, 183, 390}, 0xFFF6F3EC);
    double top = 100;
    for (const QRgb color : {0xFFFF6B4A, 0xFF1FA98C, 0xFF8A7FD1})
        add({686, top += 47, 31, 31}, color);
    const Shape& card = add({684, 306, 155, 77}, white);
    ASSERT_EQ(changeColors(made, [&] { return turnPage(white, drawing::SchemeColorMapping::light()); }), S_OK);
    // The screen's blue part was EC. Less than that means it has been darkened to stand out from
    // the page, now white, while the card on it must not be darkened along with it.
    EXPECT_LT(qBlue(screen.fill().color().toRgb()), 0xEC);
    EXPECT_EQ(card.fill().color().toRgb(made.on(1).themeAgent().interpreter()) | 0xFF000000, white);
}
