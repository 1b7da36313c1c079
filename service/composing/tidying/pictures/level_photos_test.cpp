/*
 * Runs whole slides through tidiedInPlace() and compares the photos' boxes afterwards. Each test
 * copies the sample's photo, gives the copies ids of their own and sets their boxes, then saves
 * and reopens the file before tidying. The ids are what finds the photos again in the result.
 */
#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

TEST(Photos, sideBySideEndInOneLine)
{
    const SlideFile file = sampleSlide(Photo);
    const pugi::xml_node photo = descendants(file.shapeTree(), "p:pic").front();
    const pugi::xml_node other = file.shapeTree().insert_copy_after(photo, photo);
    // Ends the body text at 500, clear of the first photo at 530.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder == "body" && shape.hasText())
            setBox(shape.node, {60, 140, 440, 260});
    // The second photo is 14 points lower in height and starts 7 further down, 12 points beside
    // the first.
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
    // Rules out that the edges meet because the higher photo, 260 at first, was cut down to 246.
    EXPECT_GT(one.height(), 255);
}

TEST(Photos, stayInLineWithOthersAtTheirLowerEnd)
{
    const SlideFile file = sampleSlide(Photo);
    const pugi::xml_node photo = descendants(file.shapeTree(), "p:pic").front();
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.hasText())
            file.shapeTree().remove_child(shape.node);
    // The third photo is narrower than the second above it, 238 against 328, and shares its lower
    // end at 440 with the first and the last. Widening it must not push that end down.
    const QRectF places[] = {
        {40, 22, 255, 418}, {311, 22, 328, 245}, {311, 281, 238, 159}, {656, 30, 268, 203}, {656, 245, 147, 195}};
    int id = 300;
    for (const QRectF& place : places) {
        pugi::xml_node copy = file.shapeTree().insert_copy_after(photo, photo);
        set(identityOf(copy), "id", id++);
        setBox(copy, place);
    }
    // The original has served as the pattern and would otherwise remain as a sixth photo.
    file.shapeTree().remove_child(photo);
    appendTextBox(file.shapeTree(), 400, "Words", {814, 330, 120, 100}, {11}, "My own photos of harbours, old and new");
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    EXPECT_NEAR(boxOf(findShape(result.shapeTree(), 302)).bottom(), boxOf(findShape(result.shapeTree(), 300)).bottom(),
                1);
}
