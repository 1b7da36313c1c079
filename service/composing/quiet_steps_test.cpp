#include "service/composing/offers_test.h"

#include "service/package/markup.h"
#include "service/reading/samples_test.h"

namespace
{

constexpr int box = 100, label = 200;

// Boxes in the deck's accent on an empty page, each with a label below it.
SlideFile labelledBoxes(const QVector<double>& sizes)
{
    SlideFile file = sampleSlide(ShortPoints);
    for (const SlideShape& shape : readSlide(file).shapes)
        file.shapeTree().remove_child(shape.node);
    for (int i = 0; i < sizes.size(); ++i) {
        const double left = 120 + 260 * i;
        appendTextBox(file.shapeTree(), label + i, "Label", {left, 330, 200, 40}, {sizes[i], "tx1", "ctr"}, "Growth");
        const pugi::xml_node made =
            appendTextBox(file.shapeTree(), box + i, "Box", {left, 200, 200, 120}, {14, "bg1", "ctr", "ctr"}, "Seeds");
        setFill(made.child("p:spPr"), "accent1");
    }
    return file;
}

SlideFile tidied(const SlideFile& file)
{
    const Work work = tidiedInPlace(file);
    return SlideFile::open(work.outcome == Work::Done ? work.file : file.save()).value();
}

} // namespace

TEST(QuietSteps, leaveLabelsAlikeAndMakeNoHeadlineOfANote)
{
    for (const QVector<double>& sizes : {QVector<double>{16, 16, 16}, {24, 16, 16}}) {
        const SlideContent result = readSlide(tidied(labelledBoxes(sizes)));
        QSet<QString> inks;
        for (const SlideShape& shape : result.shapes)
            if (shape.id >= label && shape.id < label + sizes.size())
                inks += shape.lines.first().ink.name();
        EXPECT_EQ(inks.size(), 1);
    }
}

TEST(QuietSteps, seeTheFillThatAShapeTakesFromItsGroup)
{
    pugi::xml_document group;
    group.load_string("<p:grpSp><p:grpSpPr><a:solidFill><a:srgbClr val='FFFFFF'/></a:solidFill></p:grpSpPr>"
                      "<p:sp><p:spPr><a:grpFill/></p:spPr></p:sp></p:grpSp>");
    EXPECT_EQ(Theme(sampleSlide(ShortPoints)).fillOf(group.first_child().child("p:sp")), QColor(Qt::white));
}
