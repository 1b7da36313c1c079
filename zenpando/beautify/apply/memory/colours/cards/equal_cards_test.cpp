/*
 * Runs whole changes of look on small slides and checks which shapes end with one fill. Most of
 * the tests set up equal shapes, let the change tear them apart or paint them alike, and compare
 * the fills afterwards. Two go the other way: white cards must not come back on a dark page, and
 * marks that differ in transparency must go on differing.
 */
#include "zenpando/beautify/apply/memory/changed_colors_test.h"
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

#include <tuple>

using drawing::Color;
using drawing::Fill;

// The change itself paints all three cards alike. What is tested is that nothing done after it
// parts them again, although they stood out differently from their former ground.
TEST(EqualCards, stayEqualWhereSomeOfThemHadTheColourOfTheirGround)
{
    const TestRuntime runtime;
    testApplication();
    const Color paper = Color::fromRgb(0xFFF6E7C6), darker = Color::fromRgb(0xFFD9BC86);
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    slide.setFollowMasterBackground(false);
    Fill ground = Fill::solid(paper);
    ground.setType(drawing::FillType::Gradient);
    // The stops at 0.4 and 0.41 make a hard edge: the paper of the cards is also the ground on one
    // side of it, and on the other the ground is darker.
    ground.setStops({{paper, 0}, {paper, 0.4}, {darker, 0.41}, {darker, 1}});
    slide.background().item(1)->setFill(ground);
    std::vector<Shape*> cards;
    for (const float left : {40.F, 400.F, 640.F}) {
        cards.push_back(&made.shape().at(left, 200, 180, 80).text("Born in the north").lastShape());
        cards.back()->setFill(Fill::solid(paper));
    }
    Color pale = accent(2);
    pale.setBrightness(0.6);
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors, [&] {
            slide.background().item(1)->setFill(Fill::solid(Color(Color::Background1)));
            for (Shape* card : cards)
                card->setFill(Fill::solid(pale));
            return S_OK;
        });
    }),
              S_OK);
    for (const Shape* card : cards)
        EXPECT_EQ(card->fill(), Fill::solid(pale));
}

// Only the last disc is recoloured, so the shades are still on two of three and must come back on
// it. Being a gradient, they cannot count as lost in EqualCards::keep.
TEST(EqualCards, inAGradientStayAlikeWhereSomeOfThemSinkIntoTheirGround)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    const Fill shades = Fill::gradient({{Color::fromRgb(0xFFFFFFFF), 0}, {Color::fromRgb(0xFFBFBFBF), 1}});
    std::vector<Shape*> discs;
    for (const float left : {40.F, 280.F, 520.F}) {
        discs.push_back(&made.shape().at(left, 200, 160, 160).lastShape());
        discs.back()->setFill(shades);
    }
    ASSERT_EQ(changeColors(made, [&] { return discs.back()->setFill(Fill::solid(accent(1))); }), S_OK);
    for (const Shape* disc : discs)
        EXPECT_EQ(disc->fill(), shades);
}

// Walls without words are the ones whose ground is looked at, and they stand at four heights of a
// sky that darkens downwards.
TEST(EqualCards, theWallsOfLittleHousesStayAlikeAlsoWithoutWords)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    slide.setFollowMasterBackground(false);
    const Fill sky = Fill::gradient({{Color::fromRgb(0xFF66D5F0), 0}, {Color::fromRgb(0xFF0A4F86), 1}},
                                    drawing::PositiveFixedAngle::fromDegrees(90));
    slide.background().item(1)->setFill(sky);
    std::vector<Shape*> walls;
    for (const float top : {60.F, 180.F, 300.F, 420.F}) {
        walls.push_back(&made.shape().at(100, top, 34, 28).lastShape());
        walls.back()->setFill(Fill::solid(Color::fromRgb(0xFFFFFFFF)));
    }
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors, [&] {
            slide.background().item(1)->setFill(Fill::solid(Color(Color::Background1)));
            for (Shape* wall : walls)
                wall->setFill(Fill::solid(Color(Color::Background1)));
            return S_OK;
        });
    }),
              S_OK);
    // Compared with the first wall and not with a given colour: which one they share is left open,
    // only that they share it.
    for (const Shape* wall : walls)
        EXPECT_EQ(wall->fill(), walls.front()->fill());
}

// The cards have no words themselves, as these stand in boxes of their own above them. Each card
// has the same three marks at the same places, so the cards also look like equal drawings.
TEST(EqualCards, turnDarkWithThePageHoweverFewWordsTheyBear)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    const Fill white = Fill::solid(Color::fromRgb(0xFFFFFFFF)), dark = Fill::solid(Color(Color::Background1));
    std::vector<Shape*> cards;
    float left = 40;
    for (const char* words : {"Open the brake first", "Two levers, a hand's width apart", "Pump it up and listen"}) {
        cards.push_back(&made.shape().at(left, 130, 260, 150).text("").lastShape());
        cards.back()->setFill(white);
        // Measured from the left of a card 260 wide: the arrow at 265 stands just outside it, in
        // the gap before the next card at 300.
        for (const auto& [form, x, width, color] : {std::tuple("ellipse", 10, 30, 0xFF2F6F4F),
                                                    {"diamond", 200, 50, 0xFFC2410C},
                                                    {"rightArrow", 265, 20, 0xFF2F6F4F}}) {
            Shape& mark = made.shape().at(left + float(x), 140, float(width), 30).text("").lastShape();
            mark.drawing().setGeometry(drawing::Geometry2D(form));
            mark.setFill(Fill::solid(Color::fromRgb(color)));
        }
        made.textBox(words).at(left + 10, 200, 230, 60);
        left += 300;
    }
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors, [&] {
            for (Shape* card : cards)
                card->setFill(dark);
            return slide.setColorMapping(drawing::SchemeColorMapping::dark());
        });
    }),
              S_OK);
    // Any colour but the former white will do here.
    for (const Shape* card : cards)
        EXPECT_NE(card->fill(), white);
}

// The three marks have one red and one size and differ in transparency alone. Taken for equal
// cards they would all get one fill, and the fading would be gone.
TEST(EqualCards, fadeFromOneToTheNextAsBefore)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    std::vector<Shape*> marks;
    for (const float transparency : {0.F, 0.25F, 0.5F}) {
        Color red = Color::fromRgb(0xFFB21E23);
        red.setTransparency(transparency);
        marks.push_back(&made.shape().at(300 + 100 * transparency, 480, 17, 14).text("").fill(red).lastShape());
    }
    ASSERT_EQ(changeColors(made, [&] { return made.on(1).setColorMapping(drawing::SchemeColorMapping::dark()); }),
              S_OK);
    // Only the order is asked for, so the change may alter the values themselves.
    EXPECT_LT(marks[0]->fill().transparency(), marks[1]->fill().transparency());
    EXPECT_LT(marks[1]->fill().transparency(), marks[2]->fill().transparency());
}

// The parts have one top and one height with gaps of 5 between them, from 40 to 110, 115 to 255,
// 260 to 400 and 405 to 515. Their widths differ up to twofold, so they belong together by their
// line and not by their size.
TEST(EqualCards, longAndShortPartsOfOneBarStayAlike)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    std::vector<Shape*> parts;
    for (const auto& [left, width] : {std::pair(40.F, 70.F), {115.F, 140.F}, {260.F, 140.F}, {405.F, 110.F}}) {
        parts.push_back(&made.shape().at(left, 120, width, 54).lastShape());
        parts.back()->setFill(Fill::solid(Color::fromRgb(0xFFDCE6E2)));
    }
    Color pale = accent(1);
    pale.setBrightness(0.8);
    ASSERT_EQ(changeColors(made,
                           [&] {
                               // The fourth part is left out on purpose: three have the pale
                               // accent against one, so it has to follow them.
                               for (Shape* part : {parts[0], parts[1], parts[2]})
                                   part->setFill(Fill::solid(pale));
                               return S_OK;
                           }),
              S_OK);
    for (const Shape* part : parts)
        EXPECT_EQ(part->fill(), Fill::solid(pale));
}

// The notes share nothing but their height of 30 and their ground.
TEST(EqualCards, notesOfOneHeightStayAlikeWhateverTheirWidth)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    slide.setFollowMasterBackground(false);
    std::vector<Shape*> notes;
    for (const float width : {150.F, 190.F, 250.F}) {
        // The width serves as the top too, which sets the notes below one another at 150, 190 and
        // 250.
        notes.push_back(&made.shape().at(40, width, width, 30).text("No logo").lastShape());
        notes.back()->setFill(Fill::solid(Color::fromRgb(0xFFFFFFFF)));
    }
    const Fill dark = Fill::solid(Color(Color::Background1));
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors, [&] {
            // The last note gets a blue of its own, against two in the colour of the page.
            for (Shape* note : notes)
                note->setFill(note == notes.back() ? Fill::solid(Color::fromRgb(0xFF1C2A55)) : dark);
            return slide.setColorMapping(drawing::SchemeColorMapping::dark());
        });
    }),
              S_OK);
    for (const Shape* note : notes)
        EXPECT_EQ(note->fill(), notes.front()->fill());
}

// Each box has another edge, red, amber or none, so a comparison that took in the edges would keep
// them apart.
TEST(EqualCards, boxesOfWordsStayAlikeWhateverEdgeEachOfThemHas)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    std::vector<Shape*> boxes;
    // The widths go down by about 4 percent from box to box, while the heights grow from 70 to 82
    // and 94. It is their width that makes them alike.
    for (const auto& [edge, width] : {std::pair(0xFFFF0000, 400.F), {0xFFFFC000, 384.F}, {0U, 369.F}}) {
        const float top = 100 + 120 * float(boxes.size());
        boxes.push_back(&made.shape().at(240, top, width, 60 + top / 10).text("Ask again after an hour").lastShape());
        boxes.back()->setFill(Fill::solid(Color::fromRgb(0xFFFFF2CC)));
        drawing::Outline line = boxes.back()->line();
        // Zero stands for a box without an edge and gives its line an empty fill.
        line.setFill(edge ? Fill::solid(Color::fromRgb(edge)) : Fill());
        boxes.back()->setLine(line);
    }
    const Fill own = boxes.front()->fill();
    ASSERT_EQ(changeColors(made,
                           [&] {
                               Color pale = accent(1);
                               pale.setBrightness(0.8);
                               // One of three is recoloured, so the former fill has the greater
                               // number and must return to it.
                               boxes.back()->setFill(Fill::solid(pale));
                               return S_OK;
                           }),
              S_OK);
    for (const Shape* box : boxes)
        EXPECT_EQ(box->fill(), own);
}
