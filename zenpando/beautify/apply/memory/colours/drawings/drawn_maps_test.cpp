/*
 * Checks which shapes on a slide are taken for parts of a drawing and so get their colours back
 * after a new look. Each test draws a small scene, recolours it through darken, changeColors or
 * changeLook, and then looks at the fills or lines of the shapes. Several scenes come with a
 * counterpart, such as cards or labelled boxes, that must go with the look. The frames and texts
 * are chosen around the limits in DrawnThings, so moving a shape or changing a word may turn a
 * test into one of something else.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/drawn_parts_test.h"

// The three discs have one form, as only width to height counts. The third form that isDrawing
// asks for comes from the island's outline, which is counted once more because no other is like
// it.
TEST(DrawnThings, anIslandWithItsPlacesKeepsItsColoursAndANoteOnIt)
{
    const TestRuntime runtime;
    testApplication();
    const std::vector<DrawnPart> map{{{90, 130, 330, 360}, 0xFFC5E0B3},
                                     {{217, 141, 48, 48}, red, "ellipse", "11"},
                                     {{240, 208, 53, 53}, red, "ellipse", "14"},
                                     {{226, 351, 59, 59}, red, "ellipse", "17"}};
    Deck made = deck().slide();
    const std::vector<Shape*> shapes = draw(made, map);
    shapes[0]->drawing().setGeometry(freeForm());
    // With 29 characters the note is longer than the 20 that go unnoticed on a part, so its area
    // counts as covered: 110 by 40 is 4400, well below a quarter of the island's 118800. On a part
    // that isn't a freeform, such a note would leave no room at all.
    made.textBox("Closed from November to March").at(110, 300, 110, 40);
    darken(made, shapes);
    for (size_t i = 0; i < map.size(); ++i)
        EXPECT_EQ(shapes[i]->fill(), Fill::solid(Color::fromRgb(map[i].color))) << i;
}

// The small blue box is a sample, known by the fill it shares with the blue part of the plan. The
// tank is too wide for one, but its name is short and the blue part in the plan is itself as small
// as a sample, so keyTo takes it too.
TEST(DrawnThings, theKeyBesideAPlanKeepsItsColour)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb paper = 0xFFE6E6E6;
    Deck made = deck().slide();
    const std::vector<Shape*> shapes = draw(made, {{{100, 100, 280, 280}, paper},
                                                   {{200, 100, 80, 280}, road},
                                                   {{100, 200, 280, 80}, road},
                                                   {{250, 300, 25, 50}, blue},
                                                   {{300, 210, 50, 25}, red},
                                                   {{500, 300, 40, 10}, blue},
                                                   {{500, 100, 300, 60}, blue, "can", "Tank"}});
    darken(made, shapes);
    for (const size_t inItsColour : {5, 6})
        EXPECT_EQ(shapes[inItsColour]->fill(), Fill::solid(Color::fromRgb(blue)));
}

TEST(DrawnThings, aMapOfAreasKeepsItsColoursWithItsKey)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb most = 0xFF1F4D36, half = 0xFF4C8265, few = 0xFFA9C4B4, river = 0xFF8DB9DA;
    // The river lies 3 points below the upper left area and 2 above the lower ones, within the 8
    // points that join parts into one heap. The samples are 10 points apart and 60 from the river,
    // so only their colours tie them to the map.
    const std::vector<DrawnPart> parts{{{60, 100, 245, 165}, most}, {{305, 100, 252, 162}, half},
                                       {{60, 290, 245, 180}, half}, {{305, 290, 252, 184}, few},
                                       {{60, 268, 500, 20}, river}, {{620, 140, 40, 20}, most},
                                       {{620, 170, 40, 20}, half},  {{620, 200, 40, 20}, few}};
    Deck made = deck().slide();
    const std::vector<Shape*> shapes = draw(made, parts);
    pugi::xml_document outline;
    outline.load_string("<p:spPr><a:custGeom><a:pathLst><a:path w='4' h='4'><a:moveTo><a:pt x='0' y='1'/></a:moveTo>"
                        "<a:lnTo><a:pt x='3' y='0'/></a:lnTo><a:lnTo><a:pt x='4' y='4'/></a:lnTo><a:close/></a:path>"
                        "</a:pathLst></a:custGeom></p:spPr>");
    // Only the four areas become freeforms; the river and the samples stay rectangles.
    for (int area = 0; area < 4; ++area)
        shapes[size_t(area)]->drawing().setGeometry(drawing::Geometry2D::readFrom(outline.first_child()));
    ASSERT_EQ(changeColors(made,
                           [&] {
                               // The accents go by index and tear the key from its map: the first
                               // area gets accent 1, but its sample, at index 5, gets accent 6.
                               for (size_t i = 0; i < shapes.size(); ++i)
                                   shapes[i]->setFill(Fill::solid(accent(1 + int(i) % 6)));
                               return S_OK;
                           }),
              S_OK);
    for (size_t i = 0; i < parts.size(); ++i)
        EXPECT_EQ(shapes[i]->fill(), Fill::solid(Color::fromRgb(parts[i].color))) << i;
}

// Paper and park count as one form, since the logarithms of their width to height, 0.32 and 0.22,
// differ by less than 0.12. With the disc that makes two, and the river brings the third form as
// well as the fourth part.
TEST(DrawnThings, aRiverOnAMapStaysBlue)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb paper = 0xFFF5F0E4, park = 0xFFC9D6A3, river = 0xFF8FBBD0;
    const auto lineIn = [](const Color& color) {
        drawing::Outline line;
        line.setFill(Fill::solid(color));
        return line;
    };
    Deck made = deck().slide();
    const std::vector<Shape*> shapes = draw(made, {{{40, 71, 431, 312}, paper},
                                                   {{354, 156, 102, 82}, park, "ellipse"},
                                                   {{159, 108, 27, 27}, red, "ellipse", "1"},
                                                   {{184, 72, 173, 309}, river}});
    pugi::xml_document curve;
    // The path isn't closed, so this is a curve and not an area.
    curve.load_string("<p:spPr><a:custGeom><a:pathLst><a:path w='4' h='4'><a:moveTo><a:pt x='0' y='4'/></a:moveTo>"
                      "<a:lnTo><a:pt x='4' y='0'/></a:lnTo></a:path></a:pathLst></a:custGeom></p:spPr>");
    shapes.back()->drawing().setGeometry(drawing::Geometry2D::readFrom(curve.first_child()));
    shapes.back()->setFill(Fill());
    // The river's colour is on its line, so the line is what gets changed and compared, not the
    // fill.
    shapes.back()->setLine(lineIn(Color::fromRgb(river)));
    ASSERT_EQ(changeColors(made,
                           [&] {
                               // Paper and disc aren't touched here, and the page stays as it is,
                               // unlike in darken.
                               shapes.back()->setLine(lineIn(accent(2)));
                               return shapes[1]->setFill(Fill::solid(accent(3)));
                           }),
              S_OK);
    EXPECT_EQ(shapes.back()->line().fill(), Fill::solid(Color::fromRgb(river)));
    EXPECT_EQ(shapes[1]->fill(), Fill::solid(Color::fromRgb(park)));
}

TEST(DrawnThings, theWhiteStreetsOfAMapStayWhite)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb white = 0xFFFFFFFF;
    Deck made = deck().slide();
    const std::vector<Shape*> map = draw(made, {{{100, 100, 280, 280}, lawn},
                                                {{200, 100, 80, 280}, road},
                                                {{100, 200, 280, 80}, road},
                                                {{250, 300, 25, 50}, blue},
                                                {{300, 210, 50, 25}, red}});
    // The street lies wholly on the lawn, from 110 to 370 across and 150 to 170 down within 100 to
    // 380 both ways. That is what linesOn asks for, as a line that reaches beyond an area must be
    // seen on the page.
    Shape& street = *draw(made, {{{110, 150, 260, 20}, white, "line"}}).front();
    street.setFill(Fill());
    drawing::Outline line;
    line.setFill(Fill::solid(Color::fromRgb(white)));
    street.setLine(line);
    // No shape is given, so only the page and the colour mapping change, and the white must
    // outlast just that.
    darken(made, {});
    EXPECT_EQ(street.line().fill(), Fill::solid(Color::fromRgb(white)));
}

TEST(DrawnThings, theWallsBetweenPaleRoomsAreSeenOnADarkPage)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    Color pale = accent(1);
    pale.setBrightness(0.8);
    // The colour 0 is only there because draw needs one; the loop below replaces it.
    std::vector<Shape*> rooms =
        draw(made, {{{100, 100, 140, 90}, 0, "rect", "Room 1"}, {{240, 100, 140, 90}, 0, "rect", "Room 2"}});
    for (Shape* room : rooms) {
        room->setFill(Fill::solid(pale));
        drawing::Outline wall;
        // Text1 is a colour of the theme, so it turns light with the dark mapping, while the rooms
        // are pale in any case. Walls that just followed the theme would be lost between them.
        wall.setFill(Fill::solid(Color(Color::Text1)));
        room->setLine(wall);
    }
    darken(made, {});
    // Taken after the change, as both colours have to be resolved with the mapping that is then in
    // force.
    const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
    for (const Shape* room : rooms)
        EXPECT_GE(drawing::contrast(room->line().fill()->color().toRgb(theme), room->fill().color().toRgb(theme)), 3);
}

TEST(DrawnThings, aPlanOnWhitePaperStaysOneOnADarkPageAndACardTurnsWithIt)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb white = 0xFFFFFFFF, cream = 0xFFFBE5B5, black = 0xFF22313C;
    // Five parts in three forms: paper and cream area are alike in width to height, so are the
    // ellipse and the small black box, and the narrow wall stands alone.
    const std::vector<DrawnPart> plan{{{60, 100, 500, 380}, white},
                                      {{61, 120, 260, 200}, cream},
                                      {{200, 200, 60, 40}, blue, "ellipse"},
                                      {{380, 180, 14, 110}, black},
                                      {{240, 400, 50, 30}, black}};
    // The cards are 40 points apart, so each makes a heap of its own with its blue sign. Two parts
    // are fewer than the four of a drawing.
    const std::vector<DrawnPart> cards{{{60, 100, 200, 200}, white},
                                       {{140, 120, 40, 40}, blue},
                                       {{300, 100, 200, 200}, white},
                                       {{380, 120, 40, 40}, blue}};
    for (const auto& [parts, stays] : {std::pair(plan, true), {cards, false}}) {
        Deck made = deck().slide();
        std::vector<Shape*> shapes = draw(made, parts);
        // Both scenes get the same edges, so that their parts alone make the difference.
        for (Shape* shape : shapes) {
            drawing::Outline outline;
            outline.setFill(Fill::solid(Color::fromRgb(black)));
            shape->setLine(outline);
        }
        darken(made, shapes);
        EXPECT_EQ(shapes[0]->fill() == Fill::solid(Color::fromRgb(white)), stays);
        EXPECT_EQ(shapes[1]->fill() == Fill::solid(Color::fromRgb(parts[1].color)), stays);
    }
}

// Over white, amber with 35 % transparency looks like a paler one with a lightness of about 0.72,
// while amber itself has 0.56. The test asks for that look in an opaque fill, since the dark page
// would otherwise shine through.
TEST(DrawnThings, aKeyThatLetsThePageThroughLooksAsBefore)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb amber = 0xFFF39A2D;
    Deck made = deck().slide();
    const std::vector<Shape*> shapes = draw(made, {{{100, 100, 30, 30}, amber, "ellipse"},
                                                   {{100, 150, 30, 30}, red, "ellipse"},
                                                   {{100, 200, 30, 30}, blue, "ellipse"},
                                                   {{300, 100, 60, 30}, red},
                                                   {{300, 150, 60, 30}, red}});
    Color clear = Color::fromRgb(amber);
    clear.setTransparency(0.35f);
    shapes[0]->setFill(Fill::solid(clear));
    darken(made, shapes);
    EXPECT_LT(shapes[0]->fill().transparency(), 0.01);
    // No alpha needs to be set here, as QColor ignores it when made from a QRgb.
    EXPECT_GT(QColor(shapes[0]->fill().color().toRgb()).lightnessF(), 0.65);
}

TEST(DrawnThings, aSketchOfLinesAloneKeepsItsColours)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    const std::vector<Shape*> shapes = draw(made, {{{100, 100, 90, 40}, red},
                                                   {{110, 130, 30, 80}, red},
                                                   {{150, 120, 60, 60}, 0xFF2E7D32},
                                                   {{170, 110, 20, 25}, 0xFF2E7D32}});
    // Used for the first colours and again for the change, where its S_OK serves as the result of
    // the callback.
    const auto colorLines = [&](const auto& colorOf) {
        for (size_t i = 0; i < shapes.size(); ++i) {
            drawing::Outline line;
            line.setFill(Fill::solid(colorOf(i)));
            shapes[i]->setLine(line);
        }
        return S_OK;
    };
    for (Shape* shape : shapes) {
        shape->drawing().setGeometry(freeForm());
        shape->setFill(Fill());
    }
    // This has to come before the change, as these are the colours that must return.
    colorLines([](size_t i) { return Color::fromRgb(i < 2 ? red : 0xFF2E7D32); });
    ASSERT_EQ(made.tool().change([&] {
        // Each shape gets an accent of its own, so without the memory the two red ones would no
        // longer match, nor the two green ones.
        return changeLook({&made.on(1)}, SlideMemory::Colors,
                          [&] { return colorLines([](size_t i) { return accent(1 + int(i)); }); });
    }),
              S_OK);
    EXPECT_EQ(shapes.front()->line().fill(), Fill::solid(Color::fromRgb(red)));
    EXPECT_EQ(shapes.back()->line().fill(), Fill::solid(Color::fromRgb(0xFF2E7D32)));
}

TEST(DrawnThings, aLandscapeWithNamesKeepsItsColoursAndBoxesAroundACloudDont)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb land = 0xFF4B8B4B, grey = 0xFFD9D9D9;
    // "Central Highlands" has 17 characters, one more than mayBePart allows. The three parts left
    // are too few for isDrawing, so the scene has to be known as a landscape and not by its heap.
    const std::vector<DrawnPart> landscape{{{40, 440, 790, 34}, land, "rect", ""},
                                           {{40, 440, 120, 34}, blue, "rect", "The ocean"},
                                           {{270, 230, 300, 210}, road, "triangle", "Central Highlands"},
                                           {{205, 140, 180, 84}, grey, "cloud", "rain"}};
    // The same cloud above two boxes with names: it alone must not make a drawing of what stands
    // below it.
    const std::vector<DrawnPart> boxes{{{40, 340, 160, 60}, land, "rect", "Our own server"},
                                       {{240, 340, 160, 60}, blue, "rect", "Branch server"},
                                       {{205, 140, 180, 84}, grey, "cloud", "Network"}};
    for (const auto& [parts, stay] : {std::pair(landscape, true), {boxes, false}}) {
        Deck made = deck().slide();
        const std::vector<Shape*> shapes = draw(made, parts);
        darken(made, shapes);
        EXPECT_EQ(shapes[0]->fill() == Fill::solid(Color::fromRgb(land)), stay);
        EXPECT_EQ(shapes[1]->fill() == Fill::solid(Color::fromRgb(blue)), stay);
    }
}

// The sentences are too long for a part of a heap and for a name in keyTo. What ties the boxes to
// the rings is boxesLike, which wants the same fill and the same edge.
TEST(DrawnThings, boxesThatExplainTheRingsOfADrawingKeepTheirColours)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb cream = 0xFFFFF2CC, peach = 0xFFF8CBAD, black = 0xFF262626, sheep = 0xFFFFFFFF;
    const std::vector<DrawnPart> parts{{{90, 130, 380, 370}, cream, "ellipse"},
                                       {{165, 200, 230, 225}, peach, "ellipse"},
                                       {{232, 280, 36, 25}, sheep, "cloud"},
                                       {{275, 262, 36, 25}, sheep, "cloud"},
                                       {{250, 442, 58, 36}, black, "ellipse", "Dog"},
                                       {{530, 220, 370, 60}, cream, "rect", "On the edge: they turn and walk off"},
                                       {{530, 306, 370, 60}, peach, "rect", "Too near: they run, or turn on the dog"}};
    Deck made = deck().slide();
    const std::vector<Shape*> shapes = draw(made, parts);
    for (size_t i = 0; i < parts.size(); ++i) {
        drawing::Outline edge = shapes[i]->line();
        // Peach parts get one edge and all others the second, so each box matches its ring in both
        // colours.
        edge.setFill(Fill::solid(Color::fromRgb(parts[i].color == peach ? 0xFFC55A11 : 0xFFBF9000)));
        shapes[i]->setLine(edge);
    }
    darken(made, shapes);
    for (size_t i = 0; i < parts.size(); ++i)
        EXPECT_EQ(shapes[i]->fill(), Fill::solid(Color::fromRgb(parts[i].color))) << i;
}

TEST(DrawnThings, aPoolWithItsLanesStaysBlue)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb water = 0xFF9AD7F0;
    Deck made = deck().slide();
    const std::vector<Shape*> shapes = draw(made, {{{70, 150, 430, 200}, water}, {{118, 105, 34, 34}, red, "ellipse"}});
    for (const float lane : {190.F, 230.F, 270.F}) {
        // A lane has no height, so its frame is empty and isDrawing counts it neither as an area
        // nor as a form.
        Shape& line = made.shape().at(70, lane, 430, 0).lastShape();
        line.drawing().setGeometry(drawing::Geometry2D("line"));
        line.setFill(Fill());
        drawing::Outline white;
        white.setFill(Fill::solid(Color::fromRgb(0xFFFFFFFF)));
        line.setLine(white);
    }
    // The lanes aren't in the list, so only the water and the ball get accents.
    darken(made, shapes);
    EXPECT_EQ(shapes.front()->fill(), Fill::solid(Color::fromRgb(water)));
}

// The middle of the school is at 211 and that of the park at 207.5, while the old town is far
// above at 125. A rule that goes by position may thus treat the two houses differently.
TEST(DrawnThings, housesInOneGreyStayAlikeThoughOneOfThemStandsInLineWithThePark)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb grey = 0xFFE7E6E6, stop = 0xFFC00000, route = 0xFFE46C0A;
    Deck made = deck().slide();
    const std::vector<Shape*> map = draw(made, {{{15, 270, 690, 62}, 0xFF9DC3E6, "wave"},
                                                {{270, 95, 120, 60}, grey, "rect", "Old town"},
                                                {{470, 180, 105, 62}, grey, "rect", "School"},
                                                {{110, 170, 110, 75}, 0xFFA9D18E, "ellipse", "Park"},
                                                {{235, 160, 175, 5}, route, "line"},
                                                {{410, 165, 40, 97}, route, "line"},
                                                {{450, 225, 200, 37}, route, "line"},
                                                {{224, 149, 22, 22}, stop, "ellipse", "2"},
                                                {{399, 154, 22, 22}, stop, "ellipse", "3"},
                                                {{439, 251, 22, 22}, stop, "ellipse", "4"}});
    drawing::Outline none;
    none.setFill(Fill(drawing::FillType::None));
    for (Shape* part : map)
        part->setLine(none);
    // This must follow the loop above, which takes the line from every part, also from the route.
    for (const size_t line : {4, 5, 6}) {
        map[line]->setFill(Fill());
        setLine(*map[line], Color::fromRgb(route));
    }
    darken(made, {});
    // Only that they are equal matters, not which grey they have.
    EXPECT_EQ(map[1]->fill(), map[2]->fill());
}

TEST(DrawnThings, theBarOfADeckGoesWithTheLookAlsoAboveALandscape)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb strip = 0xFFEDEDED;
    // The strip goes with the look only if it spans the page and comes back on other slides. Seen
    // on one slide it is part of the scene, and at 80 points it is too short for a bar, though as
    // flat and as close to the edge.
    for (const auto& [width, comesBack] : {std::pair(960, false), {960, true}, {80, true}}) {
        Deck made = deck().slide();
        const QRectF top(0, 0, width, 60);
        const std::vector<Shape*> shapes = draw(made, {{top, strip},
                                                       {{40, 70, 80, 80}, 0xFFFFC000, "sun"},
                                                       {{300, 200, 160, 120}, red},
                                                       {{300, 140, 160, 60}, navy, "triangle"},
                                                       {{600, 250, 60, 70}, blue, "can"}});
        if (comesBack)
            for (int others = 0; others < 2; ++others)
                draw(made.slide(), {{top, strip}});
        darken(made, shapes);
        EXPECT_EQ(shapes[0]->fill() != Fill::solid(Color::fromRgb(strip)), comesBack && width == 960);
        EXPECT_EQ(shapes[2]->fill(), Fill::solid(Color::fromRgb(red)));
    }
}
