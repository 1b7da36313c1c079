#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

TEST(Photos, sideBySideEndInOneLine)
{
    const SlideFile file = sampleSlide(Photo);
    const pugi::xml_node photo = descendants(file.shapeTree(), "p:pic").front();
    const pugi::xml_node other = file.shapeTree().insert_copy_after(photo, photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder == "body" && shape.hasText())
            setBox(shape.node, {60, 140, 440, 260});
    const std::pair<pugi::xml_node, QRectF> places[] = {{photo, {530, 140, 170, 260}}, {other, {712, 147, 170, 246}}};
    for (const auto& [node, box] : places) {
        node.child("p:nvPicPr").child("p:cNvPr").attribute("id").set_value(node == photo ? 300 : 301);
        setBox(node, box);
    }
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QRectF one = boxOf(findShape(result.shapeTree(), 300)), next = boxOf(findShape(result.shapeTree(), 301));
    EXPECT_NEAR(one.top(), next.top(), 0.1);
    EXPECT_NEAR(one.bottom(), next.bottom(), 0.1);
    EXPECT_GT(one.height(), 255);
}
