/*
 * Puts words beside a picture of the same height, below a row of four filled boxes, has the slide
 * tidied and checks that the words' frame stays level with the picture.
 */
#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

TEST(Letters, stayWithinTheHeightOfThePictureBesideThem)
{
    constexpr int text = 300, step = 400;
    constexpr double nearly = 4;
    const QRectF picture(60, 280, 425, 110);
    const SlideFile file = sampleSlide(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Picture)
            setBox(shape.node, picture);
        else if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    for (int i = 0; i < 4; ++i)
        setFill(
            appendTextBox(file.shapeTree(), step + i, "Step", {60 + 220.0 * i, 130, 180, 100}, {}, "").child("p:spPr"),
            "accent1");
    // The words start with the picture's own top and bottom, 280 and 390, and 25 points to its
    // right.
    appendTextBox(file.shapeTree(), text, "Words", {510, 280, 390, 110}, {15, "tx1", "l", "t"},
                  "Guests wait four minutes now, not eleven. In October most of them came in by themselves, and "
                  "whoever likes to be welcomed still is. Nobody asked for the old key cards again.");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QRectF words = boxOf(findShape(result.shapeTree(), text));
    // Compared with where the picture was put, not where it is afterwards: the frame has to stay
    // between 276 and 394, even if the picture moves.
    EXPECT_GE(words.top(), picture.top() - nearly);
    EXPECT_LE(words.bottom(), picture.bottom() + nearly);
}
