#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

namespace
{

constexpr int first = 300;

// Boxes with words, without anything else in the body.
QVector<QRectF> tidiedBoxes(const QVector<QRectF>& boxes, const char* fill)
{
    const SlideFile file = sampleSlide(Flow);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.group < 0 && shape.placeholder != "title")
            shape.node.parent().remove_child(shape.node);
    for (int i = 0; i < boxes.size(); ++i)
        setFill(appendTextBox(file.shapeTree(), first + i, "Box", boxes[i], {14, "tx1", "ctr", "ctr"}, "Hall")
                    .child("p:spPr"),
                fill);
    const Work work = tidiedInPlace(file);
    const SlideFile result = SlideFile::open(work.outcome == Work::Done ? work.file : file.save()).value();
    QVector<QRectF> tidied;
    for (int i = 0; i < boxes.size(); ++i)
        tidied += boxOf(findShape(result.shapeTree(), first + i));
    return tidied;
}

} // namespace

TEST(Rows, leaveTheRoomsOfAPlanWithinItsWalls)
{
    const QVector<QRectF> rooms =
        tidiedBoxes({{300, 150, 115, 79}, {415, 150, 122, 79}, {300, 229, 72, 115}, {372, 229, 165, 115}}, "#FFFFFF");
    EXPECT_NEAR(rooms[0].left(), rooms[2].left(), 0.5);
    EXPECT_NEAR(rooms[0].right(), rooms[1].left(), 0.5);
    EXPECT_NEAR(rooms[1].right(), rooms[3].right(), 0.5);
}

TEST(Rows, keepArrowsInTheMiddleOfBoxesThatGrowUpwards)
{
    constexpr int arrow = 200;
    const SlideFile file = sampleSlide(Flow);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.group < 0 && shape.placeholder != "title")
            shape.node.parent().remove_child(shape.node);
    const auto addLine = [&](int id, const QRectF& box) {
        const pugi::xml_node line = appendTextBox(file.shapeTree(), id, "Arrow", box, {}, "").child("p:spPr");
        set(line.child("a:prstGeom"), "prst", "line");
        appendMarkup(line, "<a:ln><a:solidFill><a:srgbClr val='303030'/></a:solidFill></a:ln>");
    };
    const char* steps[] = {"Write the question", "Choose two terms", "Search and refine", "Check the source"};
    for (int i = 0; i < 4; ++i) {
        setFill(appendTextBox(file.shapeTree(), first + i, "Box", {60 + 210.0 * i, 200, 150, 90},
                              {16, "bg1", "ctr", "ctr"}, steps[i])
                    .child("p:spPr"),
                "accent1");
        if (i > 0)
            addLine(arrow + i, {60 + 210.0 * i - 58, 245, 56, 0});
    }
    addLine(400, {135, 292, 0, 60});
    addLine(401, {135, 352, 210, 0});
    addLine(402, {345, 292, 0, 60});
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QRectF box = boxOf(findShape(result.shapeTree(), first));
    EXPECT_GT(box.height(), 95);
    EXPECT_NEAR(boxOf(findShape(result.shapeTree(), arrow + 1)).center().y(), box.center().y(), 1);
}
