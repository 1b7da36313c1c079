/*
 * Checks where pictures end up, and how large they are, once a slide is tidied. Helpers reduce a
 * sample slide to its title and picture, and put words, panels or a drawn figure beside it. A test
 * then tidies the slide in place or asks for one arrangement, checks the outcome, and measures the
 * boxes in the file that comes back, opened anew. Growth is asserted as more than 1.1 times the
 * former width, which leaves the exact size open. Boxes are in points, with y growing downwards.
 */
#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

#include <QBuffer>
#include <QPainter>

// And its title.
static SlideFile slideOfPhoto(const QRectF& box)
{
    SlideFile file = sampleSlide(Photo);
    // The shapes are listed once before the loop starts, so removing nodes from the tree doesn't
    // disturb the walk.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Picture)
            setBox(shape.node, box);
        else if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    return file;
}

// Three paragraphs stand to the left of a photo and begin level with it at 150. They have to come
// back as three cards that span the photo's height: the first begins where it begins and the last
// ends where it ends, to within a point.
TEST(Photos, growBesideWordsThatKeepTheirLinesAndStayLevelWithThem)
{
    constexpr int text = 300;
    constexpr double top = 150, width = 360, size = 24;
    constexpr double twoLines = 4; // of the letters' size, on a card
    const SlideFile file = slideOfPhoto({500, top, width, 0.6 * width});
    pugi::xml_node body =
        textBodyOf(appendTextBox(file.shapeTree(), text, "Words", {60, top, 400, 300}, {size, "tx1", "l", "t"},
                                 "Most people asked about the sirens at night and the crossing"));
    // Two copies of the first paragraph make three in all, one for each card counted below.
    for (int more = 0; more < 2; ++more)
        body.append_copy(body.child("a:p"));
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QRectF photo = boxOf(descendants(result.shapeTree(), "p:pic").front());
    QVector<QRectF> cards;
    for (const SlideShape& shape : readSlide(result).shapes)
        if (QString(identityOf(shape.node).attribute("name").value()).startsWith("Card"))
            cards += shape.box;
    EXPECT_GT(photo.width(), 1.1 * width);
    ASSERT_EQ(cards.size(), 3);
    // A card under 4 * 24 = 96 points shows that the wider photo hasn't pushed its words onto more
    // lines.
    EXPECT_LT(cards.first().height(), twoLines * size);
    EXPECT_NEAR(cards.first().top(), photo.top(), 1);
    EXPECT_NEAR(cards.last().bottom(), photo.bottom(), 1);
}

// The ring ends at 425 and the photo begins at 600, which leaves 175 points to grow into. The
// caption begins 20 points below the photo and shares its centre at 720, so it has to move down
// and sideways with the photo to pass.
TEST(Photos, growBesideADrawingThatStaysAndTakeTheirCaptionAlong)
{
    constexpr int ring = 300, caption = 301;
    const QRectF former(600, 200, 240, 200), drawn(45, 125, 380, 380);
    const SlideFile file = slideOfPhoto(former);
    appendTextBox(file.shapeTree(), ring, "Ring", drawn, {}, "");
    pugi::xml_node look = findShape(file.shapeTree(), ring).child("p:spPr");
    // A shape has one fill at most, so the text box's noFill has to go before a solid one is
    // added.
    look.remove_child("a:noFill");
    set(look.child("a:prstGeom"), "prst", "ellipse");
    appendMarkup(look, "<a:solidFill>" + colorMarkup("accent1") + "</a:solidFill>");
    appendTextBox(file.shapeTree(), caption, "Caption", {620, 420, 200, 24}, {14, "tx1", "ctr", "t"}, "The old hall");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QRectF photo = boxOf(descendants(result.shapeTree(), "p:pic").front());
    const QRectF words = boxOf(findShape(result.shapeTree(), caption));
    EXPECT_GT(photo.width(), 1.1 * former.width());
    EXPECT_GE(words.top(), photo.bottom());
    EXPECT_NEAR(words.center().x(), photo.center().x(), 2);
    // The ring is what stays: its box has to be the same as before, not just near it.
    EXPECT_EQ(boxOf(findShape(result.shapeTree(), ring)), drawn);
}

// Takes the photo's box, and puts the box after tidying in its place. It returns nothing because
// ASSERT_EQ needs a void function. A failed assertion ends only this helper, and the caller then
// goes on with the former box.
static void growBeside(const QRectF& panel, QRectF& photo)
{
    const double former = photo.width();
    const SlideFile file = slideOfPhoto(photo);
    setFill(appendTextBox(file.shapeTree(), 300, "Panel", panel, {}, "").child("p:spPr"), "accent1");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    photo = boxOf(descendants(SlideFile::open(work.file)->shapeTree(), "p:pic").front());
    EXPECT_GT(photo.width(), 1.1 * former);
}

// Between 320, where the photo ends, and 420, where the panel begins, there are 100 points. The
// photo has to use some of them, but the gap that is left must exceed 0.08 of its new height, such
// as 20 points for a photo of 250.
TEST(Photos, growOnlyWhileTheyDontCrowdWhatIsBesideThem)
{
    constexpr double leastAir = 0.08; // of the photo's height
    const QRectF former(90, 170, 230, 200), drawn(420, 130, 370, 370);
    QRectF photo = former;
    growBeside(drawn, photo);
    EXPECT_GT(drawn.left() - photo.right(), leastAir * photo.height());
}

// The photo begins at 142 and the panel at 130, so lining up their tops would lift the photo by 12
// points. It may rise by less than one.
TEST(Photos, thatBeginLevelWithTheirNeighbourStayBelowTheHeadlinesRow)
{
    const QRectF former(600, 142, 160, 200), drawn(60, 130, 440, 370); // as level as somebody sees it
    QRectF photo = former;
    growBeside(drawn, photo);
    EXPECT_GT(photo.top(), former.top() - 1);
}

// The names stand 100 points to the right of the photo, with a panel behind them at 640. The photo
// has to grow towards them and still keep more than 28 points away, whether their line wraps or
// not.
TEST(Photos, leaveAirToTheNamesBesideThem)
{
    constexpr double leastAir = 28; // points, and the inset of the words
    const QRectF former(90, 170, 230, 200);
    for (const bool isWrapped : {false, true}) {
        const SlideFile file = slideOfPhoto(former);
        setFill(appendTextBox(file.shapeTree(), 300, "Panel", {640, 130, 230, 370}, {}, "").child("p:spPr"), "accent1");
        const pugi::xml_node names =
            appendTextBox(file.shapeTree(), 301, "Names", {420, 230, 200, 80}, {24, "tx1", "l", "t"},
                          isWrapped ? "Marina Duarte and her sister" : "Marina Duarte");
        // The short name gets a second paragraph, so that this case has more than one line without
        // any wrapping.
        if (!isWrapped)
            textBodyOf(names).append_copy(textBodyOf(names).child("a:p"));
        const Work work = tidiedInPlace(file);
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const SlideFile result = SlideFile::open(work.file).value();
        const QRectF photo = boxOf(descendants(result.shapeTree(), "p:pic").front());
        EXPECT_GT(photo.width(), 1.1 * former.width()) << isWrapped;
        EXPECT_GT(boxOf(findShape(result.shapeTree(), 301)).left() - photo.right(), leastAir) << isWrapped;
    }
}

// An arrangement can be left out of the offers and still be there on request: the same file is
// refused as an offer of a split, yet is done when the split is asked for by name.
TEST(Photos, getAPanelBesideThemOnlyWhereItsWordsGainMoreByThat)
{
    const SlideFile file = sampleSlide(Photo);
    setBox(descendants(file.shapeTree(), "p:pic").front(), {620, 142, 200, 260}); // with free room around it
    const Work work = offerFor(file, [](const Design& design) { return design.arrangement == "split"; });
    EXPECT_EQ(work.outcome, Work::Refused);
    EXPECT_EQ(arrangedAs("split", file).outcome, Work::Done) << "somebody wants it";
}

// On a clear ground.
static void showFigure(SlideFile& file, const pugi::xml_node& picture)
{
    // The circle is 160 high and begins at 10, so the image cuts it off at 100. The figure
    // therefore touches the lower edge, with clear ground above it and at both sides.
    QImage figure(200, 100, QImage::Format_ARGB32);
    // A new QImage has undefined pixels, so it needs this fill before anything is painted on it.
    figure.fill(Qt::transparent);
    QPainter painter(&figure);
    painter.setBrush(Qt::red);
    painter.drawEllipse(20, 10, 160, 160);
    painter.end();
    QBuffer png;
    figure.save(&png, "PNG");
    // A crop that was meant for the former image would cut into the new one.
    picture.child("p:blipFill").remove_child("a:srcRect");
    set(picture.child("p:blipFill").child("a:blip"), "r:embed", file.addPicture(png.data()));
}

// The logo starts as a copy of the photo and then gets its own id, box and image. The photo may
// grow, but the logo must stay below 1.4 * 125 = 175 points in height.
TEST(Photos, growWithoutALogoBesideThem)
{
    constexpr int logo = 299;
    const QRectF former(690, 245, 158, 125);
    SlideFile file = slideOfPhoto({79, 234, 453, 257});
    pugi::xml_node photo = descendants(file.shapeTree(), "p:pic").front();
    // This goes before the copy is made, so that neither of the two pictures is a placeholder.
    photo.child("p:nvPicPr").child("p:nvPr").remove_child("p:ph");
    const pugi::xml_node other = photo.parent().append_copy(photo);
    set(identityOf(other), "id", logo);
    setBox(other, former);
    showFigure(file, other);
    appendTextBox(file.shapeTree(), 300, "Words", {66, 144, 828, 70}, {20, "tx1", "l", "t"},
                  "Days of shipping and the reviews of an online shop\nBikes do not save days, only hours");
    appendTextBox(file.shapeTree(), 301, "Note", {626, 382, 295, 72}, {16, "tx1", "l", "t"},
                  "The post also uses bikes in the cities, I asked them for their numbers but got no answer yet");
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    EXPECT_LT(boxOf(findShape(result.shapeTree(), logo)).height(), 1.4 * former.height());
}

// In a group with it.
static void standOnPole(const pugi::xml_node& picture, double length)
{
    // The group's frame is the picture's box, made longer at the bottom by the pole.
    const QRectF box = boxOf(picture), all = box.adjusted(0, 0, 0, length);
    const QString frame = QString("x=\"%1\" y=\"%2\"/>").arg(emu(all.x())).arg(emu(all.y()));
    const QString size = QString("cx=\"%1\" cy=\"%2\"/>").arg(emu(all.width())).arg(emu(all.height()));
    // The frame and the child frame get the same numbers, so the group neither moves nor scales
    // its members, and the picture keeps its box when it is moved in. The group is added beside
    // the picture while that still has its old parent.
    pugi::xml_node group = appendMarkup(
        picture.parent(), "<p:grpSp><p:nvGrpSpPr><p:cNvPr id=\"91\" name=\"Sign\"/><p:cNvGrpSpPr/><p:nvPr/>"
                          "</p:nvGrpSpPr><p:grpSpPr><a:xfrm><a:off " +
                              frame + "<a:ext " + size + "<a:chOff " + frame + "<a:chExt " + size +
                              "</a:xfrm></p:grpSpPr></p:grpSp>");
    picture.child("p:nvPicPr").child("p:nvPr").remove_child("p:ph");
    group.append_move(picture);
    // The pole begins where the picture ends and reaches down to the end of the group's frame.
    setFill(appendTextBox(group, 92, "Pole", {box.center().x(), box.bottom(), 4, length}, {}, "").child("p:spPr"),
            "tx1");
}

// The figure touches the lower edge of the page, once by itself and once through a pole of 80
// points below it. It has to touch that edge afterwards too.
TEST(Photos, stayAtThePagesEdgeWhereAFigurePeeksIn)
{
    for (const double pole : {0, 80}) {
        SlideFile file = sampleSlide(Photo);
        // The picture is lifted by the pole's length, so picture and pole together end at the
        // page's height in both cases.
        const QRectF corner(40, file.size().height() - 100 - pole, 200, 100);
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.kind == SlideShape::Kind::Picture) {
                showFigure(file, shape.node);
                setBox(shape.node, corner);
            } else if (shape.placeholder != "title") {
                file.shapeTree().remove_child(shape.node);
            }
        if (pole > 0)
            standOnPole(descendants(file.shapeTree(), "p:pic").front(), pole);
        appendTextBox(file.shapeTree(), 90, "Answer", {400, 230, 450, 120}, {54, "#0000A0", "ctr"}, "Robots!!!");
        const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const SlideFile result = SlideFile::open(work.file).value();
        // With a pole, the whole group is measured, as the picture in it ends 80 points above the
        // edge.
        const pugi::xml_node figure = descendants(result.shapeTree(), pole > 0 ? "p:grpSp" : "p:pic").front();
        EXPECT_NEAR(boxOf(figure).bottom(), file.size().height(), 1) << pole;
    }
}

// Leaves the title, the picture and one text box with the id 300, which tests look for. The file
// is const and its slide changes nonetheless, because pugi nodes are handles to a shared tree.
static void setBesideWords(const SlideFile& file, const QRectF& picture, const QRectF& words)
{
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Picture)
            setBox(shape.node, picture);
        else if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
    const QString sentence = "Most people asked about the sirens at night and the crossing at the old mill. ";
    appendTextBox(file.shapeTree(), 300, "Words", words, {16, "tx1", "l", "t"}, sentence.repeated(4));
}

// The figure fills the corner at the lower right, touching both edges of the page. Its box has to
// stay the same, even with free room between it and the words that end at 300.
TEST(Photos, thatAreArtInACornerStayThereBelowAList)
{
    SlideFile file = sampleSlide(Photo);
    const QRectF corner(file.size().width() - 160, file.size().height() - 130, 160, 130);
    setBesideWords(file, corner, {60, 150, 560, 150});
    showFigure(file, descendants(file.shapeTree(), "p:pic").front());
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    EXPECT_EQ(boxOf(descendants(SlideFile::open(work.file)->shapeTree(), "p:pic").front()), corner);
}

TEST(Photos, stayAtTheirSideBelowWordsAndGrowNoFurtherThanTheirPixels)
{
    constexpr int text = 300;
    const QRectF former(740, 390, 150, 100);
    const SlideFile file = slideOfPhoto(former);
    appendTextBox(file.shapeTree(), text, "Words", {60, 150, 840, 60}, {24, "tx1", "l", "t"},
                  "Read the article and bring one page about it");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QRectF photo = boxOf(descendants(result.shapeTree(), "p:pic").front());
    EXPECT_LT(photo.width(), 1.1 * former.width());
    EXPECT_NEAR(photo.center().x(), former.center().x(), 10);
}

// In this arrangement the words gain, not the figure: they have to pass 1.2 * 16 = 19.2 points,
// while the figure stays below 1.4 * 130 = 182 in height.
TEST(Photos, thatAreSmallFiguresStaySmallBesideLargerWords)
{
    const QRectF former(700, 190, 180, 130);
    SlideFile file = sampleSlide(Photo);
    setBesideWords(file, former, {60, 150, 560, 120});
    showFigure(file, descendants(file.shapeTree(), "p:pic").front());
    const Work work = arrangedAs("beside", SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
        if (shape.kind == SlideShape::Kind::Picture)
            EXPECT_LT(shape.box.height(), 1.4 * former.height());
        else if (shape.id == 300)
            EXPECT_GT(shape.size(), 1.2 * 16);
}

// The picture spans 60 to 440 and the words 470 to 900. A headline at 60 begins above the picture
// and is fine, while one at 463 spans 463 to 893, above the words alone, and the arrangement is
// refused.
TEST(Photos, leaveNoHeadlineThatStandsAboveTheWordsBesideThem)
{
    for (const double headline : {60, 463}) {
        const SlideFile file = sampleSlide(Photo);
        setBesideWords(file, {60, 130, 380, 270}, {470, 130, 430, 200});
        setBox(readSlide(file).shapes.first().node, {headline, 50, 430, 60});
        const Work work = arrangedAs("beside", SlideFile::open(file.save()).value());
        EXPECT_EQ(work.outcome, headline == 463 ? Work::Refused : Work::Done) << headline;
    }
}
