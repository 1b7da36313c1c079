#include "service/composing/offers_test.h"

#include "service/package/markup.h"
#include "service/reading/samples_test.h"

// Both lines have one width, so that they seem to be centred, too.
TEST(Covers, keepLinesAtTheLeftEdgeWhereTheyBegin)
{
    const SlideFile file = sampleSlide(End);
    const QRectF page({}, file.size());
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    appendTextBox(layout, 100, "Ornament", {0.85 * page.width(), 0, 0.05 * page.width(), page.height()}, {12}, " ");
    setFill(findShape(layout, 100).child("p:spPr"), "accent1");
    for (const SlideShape& shape : readSlide(file).shapes)
        file.shapeTree().remove_child(shape.node);
    appendTextBox(file.shapeTree(), 10, "Title", {60, 200, 500, 60}, {40}, "Slow days");
    appendTextBox(file.shapeTree(), 11, "Line", {57, 262, 500, 30}, {20}, "Slow days Slow days");

    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideContent content = readSlide(*SlideFile::open(work.file));
    QVector<SlideShape> texts;
    for (const SlideShape& shape : content.shapes)
        if (shape.hasText())
            texts += shape;
    ASSERT_EQ(texts.size(), 2);
    EXPECT_GT(texts[0].size(), 45);
    EXPECT_NEAR(texts[0].box.left(), texts[1].box.left(), 8);
}
