/*
 * Has sample pages arranged as "parts" and reads the results back. Shapes get ids by role and
 * step, through which they are found again, and panels are told by names that begin with "Card ".
 * One page has to get panels, one has painted cards of its own, and in one the words change sides
 * of the line.
 */
#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

namespace
{

constexpr int count = 4;
// Later steps count up from these, as date + 2 for the third.
constexpr int date = 100, marker = 200, text = 300; // ids of the first step's

SlideFile emptyPage()
{
    SlideFile file = sampleSlide(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    return file;
}

// Without its text body the form has no words, as StepFinder demands of a line along the steps.
pugi::xml_node appendForm(const SlideFile& file, int id, const QRectF& box, const char* fill)
{
    pugi::xml_node form = appendTextBox(file.shapeTree(), id, "Form", box, {12}, "");
    form.remove_child("p:txBody");
    setFill(form.child("p:spPr"), fill);
    return form;
}

// Small letters above and below a line with marks, in the middle of the page.
SlideFile timeline()
{
    SlideFile file = emptyPage();
    appendForm(file, 99, {80, 259, 800, 2}, "#1F4E79");
    for (int i = 0; i < count; ++i) {
        // The texts are 180 wide and 205 apart. Marks at left + 82, 16 wide, have their middle at
        // left + 90, as the texts do, and at 260 from the top, on the line.
        const double left = 80 + 205 * i;
        appendTextBox(file.shapeTree(), date + i, "Date", {left, 215, 180, 24}, {14},
                      "June 20" + QString::number(21 + i));
        appendForm(file, marker + i, {left + 82, 252, 16, 16}, "#C00000");
        appendTextBox(file.shapeTree(), text + i, "Text", {left, 282, 180, 50}, {11},
                      "The council decides on what the parish has applied for.");
    }
    return file;
}

SlideShape shapeOf(const SlideFile& file, int id)
{
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.id == id)
            return shape;
    return {};
}

} // namespace

TEST(Steps, ofATimelineStandOnEqualPanelsBelowIt)
{
    const Work work = arrangedAs("parts", timeline());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile file = *SlideFile::open(work.file);

    QVector<QRectF> panels;
    for (const SlideShape& shape : readSlide(file).shapes)
        if (QString(identityOf(shape.node).attribute("name").value()).startsWith("Card "))
            panels += shape.box;
    ASSERT_EQ(panels.size(), count);
    for (int i = 0; i < count; ++i) {
        EXPECT_NEAR(panels[i].height(), panels[0].height(), 0.1);
        EXPECT_NEAR(panels[i].top(), panels[0].top(), 0.1);
        // The letters had 11 points, so more than 13 shows that they grew.
        EXPECT_GT(shapeOf(file, text + i).size(), 13);
        EXPECT_TRUE(panels[i].contains(shapeOf(file, text + i).box.center()));
        const QRectF mark = shapeOf(file, marker + i).box;
        EXPECT_LT(mark.bottom(), panels[i].top());
        EXPECT_NEAR(mark.center().y(), shapeOf(file, 99).box.center().y(), 1);
        EXPECT_GT(mark.top(), shapeOf(file, date + i).box.top());
    }
}

TEST(Steps, onCardsOfTheirOwnGetNoFurtherPanels)
{
    SlideFile file = timeline();
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.id >= text)
            setFill(pugi::xml_node(shape.node).child("p:spPr"), "#FFE0B0");

    const Work work = arrangedAs("parts", file);
    // Another way of laying the page is allowed here, as long as it adds no panels.
    if (work.outcome == Work::Done)
        for (const SlideShape& shape : readSlide(*SlideFile::open(work.file)).shapes)
            EXPECT_FALSE(QString(identityOf(shape.node).attribute("name").value()).startsWith("Card "));
}

TEST(Steps, whoseWordsStandInTurnAboveAndBelowTheLineStayAtTheirMarks)
{
    constexpr int steps = 6;
    const SlideFile file = emptyPage();
    appendForm(file, 99, {60, 294, 860, 2}, "#1F4E79");
    for (int i = 0; i < steps; ++i) {
        // Texts on one side are 290 apart, so two marks fall to each of their steps, at -0.26 and
        // 0.24 of that way from its middle. That is what haveStepsBetween() turns away.
        const double left = 64 + 145 * i;
        appendForm(file, marker + i, {left, 286, 17, 17}, "#C00000");
        appendTextBox(file.shapeTree(), text + i, "Text", {left, i % 2 == 0 ? 220.0 : 320.0, 169, 54}, {14},
                      "The council decides on what the parish has applied for.");
    }
    const Work work = arrangedAs("parts", file);
    // If nothing was done, the page as built is checked, where marks and words share their left
    // edges.
    const SlideFile result = work.outcome == Work::Done ? *SlideFile::open(work.file) : file;
    for (int i = 0; i < steps; ++i) {
        const double mark = shapeOf(result, marker + i).box.left(), words = shapeOf(result, text + i).box.left();
        EXPECT_NEAR(mark, words, 20);
    }
}
