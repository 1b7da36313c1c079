/*
 * Builds small slides, changes their colours and checks that lines and small shapes are still seen
 * on all that lies beneath them. The earlier tests go through changeLook, where the colour memory
 * as a whole has its say. The later ones build ClearParts by hand, change colours and then call
 * keep; the order matters, since the constructor has to read the look from before the change.
 * Results are judged by painted pixels, by the contrast of an ink with its grounds, or by whether
 * fills are equal. Contrasts given below are rounded and follow the usual WCAG formula.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/clear_parts.h"

#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/slidepainter.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

#include <tuple>

using drawing::Color;
using drawing::Fill;
using drawing::SchemeColorMapping;

// Gives the first slide a ground of its own and another mapping within one change. It must stop
// following its master, or that ground would not show. Whatever is drawn in Text1 changes its ink
// through the mapping without being touched itself.
static HRESULT changePage(Deck& made, QRgb ground, const SchemeColorMapping& mapping)
{
    return made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
            made.on(1).setFollowMasterBackground(false);
            made.on(1).background().item(1)->setFill(Fill::solid(Color::fromRgb(ground)));
            return made.on(1).setColorMapping(mapping);
        });
    });
}

TEST(ClearParts, whatLiesOnThePageAndOnAPalePanelIsSeenOnBoth)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb water = 0xFFA9CBDB, green = 0xFF5B8C3A, blue = 0xFF5E93AE, red = 0xFFB5342B, brown = 0xFF8B5E3C,
                   navy = 0xFF0F1830, wine = 0xFF3A0F1E;
    Deck made = deck().slide();
    made.shape().at(300, 100, 400, 300).fill(Color::fromRgb(water));
    // These end at y = 150, while the pointer runs between 250 and 300 on the panel, so none of
    // them gets in its way.
    for (const auto& [form, left, color] :
         {std::tuple("triangle", 310, green), {"ellipse", 420, blue}, {"diamond", 530, red}, {"octagon", 640, brown}}) {
        made.shape().at(float(left), 110, 50, 40).fill(Color::fromRgb(color));
        made.lastShape().drawing().setGeometry(drawing::Geometry2D(QByteArray(form)));
    }
    // Small enough to count as a part with an ink of its own, for which neither side may exceed 5%
    // of the page's width. It stands on the panel, but its Text1 follows the page.
    made.shape().at(600, 300, 10, 10).fill(Color(Color::Text1));
    Shape& pointer = made.shape().at(100, 200, 400, 100).lastShape();
    pointer.drawing().setGeometry(drawing::Geometry2D("line"));
    // Without a fill, the stroke is taken as the ink. A filled shape of this width would not be
    // small and would be left out.
    pointer.setFill(Fill());
    drawing::Outline line;
    line.setFill(Fill::solid(Color(Color::Text1)));
    line.setWidth(6 * 12700);
    pointer.setLine(line);

    // White has a contrast of only 1.7 with the panel, and black 1.2 with navy, so neither does
    // for the whole way. In the second round the pointer may already carry a gradient, of which
    // ClearParts takes the first and the middle stop as former colours.
    for (const QRgb ground : {navy, wine}) { // one after the other
        ASSERT_EQ(changePage(made, ground, SchemeColorMapping::dark()), S_OK);
        // Painted at the page's size, so pixels match shape coordinates. The pointer falls by 1 in
        // 4: at x = 280 it is at 200 + 180 / 4 = 245. Two places lie before the panel's edge at
        // 300 and two after it, and the last is in the small square. Going 15 down leaves the
        // stroke but not the ground.
        const QImage seen = drawing::paintSlide(made.on(1), made.on(1).size().toSize());
        for (const QPoint place :
             {QPoint(140, 210), QPoint(280, 245), QPoint(320, 255), QPoint(460, 290), QPoint(605, 305)})
            EXPECT_GE(drawing::contrast(seen.pixel(place), seen.pixel(place + QPoint(0, 15))), 3) << place.x();
    }

    ASSERT_EQ(changePage(made, 0xFFFFFFFF, SchemeColorMapping::light()), S_OK);
    // Back on a light page one ink does everywhere, so the plain Text1 stroke is expected again,
    // with no gradient left over.
    EXPECT_EQ(pointer.line().fill(), line.fill());
}

TEST(ClearParts, aLineFromOnePalePanelToAnotherIsSeenInTheGapBetweenThem)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb pale = 0xFFA9CBDB, navy = 0xFF0F1830;
    Deck made = deck().slide();
    made.shape().at(40, 100, 560, 300).fill(Color::fromRgb(pale));
    made.shape().at(660, 100, 260, 300).fill(Color::fromRgb(pale));
    // The gap lies from 500 to 560 on a way of 600, so the ink has to change twice: into the
    // page's ink and back again for the last 40.
    Shape& way = *made.on(1).shapes().addLine(100, 350, 700, 350);
    drawing::Outline line = way.line();
    line.setFill(Fill::solid(Color(Color::Text1)));
    line.setWidth(6 * 12700);
    way.setLine(line);
    ASSERT_EQ(changePage(made, navy, SchemeColorMapping::dark()), S_OK);
    const QImage seen = drawing::paintSlide(made.on(1), made.on(1).size().toSize());
    // Panel and page are about 10 apart, so a tone between them reaches 3.2 on both at best; 7 on
    // each takes a divided line. The places keep 10 away from the edges of the gap, which leaves
    // some play for where the ink changes.
    for (const int left : {110, 590, 610, 650, 670})
        EXPECT_GE(drawing::contrast(seen.pixel(left, 350), seen.pixel(left, 380)), 7) << left;
}

TEST(ClearParts, aPaleDiscTurnsNoDarkerThanItTakes)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb grey = 0xFFBEBEC4, lilac = 0xFFD2CCFC, page = 0xFFF6F5FF;
    Deck made = deck().slide();
    // At 34 the disc counts as small on a page at least 680 wide; a larger one would not be looked
    // at as a part.
    Shape& disc = made.shape().at(240, 318, 34, 34).fill(Color::fromRgb(grey)).lastShape();
    disc.drawing().setGeometry(drawing::Geometry2D("ellipse"));
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
            made.on(1).setFollowMasterBackground(false);
            made.on(1).background().item(1)->setFill(Fill::solid(Color::fromRgb(page)));
            return disc.setFill(Fill::solid(Color::fromRgb(lilac)));
        });
    }),
              S_OK);
    // Lilac has about 1.4 on this page, so a disc left as it is would miss the lower bound. The
    // upper one catches a shade that went much darker than needed.
    const float contrast = drawing::contrast(disc.fill().color().toRgb(), page);
    EXPECT_GE(contrast, 1.5f);
    EXPECT_LE(contrast, drawing::readableContrast);
}

TEST(ClearParts, anArrowOnAPalePanelGetsNoFainterAndSharesItsColourWithItsLabel)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb water = 0xFFBFD9DF, teal = 0xFF1F4E5F, paleBlue = 0xFF3D9CC4;
    Deck made = deck().slide();
    made.shape().at(100, 100, 600, 300).fill(Color::fromRgb(water));
    Shape& arrow = *made.on(1).shapes().addLine(200, 250, 400, 250);
    const Font label = made.textBox("Inflow").at(200, 255, 90, 30).lastShape().textFrame().textRange().font();
    const auto draw = [&](QRgb color) {
        Font(label).setColor(Color::fromRgb(color));
        drawing::Outline line = arrow.line();
        line.setFill(Fill::solid(Color::fromRgb(color)));
        return arrow.setLine(line);
    };
    // Teal has about 6.1 on the panel and the pale blue 2.1. That is above the 1.8 below which a
    // place may count as hidden, but under the 3 of a clear one, so it is the count of faint
    // places that tells the loss.
    draw(teal);
    ASSERT_EQ(made.tool().change(
                  [&] { return changeLook({&made.on(1)}, SlideMemory::Colors, [&] { return draw(paleBlue); }); }),
              S_OK);
    EXPECT_GT(drawing::contrast(arrow.line().fill()->color().toRgb() | 0xFF000000, water), 4);
    // ClearParts takes no ink from shapes with text, so this equality rests on the whole of
    // changeLook.
    EXPECT_EQ(label.color(), arrow.line().fill()->color());
}

TEST(ClearParts, pointersOverThePageAndOverThingsShareOneShade)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb skin = 0xFFF1CDB0, red = 0xFFC0392B, navy = 0xFF0E152D;
    Deck made = deck().slide();
    made.shape().at(100, 240, 600, 80).fill(Color::fromRgb(skin));
    std::vector<Shape*> pointers;
    // The outer two run 64 of their 68 points down over the skin tone, the inner two only the last
    // 8 of 76. Judged one by one, they would be weighed against quite different grounds.
    for (const auto& [top, bottom] : {std::pair(236.0f, 304.0f), {172, 248}, {172, 248}, {236, 304}}) {
        const float left = 150 + 100 * float(pointers.size());
        pointers.push_back(made.on(1).shapes().addLine(left, top, left + 25, bottom));
        drawing::Outline line = pointers.back()->line();
        line.setFill(Fill::solid(Color::fromRgb(red)));
        pointers.back()->setLine(line);
    }
    ASSERT_EQ(changePage(made, navy, SchemeColorMapping::dark()), S_OK);
    for (const Shape* pointer : pointers)
        EXPECT_EQ(pointer->line().fill(), pointers.front()->line().fill());
}

TEST(ClearParts, pointersStayAlikeWhereOneCrossesAThingThatIsNeitherLightNorDark)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb navy = 0xFF1A1A2E, grey = 0xFF7F7F7F, amber = 0xFFFFC000;
    Deck made = deck().slide();
    // Done before anything is drawn, so that the change under test starts from a dark page.
    ASSERT_EQ(changePage(made, navy, SchemeColorMapping::dark()), S_OK);
    made.shape().at(334, 186, 34, 160).fill(Color::fromRgb(grey));
    std::vector<Shape*> pointers;
    // Only the first enters the grey strip, which begins at 334; the others stop 4 short of it.
    // Amber falls from about 10 on navy to 1.6 on white, and a shade darkened to 3 on white is
    // merely 1.3 from the grey.
    for (const float right : {368.F, 330.F, 330.F}) {
        const float top = 200 + 40 * float(pointers.size());
        pointers.push_back(made.on(1).shapes().addLine(276, top, right, top + 10));
        drawing::Outline line = pointers.back()->line();
        line.setFill(Fill::solid(Color::fromRgb(amber)));
        pointers.back()->setLine(line);
    }
    ASSERT_EQ(changePage(made, 0xFFFFFFFF, SchemeColorMapping::light()), S_OK);
    for (const Shape* pointer : pointers)
        EXPECT_EQ(pointer->line().fill(), pointers.back()->line().fill());
}

TEST(ClearParts, arrowsStayAlikeWhereOneWouldBeWeakOnItsCard)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb paleBlue = 0xFFE3EEF9, grey = 0xFFDDDDDD, orange = 0xFFD83B01, blue = 0xFF208CB4;
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    std::vector<Shape*> arrows;
    const auto draw = [&](QRgb color) {
        for (Shape* arrow : arrows) {
            drawing::Outline line = arrow->line();
            line.setFill(Fill::solid(Color::fromRgb(color)));
            arrow->setLine(line);
        }
    };
    for (const QRgb card : {paleBlue, grey}) {
        const float top = card == grey ? 300 : 100;
        made.shape().at(100, top, 500, 150).fill(Color::fromRgb(card));
        arrows.push_back(slide.shapes().addLine(200, top + 70, 500, top + 70));
    }
    draw(orange);
    const ClearParts before(slide, colored::thingsOf(slide, slide.themeAgent().interpreter()));
    // Blue has 3.3 on the pale card but 2.8 on the grey one, just below clear. By itself the
    // second arrow would get its orange back; with one of two changing, keep looks for a single
    // shade of blue for both.
    draw(blue);

    ASSERT_EQ(before.keep(slide), S_OK);

    EXPECT_EQ(arrows.front()->line().fill(), arrows.back()->line().fill());
    EXPECT_GE(drawing::contrast(arrows.back()->line().fill()->color().toRgb() | 0xFF000000, grey), 3);
}

TEST(ClearParts, aYellowPointerIntoADarkMapIsSeenOnAPageThatTurnsWhite)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb black = 0xFF000000, white = 0xFFFFFFFF, forest = 0xFF3B4A3B, yellow = 0xFFFFFF00;
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    slide.setFollowMasterBackground(false);
    slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(black)));
    made.shape().at(40, 90, 450, 280).fill(Color::fromRgb(forest));
    // The map ends at x = 490, so the last 20 of 95 points across lie on the page.
    Shape& pointer = *slide.shapes().addLine(415, 240, 510, 120);
    drawing::Outline line = pointer.line();
    line.setFill(Fill::solid(Color::fromRgb(yellow)));
    pointer.setLine(line);
    const ClearParts before(slide, colored::thingsOf(slide, slide.themeAgent().interpreter()));
    // Yellow on white has 1.07. Both are light and closer than 1.25, so areAsPale keeps the hue
    // from counting as a difference, and those places are hidden.
    slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(white)));

    ASSERT_EQ(before.keep(slide), S_OK);

    const QRgb now = pointer.line().fill()->color().toRgb() | 0xFF000000;
    // A single ink meets both bounds if its contrast with white is between 1.8 and about 3.1.
    EXPECT_GE(drawing::contrast(now, white), 1.8f);
    EXPECT_GE(drawing::contrast(now, forest), 3);
}

TEST(ClearParts, aWayUpAMountainIsNoEdgeOfIt)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb navy = 0xFF0F1830, teal = 0xFF64B2C1, ink = 0xFF054854, lighter = 0xFF2C98AC;
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    drawing::Outline none;
    none.setFill(Fill());
    made.shape().at(300, 100, 400, 300).fill(Color::fromRgb(teal)).lastShape().setLine(none);
    // Runs up the left edge, with page on one side and teal on the other. Being vertical and drawn
    // upwards, it gives gradientOf no side to run along, so one shade has to do.
    Shape& way = *slide.shapes().addLine(300, 380, 300, 120);
    const auto draw = [&](QRgb color) {
        drawing::Outline line = way.line();
        line.setFill(Fill::solid(Color::fromRgb(color)));
        way.setLine(line);
    };
    draw(ink);
    const ClearParts before(slide, colored::thingsOf(slide, slide.themeAgent().interpreter()));
    slide.setFollowMasterBackground(false);
    slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(navy)));
    // The lighter ink has 5.2 on navy, and a place is rated by its better side, so no loss is
    // counted. Against the teal it has only 1.4, which joinedPlaces is there to notice.
    draw(lighter);

    ASSERT_EQ(before.keep(slide), S_OK);

    for (const QRgb beside : {navy, teal})
        EXPECT_GE(drawing::contrast(way.line().fill()->color().toRgb() | 0xFF000000, beside), 1.6f);
}

TEST(ClearParts, aShortArrowBetweenBoxesIsNotDimmedByTheirEdges)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb navy = 0xFF0F172E, cyan = 0xFF46C2EC, blue = 0xFF6AA3FF, olive = 0xFFA89600, ink = 0xFF001E50;
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    std::vector<Shape*> boxes{slide.shapes().addShape("rect", 100, 200, 100, 100),
                              slide.shapes().addShape("rect", 222, 200, 100, 100)};
    // Just 22 long, with both ends on the boxes' outlines. The ground is read 3 points to each
    // side, so the places near the ends see the boxes; joinedPlaces skips a seventh at each end,
    // here about 3.1 points.
    Shape& arrow = *slide.shapes().addLine(200, 250, 222, 250);
    const auto draw = [](Shape& shape, QRgb color) {
        drawing::Outline line = shape.line();
        line.setFill(Fill::solid(Color::fromRgb(color)));
        shape.setLine(line);
    };
    const auto paint = [&](QRgb edge, QRgb way) {
        for (Shape* box : boxes)
            draw(*box, edge);
        draw(arrow, way);
    };
    for (Shape* box : boxes)
        box->setFill(Fill::solid(Color::fromRgb(0xFFDAF3FB)));
    paint(ink, olive);
    const ClearParts before(slide, colored::thingsOf(slide, slide.themeAgent().interpreter()));
    slide.setFollowMasterBackground(false);
    slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(navy)));
    paint(blue, cyan);

    ASSERT_EQ(before.keep(slide), S_OK);

    // Cyan is within 1.3 of the blue outlines but has 8.6 on the page, so it is to stay exactly as
    // drawn.
    EXPECT_EQ(arrow.line().fill(), Fill::solid(Color::fromRgb(cyan)));
}

TEST(ClearParts, aRedPointerIntoWhatHasTurnedRedIsNotHalfBlack)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb teal = 0xFF134A61, crimson = 0xFFD43C49, red = 0xFFC00000;
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape& phone = made.shape().at(400, 100, 300, 300).fill(Color::fromRgb(teal)).lastShape();
    Shape& pointer = *slide.shapes().addLine(200, 300, 550, 200);
    drawing::Outline line = pointer.line();
    line.setFill(Fill::solid(Color::fromRgb(red)));
    pointer.setLine(line);
    const ClearParts before(slide, colored::thingsOf(slide, slide.themeAgent().interpreter()));
    // The pointer keeps its ink and the ground changes: red on crimson has 1.4, along the last 150
    // of 350 points across.
    phone.setFill(Fill::solid(Color::fromRgb(crimson)));

    ASSERT_EQ(before.keep(slide), S_OK);

    // For a coloured line dividedFill drops inks of another hue, Text1 among them if it is black,
    // so no half of it may turn black.
    EXPECT_EQ(pointer.line().fill()->kind(), drawing::FillType::Solid);
}

TEST(ClearParts, aLineThatLeavesTheEdgeOfOneAreaIsNotLostOnAnother)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb white = 0xFFFFFFFF, teal = 0xFF2C98AC, deepTeal = 0xFF258292, ink = 0xFF054854;
    // The same way as one line and as two. Two lines with equal former and present inks are
    // weighed together, so what one needs holds for the other.
    for (const bool isOneLine : {true, false}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        drawing::Outline none;
        none.setFill(Fill());
        made.shape().at(300, 280, 400, 140).fill(Color::fromRgb(teal)).lastShape().setLine(none);
        made.shape().at(200, 100, 400, 140).fill(Color::fromRgb(deepTeal)).lastShape().setLine(none);
        std::vector<Shape*> ways;
        // At x = 300 the way follows the left edge of the lower area but runs well inside the
        // upper one, which begins at 200. Its new teal equals the lower area and has 1.3 on the
        // upper.
        if (isOneLine)
            ways = {slide.shapes().addLine(300, 410, 300, 110)};
        else
            ways = {slide.shapes().addLine(300, 410, 300, 290), slide.shapes().addLine(300, 230, 300, 110)};
        const auto draw = [&](QRgb color) {
            for (Shape* way : ways) {
                drawing::Outline line = way->line();
                line.setFill(Fill::solid(Color::fromRgb(color)));
                way->setLine(line);
            }
        };
        draw(ink);
        const ClearParts before(slide, colored::thingsOf(slide, slide.themeAgent().interpreter()));
        draw(teal);

        ASSERT_EQ(before.keep(slide), S_OK);

        // Each line is held against all three colours, even those it does not touch, as the two
        // are to share a shade. The former ink would pass, with about 10, 3 and 2.3.
        for (const Shape* way : ways)
            for (const QRgb beside : {white, teal, deepTeal})
                EXPECT_GE(drawing::contrast(way->line().fill()->color().toRgb() | 0xFF000000, beside), 1.6f)
                    << isOneLine;
    }
}
