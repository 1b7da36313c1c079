/*
 * Builds slides with one picture and a few small texts around it, has them arranged as "remarks"
 * and measures what comes out. The tests begin with the slide from remarkedPicture and some then
 * change its markup. Such changes go through save and open before the arrangement, so that it
 * reads them as from a file. The outcome is found again by the ids of the shapes, and spots on the
 * picture are compared as shares of it, because it may move and grow.
 */
#include "service/composing/offers_test.h"

#include "service/composing/tidying/forms.h"
#include "service/matching/fitting/measure.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

namespace
{

using Kind = SlideShape::Kind;

// Reads the slide anew at each call and gives the first shape in its order that is wanted. Without
// one it gives an empty shape, so a test then fails at its measures and not here. The node in the
// shape still belongs to the file, which is why setBox on it changes the slide.
SlideShape shapeOf(const SlideFile& file, const std::function<bool(const SlideShape&)>& isWanted)
{
    for (const SlideShape& shape : readSlide(file).shapes)
        if (isWanted(shape))
            return shape;
    return {};
}

SlideShape pictureOn(const SlideFile& file)
{
    return shapeOf(file, [](const SlideShape& one) { return one.kind == Kind::Picture; });
}

// In shares of the picture.
QPointF onPicture(const SlideFile& file, const QPointF& spot)
{
    // The picture's box becomes the unit square: with a picture at 320, 150 of 320 by 240 points,
    // the spot 400, 240 gives 80 / 320 = 0.25 and 90 / 240 = 0.375.
    return transformBetween(pictureOn(file).box, {0, 0, 1, 1}).map(spot);
}

// Ids in the markup, by which findShape gets the shapes again after saving and arranging.
enum { Plain = 300, Filled, Bubble, Arrow };

// Small remarks at various distances from the picture, with an arrow from the first.
SlideFile remarkedPicture(double letters = 11, const QSizeF& size = {320, 240})
{
    SlideFile file = sampleSlide(Photo);
    // The loop runs over a list that was read beforehand, so nodes may be removed from the tree
    // meanwhile. Texts other than the title go, which leaves the picture without words near it.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.hasText() && shape.placeholder != "title")
            shape.node.parent().remove_child(shape.node);
    setBox(pictureOn(file).node, {{320, 150}, size});
    const pugi::xml_node tree = file.shapeTree();
    appendTextBox(tree, Plain, "Remark", {60, 180, 150, 30}, {letters}, "Here the wall is wet");
    appendTextBox(tree, Filled, "Remark", {80, 300, 140, 40}, {letters}, "The new door");
    appendTextBox(tree, Bubble, "Remark", {740, 260, 150, 40}, {letters}, "Mind the step");
    for (const int id : {Filled, Bubble})
        setFill(findShape(tree, id).child("p:spPr"), "#F0E0B0");
    set(findShape(tree, Bubble).child("p:spPr").child("a:prstGeom"), "prst", QString("wedgeRectCallout"));
    // The tip lies in the picture, which reaches from 320 to 640 and from 150 to 390; the bubble
    // itself stands to the right of it.
    pointAt(findShape(tree, Bubble), {740, 260, 150, 40}, {600, 300});
    appendMarkup(
        tree, QString(R"(<p:cxnSp><p:nvCxnSpPr><p:cNvPr id="%1" name="Arrow"/><p:cNvCxnSpPr/><p:nvPr/></p:nvCxnSpPr>)"
                      R"(<p:spPr><a:xfrm/><a:prstGeom prst="line"/><a:ln w="12700"><a:solidFill>)"
                      R"(<a:schemeClr val="tx1"/></a:solidFill></a:ln></p:spPr></p:cxnSp>)")
                  .arg(Arrow));
    // From the middle of the right side of the first remark, 60 + 150 = 210 and 180 + 30 / 2 =
    // 195, down to 400, 240 in the picture. The first test expects the end of the arrow at that
    // spot again.
    setBox(findShape(tree, Arrow), {210, 195, 190, 45});
    return SlideFile::open(file.save()).value();
}

} // namespace

TEST(Remarks, standInColumnsWithLargerLettersAndPointToTheSameSpots)
{
    const SlideFile file = remarkedPicture();
    const Work work = arrangedAs("remarks", file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const auto find = [](const SlideFile& slide, int id) {
        return shapeOf(slide, [&](const SlideShape& one) { return one.id == id; });
    };
    const QRectF picture = pictureOn(result).box, plain = find(result, Plain).box, filled = find(result, Filled).box;
    EXPECT_NEAR(plain.left(), filled.left(), 0.1);
    EXPECT_NEAR(plain.width(), filled.width(), 0.1);
    EXPECT_LT(plain.right(), picture.left());
    EXPECT_GE(picture.width(), 320);
    // Letters of 11 points have to come out above 14.3.
    for (const int id : {Plain, Filled, Bubble})
        EXPECT_GT(find(result, id).size(), 1.3 * find(file, id).size()) << id;

    const QRectF arrow = find(result, Arrow).box;
    // A box doesn't tell which way its line runs. With flipV the line rises from left to right, so
    // its end is the upper right corner and not the lower one.
    const bool rises = frameOf(find(result, Arrow).node).attribute("flipV").as_bool();
    // Both spots are measured on the former picture, and the ends below on the new one. The 0.01
    // allowed between them is a hundredth of the picture's width or height.
    const QPointF spot = onPicture(file, {400, 240}), tip = onPicture(file, {600, 300});
    const QPointF end = onPicture(result, rises ? arrow.topRight() : arrow.bottomRight());
    const QPointF pointed =
        onPicture(result, tipOf(find(result, Bubble), find(result, Bubble).node).value_or(QPointF()));
    EXPECT_NEAR(arrow.left(), plain.right(), 0.1);
    EXPECT_LT(QLineF(end, spot).length(), 0.01);
    EXPECT_LT(QLineF(pointed, tip).length(), 0.01);
}

TEST(Remarks, areNotCrowdedByASmallPictureThatGrows)
{
    // At most 1.35 * 190 = 256.5 points wide afterwards, though there would be room for more.
    const QSizeF former(190, 200);
    const Work work = arrangedAs("remarks", remarkedPicture(14, former));
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    EXPECT_LT(pictureOn(SlideFile::open(work.file).value()).box.width(), 1.35 * former.width());
}

TEST(Remarks, comeInOrderAlsoWhereTheirLettersHardlyGrow)
{
    // The picture now reaches from 320 to 730, only 10 points short of the bubble at 740, and the
    // letters are large already. So there is little to gain, and the test asks just for a common
    // left edge.
    const SlideFile file = remarkedPicture(18.5, {410, 355});
    const Work work = arrangedAs("remarks", file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    EXPECT_NEAR(boxOf(findShape(result.shapeTree(), Plain)).left(), boxOf(findShape(result.shapeTree(), Filled)).left(),
                0.1);
}

TEST(Remarks, inTheColoursOfWhatTheyExplainStayBare)
{
    // The first remark is green in both rounds. In the first round the other one is green too, and
    // the remark is expected on a painted ground; in the second their colours differ, and it has
    // to stay bare.
    for (const char* ink : {"#2E7D32", "#C55A11"}) {
        const SlideFile file = remarkedPicture();
        // Without its fill the second remark differs from the first by no ground of its own, only
        // by its letters.
        findShape(file.shapeTree(), Filled).child("p:spPr").remove_child("a:solidFill");
        for (const int id : {Plain, Filled})
            for (const pugi::xml_node run : descendants(findShape(file.shapeTree(), id), "a:r"))
                setFill(lettersOf(run), id == Plain ? "#2E7D32" : ink);
        const Work work = arrangedAs("remarks", SlideFile::open(file.save()).value());
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const SlideFile result = SlideFile::open(work.file).value();
        const auto remark = shapeOf(result, [](const SlideShape& one) { return one.id == Plain; });
        EXPECT_EQ(remark.isPainted, ink == QString("#2E7D32")) << ink;
    }
}

TEST(Remarks, thatStandNearlyLevelAtBothSidesComeInLine)
{
    SlideFile file = remarkedPicture();
    for (const int id : {Filled, Arrow})
        findShape(file.shapeTree(), id).parent().remove_child(findShape(file.shapeTree(), id));
    set(findShape(file.shapeTree(), Bubble).child("p:spPr").child("a:prstGeom"), "prst", QString("rect"));
    // Both boxes have their middle at 250 + 40 / 2 = 270, which is also the middle of the picture,
    // 150 + 240 / 2. Their words differ in length, so equal middles afterwards don't simply follow
    // from equal heights.
    setBox(findShape(file.shapeTree(), Plain), {60, 250, 150, 40});
    setBox(findShape(file.shapeTree(), Bubble), {740, 250, 150, 40});
    const Work work = arrangedAs("remarks", SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    EXPECT_NEAR(boxOf(findShape(result.shapeTree(), Plain)).center().y(),
                boxOf(findShape(result.shapeTree(), Bubble)).center().y(), 0.1);
}

TEST(Remarks, dontTakeInWhatStandsInTheHeadlinesRow)
{
    constexpr int version = 310;
    const SlideFile file = remarkedPicture();
    // The title takes the heights from 40 to 90, and the version from 56 to 74 lies within them,
    // far to the right.
    setBox(shapeOf(file, [](const SlideShape& one) { return one.placeholder == "title"; }).node, {54, 40, 400, 50});
    const QRectF box(780, 56, 126, 18);
    appendTextBox(file.shapeTree(), version, "Version", box, {11, "tx1", "r"}, "Version 0.9");
    const Work work = arrangedAs("remarks", SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // Compared without tolerance, as the box must not be touched at all.
    EXPECT_EQ(boxOf(findShape(SlideFile::open(work.file)->shapeTree(), version)), box);
}

TEST(Remarks, atBothSidesStandOnPanelsAsHighAsTheFigure)
{
    SlideFile file = remarkedPicture();
    for (const int id : {Filled, Bubble, Arrow})
        findShape(file.shapeTree(), id).parent().remove_child(findShape(file.shapeTree(), id));
    // Long texts in boxes that differ in top and height, 170 and 120 against 190 and 100: equal
    // edges afterwards can only come from the arrangement.
    setBox(findShape(file.shapeTree(), Plain), {60, 170, 200, 120});
    descendants(findShape(file.shapeTree(), Plain), "a:t").front().text() =
        "Here the wall is wet up to the window, and the paint comes off in large flakes as soon as it rains for a day, "
        "which it does in each of the months from October to March";
    appendTextBox(file.shapeTree(), Filled, "Remark", {700, 190, 200, 100}, {11},
                  "The new door was put in last summer, and has kept all of the wind outside since then; "
                  "only its lock wants some oil, and whoever comes last should try it twice");
    const Work work = arrangedAs("remarks", SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QRectF picture = pictureOn(result).box;
    for (const int id : {Plain, Filled}) {
        EXPECT_NEAR(boxOf(findShape(result.shapeTree(), id)).top(), picture.top(), 0.1);
        EXPECT_NEAR(boxOf(findShape(result.shapeTree(), id)).bottom(), picture.bottom(), 0.1);
    }
}

TEST(Remarks, keepTheirHeadingsWhole)
{
    constexpr double padding = 10;
    const QString heading = "What we can do about them";
    SlideFile file = remarkedPicture();
    setBox(pictureOn(file).node, {300, 150, 360, 270});
    for (const int id : {Plain, Filled, Bubble, Arrow})
        findShape(file.shapeTree(), id).parent().remove_child(findShape(file.shapeTree(), id));
    for (const int id : {Plain, Filled}) {
        const pugi::xml_node text =
            appendTextBox(file.shapeTree(), id, "Remark", {id == Plain ? 60.0 : 700.0, 170, 200, 120}, {13}, heading);
        // The paragraph is copied before it is made bold, so only the first one, the heading, gets
        // bold letters.
        const pugi::xml_node first = descendants(text, "a:p").front();
        descendants(first.parent().append_copy(first), "a:t").front().text() = "A new door, a dry wall and a lamp";
        set(lettersOf(first.child("a:r")), "b", 1);
    }
    const Work work = arrangedAs("remarks", SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideShape after =
        shapeOf(SlideFile::open(work.file).value(), [](const SlideShape& one) { return one.id == Plain; });
    const SlideLine& first = after.lines.first();
    // Measure counts widths in sizes of the letters. A box of 220 points with 10 of padding at
    // both sides and letters of 16 leaves 200 / 16 = 12.5, into which the heading has to go
    // without a break.
    EXPECT_EQ(Measure().of(heading, {first.face, {}, true}).linesIn((after.box.width() - 2 * padding) / first.size), 1);
}
