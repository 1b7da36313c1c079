/*
 * Puts a warning, a chart, small labels, the lines of a key or a note on sample slides and checks
 * that a new look spares them. Each slide is saved and opened again before offerFor or
 * tidiedInPlace works on it. The outcome must be Done before the returned bytes are opened, so a
 * refusal shows its problem text. Shapes are found again by their id or their words.
 */
#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

TEST(QuietNeighbours, panelsLeaveItsColourAndSomeRoomToABoxThatWarns)
{
    // The same red serves for the fill, the letters and the later comparison of hues, so the three
    // must not drift apart.
    const QColor red = "#B3261E";
    // The list below is set to end at 360, which leaves 30 free above the warning. Panels must end
    // above 370 to keep 20 of that.
    const QRectF warning(60, 390, 840, 90);
    SlideFile file = sampleSlide(ShortPoints);
    colourTitle(file);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title" && shape.hasText())
            setBox(shape.node, {60, 130, 840, 230});
    const pugi::xml_node box =
        appendTextBox(file.shapeTree(), 300, "Box", warning, {18, red.name()}, "Call the doctor the same day");
    setFill(box.child("p:spPr"), red.name());
    // Asks for a look that lays points out in rows and doesn't merely tidy, as panels are what
    // this test is about.
    const Work work = offerFor(SlideFile::open(file.save()).value(), [](const Design& design) {
        return design.own && !design.tidies() && design.arrangement == "rows";
    });
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const Theme theme(result);
    int panels = 0;
    for (const SlideShape& one : readSlide(result).shapes) {
        const QColor fill = theme.fillOf(one.node);
        // The warning would fail the check against its own red, and a shape without a valid fill
        // has no hue to compare.
        if (one.id == 300 || !one.isPainted || !fill.isValid())
            continue;
        ++panels;
        EXPECT_TRUE(isPlain(fill) || hueDistance(fill, red) > 40) << fill.name().toStdString();
        EXPECT_LT(one.box.bottom(), warning.top() - 20);
    }
    // Without this a result that has no panels at all would pass the loop unchecked.
    EXPECT_GT(panels, 0);
}

TEST(QuietNeighbours, wordsBesideAChartDontOutgrowIt)
{
    SlideFile file = sampleSlide(Chart);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Chart)
            setBox(shape.node, {40, 120, 540, 360});
        else if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    // The chart ends at 580 and the words start at 620. From 22 points they may grow to 24.5,
    // about a ninth more.
    appendTextBox(
        file.shapeTree(), 300, "Text", {620, 130, 300, 340}, {22},
        "We timed all first visits last autumn. Who listened was asked to come back, and came back with more.");
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    for (const SlideShape& one : readSlide(SlideFile::open(work.file).value()).shapes)
        if (one.id == 300)
            EXPECT_LE(one.size(), 24.5);
}

// Boxes in two rows, with small words.
static SlideFile boxesInRows()
{
    SlideFile file = sampleSlide(Flow);
    pugi::xml_node tree = file.shapeTree();
    // The tree can remove just its direct children, so shapes within a group are passed over.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.group < 0 && shape.placeholder != "title")
            tree.remove_child(shape.node);
    // Integer division gives the row and the remainder the column: i = 4 lands at 340, 260. The
    // gaps are 20 both ways.
    for (int i = 0; i < 6; ++i)
        setFill(appendTextBox(tree, 200 + i, "Box", {40 + 300.0 * (i % 3), 120 + 140.0 * (i / 3), 280, 120}, {14},
                              "Touching a patient")
                    .child("p:spPr"),
                "#DDE6F0");
    return file;
}

// A shape that is missing counts as size 1, so one of 14 points that gets lost gives 1/14 and
// fails a check for growth.
static double growthOf(int id, const SlideFile& before, const SlideFile& after)
{
    const auto sizeIn = [&](const SlideFile& file) {
        for (const SlideShape& one : readSlide(file).shapes)
            if (one.id == id)
                return one.size();
        return 1.0;
    };
    return sizeIn(after) / sizeIn(before);
}

TEST(QuietNeighbours, oneTightLabelDoesntHoldBackTheLettersOfAllOthers)
{
    SlideFile file = boxesInRows();
    const pugi::xml_node circle =
        appendTextBox(file.shapeTree(), 299, "Circle", {40, 400, 100, 100}, {15}, "").child("p:spPr");
    setFill(circle, "#DDE6F0");
    set(circle.child("a:prstGeom"), "prst", "ellipse");
    // The label is 90 wide across the middle of a circle of 100, so it has hardly any room to
    // grow.
    appendTextBox(file.shapeTree(), 300, "Label", {45, 438, 90, 24}, {15}, "The patient");
    appendTextBox(file.shapeTree(), 301, "Line", {640, 480, 280, 24}, {13}, "And so on");
    const SlideFile before = SlideFile::open(file.save()).value();
    const Work work = tidiedInPlace(before);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // The box started at 14 points, so its letters must pass 16.2.
    EXPECT_GT(growthOf(200, before, SlideFile::open(work.file).value()), 1.16);
}

TEST(QuietNeighbours, linesOfAKeyStayWholeBesideEachOther)
{
    SlideFile file = boxesInRows();
    appendTextBox(file.shapeTree(), 300, "Key", {60, 420, 400, 26}, {14},
                  "You are working: one hour and ten minutes, oven included");
    appendTextBox(file.shapeTree(), 301, "Key", {450, 420, 360, 26}, {14}, "The dough works: two hours");
    const SlideFile before = SlideFile::open(file.save()).value();
    const Work work = tidiedInPlace(before);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const pugi::xml_node tree = SlideFile::open(work.file).value().shapeTree();
    // The first line is the longer one and would wrap sooner, which would make its box higher than
    // the other by a line.
    EXPECT_NEAR(boxOf(findShape(tree, 300)).height(), boxOf(findShape(tree, 301)).height(), 3);
}

TEST(QuietNeighbours, aNoteAtTheRightStaysThereBelowPanels)
{
    // Const doesn't protect the tree here: a pugi node is a handle, and setBox and appendTextBox
    // write through it.
    const SlideFile file = sampleSlide(ShortPoints);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title" && shape.hasText())
            setBox(shape.node, {60, 130, 840, 250});
    const QString note = "Thanks to Sylvie, who has read all of it";
    appendTextBox(file.shapeTree(), 300, "Note", {500, 430, 400, 30}, {14, "#B3261E", "r"}, note);
    const Work work = offerFor(SlideFile::open(file.save()).value(), [](const Design& design) {
        return design.own && !design.tidies() && design.arrangement == "rows";
    });
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    int notes = 0;
    // Looks for the words and not the id, so a note made anew still counts, and a doubled one
    // fails below.
    for (const SlideShape& shape : readSlide(result).shapes)
        if (shape.text() == note) {
            ++notes;
            const pugi::xml_node paragraph = shape.lines.first().paragraph;
            // Asks for the alignment in effect, whether the paragraph sets it itself or inherits
            // it.
            EXPECT_EQ(Inheritance(result, shape.node).ofParagraph(paragraph, "algn").as_string(), QString("r"));
        }
    EXPECT_EQ(notes, 1);
}
