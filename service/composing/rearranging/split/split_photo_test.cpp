/*
 * Sets up slides with words and one or more photos, runs "split" and checks where panel and
 * pictures end up. Most cases take the sample slide, move its boxes, save and open it again, and
 * then measure the file that the work returns. Distances are compared with a tolerance, mostly of
 * 1. Between them the cases cover photos that grow, stay or must not be cut, panels at the page's
 * edge or level with photos, and a slide that is refused.
 */
#include "service/composing/rearranging/split/split_pages_test.h"

#include <QBuffer>
#include <QPainter>

// The picture already has the left half from 112 down to the foot. Its width has to stay, and the
// panel takes the rest: from the picture's right side to the page's edge.
TEST_F(SplitPages, aPictureThatIsLargeAlreadyStaysSo)
{
    SlideFile file = sampleSlide(Photo);
    const QSizeF page = file.size();
    pugi::xml_node text = textOn(file).node, picture = descendants(file.shapeTree(), "p:pic").front();
    pugi::xml_node body = textBodyOf(text);
    // One paragraph less leaves words that fit beside the picture.
    body.remove_child(body.last_child());
    picture.child("p:blipFill").remove_child("a:srcRect");
    setBox(text, {0.5 * page.width() + 10, 130, 0.5 * page.width() - 50, 300});
    setBox(picture, {0, 112, 0.5 * page.width(), page.height() - 112});
    const Work work = split(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    EXPECT_NEAR(pictureOn(result).width(), pictureOn(file).width(), 1);
    const QVector<SlideShape> shapes = readSlide(result).shapes;
    const auto panel = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.unitType == "i"; });
    ASSERT_NE(panel, shapes.end());
    EXPECT_GT(panel->box.right(), page.width() - 1);
    // A tenth of a unit is allowed for rounding; any more would be a panel over the picture.
    EXPECT_GE(panel->box.left(), pictureOn(result).right() - 0.1);
}

TEST_F(SplitPages, aPhotoAtTheMarginTakesItsSideOfThePage)
{
    const SlideFile file = withPhotoAtMargin();
    const QSizeF page = file.size();
    const Work work = split(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QRectF photo = pictureOn(result);
    EXPECT_NEAR(photo.top(), 0, 0.1);
    EXPECT_NEAR(photo.height(), page.height(), 0.1);
    EXPECT_NEAR(photo.right(), page.width(), 0.1);
    // Looks at placeholders with text; as the photo now has the full height, words left in their
    // old place could lie under it.
    for (const SlideShape& one : readSlide(result).shapes)
        if (one.hasText() && !one.placeholder.isEmpty())
            EXPECT_FALSE(one.seen().intersects(photo)) << one.text().toStdString();
}

// Two ways to forbid the cut: the order as a whole, or the kind told for this one picture.
TEST_F(SplitPages, noPhotoIsCutThatShallBeSeenWhole)
{
    const SlideFile file = withPhotoAtMargin();
    Order denied, told;
    denied.denyCrop = true;
    told.pictureKinds[idOf(descendants(file.shapeTree(), "p:pic").front())] = "tubiao";
    for (const Order& order : {denied, told}) {
        const Work work = arrangedAs("split", file, order);
        // Both a refusal and a finished slide are fine here. If it is finished, the photo must
        // stay below 90% of the page's height.
        EXPECT_NE(work.outcome, Work::Failed) << work.problem.toStdString();
        if (work.outcome == Work::Done)
            EXPECT_LT(pictureOn(SlideFile::open(work.file).value()).height(), 0.9 * file.size().height());
    }
}

// Three square pictures stand in a column within the old photo's height: each takes 26% of it and
// they start 33% apart, so gaps of 7% remain and the last ends at 92%.
TEST_F(SplitPages, picturesOfOneSizeStaySo)
{
    SlideFile file = sampleSlide(Photo);
    pugi::xml_node picture = descendants(file.shapeTree(), "p:pic").front();
    picture.child("p:blipFill").remove_child("a:srcRect");
    const QRectF place = boxOf(picture);
    const double side = 0.26 * place.height();
    for (int i = 0; i < 3; ++i) {
        pugi::xml_node copy = i == 0 ? picture : file.shapeTree().insert_copy_after(picture, picture);
        // Copies come with the id of the first, and the check at the end finds them by id. Each is
        // inserted right after the first, so their order in the tree is not that of the ids.
        copy.child("p:nvPicPr").child("p:cNvPr").attribute("id").set_value(300 + i);
        setBox(copy, {place.center().x(), place.top() + i * 0.33 * place.height(), side, side});
    }
    const Work work = split(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    for (int i = 1; i < 3; ++i)
        EXPECT_NEAR(boxOf(findShape(result.shapeTree(), 300 + i)).width(),
                    boxOf(findShape(result.shapeTree(), 300)).width(), 1);
}

TEST_F(SplitPages, aPanelAtThePagesEdgeHangsFromABandAndTakesNoBoxOutOfLineWithAPhoto)
{
    struct {
        double remark;
        bool hasBand;
        // A remark that ends at 390 lets the panel reach the edge when there is a band to hang
        // from. One at 380 ends level with the photo at 430 and would lose that line; without the
        // band the panel has nothing to hang from.
        bool reachesEdge;
    } const cases[] = {{340, true, true}, {380, true, false}, {340, false, false}};
    for (const auto& one : cases) {
        const SlideFile file = withRemarkAt(one.remark);
        roundCorners(descendants(file.shapeTree(), "p:pic").front());
        if (one.hasBand)
            putBandBehindHeadline(file);
        const Work work = split(SlideFile::open(file.save()).value());
        // A refusal counts as not reaching the edge, and its file is not opened then.
        const bool reachesEdge = work.outcome == Work::Done &&
                                 panelOn(SlideFile::open(work.file).value()).box.right() > file.size().width() - 1;
        EXPECT_EQ(reachesEdge, one.reachesEdge) << one.remark << ' ' << work.problem.toStdString();
    }
}

// The caption begins 4 below the photo, so it has to follow when photo and panel are made level.
TEST_F(SplitPages, wordsAndAPhotoWithItsCaptionBecomeOneBlock)
{
    const SlideFile file = sampleSlide(Photo);
    const QSizeF page = file.size();
    setBox(textOn(file).node, {60, 130, 0.42 * page.width(), 250});
    const QRectF photo(0.55 * page.width(), 130, 0.38 * page.width(), 250);
    setBox(descendants(file.shapeTree(), "p:pic").front(), photo);
    appendTextBox(file.shapeTree(), 90, "Caption", {photo.left(), photo.bottom() + 4, photo.width(), 20}, {},
                  "At noon");
    const Work work = split(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QRectF panel = panelOn(result).box, now = pictureOn(result);
    EXPECT_NEAR(panel.top(), now.top(), 1);
    EXPECT_NEAR(panel.bottom(), now.bottom(), 1);
    EXPECT_NEAR(panel.right(), now.left(), 1);
    // The photo may lose 2% of its area at most to make room for the block.
    EXPECT_GT(areaOf(now), 0.98 * areaOf(photo));
    const QRectF caption = boxOf(findShape(result.shapeTree(), 90));
    EXPECT_GT(caption.top(), now.bottom() - 1);
    // The caption has to remain below the photo and must not slip to its left, under the panel.
    EXPECT_GT(caption.left(), now.left() - 1);
}

// The photo covers the right half up to three edges of the page. The slide's first shape and the
// words are put one below the other in the left half, where the panel shall lie behind both.
TEST_F(SplitPages, besideAPhotoThatFillsItsSideThePanelTakesAllOfTheOther)
{
    const SlideFile file = sampleSlide(Photo);
    const QSizeF page = file.size();
    const double left = 0.5 * page.width();
    setBox(descendants(file.shapeTree(), "p:pic").front(), {left, 0, page.width() - left, page.height()});
    setBox(shapesIn(file.shapeTree()).front(), {40, 120, left - 80, 50});
    setBox(textOn(file).node, {40, 180, left - 80, 300});
    const Work work = split(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const QRectF panel = panelOn(SlideFile::open(work.file).value()).box;
    // The largest of the four gaps has to be below 1: to the left edge, the top, the photo and the
    // foot.
    EXPECT_LT(std::max({panel.left(), panel.top(), left - panel.right(), page.height() - panel.bottom()}), 1);
}

// One photo joins the panel without a gap; two keep the panel as far away as they are from each
// other.
TEST_F(SplitPages, photosKeepTheirFormBesideAPanelAndSeveralTheirGaps)
{
    constexpr double width = 130, height = 200, apart = 10;
    for (const int count : {1, 2}) {
        const SlideFile file = sampleSlide(Photo);
        const QSizeF page = file.size();
        const pugi::xml_node first = descendants(file.shapeTree(), "p:pic").front();
        for (int i = 0; i < count; ++i) {
            const pugi::xml_node photo = i == 0 ? first : file.shapeTree().insert_copy_after(first, first);
            photo.child("p:nvPicPr").child("p:cNvPr").attribute("id").set_value(300 + i);
            // Counted from the right: with two photos they begin 340 and 200 before the page's
            // right edge, 130 wide each, which leaves 10 between them.
            setBox(photo, {page.width() - 60 - (count - i) * (width + apart), 150, width, height});
        }
        setBox(textOn(file).node, {60, 150, 0.5 * page.width(), height});
        const Work work = split(SlideFile::open(file.save()).value());
        ASSERT_EQ(work.outcome, Work::Done) << count << ' ' << work.problem.toStdString();
        const SlideFile result = SlideFile::open(work.file).value();
        const QRectF panel = panelOn(result).box, one = boxOf(findShape(result.shapeTree(), 300)),
                     last = boxOf(findShape(result.shapeTree(), 300 + count - 1));
        // The form is 0.65, and 15% either way is allowed for a slight cut.
        EXPECT_NEAR(one.width() / one.height(), width / height, 0.15 * width / height) << count;
        EXPECT_NEAR(panel.top(), one.top(), 1) << count;
        EXPECT_NEAR(panel.bottom(), one.bottom(), 1) << count;
        EXPECT_NEAR(last.width(), one.width(), 1);
        EXPECT_NEAR(one.left() - panel.right(), count > 1 ? last.left() - one.right() : 0, 1) << count;
    }
}

// The photo starts at 396 by 253 and has to gain 40% in area, which it can when the words get a
// narrower column and a line breaks.
TEST_F(SplitPages, aShortLineMayBreakForAMuchLargerPhoto)
{
    const SlideFile file = sampleSlide(Photo);
    const pugi::xml_node text = textOn(file).node, photo = descendants(file.shapeTree(), "p:pic").front();
    pugi::xml_node body = textBodyOf(text);
    // `remove_child` takes away the first match alone, hence the loop.
    while (body.child("a:p"))
        body.remove_child("a:p");
    for (const char* line :
         {"Whoever has three points or more is talked about first", "Two minutes for each at the most",
          "All phones stay at the desk, and Annette takes the calls"})
        appendMarkup(body, QString("<a:p><a:r><a:rPr sz=\"1650\"/><a:t>%1</a:t></a:r></a:p>").arg(line));
    setBox(text, {64, 119, 390, 253});
    const QRectF place(499, 119, 396, 253);
    setBox(photo, place);
    const Work work = split(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    EXPECT_GT(areaOf(pictureOn(SlideFile::open(work.file).value())), 1.4 * areaOf(place));
}

// The line stands above the words and photo at 120, which then begin at 170, or below them at 440,
// where they end at 370.
TEST_F(SplitPages, aLineAcrossWordsAndPhotoStaysWhereItIs)
{
    for (const double top : {120, 440}) {
        const SlideFile file = sampleSlide(Photo);
        const double width = file.size().width(), below = top == 120 ? 170 : 120;
        const pugi::xml_node photo = descendants(file.shapeTree(), "p:pic").front();
        setBox(textOn(file).node, {60, below, 0.42 * width, 250});
        setBox(photo, {0.55 * width, below, 0.38 * width, 250});
        appendTextBox(file.shapeTree(), 90, "Line", {60, top, width - 120, 30}, {},
                      "Whoever comes by boat, please ring the harbour master on the evening before");
        const Work work = split(SlideFile::open(file.save()).value());
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const SlideFile result = SlideFile::open(work.file).value();
        const QRectF line = boxOf(findShape(result.shapeTree(), 90));
        EXPECT_NEAR(line.top(), top, 1);
        // The union is one rectangle around panel and picture, so the line may not lie in a gap
        // between them either.
        EXPECT_FALSE(line.intersects(panelOn(result).box | pictureOn(result)));
    }
}

// The words take nearly the whole width and the logo stands under them, so there are no two sides
// to split. Enlarging the logo to make some would be wrong, and a refusal is the right answer.
TEST_F(SplitPages, aLogoBelowTheWordsStaysSmall)
{
    SlideFile file = sampleSlide(Photo);
    QImage logo(600, 600, QImage::Format_ARGB32);
    logo.fill(Qt::transparent);
    QPainter painter(&logo);
    painter.setBrush(Qt::darkGreen);
    painter.drawEllipse(60, 60, 480, 480);
    // The painter has to be done with the picture before it is saved.
    painter.end();
    QByteArray png;
    QBuffer buffer(&png);
    logo.save(&buffer, "PNG");
    const pugi::xml_node picture = descendants(file.shapeTree(), "p:pic").front(), text = textOn(file).node;
    picture.child("p:blipFill").remove_child("a:srcRect");
    picture.child("p:blipFill")
        .child("a:blip")
        .attribute("r:embed")
        .set_value(file.addPicture(png).toUtf8().constData());
    setBox(text, {60, 130, 840, 120});
    setBox(picture, {720, 340, 130, 130});
    const Work work = split(SlideFile::open(file.save()).value());
    EXPECT_EQ(work.outcome, Work::Refused);
}
