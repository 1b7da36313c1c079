/*
 * Checks that a panel laid beside a chart spans the chart's height, stays inside the page and
 * takes the line that stood before the words as its left edge.
 */
#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

TEST(PanelBesideAChart, endsWithItWithinTheMarginsAndHasTheLineOfItsWordsAsAnEdge)
{
    constexpr int line = 300, text = 301;
    constexpr double top = 122, margin = 50;
    const SlideFile file = sampleSlide(Chart);
    const QSizeF page = file.size();
    // The chart covers 122 to 489 vertically, while the line added below runs from 158 to 417. It
    // falls short of the chart at both ends, so it has to grow to match the panel's height.
    setBox(descendants(file.shapeTree(), "p:graphicFrame").front(), {margin, top, 590, 367});
    setFill(appendTextBox(file.shapeTree(), line, "Line", {670, 158, 3.6, 259}, {}, "").child("p:spPr"), "accent2");
    appendTextBox(file.shapeTree(), text, "Words", {691, 158, page.width() - margin - 691, 259},
                  {16, "tx1", "l", "ctr"},
                  "Most of it is sold at the gate of the farm. What is left over goes to the school on Fridays, and "
                  "nobody has thrown anything away since the spring.");
    const Work work = arrangedAs("split", SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QVector<SlideShape> shapes = readSlide(result).shapes;
    const auto panel = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.unitType == "i"; });
    ASSERT_NE(panel, shapes.end());
    const QRectF chart = boxOf(descendants(result.shapeTree(), "p:graphicFrame").front());
    EXPECT_NEAR(panel->box.top(), chart.top(), 1);
    EXPECT_NEAR(panel->box.bottom(), chart.bottom(), 1);
    // The words were laid out up to the full margin, so half of it leaves the panel a little less
    // than 25 to reach past them.
    EXPECT_LT(panel->box.right(), page.width() - margin / 2);
    const QRectF edge = boxOf(findShape(result.shapeTree(), line));
    EXPECT_NEAR(edge.left(), panel->box.left(), 1);
    EXPECT_NEAR(edge.height(), panel->box.height(), 1);
}
