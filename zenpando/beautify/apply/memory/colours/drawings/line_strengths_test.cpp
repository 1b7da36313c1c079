/*
 * Each test builds a small deck, lets changeLook recolour the page or some shapes with
 * SlideMemory::Colors, and then reads the colour in which the lines come out. The lines are drawn
 * before changeLook is called, since what is kept is how they stood out in their former look.
 * changePage and turnDark serve the tests in which the page turns; where a panel, the lines or a
 * page already dark change, the test calls changeLook itself. A line is held to an exact fill
 * where it has to stay or to match others, and to a bound on its contrast where only its clearness
 * counts.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

#include <tuple>

using drawing::Color;
using drawing::Fill;

// The reference is to the shape on the slide: tests hold on to it while more shapes are added and
// read the new colour through it after the change. A frame without width gives an upright line,
// one without height a level one.
static Shape& addLine(Deck& made, const QRectF& frame, QRgb color)
{
    Shape& line = made.shape().text("").lastShape();
    line.setFrame(frame);
    line.drawing().setGeometry(drawing::Geometry2D("line"));
    // With an empty fill the outline is the only paint that the shape has, so a test knows which
    // colour it is following.
    line.setFill(Fill());
    drawing::Outline outline;
    outline.setFill(Fill::solid(Color::fromRgb(color)));
    line.setLine(outline);
    return line;
}

// The callback does only what a change of theme would do to the page, so a line that has another
// colour afterwards got it from changeLook. Callers assert the result, as the bounds would mean
// nothing after a change that failed.
static HRESULT changePage(Deck& made, QRgb color, const drawing::SchemeColorMapping& mapping)
{
    return made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
            // A slide that follows its master shows the master's background, so it has to stop
            // before it is given a fill of its own.
            made.on(1).setFollowMasterBackground(false);
            made.on(1).background().item(1)->setFill(Fill::solid(Color::fromRgb(color)));
            return made.on(1).setColorMapping(mapping);
        });
    });
}

// The dark mapping changes what scheme colours stand for on this slide. Tests whose line may come
// out in one therefore resolve it with the interpreter of the slide, after the change.
static HRESULT turnDark(Deck& made, QRgb color)
{
    return changePage(made, color, drawing::SchemeColorMapping::dark());
}

TEST(LineStrengths, arrowsInOneColourGoOnSharingOneOnAnyGround)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb red = 0xFF9C2A10, navy = 0xFF0F1830, teal = 0xFF5FA0A6;
    Deck made = deck().slide();
    made.shape().at(600, 150, 200, 300).fill(Color::fromRgb(teal));
    std::vector<Shape*> lines;
    // The panel spans 600 to 800 across, so the line at 640 lies on teal and the other two on the
    // page. Each ground alone could ask for a different shade.
    for (const qreal left : {100, 200, 640})
        lines.push_back(&addLine(made, {left, 200, 80, 60}, red));
    ASSERT_EQ(turnDark(made, navy), S_OK);
    // Three untouched lines would also be equal to one another, so this makes sure that the red
    // did give way on navy.
    EXPECT_NE(lines[0]->line().fill(), Fill::solid(Color::fromRgb(red)));
    for (const Shape* line : lines)
        EXPECT_EQ(line->line().fill(), lines.front()->line().fill());
}

TEST(LineStrengths, redArrowsFromTheDarkIntoADrawingAreNoDimmerWhereMostLieOnIt)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb red = 0xFFC00000, navy = 0xFF0F172E, tan = 0xFFD39C5F;
    Deck made = deck().slide();
    made.shape().at(400, 100, 400, 300).fill(Color::fromRgb(tan));
    // These two span 500 to 620, within the panel's 400 to 800, and outnumber the one on the page
    // by two to one. The shade must not be chosen for the majority alone, so only the line on the
    // page is measured.
    for (const qreal top : {150, 200})
        addLine(made, {500, top, 120, 40}, red);
    const Shape& onPage = addLine(made, {100, 200, 200, 40}, red);
    ASSERT_EQ(turnDark(made, navy), S_OK);
    EXPECT_GE(drawing::contrast(onPage.line().fill()->color().toRgb(), navy), drawing::visibleContrast);
}

TEST(LineStrengths, aDarkBarIsSeenInTheDarkThoughMostDarkLinesAreOnSignsThatKeepTheirColour)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb black = 0xFF000000, grey = 0xFF595959, navy = 0xFF0F172E, green = 0xFF339966;
    // Pure black and a dark grey are both tried, each in a deck of its own, so that nothing is
    // carried over from the first round.
    for (const QRgb color : {black, grey}) {
        Deck made = deck().slide();
        made.shape().at(600, 150, 200, 300).fill(Color::fromRgb(green));
        for (const qreal top : {200, 260, 320})
            addLine(made, {640, top, 80, 40}, color);
        // It stands at 200, well to the left of the panel that begins at 600. Three of the four
        // lines in this colour lie on green, and the fourth still has to reach 3 against navy.
        const Shape& bar = addLine(made, {200, 200, 0, 120}, color);
        ASSERT_EQ(turnDark(made, navy), S_OK);
        EXPECT_GE(drawing::contrast(bar.line().fill()->color().toRgb(made.on(1).themeAgent().interpreter()), navy), 3);
    }
}

TEST(LineStrengths, framesAroundWordsAreAsClearAsTheArrowsBetweenThem)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb blue = 0xFF0000FF, navy = 0xFF0F1830;
    Deck made = deck().slide();
    const Shape& arrow = addLine(made, {300, 200, 80, 60}, blue);
    Shape& box = made.textBox("utility: run_cmd, capture_cmd").at(400, 200, 200, 60).lastShape();
    // The box takes over the whole outline of the arrow, so both start with the same blue. They
    // have to end with the same fill too, although one is a frame with words in it and the other a
    // bare line.
    box.setLine(arrow.line());
    ASSERT_EQ(turnDark(made, navy), S_OK);
    EXPECT_EQ(box.line().fill(), arrow.line().fill());
    EXPECT_GE(drawing::contrast(box.line().fill()->color().toRgb(), navy), 2.5);
}

TEST(LineStrengths, aRedArrowThatStaysRedIsClearOnADarkPage)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb red = 0xFFC62828, navy = 0xFF0F1830;
    Deck made = deck().slide();
    // The words speak of red and blue by name, so an arrow that turned into another hue would
    // contradict them. That is why the hue is checked below as well as the contrast.
    made.shape().text("Rojo: sangre con mucho oxígeno, azul: con poco");
    const Shape& line = addLine(made, {300, 200, 80, 60}, red);
    ASSERT_EQ(turnDark(made, navy), S_OK);
    const QRgb now = line.line().fill()->color().toRgb(made.on(1).themeAgent().interpreter());
    EXPECT_GE(drawing::contrast(now, navy), 4);
    // Hue runs in a circle, and red lies where it closes. A hue of 352 is 8 away from red, which
    // the smaller of 352 and 360 - 352 gives; a plain comparison with 10 would refuse it.
    EXPECT_LE(std::min(QColor(now).hslHue(), 360 - QColor(now).hslHue()), 10);
}

TEST(LineStrengths, aRowInABedThatStaysBrownStaysOrange)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb orange = 0xFFF79646, brown = 0xFF8B5E3C, navy = 0xFF0F1830;
    Deck made = deck().slide();
    made.shape().at(100, 100, 600, 200).fill(Color::fromRgb(brown));
    // The row runs from 120 to 280 down, inside the bed's 100 to 300, so none of it touches the
    // page that turns. Its fill has to be exactly the former one, not merely as clear.
    const Shape& row = addLine(made, {200, 120, 0, 160}, orange);
    ASSERT_EQ(turnDark(made, navy), S_OK);
    EXPECT_EQ(row.line().fill(), Fill::solid(Color::fromRgb(orange)));
}

TEST(LineStrengths, aRedRopeOnWhatTurnsRedIsNeitherBlackNorDim)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb red = 0xFFC00000, yellow = 0xFFF1BE2C, coral = 0xFFD33B49;
    Deck made = deck().slide();
    Shape& panel = made.shape().at(100, 100, 600, 300).fill(Color::fromRgb(yellow)).lastShape();
    const Shape& rope = addLine(made, {200, 120, 0, 160}, red);
    // Only the panel gets a new colour here. The page stays, so whatever happens to the rope comes
    // from the ground right behind it.
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors,
                          [&] { return panel.setFill(Fill::solid(Color::fromRgb(coral))); });
    }),
              S_OK);
    const QRgb now = rope.line().fill()->color().toRgb();
    // Black and greys have equal red and blue, so they would give 0, while the former red gives
    // 192. A bound of 90 leaves room for a lighter or darker red but for no neutral colour.
    EXPECT_GT(qRed(now) - qBlue(now), 90);
    EXPECT_GE(drawing::contrast(now, coral), 1.9);
}

TEST(LineStrengths, aStreamAndAYellowPathStayAsTheyAreOnAMeadowThatTurnsALittleLighter)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb slate = 0xFF2C3338, violet = 0xFF5B2A56, green = 0xFF3F6B4F, blue = 0xFF3B86B8, red = 0xFFE2574C,
                   yellow = 0xFFFFD35C;
    Deck made = deck().slide();
    // The dark look is set up before changeLook is called, so it belongs to the former state. The
    // change itself is only from slate to violet.
    ASSERT_EQ(made.on(1).setColorMapping(drawing::SchemeColorMapping::dark()), S_OK);
    made.on(1).setFollowMasterBackground(false);
    Shape& page = *made.on(1).background().item(1);
    page.setFill(Fill::solid(Color::fromRgb(slate)));
    const Shape& meadow = made.shape().at(100, 100, 600, 300).fill(Color::fromRgb(green)).lastShape();
    // These stand on the meadow, to the right of both lines, and one of their colours is that of
    // the stream.
    for (const auto& [top, color] : {std::pair(130, blue), {190, blue}, {250, red}})
        made.shape().at(540, float(top), 90, 50).fill(Color::fromRgb(color));
    const Shape& path = addLine(made, {200, 200, 80, 60}, yellow);
    const Shape& stream = addLine(made, {400, 200, 80, 60}, blue);
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors,
                          [&] { return page.setFill(Fill::solid(Color::fromRgb(violet))); });
    }),
              S_OK);
    // The callback touches only the page, so the meadow's new colour is the work of changeLook.
    // Without this check the two below could pass on a meadow that had never changed.
    EXPECT_NE(meadow.fill().color(), Color::fromRgb(green));
    EXPECT_EQ(path.line().fill(), Fill::solid(Color::fromRgb(yellow)));
    EXPECT_EQ(stream.line().fill(), Fill::solid(Color::fromRgb(blue)));
}

TEST(LineStrengths, palePointersAreSeenOnAPageThatTurnsWhite)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb navy = 0xFF0F1830, white = 0xFFFFFFFF, mint = 0xFF97E9D5, brown = 0xFF7B4F2A, yellow = 0xFFF7E600;
    constexpr qreal beside = 100, into = 340;
    // The first pointer ends at 200, clear of the photo that starts at 400. The second runs from
    // 340 to 440 and so reaches into it, and that photo is as white as the page will be.
    for (const auto& [color, photo, left] : {std::tuple(mint, brown, beside), {yellow, white, into}}) {
        Deck made = deck().slide();
        // The page turns dark before the picture and the pointers are there, so the pale colour is
        // first met on navy, where it is clear. Only the second change, to white, puts it at risk.
        ASSERT_EQ(turnDark(made, navy), S_OK);
        made.picture(plainImage(photo)).at(400, 100, 400, 300);
        Shape& pointer = addLine(made, {left, 200, 100, 40}, color);
        drawing::Outline outline = pointer.line();
        outline.setTail({drawing::LineEndType::Triangle});
        pointer.setLine(outline);
        // A second line in the same colour lies wholly on the photo, which does not turn with the
        // page. The pointer may not stay pale for its sake.
        addLine(made, {500, 200, 100, 40}, color);
        ASSERT_EQ(changePage(made, white, drawing::SchemeColorMapping::light()), S_OK);
        EXPECT_GE(drawing::contrast(pointer.line().fill()->color().toRgb(), white), 2) << left;
    }
}

TEST(LineStrengths, aLineOnABandIsSeenThereAndNotOnlyBesideIt)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb blue = 0xFF333399, cyan = 0xFFBBE0E3, orange = 0xFFC8501A, red = 0xFFD33B49;
    Deck made = deck().slide();
    Shape& band = made.shape().at(240, 110, 160, 330).fill(Color::fromRgb(blue)).lastShape();
    std::vector<Shape*> lines;
    // The band spans 240 to 400, so only the line at 250 is on it and three of four are on the
    // page.
    for (const qreal left : {250, 540, 630, 700})
        lines.push_back(&addLine(made, {left, 320, 0, 20}, cyan));
    // Black is the former page, set outside changeLook so that cyan on black is what is
    // remembered.
    made.on(1).setFollowMasterBackground(false);
    made.on(1).background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFF000000)));
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
            made.on(1).background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFFFFFFFF)));
            // All lines get one red, as a step that knows nothing of their grounds would give
            // them. It is close to the band's new orange, so the first line needs more than that
            // red can offer there.
            for (Shape* line : lines) {
                drawing::Outline outline = line->line();
                outline.setFill(Fill::solid(Color::fromRgb(red)));
                line->setLine(outline);
            }
            return band.setFill(Fill::solid(Color::fromRgb(orange)));
        });
    }),
              S_OK);
    EXPECT_GE(drawing::contrast(lines[0]->line().fill()->color().toRgb(), orange), 2);
    // The lines beside the band have the same ground, so care for the one on it must not split
    // them.
    EXPECT_EQ(lines[1]->line().fill(), lines[3]->line().fill());
}

TEST(LineStrengths, aDarkPointerThatKeepsItsColourIsAsClearOnADarkPageOfAnySize)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb grey = 0xFF333333, navy = 0xFF0F1830, green = 0xFF70AD47, brown = 0xFF8B5E3C, red = 0xFFC00000;
    for (const float scale : {1, 2}) {
        Deck made = deck();
        // The page doubles in size while the frames of the shapes keep their numbers, so the same
        // drawing takes up a quarter of the area that it did.
        made.presentation().pageSetup().setSize(960 * scale, 540 * scale);
        made.slide();
        made.shape().at(100, 200, 460, 130).fill(Color::fromRgb(green));
        made.lastShape().drawing().setGeometry(drawing::Geometry2D("triangle"));
        made.shape().at(280, 280, 60, 40).fill(Color::fromRgb(brown));
        made.shape().at(300, 150, 30, 50).fill(Color::fromRgb(red));
        made.shape().at(305, 120, 20, 30).fill(Color::fromRgb(brown));
        // The peak is at 330, the middle of the frame, and the right slope falls from 200 there to
        // 330 at 560. Between 500 and 520 it lies at about 296 to 307, while the pointer ends at
        // 230. What is behind it is the page, though the frame of the hill holds it.
        Shape& pointer = addLine(made, {500, 210, 20, 20}, grey); // in the frame of the hill, and above its slope
        drawing::Outline outline = pointer.line();
        // Widths are in EMU, 12700 to a point: 2.5 points give 31750, and twice that on the larger
        // page.
        outline.setWidth(qRound(2.5f * scale * 12700));
        pointer.setLine(outline);
        ASSERT_EQ(turnDark(made, navy), S_OK);
        const QRgb now = pointer.line().fill()->color().toRgb(made.on(1).themeAgent().interpreter());
        EXPECT_GE(drawing::contrast(now, navy), 6.5) << scale;
    }
}

TEST(LineStrengths, theBlackMarksOfARulerAreAsClearOnAStrongColour)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb yellow = 0xFFFFE14D, magenta = 0xFFB0336B;
    Deck made = deck().slide();
    Shape& ruler = made.shape().at(100, 200, 600, 80).fill(Color::fromRgb(yellow)).lastShape();
    std::vector<Shape*> marks;
    for (int number = 0; number < 6; ++number)
        marks.push_back(&addLine(made, {150 + 80.0 * number, 200, 0, 30}, 0xFF000000));
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors,
                          [&] { return ruler.setFill(Fill::solid(Color::fromRgb(magenta))); });
    }),
              S_OK);
    for (const Shape* mark : marks)
        EXPECT_GE(drawing::contrast(mark->line().fill()->color().toRgb() | 0xFF000000, magenta), 4.5f);
}

TEST(LineStrengths, aFaintGridStaysFaintOnADarkPage)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb faint = 0xFFD5DADF, navy = 0xFF0F1830;
    Deck made = deck().slide();
    const Shape& line = addLine(made, {300, 100, 0, 300}, faint);
    ASSERT_EQ(turnDark(made, navy), S_OK);
    const float now = drawing::contrast(line.line().fill()->color().toRgb(made.on(1).themeAgent().interpreter()), navy);
    // It is bound on both sides: below 1.4 the grid would be gone, and above 3 it would push
    // itself before what it should only support.
    EXPECT_GE(now, 1.4);
    EXPECT_LE(now, 3);
}

TEST(LineStrengths, aBlackLineIsAsClearOnASecondDarkPage)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    const Shape& line = addLine(made, {300, 100, 0, 300}, 0xFF000000);
    // Both pages are set on one deck, so the second round starts from the colour that the first
    // has left. A little strength lost each time would show here.
    for (const QRgb page : {0xFF0F1830, 0xFF15191D}) {
        ASSERT_EQ(turnDark(made, page), S_OK);
        const QRgb now = line.line().fill()->color().toRgb(made.on(1).themeAgent().interpreter());
        EXPECT_GE(drawing::contrast(now, page), 6.5);
    }
}

TEST(LineStrengths, aFaintArrowIsSeenOnADarkPage)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb faint = 0xFFBBBBBB, navy = 0xFF0F1830;
    Deck made = deck().slide();
    Shape& arrow = addLine(made, {300, 200, 80, 0}, faint);
    drawing::Outline outline = arrow.line();
    // The triangle is what sets this line apart from the faint grid above: it points at something,
    // so it is asked for 2.7 and has no upper bound.
    outline.setTail({drawing::LineEndType::Triangle});
    arrow.setLine(outline);
    ASSERT_EQ(turnDark(made, navy), S_OK);
    const QRgb now = arrow.line().fill()->color().toRgb(made.on(1).themeAgent().interpreter());
    EXPECT_GE(drawing::contrast(now, navy), 2.7);
}

TEST(LineStrengths, greyConnectorsOfWhichSomeTookAnAccentGoOnSharingOneColour)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb grey = 0xFF7A6A60;
    Deck made = deck().slide();
    std::vector<Shape*> lines;
    for (const qreal left : {100, 200, 300, 400})
        lines.push_back(&addLine(made, {left, 200, 0, 60}, grey));
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
            // The callback gives the accent to three of four and leaves the last one grey. As they
            // shared a colour before, the last has to follow, although neither it nor its ground
            // was touched.
            for (Shape* line : {lines[0], lines[1], lines[2]}) {
                drawing::Outline outline = line->line();
                outline.setFill(Fill::solid(Color(Color::Accent1)));
                line->setLine(outline);
            }
            return S_OK;
        });
    }),
              S_OK);
    EXPECT_EQ(lines[3]->line().fill(), lines[0]->line().fill());
}

TEST(LineStrengths, writingThatIsFaintOnItsSheetStaysFaintInAnotherColour)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb parchment = 0xFFF2E6C8, faded = 0xFFD9C08F, pink = 0xFFF9D9CC, orange = 0xFFC8501A;
    Deck made = deck().slide();
    Shape& sheet = made.shape().at(100, 100, 300, 300).fill(Color::fromRgb(parchment)).lastShape();
    Shape& line = addLine(made, {120, 200, 260, 0}, faded);
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
            drawing::Outline outline = line.line();
            // The strong orange would make the faint line the loudest thing on its sheet. The
            // upper bound of 2 shows that strength is also taken back, not only added.
            outline.setFill(Fill::solid(Color::fromRgb(orange)));
            line.setLine(outline);
            return sheet.setFill(Fill::solid(Color::fromRgb(pink)));
        });
    }),
              S_OK);
    EXPECT_LE(drawing::contrast(line.line().fill()->color().toRgb(), pink), 2);
}

TEST(LineStrengths, aRedPointerIntoADarkPhotoIsNoDimmerOnADarkPage)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb navy = 0xFF0F172E, night = 0xFF1E1D1A, red = 0xFFC00000;
    Deck made = deck().slide();
    made.picture(plainImage(night)).at(400, 100, 400, 300);
    // The pointer runs from 300 to 540 and the photo starts at 400, so 140 of its 240 lie on a
    // ground that was dark before. The other 100 lose their light page and have to be clear on
    // navy.
    const Shape& pointer = addLine(made, {300, 200, 240, 40}, red);
    ASSERT_EQ(turnDark(made, navy), S_OK);
    EXPECT_GE(drawing::contrast(pointer.line().fill()->color().toRgb(), navy), drawing::visibleContrast);
}
