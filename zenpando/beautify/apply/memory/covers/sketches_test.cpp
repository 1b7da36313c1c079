/*
 * Draws simple shapes on slides and checks which of them count as a sketch. The first test counts
 * the shapes found on a single slide, the second looks at a slide in the middle of a deck whose
 * neighbours may show the same drawing, and the third asks whether a large disc spoils a drawing
 * that was copied to another slide.
 */
#include "zenpando/beautify/apply/memory/covers/sketches.h"

#include "zenpando/beautify/apply/memory/colours/drawings/drawn_parts_test.h"
#include "zenpando/beautify/apply/memory/covers/crossed_drawings.h"

using Parts = std::vector<DrawnPart>;

// Where the rows of a picture have a sign.
static Parts mosaic(const QStringList& rows)
{
    // Pieces are 18 wide with gaps of 2. Neighbours up to 6 apart, a third of a piece, are taken
    // together, so a picture becomes one heap.
    constexpr double side = 20;
    Parts parts;
    for (int row = 0; row < rows.size(); ++row)
        for (int column = 0; column < rows[row].size(); ++column)
            if (rows[row][column] != ' ')
                parts.push_back({{500 + side * column, 200 + side * row, side - 2, side - 2}, red});
    return parts;
}

TEST(Sketches, areWhatSomebodyHasDrawnOnACoverWhereverItReachesAndNoArtOfTheLook)
{
    const TestRuntime runtime;
    testApplication();
    // Some cases differ in one rule only. The heart fills 20 of 7 x 5 places and is a mosaic,
    // while the rows of dots fill all 20 of theirs and are an ornament. Three cells of a comb are
    // enough where there is no other art; the fourth ring, which lies apart, raises the number
    // needed to 12.
    const struct {
        const char* what;
        Parts parts;
        // Shapes are counted, not sketches. The steam is 30 above the cup, too far to be in its
        // heap, but within 0.35 of the cup's height of 120, which is 42, so it is added
        // afterwards. The heart of one piece counts only because it is in line with the signs
        // beside it.
        size_t found; // of them
    } cases[] = {{"a comb that reaches the edge",
                  {{{700, 300, 90, 80}, lawn, "hexagon"},
                   {{700, 390, 90, 80}, lawn, "hexagon"},
                   {{780, 345, 90, 80}, lawn, "hexagon"},
                   {{872, 300, 90, 80}, lawn, "hexagon"},
                   {{740, 250, 60, 40}, navy, "ellipse"}},
                  5},
                 {"a comb that fills a side and runs off the page",
                  {{{560, 120, 150, 130}, road, "hexagon"},
                   {{560, 260, 150, 130}, lawn, "hexagon"},
                   {{680, 50, 150, 130}, lawn, "hexagon"},
                   {{680, 190, 150, 130}, red, "hexagon"},
                   {{680, 330, 150, 130}, road, "hexagon"},
                   {{800, -20, 150, 130}, road, "hexagon"},
                   {{830, 120, 150, 130}, red, "hexagon"},
                   {{830, 260, 150, 130}, lawn, "hexagon"},
                   {{830, 420, 150, 130}, road, "hexagon"}},
                  9},
                 {"cells of a comb, and no other art",
                  {{{40, 30, 62, 54}, road, "hexagon"},
                   {{92, 60, 62, 54}, road, "hexagon"},
                   {{40, 92, 62, 54}, road, "hexagon"}},
                  3},
                 {"rings of a look, which are in several places",
                  {{{40, 30, 62, 62}, road, "ellipse"},
                   {{92, 60, 62, 62}, road, "ellipse"},
                   {{40, 92, 62, 62}, road, "ellipse"},
                   {{700, 300, 62, 62}, road, "ellipse"}},
                  0},
                 {"a boat on its wave",
                  {{{0, 450, 960, 110}, blue, "wave"},
                   {{600, 410, 150, 50}, red, "trapezoid"},
                   {{660, 300, 60, 100}, lawn, "triangle"}},
                  3},
                 {"hills below the sun",
                  {{{-70, 330, 400, 210}, lawn, "triangle"},
                   {{200, 270, 420, 270}, road, "triangle"},
                   {{540, 320, 460, 220}, navy, "triangle"},
                   {{780, 60, 70, 70}, red, "ellipse"}},
                  4},
                 {"a flag", {{{700, 60, 50, 100}, lawn}, {{750, 60, 50, 100}, road}, {{800, 60, 50, 100}, red}}, 3},
                 {"a heart", mosaic({" xx xx ", "xxxxxxx", " xxxxx ", "  xxx  ", "   x   "}), 20},
                 {"a cup and its steam",
                  {{{400, 300, 120, 120}, navy, "flowChartDelay"},
                   {{500, 320, 60, 60}, navy, "donut"},
                   {{430, 262, 60, 8}, road}},
                  3},
                 {"a house, a sun and a tree in a row",
                  {{{300, 400, 50, 25}, red, "triangle"},
                   {{305, 425, 40, 30}, road},
                   {{400, 405, 44, 44}, lawn, "ellipse"},
                   {{412, 417, 20, 20}, red, "ellipse"},
                   {{500, 400, 50, 40}, lawn, "triangle"},
                   {{521, 440, 8, 15}, navy}},
                  6},
                 {"a heart of one piece among signs in a row",
                  {{{300, 200, 50, 40}, blue, "wedgeRectCallout"},
                   {{320, 222, 40, 30}, lawn, "wedgeRectCallout"},
                   {{400, 200, 52, 50}, red, "heart"},
                   {{500, 198, 56, 56}, navy, "ellipse"},
                   {{516, 214, 24, 24}, lawn, "ellipse"}},
                  5},
                 {"rows of dots", mosaic({"xxxxx", "xxxxx", "xxxxx", "xxxxx"}), 0},
                 {"corners", {{{0, 0, 200, 150}, blue, "rtTriangle"}, {{0, 100, 90, 120}, navy, "diamond"}}, 0}};
    for (const auto& [what, parts, found] : cases) {
        // The only slide is first and last at once, so the number of its letters doesn't matter.
        Deck made = deck().slide();
        draw(made, parts);
        size_t count = 0;
        for (const std::vector<Shape*>& sketch : sketchesOn(made.on(1)))
            count += sketch.size();
        EXPECT_EQ(count, found) << what;
    }
}

TEST(Sketches, openAChapterUnlessTheOthersHaveThem)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool areAlike : {false, true}) {
        Deck made = deck();
        for (int number = 1; number <= 4; ++number) {
            // Nine letters are well below the hundred that a slide in the middle may have, and
            // they differ from slide to slide.
            made.slide().textBox(QString(9, QChar(u'A' + number))).at(60, 400, 300, 60);
            if (number == 2 || areAlike)
                draw(made, {{{700, 60, 80, 80}, lawn, "ellipse"}, {{735, 140, 10, 50}, navy}});
        }
        // Slide 2 is neither cover nor end, so a drawing that any other slide shows as well is no
        // sketch there.
        EXPECT_EQ(sketchesOn(made.on(2)).empty(), areAlike);
    }
}

TEST(Sketches, dontLieAcrossTheEdgeOfADiscThatHoldsMostOfThePage)
{
    const TestRuntime runtime;
    testApplication();
    for (const double left : {60, 420}) {
        Deck made = deck().slide();
        draw(made, {{{700, 200, 80, 80}, lawn, "ellipse"}, {{735, 280, 10, 50}, navy}});
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        // Without the disc the copy must pass, or the check below would prove nothing.
        EXPECT_FALSE(spoilsSketches(made.on(1), made.on(2)));
        made.on(2).shapes().addShape("ellipse", left, -60, 660, 660);
        // From 60 the disc ends at 720, in the midst of the drawing between 700 and 780. From 420
        // it reaches to 1080 and holds the whole drawing, which does no harm.
        EXPECT_EQ(spoilsSketches(made.on(1), made.on(2)), left == 60);
    }
}
