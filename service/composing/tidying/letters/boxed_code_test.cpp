/*
 * Runs the tidying on a slide with four lines of code in a dark box, once plain and once with a
 * strip over part of it, and expects clearly larger letters only in the plain case.
 */
#include "service/composing/offers_test.h"

#include "service/package/markup.h"
#include "service/reading/samples_test.h"

TEST(BoxedCode, fillsItsBoxWithLargerLettersUnlessALineIsMarked)
{
    constexpr int code = 300, small = 14;
    for (const bool isMarked : {false, true}) {
        const SlideFile file = sampleSlide(Prose);
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.placeholder != "title" && shape.hasText())
                file.shapeTree().remove_child(shape.node);
        const QRectF box(60, 130, 800, 330);
        const pugi::xml_node drawn =
            appendTextBox(file.shapeTree(), code, "Code", box, {small, "bg1", "l", "t"}, "for bed in garden.beds():");
        setFill(drawn.child("p:spPr"), "#102050");
        pugi::xml_node text = textBodyOf(drawn);
        for (const char* line : {"    if bed.is_dry():", "        bed.water(cans=2)", "    bed.rest()"})
            text.append_copy(text.child("a:p")).child("a:r").child("a:t").text() = line;
        // 36 points before each paragraph, written in hundredths. BoxedCode::set() replaces them
        // with none when it fills the box.
        for (pugi::xml_node paragraph : text.children("a:p"))
            appendMarkup(paragraph.prepend_child("a:pPr"), R"(<a:spcBef><a:spcPts val="3600"/></a:spcBef>)");
        // The strip lies inside the code's box without containing it, which is what isMarked()
        // looks for.
        if (isMarked)
            setFill(appendTextBox(file.shapeTree(), code + 1, "Mark", {80, 240, 300, 20}, {}, "").child("p:spPr"),
                    "#FFC000 @40");
        const Work work = tidiedInPlace(file);
        // The marked slide may come back without a result; then the input itself is read.
        const SlideContent result =
            readSlide(SlideFile::open(work.outcome == Work::Done ? work.file : file.save()).value());
        const auto found =
            std::find_if(result.shapes.begin(), result.shapes.end(), [](auto& shape) { return shape.id == code; });
        ASSERT_NE(found, result.shapes.end());
        // More than 18.2 points counts as grown.
        EXPECT_EQ(found->size() > 1.3 * small, !isMarked) << found->size();
    }
}
