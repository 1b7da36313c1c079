/*
 * Puts boxes with words, blank blocks and lines on a sample slide, has it tidied, and checks how
 * the rows and columns come out. The tests hand rectangles to tidiedBoxes(), which gives them back
 * in the same order, blocks behind boxes. They compare edges, steps and ratios with each other and
 * not with fixed places, since tidying may move or enlarge a drawing as a whole.
 */
#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

namespace
{

// Boxes count up from this id and lines from 400, so the ids stay distinct for up to 100 boxes.
constexpr int first = 300;

// Boxes with words, then blocks without, and nothing else in the body.
QVector<QRectF> tidiedBoxes(const QVector<QRectF>& boxes, const char* fill, const QVector<QRectF>& lines = {},
                            const QVector<QRectF>& blocks = {})
{
    const QVector<QRectF> all = boxes + blocks;
    const SlideFile file = sampleSlide(Flow);
    // The list is read before the first removal. Members of groups are passed over because they go
    // with the group's own node.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.group < 0 && shape.placeholder != "title")
            shape.node.parent().remove_child(shape.node);
    for (int i = 0; i < all.size(); ++i)
        setFill(appendTextBox(file.shapeTree(), first + i, "Box", all[i], {14, "tx1", "ctr", "ctr"},
                              i < boxes.size() ? "Hall" : "")
                    .child("p:spPr"),
                fill);
    for (int i = 0; i < lines.size(); ++i) {
        const pugi::xml_node line =
            appendMarkup(file.shapeTree(),
                         "<p:cxnSp><p:nvCxnSpPr><p:cNvPr id=\"0\" name=\"Line\"/><p:cNvCxnSpPr/><p:nvPr/></p:nvCxnSpPr>"
                         "<p:spPr><a:prstGeom prst=\"line\"><a:avLst/></a:prstGeom><a:ln w=\"12700\"><a:solidFill>"
                         "<a:schemeClr val=\"tx1\"/></a:solidFill></a:ln></p:spPr></p:cxnSp>");
        set(identityOf(line), "id", first + 100 + i);
        setBox(line, lines[i]);
    }
    const Work work = tidiedInPlace(file);
    // Without a finished tidying the sample itself is saved and read back, so there are boxes to
    // compare in either case.
    const SlideFile result = SlideFile::open(work.outcome == Work::Done ? work.file : file.save()).value();
    QVector<QRectF> tidied;
    for (int i = 0; i < all.size(); ++i)
        tidied += boxOf(findShape(result.shapeTree(), first + i));
    return tidied;
}

} // namespace

TEST(Rows, leaveTheRoomsOfAPlanWithinItsWalls)
{
    // The upper rooms meet at 415 and the lower ones at 372; what both rows share are the outer
    // walls at 300 and 537.
    const QVector<QRectF> rooms =
        tidiedBoxes({{300, 150, 115, 79}, {415, 150, 122, 79}, {300, 229, 72, 115}, {372, 229, 165, 115}}, "#FFFFFF");
    EXPECT_NEAR(rooms[0].left(), rooms[2].left(), 0.5);
    EXPECT_NEAR(rooms[0].right(), rooms[1].left(), 0.5);
    EXPECT_NEAR(rooms[1].right(), rooms[3].right(), 0.5);
}

TEST(Rows, keepTheGapsThatSomebodyHasChosenForLines)
{
    // The middles lie at 150, 360, 590 and 800, so the steps are 210, 230 and 210 and the ratio is
    // about 1.095. Alone the row is evened to 1; with a line below each middle it keeps 1.095.
    const QVector<QRectF> boxes{{80, 150, 140, 50}, {290, 150, 140, 50}, {520, 150, 140, 50}, {730, 150, 140, 50}};
    const auto stepsOf = [](const QVector<QRectF>& row) {
        return (row[2].center().x() - row[1].center().x()) / (row[1].center().x() - row[0].center().x());
    };
    EXPECT_NEAR(stepsOf(tidiedBoxes(boxes, "accent1")), 1, 0.01);
    const QVector<QRectF> down{{150, 200, 0, 250}, {360, 200, 0, 250}, {590, 200, 0, 250}, {800, 200, 0, 250}};
    EXPECT_NEAR(stepsOf(tidiedBoxes(boxes, "accent1", down)), stepsOf(boxes), 0.01);
}

TEST(Rows, leaveCaptionsBelowWhatTheyStandBelow)
{
    // The upper gaps are 80 and 40. Evening them out for the upper row alone would pull its boxes
    // off the captions at 60, 370 and 640.
    const QVector<QRectF> boxes{{60, 150, 230, 120}, {370, 150, 230, 120}, {640, 150, 160, 120},
                                {60, 290, 130, 50},  {370, 290, 130, 50},  {640, 290, 130, 50}};
    const QVector<QRectF> tidied = tidiedBoxes(boxes, "accent1");
    for (const int column : {0, 1, 2})
        EXPECT_NEAR(tidied[column].left(), tidied[3 + column].left(), 1) << column;
}

TEST(Rows, leaveBarsAsLongAsWhatTheyCount)
{
    // The bars share the middle 450. The last two are 176 and 164 wide, a ratio of 0.93, which
    // must not be taken for a slip and made equal.
    const QVector<QRectF> bars =
        tidiedBoxes({{250, 150, 400, 60}, {300, 230, 300, 60}, {362, 310, 176, 60}, {368, 390, 164, 60}}, "accent1");
    EXPECT_LT(bars[3].width(), 0.95 * bars[2].width());
}

TEST(Rows, leaveBarsBetweenTheHoursOfAPlan)
{
    // Each bar runs from the left edge of one upright to the right edge of the next, such as 144
    // to 354.
    const QVector<QRectF> plan = tidiedBoxes({{144, 150, 40, 250},
                                              {314, 150, 40, 250},
                                              {485, 150, 40, 250},
                                              {671, 150, 40, 250},
                                              {144, 160, 210, 50},
                                              {314, 220, 211, 50},
                                              {485, 340, 226, 50}},
                                             "accent1");
    for (const int bar : {0, 1, 2}) {
        EXPECT_NEAR(plan[4 + bar].left(), plan[bar].left(), 1) << bar;
        EXPECT_NEAR(plan[4 + bar].right(), plan[bar + 1].right(), 1) << bar;
    }
}

TEST(Rows, makeCardsThatBeginOnOneLevelAlikeAndEven)
{
    // Heights alternate between 120 and 160, and the steps are 175, 188, 172 and 182.
    const QVector<QRectF> cards = tidiedBoxes(
        {{45, 190, 158, 120}, {220, 190, 158, 160}, {408, 190, 158, 120}, {580, 190, 158, 160}, {762, 190, 158, 120}},
        "accent1");
    for (int i = 1; i < cards.size(); ++i) {
        EXPECT_NEAR(cards[i].top(), cards[0].top(), 1);
        EXPECT_NEAR(cards[i].height(), cards[0].height(), 1);
        EXPECT_NEAR(cards[i].left() - cards[i - 1].left(), cards[1].left() - cards[0].left(), 1);
    }
}

TEST(Rows, leaveCardsAboveOthersAsHighAsTheyAre)
{
    // The second card ends at 330 and the third begins at 350, so making the second as high as the
    // first would cover the third.
    const QVector<QRectF> cards =
        tidiedBoxes({{60, 150, 400, 260}, {500, 150, 400, 180}, {500, 350, 400, 60}}, "accent1");
    EXPECT_LT(cards[1].bottom(), cards[2].top());
}

TEST(Rows, leaveTextsWhereTheyBeginWithOthers)
{
    const QVector<QRectF> texts = tidiedBoxes({{60, 150, 660, 80}, {60, 250, 660, 30}, {60, 300, 670, 80}}, "");
    EXPECT_NEAR(texts[0].center().x(), texts[1].center().x(), 1);
}

TEST(Rows, takeTheOneBackThatStandsAside)
{
    // The middle card is 12 points aside of two that agree. In the stairs below the same 12 points
    // are a step, as the third card goes on to 124.
    const QVector<QRectF> cards =
        tidiedBoxes({{100, 150, 420, 80}, {112, 262, 420, 80}, {100, 370, 420, 80}}, "accent1");
    EXPECT_NEAR(cards[1].left(), cards[0].left(), 0.5);
    const QVector<QRectF> stairs =
        tidiedBoxes({{100, 150, 420, 80}, {112, 262, 420, 80}, {124, 370, 420, 80}}, "accent1");
    EXPECT_GT(stairs[1].left(), stairs[0].left() + 5);
}

TEST(Rows, leaveBlocksThatTouchInTheBendThatTheyDraw)
{
    QVector<QRectF> blocks;
    for (const double aside : {0, 3, 6, 8, 9, 9, 8, 6, 3, 0})
        blocks += QRectF(300 + aside, 150 + 22 * blocks.size(), 90, 20);
    // The box with words comes first in the result and is dropped, so that the indexes match those
    // of blocks.
    const QVector<QRectF> tidied = tidiedBoxes({{480, 200, 200, 60}}, "accent1", {}, blocks).mid(1);
    const double scale = tidied[0].width() / blocks[0].width();
    for (int i = 1; i < blocks.size(); ++i)
        EXPECT_NEAR(tidied[i].left() - tidied[0].left(), scale * (blocks[i].left() - blocks[0].left()), 0.5) << i;
}
