/*
 * Leads workpieces through read, findDesign, setUsers, setBareSlide, compose and judge, in that
 * order and as far as a test needs, with bounds and pictures made up by hand in place of painted
 * ones. Often the second attempt is what counts: the slide is opened anew from the same bytes,
 * while the workpiece stays and brings along what the first verdict taught it. Tests alter what
 * was "painted" after compose to provoke a verdict, then look at that verdict or at the size of
 * letters. The designs are loaded by a relative path, so the working directory matters.
 */
#include "service/composing/workpiece/workpiece.h"

#include "service/package/markup.h"
#include "service/reading/samples_test.h"

#include <gtest/gtest.h>

#include <functional>

namespace
{

struct Tidying : testing::Test {
    void SetUp() override { ASSERT_TRUE(designs.load("bin/service-data")); }

    // The tidied slide, for one that was told to be of this kind.
    SlideOrder orderFor(const QString& kind) const
    {
        // The order's own kind stays "text" whatever is asked for; the argument picks the design.
        // Of several that match, the last one wins. Without a match the design stays null, which a
        // workpiece can't work with. The pointer leads into the fixture's designs and is good as
        // long as they are.
        SlideOrder order;
        order.kind = "text";
        for (const Design& design : designs.all())
            if (design.own && design.tidies() && !design.rearranges && design.kind == kind && design.screen == "16:9")
                order.design = &design;
        return order;
    }

    Designs designs;
    Findings findings;
};

SlideFile headlineAlone()
{
    // The loop goes over what was read before the first removal, so taking nodes out of the tree
    // doesn't disturb it.
    SlideFile file = sampleSlide(ShortPoints);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    return file;
}

PaintedSlide whitePage()
{
    PaintedSlide page;
    // 320 pixels stand for the whole width of a page, whatever its size in points. Bounds and
    // lines stay empty until a test fills them in.
    page.picture = QImage(320, 180, QImage::Format_RGB32);
    page.picture.fill(Qt::white);
    return page;
}

} // namespace

TEST_F(Tidying, takesASlideThatWasToldToBeACover)
{
    SlideFile file = sampleSlide(Flow);
    for (const char* kind : {"title", "sectionTitle"}) {
        // The design is a cover's, but the order's kind and the slide's content aren't. So
        // findDesign has to accept that design or go over to another that tidies.
        const SlideOrder order = orderFor(kind);
        ASSERT_TRUE(order.design);
        Workpiece piece(designs, findings, order);
        ASSERT_TRUE(piece.read(file));
        EXPECT_TRUE(piece.findDesign() && piece.tidies());
    }
}

TEST_F(Tidying, leavesThingsInPlaceWhereTheyWouldRunOffThePage)
{
    SlideFile users = sampleSlide(ShortPoints);
    for (const SlideShape& shape : readSlide(users).shapes)
        users.shapeTree().remove_child(shape.node);
    for (const int i : {0, 1}) {
        // Two columns, from 170 to 430 and from 510 to 770, each with a filled head at the top and
        // a text far below it.
        const double left = 170 + 340 * i;
        const pugi::xml_node head =
            appendTextBox(users.shapeTree(), 10 + i, "Head", {left, 110, 260, 50}, {20, "bg1", "ctr", "ctr"}, "Before");
        setFill(head.child("p:spPr"), "accent1");
        appendTextBox(users.shapeTree(), 20 + i, "Points", {left, 330, 260, 80}, {20, "#E0E0E0"}, "One version");
    }
    const QByteArray bytes = users.save();
    const PaintedSlide bare = whitePage();
    PaintedSlide painted = bare;
    QHash<int, QRectF> boxes;
    // At first each shape is painted just as large as its box. The boxes are kept to tell later
    // which shapes compose has moved or resized.
    for (const SlideShape& shape : readSlide(users).shapes)
        boxes[shape.id] = painted.bounds[shape.id] = shape.box;

    const SlideOrder order = orderFor("text");
    ASSERT_TRUE(order.design);
    Workpiece piece(designs, findings, order);
    Workpiece::Fit fit = Workpiece::FitsWithCaution;
    int attempts = 0;
    // The loop ends with the first verdict that doesn't ask for another attempt. The workpiece is
    // the same throughout; the file is not.
    for (; fit == Workpiece::FitsWithCaution; ++attempts) {
        SlideFile file = SlideFile::open(bytes).value();
        ASSERT_TRUE(piece.read(file) && piece.findDesign());
        piece.setUsers(painted);
        piece.setBareSlide(bare);
        Heights heights;
        ASSERT_EQ(piece.compose(heights).outcome, Outcome::Done);
        PaintedSlide now = painted;
        // Whatever has another box than before is painted one page height lower: a text at 330 on
        // a page 540 high lands at 870, off the page. What stays put keeps its bounds, so leaving
        // things in place is a way out.
        for (const SlideShape& shape : readSlide(file).shapes)
            if (boxes.contains(shape.id) && shape.box != boxes[shape.id])
                now.bounds[shape.id] = shape.box.translated(0, file.size().height());
        fit = piece.judge(now, heights);
    }
    EXPECT_EQ(fit, Workpiece::Fits);
    // One attempt alone would mean that nothing had been held against the first arrangement, and
    // the test would show nothing.
    EXPECT_GT(attempts, 1);
}

// Both attempts at a slide fit with caution, as they are painted. Notes how large the letters of a shape are in each.
static void tryTwice(Workpiece& piece, SlideFile& users, const PaintedSlide& painted, int shape, QVector<double>& sizes,
                     const std::function<void(PaintedSlide& now, const Heights& heights)>& paint)
{
    // Saved once and opened for each attempt, so that the second doesn't begin with letters that
    // the first has enlarged.
    const QByteArray bytes = users.save();
    for (const int attempt : {1, 2}) {
        SlideFile file = SlideFile::open(bytes).value();
        ASSERT_TRUE(piece.read(file) && piece.findDesign());
        piece.setUsers(painted);
        piece.setBareSlide(painted);
        Heights heights;
        ASSERT_EQ(piece.compose(heights).outcome, Outcome::Done) << attempt;
        // Noted before `paint` is called, which may therefore use the last of the sizes as that of
        // the current attempt.
        for (const SlideShape& one : readSlide(file).shapes)
            if (one.id == shape)
                sizes += one.size();
        PaintedSlide now = painted;
        paint(now, heights);
        EXPECT_EQ(piece.judge(now, heights), Workpiece::FitsWithCaution);
    }
}

TEST_F(Tidying, aTextThatNeedsMoreLinesThanExpectedDoesntKeepTheOthersSmall)
{
    // Ids: labels have 20 to 22 and notes 30 to 32, so that neither run into each other.
    constexpr int label = 20, note = 30;
    SlideFile users = headlineAlone();
    for (const int i : {0, 1, 2}) {
        const double left = 60 + 290 * i;
        setFill(appendTextBox(users.shapeTree(), label + i, "Label", {left, 150, 170, 60}, {18, "bg1", "ctr", "ctr"},
                              "Fruit and salad")
                    .child("p:spPr"),
                "accent1");
        appendTextBox(users.shapeTree(), note + i, "Note", {left, 230, 260, 60}, {12}, "We sow them in spring");
    }
    QVector<double> sizes;
    Workpiece piece(designs, findings, orderFor("text"));
    tryTwice(piece, users, whitePage(), label, sizes, [&](PaintedSlide& now, const Heights& heights) {
        // Without an expected height there would be nothing for the painted one to exceed.
        ASSERT_TRUE(heights.contains(note));
        // A fifth higher than compose expected: 48 where it reckoned with 40. The other texts keep
        // the user's bounds.
        now.bounds[note] = {60, 230, 200, 1.2 * heights[note]};
    });
    // The labels have grown beyond their 18 points and keep all of it in the second attempt: the
    // caution concerns the note alone.
    EXPECT_GT(sizes.first(), 18);
    EXPECT_EQ(sizes.first(), sizes.last());
}

TEST_F(Tidying, aTextThatLiesBadlyTriesHalfOfWhatItHasGained)
{
    constexpr int note = 30;
    constexpr double size = 12, line = 1.2;
    SlideFile users = headlineAlone();
    PaintedSlide painted = whitePage();
    setFill(appendTextBox(users.shapeTree(), 20, "Panel", {30, 150, 900, 350}, {}, "").child("p:spPr"), "bg2");
    for (int i = 0; i < 6; ++i) {
        // Three columns and two rows on one panel: the fifth note, i = 4, has its corner at (350,
        // 300).
        const QPointF corner(60 + 290 * (i % 3), 180 + 120 * (i / 3));
        appendTextBox(users.shapeTree(), note + i, "Note", {corner, QSizeF(260, 60)}, {size}, "We sow them in spring");
        // One line of 14.4 points, 1.2 times the size of its letters. Lines are given here besides
        // bounds, since the test is about where words lie.
        painted.lines[note + i] = {{{corner, QSizeF(120, line * size)}, "We sow them in spring"}};
        painted.bounds[note + i] = painted.lines[note + i].first().box;
    }
    QVector<double> sizes;
    Workpiece piece(designs, findings, orderFor("text"));
    tryTwice(piece, users, painted, note, sizes, [&](PaintedSlide& now, const Heights&) {
        now.lines[note].first().box = {-20, 180, 200, line * sizes.last()}; // over the page's edge
        now.bounds[note] = now.lines[note].first().box;
    });
    // Letters that grew from 12 to 16 points, say, would be tried with 14: still larger than the
    // user's, but smaller than at first.
    EXPECT_GT(sizes.last(), size);
    EXPECT_LT(sizes.last(), sizes.first());
}

TEST_F(Tidying, thePagesArtMayLieBehindFilledBoxes)
{
    constexpr int text = 30, edge = 200; // points, from the left
    for (const bool isFilled : {true, false}) {
        SlideFile users = headlineAlone();
        const pugi::xml_node box =
            appendTextBox(users.shapeTree(), text, "Text", {60, 230, 200, 60}, {18, "tx1", "ctr", "ctr"}, "Spring");
        if (isFilled)
            setFill(box.child("p:spPr"), "accent1");
        SlideFile file = SlideFile::open(users.save()).value();
        PaintedSlide painted, bare = whitePage();
        // The grey art begins 200 points from the left, which has to be turned into pixels of the
        // picture: on a page 960 points wide, at pixel 66. The box reaches from 60 to 260 and so
        // lies across that edge.
        for (int y = 0; y < bare.picture.height(); ++y)
            for (int x = int(edge * 320 / file.size().width()); x < 320; ++x)
                bare.picture.setPixel(x, y, qRgb(120, 120, 120));
        // The user's words end at 190, short of the edge. After compose they are said to reach
        // from 100 to 220, across it.
        painted.bounds[text] = {120, 245, 70, 30};
        Workpiece piece(designs, findings, orderFor("text"));
        ASSERT_TRUE(piece.read(file) && piece.findDesign());
        piece.setUsers(painted);
        piece.setBareSlide(bare);
        Heights heights;
        ASSERT_EQ(piece.compose(heights).outcome, Outcome::Done);
        PaintedSlide now = painted;
        now.bounds[text] = {100, 240, 120, 40};
        // With a fill, the box hides the edge from its words. Without one, any verdict but Fits
        // will do.
        EXPECT_EQ(piece.judge(now, heights) == Workpiece::Fits, isFilled);
    }
}
