/*
 * Rearranges variants of a sample flow slide as "joined" and checks where its boxes, words and
 * lines end up. Each test takes a slide from untidyFlow or straight from sampleSlide, edits its
 * markup through the nodes that shapesOf hands out, and passes it to arranged. Where that is
 * refused the test ends; otherwise work.file is opened again, so the checks look at the written
 * result. Boxes and lines are matched by index, so the tests rely on the shapes being listed in
 * the same order before and after.
 */
#include "service/composing/offers_test.h"

#include "service/composing/setting/objects.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

namespace
{

// The flow of the sample talk, with its steps pushed about.
SlideFile untidyFlow()
{
    // The nodes of the shapes are handles into the file's tree, so setBox changes the file itself.
    SlideFile file = sampleSlide(Flow);
    int step = 0;
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.hasText() && shape.isPainted) {
            // Even steps rise by 6 and shrink to 0.8, odd ones sink by 9 and shrink to 0.7, so
            // neighbours that were level end up 15 apart and unequal in size.
            const QPointF middle = shape.box.center() + QPointF(0, step % 2 ? 9 : -6);
            setBox(shape.node, centredIn({middle, QSizeF()}, shape.box.size() * (step % 2 ? 0.7 : 0.8)));
            ++step;
        }
    return file;
}

Work arranged(const SlideFile& file)
{
    return arrangedAs("joined", file);
}

// Gives the lines, or else the painted shapes with words, in the order in which readSlide lists
// them. Words without paint are in neither list.
QVector<SlideShape> shapesOf(const SlideFile& file, bool areLines)
{
    QVector<SlideShape> shapes;
    for (const SlideShape& shape : readSlide(file).shapes)
        if (areLines ? shape.kind == SlideShape::Kind::Line : shape.hasText() && shape.isPainted)
            shapes += shape;
    return shapes;
}

} // namespace

TEST(JoinedBoxes, standInARowWithLargerLettersAndLinesFromSideToSide)
{
    const SlideFile file = untidyFlow();
    const Work work = arranged(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QVector<SlideShape> before = shapesOf(file, false), boxes = shapesOf(result, false);
    ASSERT_EQ(boxes.size(), before.size());
    for (int i = 0; i < boxes.size(); ++i) {
        EXPECT_EQ(boxes[i].text(), before[i].text());
        EXPECT_GT(boxes[i].size(), 1.1 * before[i].size());
        EXPECT_NEAR(boxes[i].box.center().y(), boxes[0].box.center().y(), 0.1);
        EXPECT_NEAR(boxes[i].box.width(), boxes[0].box.width(), 0.1);
        // The first box has no left neighbour, so the index is checked before boxes[i - 1] is
        // read.
        EXPECT_TRUE(i == 0 || boxes[i].box.left() > boxes[i - 1].box.right());
    }
    const QVector<SlideShape> lines = shapesOf(result, true);
    // Line i has to fill the gap from box i to box i + 1, so there is one line fewer than boxes.
    // This is asserted because the loop below reads boxes[i + 1].
    ASSERT_EQ(lines.size(), boxes.size() - 1);
    for (int i = 0; i < lines.size(); ++i) {
        EXPECT_NEAR(lines[i].box.left(), boxes[i].box.right(), 0.1);
        EXPECT_NEAR(lines[i].box.right(), boxes[i + 1].box.left(), 0.1);
        EXPECT_NEAR(lines[i].box.height(), 0, 0.1);
    }
    EXPECT_EQ(arranged(result).outcome, Work::Refused) << "once is enough";
}

TEST(JoinedBoxes, stayWhereALineLeadsNowhere)
{
    const SlideFile file = untidyFlow();
    const SlideShape line = shapesOf(file, true).first();
    // Without these children the markup names no shape at either end, so only the place where the
    // line is drawn can tell what it joins.
    pugi::xml_node ends = line.node.child("p:nvCxnSpPr").child("p:cNvCxnSpPr");
    ends.remove_children();
    setBox(line.node, {100, 400, 60, 40});
    EXPECT_EQ(arranged(file).outcome, Work::Refused);
}

TEST(JoinedBoxes, stayWhereSomeNearlyTouchAsRoomsOfAHouseDo)
{
    SlideFile file = untidyFlow();
    const SlideShape step = shapesOf(file, false).first();
    // The copy brings along the id of its original, hence the new one. It begins 2 below the
    // original's lower edge: a step from 200 to 260 gets its twin at 262.
    const pugi::xml_node below = file.shapeTree().append_copy(step.node);
    set(identityOf(below), "id", 300);
    setBox(below, step.box.translated(0, step.box.height() + 2));
    EXPECT_EQ(arranged(file).outcome, Work::Refused);
}

TEST(JoinedBoxes, takeAlongTheWordsRightAboveThem)
{
    SlideFile file = untidyFlow();
    const SlideShape step = shapesOf(file, false)[2];
    // The words are 26 tall and begin 32 above the step, which leaves 6 between them and it.
    const QRectF words(step.box.left(), step.box.top() - 32, step.box.width(), 26);
    appendTextBox(file.shapeTree(), 300, "Time", words, {12, "tx1", "ctr", "t"}, "3.5 min");
    const Work work = arranged(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QRectF now = boxOf(findShape(result.shapeTree(), 300)), box = shapesOf(result, false)[2].box;
    // Above a step that stayed put the words would still be right without having moved, so its top
    // edge has to have shifted first.
    EXPECT_GT(std::abs(box.top() - step.box.top()), 5) << "else it proves nothing";
    EXPECT_NEAR(now.center().x(), box.center().x(), 1);
    EXPECT_NEAR(now.bottom(), box.top(), 10);
}

TEST(JoinedBoxes, leaveAnUnderlinedNoteBelowThemAsItIs)
{
    SlideFile file = untidyFlow();
    const QRectF note(100, 440, 300, 30);
    appendTextBox(file.shapeTree(), 300, "Note", note, {14, "tx1", "l", "ctr"}, "Open every day but Monday");
    pugi::xml_node line = file.shapeTree().append_copy(shapesOf(file, true).first().node);
    // No longer glued to steps, the copied line is a mere rule from 110 to 230 across, at a height
    // of 468, 2 above the note's lower edge.
    line.child("p:nvCxnSpPr").child("p:cNvCxnSpPr").remove_children();
    set(identityOf(line), "id", 301);
    const QRectF rule(note.left() + 10, note.bottom() - 2, 120, 0);
    setBox(line, rule);
    const Work work = arranged(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    EXPECT_NEAR(boxOf(findShape(result.shapeTree(), 300)).top(), note.top(), 0.1);
    EXPECT_NEAR(boxOf(findShape(result.shapeTree(), 301)).top(), rule.top(), 0.1);
}

TEST(JoinedBoxes, getMoreRoomForWordsThanCirclesBelowTheOneThatTheyHangOn)
{
    SlideFile file = untidyFlow();
    QVector<SlideShape> steps = shapesOf(file, false), lines = shapesOf(file, true);
    for (int i = 3; i < steps.size(); ++i)
        steps[i].node.parent().remove_child(steps[i].node);
    for (int i = 2; i < lines.size(); ++i)
        lines[i].node.parent().remove_child(lines[i].node);
    for (int i = 0; i < 3; ++i) {
        set(steps[i].node.child("p:spPr").child("a:prstGeom"), "prst", QString("ellipse"));
        if (i != 1)
            descendants(steps[i].node, "a:t")
                .front()
                .text()
                .set("Families who read with their children every day, and who talk with them about what they read");
    }
    // The vector still holds the removed steps, so only its first three are scaled.
    for (const SlideShape& step : steps.mid(0, 3))
        scaleLetters(file, step.node, 1.6); // they fill their circles
    // Read again, so that the gain checked below is measured against the letters after scaling.
    steps = shapesOf(file, false);
    const Work work = arranged(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QVector<SlideShape> boxes = shapesOf(result, false);
    ASSERT_EQ(boxes.size(), 3);
    for (const int other : {0, 2}) {
        EXPECT_GT(boxes[other].box.top(), boxes[1].box.bottom());
        EXPECT_GT(boxes[other].size(), 1.1 * steps[other].size());
        EXPECT_NEAR(boxes[other].box.top(), boxes[0].box.top(), 0.1);
    }
    for (const SlideShape& line : shapesOf(result, true))
        EXPECT_NEAR(line.box.width(), 0, 0.1) << "straight down";
}

TEST(JoinedBoxes, standBelowTheOneThatTheyHangOnAlsoFarAside)
{
    SlideFile file = untidyFlow();
    const QVector<QPointF> middles{{480, 130}, {220, 220}, {740, 220}, {110, 320}, {330, 320}, {630, 320}, {850, 320}};
    // Indexes into middles, with -1 for the top: 1 and 2 hang on 0, 3 and 4 on 1, 5 and 6 on 2.
    const QVector<int> parents{-1, 0, 0, 1, 1, 2, 2};
    const QVector<SlideShape> steps = shapesOf(file, false), lines = shapesOf(file, true);
    for (int i = 0; i < middles.size(); ++i) {
        const pugi::xml_node box = file.shapeTree().append_copy(steps.first().node);
        set(identityOf(box), "id", 300 + i);
        setBox(box, centredIn({middles[i], QSizeF()}, {160, 50}));
        if (i == 0)
            continue;
        // From the parent's lower edge to the child's upper edge, 25 being half a box's height.
        // For child 1 that is from (480, 155) to (220, 195).
        const QPointF from = middles[parents[i]] + QPointF(0, 25), to = middles[i] - QPointF(0, 25);
        pugi::xml_node line = file.shapeTree().append_copy(lines.first().node);
        line.child("p:nvCxnSpPr").child("p:cNvCxnSpPr").remove_children();
        set(identityOf(line), "id", 400 + i);
        // A normalized rectangle no longer tells which way the line runs, so flipH has to: the
        // line to child 1 covers 220 to 480 and is flipped, as it runs to the left.
        setBox(line, QRectF(from, to).normalized());
        set(frameOf(line), "flipH", int(to.x() < from.x()));
    }
    // The old shapes go last, since the first of each kind is the pattern for the copies. What
    // then remains is in the order of middles, so parents fits the result too.
    for (const SlideShape& former : steps + lines)
        former.node.parent().remove_child(former.node);
    const Work work = arranged(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const QVector<SlideShape> boxes = shapesOf(SlideFile::open(work.file).value(), false);
    ASSERT_EQ(boxes.size(), middles.size());
    for (int i = 1; i < boxes.size(); ++i)
        EXPECT_GT(boxes[i].box.top(), boxes[parents[i]].box.bottom()) << i;
}

TEST(JoinedBoxes, areLedToByTheArrowsThatOneSeesNotByTheirGlue)
{
    SlideFile file = untidyFlow();
    for (const SlideShape& line : shapesOf(file, true)) {
        const pugi::xml_node glue = line.node.child("p:nvCxnSpPr").child("p:cNvCxnSpPr");
        // Kept before it is overwritten, so that the two ids change places while the line stays
        // drawn as it was.
        const int from = glue.child("a:stCxn").attribute("id").as_int();
        set(glue.child("a:stCxn"), "id", glue.child("a:endCxn").attribute("id").as_int());
        set(glue.child("a:endCxn"), "id", from);
    }
    const Work work = arranged(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    EXPECT_FALSE(frameOf(shapesOf(result, true).first().node).attribute("flipH").as_bool());
}

TEST(JoinedBoxes, leaveSlantingLinesMostOfTheirLength)
{
    constexpr double least = 0.78, gap = 120;
    const SlideFile file = sampleSlide(Flow);
    const QVector<SlideShape> steps = shapesOf(file, false), lines = shapesOf(file, true);
    for (int i = 0; i < steps.size(); ++i) {
        // Boxes 160 wide with 120 between them begin at 80, 360 and 640, the middle one 130 lower
        // than the others.
        const double left = 80 + i * (160 + gap);
        if (i < 3)
            setBox(steps[i].node, {left, i % 2 ? 330.0 : 200.0, 160, 60});
        else
            steps[i].node.parent().remove_child(steps[i].node);
        if (i > 2 && i <= lines.size())
            lines[i - 1].node.parent().remove_child(lines[i - 1].node);
        else if (i > 0 && i <= lines.size()) {
            // Each line runs between the middles of two boxes, from 200 + 30 = 230 down to 330 +
            // 30 = 360. The second one climbs, hence its flipV.
            setBox(lines[i - 1].node, {left - gap, 230, gap, 130});
            set(frameOf(lines[i - 1].node), "flipV", int(i == 2));
        }
    }
    const Work work = arranged(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // Of each gap of 120 at least 0.78 * 120 = 93.6 has to be left.
    for (const SlideShape& line : shapesOf(SlideFile::open(work.file).value(), true))
        EXPECT_GE(line.box.width(), least * gap);
}
