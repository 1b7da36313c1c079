/*
 * Tests the arrangement asked for by the name "filled" on a slide with a headline and one picture
 * on a plain ground. The fixture cuts the sample slide down to these, puts in a drawn image, then
 * saves and reopens it, so that the arrangement works on a file as read. Both tests open the file
 * it returns and measure picture, headline and panels there.
 */
#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

#include <QBuffer>
#include <QPainter>

using Kind = SlideShape::Kind;

class FilledPages : public testing::Test
{
protected:
    // One picture of some bright lines on such a ground, and a headline.
    static SlideFile slideWith(const QColor& ground, const QRectF& box)
    {
        SlideFile file = sampleSlide(Photo);
        // Goes by a list read before the loop, so removing nodes does not disturb the iteration.
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.placeholder != "title" && shape.kind != Kind::Picture)
                file.shapeTree().remove_child(shape.node);
        QImage screenshot(600, 400, QImage::Format_RGB32);
        screenshot.fill(ground);
        QPainter painter(&screenshot);
        // The bars are 480, 450 or 420 wide and the last ends at 50 + 34 * 8 + 14 = 336, so bare
        // ground is left along all four edges of the 600 by 400 image.
        for (int line = 0; line < 9; ++line)
            painter.fillRect(60, 50 + 34 * line, 480 - 30 * (line % 3), 14, Qt::darkCyan);
        painter.end();
        QBuffer data;
        // Qt opens a closed buffer for writing by itself when an image is saved to it.
        screenshot.save(&data, "png");
        const pugi::xml_node picture = pictureOn(file);
        set(picture.child("p:blipFill").child("a:blip"), "r:embed", file.addPicture(data.data()));
        // The crop belonged to the sample's own picture and would cut the new image.
        picture.child("p:blipFill").remove_child("a:srcRect");
        setBox(picture, box);
        return SlideFile::open(file.save()).value();
    }

    static SlideShape titleOf(const SlideFile& file)
    {
        const QVector<SlideShape> shapes = readSlide(file).shapes;
        return *std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.placeholder == "title"; });
    }

    static pugi::xml_node pictureOn(const SlideFile& file) { return descendants(file.shapeTree(), "p:pic").front(); }

    static Work filled(const SlideFile& file) { return arrangedAs("filled", file); }
};

// Allows a point of tolerance around the panel, and a panel larger than wanted passes too.
static bool hasPanel(const SlideFile& file, const QRectF& wanted)
{
    const QVector<SlideShape> shapes = readSlide(file).shapes;
    return std::any_of(shapes.begin(), shapes.end(), [&](const SlideShape& one) {
        return one.unitType == "i" && grown(one.box, 1).contains(wanted);
    });
}

TEST_F(FilledPages, theHeadlineGetsABandAndThePictureAllBelowIt)
{
    const SlideFile file = slideWith("#101820", {300, 180, 360, 240});
    colourTitle(file);
    const Work work = filled(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const SlideShape title = titleOf(result);
    // With a height of 240 the picture must come out above 276.
    EXPECT_GT(boxOf(pictureOn(result)).height(), 1.15 * 240);
    EXPECT_TRUE(QRectF({}, result.size()).contains(boxOf(pictureOn(result))));
    EXPECT_GE(title.size(), titleOf(file).size());
    // The band has to run over the full width and from the top edge at least to the middle of the
    // headline.
    EXPECT_TRUE(hasPanel(result, {0, 0, result.size().width(), title.box.center().y()}));
    EXPECT_NE(filled(result).outcome, Work::Done) << "it would grow each time";
}

TEST_F(FilledPages, withoutAHeadlineThePicturesOwnGroundFillsThePage)
{
    const SlideFile file = slideWith("#101820", {300, 180, 360, 240});
    file.shapeTree().remove_child(titleOf(file).node);
    const Work work = filled(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    EXPECT_TRUE(hasPanel(result, {{}, result.size()}));
}
