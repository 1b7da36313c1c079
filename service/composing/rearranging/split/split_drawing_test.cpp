/*
 * Draws a picture in memory, puts it on a sample slide beside the words, runs "split" on that
 * slide and measures the gap between picture and panel in the result. `drawing` makes the picture
 * and `withDrawing` the slide; both tests read the finished file again with `readSlide` and know
 * the panel by its `unitType` of "i". Pictures with filled corners shall touch the panel, while
 * those with clear corners, or in the panel's own colour, shall keep away from it.
 */
#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

#include <QBuffer>
#include <QPainter>

// The two forms differ at the corners: a round drawing leaves them transparent outside the radius
// of 30, the other has `paper` out to its square edges.
static QByteArray drawing(bool isRound, const QColor& paper = Qt::darkCyan)
{
    QImage drawing(400, 400, QImage::Format_ARGB32);
    drawing.fill(isRound ? Qt::transparent : paper);
    QPainter painter(&drawing);
    painter.setBrush(paper);
    painter.drawRoundedRect(drawing.rect(), 30, 30);
    painter.fillRect(0, 250, 400, 90, Qt::darkYellow);
    painter.end();
    QByteArray png;
    QBuffer buffer(&png);
    drawing.save(&buffer, "PNG");
    return png;
}

static SlideFile withDrawing(const QByteArray& drawing)
{
    constexpr double side = 270;
    SlideFile file = sampleSlide(Photo);
    const pugi::xml_node picture = descendants(file.shapeTree(), "p:pic").front();
    // The crop was made for the sample's photo and would cut the new drawing.
    picture.child("p:blipFill").remove_child("a:srcRect");
    set(picture.child("p:blipFill").child("a:blip"), "r:embed", file.addPicture(drawing));
    setBox(picture, {file.size().width() - side - 50, 140, side, side});
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Text && shape.placeholder != "title")
            setBox(shape.node, {60, 140, 0.5 * file.size().width(), 300});
    // Saving and opening again gives the tests a slide as it is read from a file, with the new
    // picture in it.
    return SlideFile::open(file.save()).value();
}

TEST(SplitDrawings, joinAPanelThatStaysOffRoundOnes)
{
    for (const bool isRound : {false, true}) {
        const Work work = arrangedAs("split", withDrawing(drawing(isRound)));
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const SlideFile result = SlideFile::open(work.file).value();
        const QRectF now = boxOf(descendants(result.shapeTree(), "p:pic").front());
        const QVector<SlideShape> shapes = readSlide(result).shapes;
        const auto panel = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.unitType == "i"; });
        ASSERT_NE(panel, shapes.end());
        // One comparison serves both forms: a gap below 1 is demanded of the square drawing and
        // forbidden to the round one.
        EXPECT_EQ(now.left() - panel->box.right() < 1, !isRound);
        EXPECT_NEAR(now.width(), now.height(), 1);
    }
}

TEST(SplitDrawings, keepClearOfAPanelInTheirOwnColour)
{
    QColor paper = Qt::darkCyan;
    // The order matters: the first pass finds out the panel's colour, and the second draws the
    // picture in it.
    for (const bool isAlike : {false, true}) {
        const Work work = arrangedAs("split", withDrawing(drawing(false, paper)));
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const SlideFile result = SlideFile::open(work.file).value();
        const QVector<SlideShape> shapes = readSlide(result).shapes;
        const auto panel = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.unitType == "i"; });
        ASSERT_NE(panel, shapes.end());
        // Darkcyan may stand within 10 of the panel; in the panel's colour the edge between them
        // would vanish, so more than 10 is wanted.
        EXPECT_EQ(boxOf(descendants(result.shapeTree(), "p:pic").front()).left() - panel->box.right() > 10, isAlike);
        paper = Theme(result).fillOf(panel->node);
    }
}
