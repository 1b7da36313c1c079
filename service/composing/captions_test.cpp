#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

TEST(Captions, stayBelowTheirPictureAtThePagesFoot)
{
    constexpr int text = 300, caption = 301;
    const SlideFile file = sampleSlide(Photo);
    int photo = 0;
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Picture) {
            photo = shape.id;
            setBox(shape.node, {547, 115, 331, 354});
        } else if (shape.placeholder != "title") {
            file.shapeTree().remove_child(shape.node);
        }
    appendTextBox(file.shapeTree(), text, "Words", {50, 122, 446, 360}, {16, "tx1", "l", "t"},
                  "After dinner we walked up the little hill behind the hut with our jackets over our pyjamas. "
                  "Somebody had told us that you can see the sun go down over four valleys from there.");
    appendTextBox(file.shapeTree(), caption, "Caption", {547, 472, 331, 25}, {10, "tx1", "l", "t"}, "No filter");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QRectF picture = boxOf(findShape(result.shapeTree(), photo));
    EXPECT_NE(picture.left(), 547);
    EXPECT_NEAR(boxOf(findShape(result.shapeTree(), caption)).left(), picture.left(), 8);
}
