#include "service/composing/offers_test.h"

#include "service/package/markup.h"
#include "service/reading/samples_test.h"

TEST(Letters, takeTheRoomThatIsFreeAboveThePagesNumber)
{
    constexpr int text = 300, small = 18;
    constexpr double clearly = 1.3;
    const SlideFile file = sampleSlide(Prose);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title" && shape.hasText())
            file.shapeTree().remove_child(shape.node);
    const QString sentence = "Whoever comes by in the morning finds the gate open and somebody who knows the beds. ";
    appendTextBox(file.shapeTree(), text, "Text", {60, 130, 800, 330}, {small, "tx1", "l", "t"}, sentence.repeated(7));
    const pugi::xml_node number =
        appendTextBox(file.shapeTree(), text + 1, "Number", {800, 500, 60, 24}, {12, "tx1", "r", "ctr"}, "7");
    appendMarkup(applicationPart(number), R"(<p:ph type="sldNum" sz="quarter"/>)");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const SlideContent content = readSlide(result);
    const auto found =
        std::find_if(content.shapes.begin(), content.shapes.end(), [](auto& shape) { return shape.id == text; });
    ASSERT_NE(found, content.shapes.end());
    EXPECT_GT(found->size(), clearly * small);
}

TEST(Letters, growWhereTheyStandBelowBlankLines)
{
    constexpr int text = 300, small = 14;
    constexpr double line = 1.2; // of its letters' size
    for (const char* blank : {"<a:p><a:endParaRPr sz=\"1400\"/></a:p>", "<a:br><a:rPr sz=\"1400\"/></a:br>"}) {
        const SlideFile file = sampleSlide(Prose);
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.placeholder != "title" && shape.hasText())
                file.shapeTree().remove_child(shape.node);
        const QString sentence =
            "Whoever comes by in the morning finds the gate open and somebody who knows the beds. ";
        const pugi::xml_node box = appendTextBox(file.shapeTree(), text, "Text", {60, 130, 800, 330},
                                                 {small, "tx1", "l", "t"}, sentence.repeated(4));
        pugi::xml_node paragraph = textBodyOf(box).child("a:p");
        for (int i = 0; i < 4; ++i) {
            const bool isBreak = QString(blank).startsWith("<a:br");
            const pugi::xml_node added = appendMarkup(isBreak ? paragraph : textBodyOf(box), blank);
            isBreak ? paragraph.insert_move_before(added, paragraph.child("a:r"))
                    : textBodyOf(box).insert_move_before(added, paragraph);
        }
        const Work work = tidiedInPlace(file);
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const SlideFile result = SlideFile::open(work.file).value();
        const SlideContent content = readSlide(result);
        const auto found =
            std::find_if(content.shapes.begin(), content.shapes.end(), [](auto& shape) { return shape.id == text; });
        ASSERT_NE(found, content.shapes.end());
        EXPECT_GT(found->size(), 1.2 * small);
        const int left = positionOf(found->lines.first().paragraph) + int(descendants(found->node, "a:br").size());
        EXPECT_NEAR(found->box.top() + left * line * found->size(), 130 + 4 * line * small, small);
    }
}
