/*
 * Builds sample slides with a photo, some words and at times a caption or a band, has them
 * arranged as "split", and looks at where the photo stands afterwards. withPhotoAt() makes the
 * slide, each test adds its own text, and the slide is saved and opened again before arrangedAs()
 * gets it. Places are read from a file opened from the result, so what is checked is what was
 * written.
 */
#include "service/composing/offers_test.h"

#include "service/matching/fitting/measure.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

namespace
{

constexpr int text = 300, caption = 301;

// The title stays and everything else but pictures goes, so that each test alone decides what
// stands beside the photo. The tree is changed in place, and saving and opening gives a file that
// is read anew with these changes.
SlideFile withPhotoAt(const QRectF& place)
{
    const SlideFile file = sampleSlide(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Picture)
            setBox(shape.node, place);
        else if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    return SlideFile::open(file.save()).value();
}

QRectF photoOn(const SlideFile& file)
{
    return boxOf(descendants(file.shapeTree(), "p:pic").front());
}

} // namespace

TEST(PhotosAtTheMargin, takeTheirCaptionAlongToThePagesEdge)
{
    const QRectF photo(640, 110, 270, 330);
    const SlideFile file = withPhotoAt(photo);
    appendTextBox(file.shapeTree(), text, "Words", {60, 140, 460, 300}, {20, "tx1", "l", "t"},
                  "Most people asked about the sirens at night and the crossing. Nobody wants to wait until spring.");
    appendTextBox(file.shapeTree(), caption, "Caption", {photo.left(), photo.bottom() + 4, photo.width(), 18},
                  {11, "tx1", "l", "t"}, "At noon");
    const Work work = arrangedAs("split", SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QRectF now = photoOn(result), below = boxOf(findShape(result.shapeTree(), caption));
    EXPECT_NEAR(now.top(), 0, 0.1);
    EXPECT_NEAR(now.right(), file.size().width(), 0.1);
    // One point of overlap is let pass: a caption that begins at 439.5 under a photo that ends at
    // 440 still counts as below it.
    EXPECT_GT(below.top(), now.bottom() - 1);
    EXPECT_LT(below.bottom(), file.size().height());
}

TEST(PhotosAtTheMargin, takeTheirSideOfThePageWhereLinesJustKeepTheirRoom)
{
    constexpr double line = 515;
    const char* words = "Most people asked about the crossing";
    const SlideFile file = withPhotoAt({725, 130, 185, 280});
    const pugi::xml_node box =
        appendTextBox(file.shapeTree(), text, "Words", {60, 140, 560, 300}, {20, "tx1", "l", "t"}, words);
    const QVector<SlideShape> shapes = readSlide(file).shapes;
    // The width at size 1 divides the wanted line, so the words come out about 515 points wide in
    // a box of 560, whatever the font measures. `sz` counts hundredths of a point.
    const double size = line / Measure().of(words, {shapes.last().lines.first().face, {}}).width();
    set(lettersOf(descendants(textBodyOf(box), "a:r").front()), "sz", int(100 * size));
    for (int more = 0; more < 3; ++more)
        textBodyOf(box).append_copy(textBodyOf(box).child("a:p"));
    const Work work = arrangedAs("split", SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    EXPECT_NEAR(photoOn(SlideFile::open(work.file).value()).top(), 0, 0.1);
}

TEST(PhotosAtTheMargin, standOnTheBandAtThePagesFoot)
{
    const SlideFile file = withPhotoAt({640, 90, 270, 360});
    const QRectF band(0, 490, file.size().width(), 50);
    // The band goes into the layout's tree, not the slide's. It begins at 490, and the photo,
    // which ended at 450, has to reach down to it and no further.
    const pugi::xml_node page = file.root(file.layout()).child("p:cSld").child("p:spTree");
    setFill(appendTextBox(page, 900, "Band", band, {}, "").child("p:spPr"), "#203040");
    appendTextBox(file.shapeTree(), text, "Words", {60, 140, 460, 200}, {20, "tx1", "l", "t"},
                  "Most people asked about the sirens at night and the crossing. Nobody wants to wait until spring.");
    const Work work = arrangedAs("split", SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    EXPECT_NEAR(photoOn(SlideFile::open(work.file).value()).bottom(), band.top(), 0.1);
}
