/*
 * Builds slides from a sample with given photos, captions and remark, has them arranged as "album"
 * and checks where things end up. The helpers give every photo, caption and the remark an id known
 * beforehand, because the result is a new file in which the shapes have to be found again. Slides
 * are saved and opened before they are arranged, so what is tested has been through the package
 * format. Places are compared with a tolerance, mostly of 1, since what counts is that edges meet
 * and not where exactly they lie.
 */
#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

#include <QBuffer>
#include <QPainter>

namespace
{

// Photo i gets 200 + i and its caption 300 + i, so a test reaches both by the same index: the
// third photo is 202, its caption 302.
constexpr int firstPicture = 200, firstCaption = 300, remark = 400;

// A caption belongs to the box of the same index. The list may be shorter than `boxes` or empty;
// what is missing counts as null, and so would a caption placed at exactly (0, 0).
struct Photos {
    QVector<QRectF> boxes;
    QVector<QPointF> captions; // null for none
    QString told{};            // by each caption, after its day
};

// A large one beside two others, each of them named at another side.
const Photos uneven{{{40, 120, 430, 290}, {500, 130, 250, 170}, {500, 320, 300, 190}}, {{44, 414}, {760, 140}, {}}};

// The sample's title stays, its picture becomes the pattern for all photos, and its other shapes
// go. `words` left empty means a slide without a remark.
SlideFile slideWith(const Photos& photos, const QString& words = {}, const QPointF& at = {})
{
    const SlideFile file = sampleSlide(Photo);
    pugi::xml_node tree = file.shapeTree(), photo;
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Picture)
            photo = shape.node;
        else if (shape.placeholder != "title")
            tree.remove_child(shape.node);
    // The first round moves the sample's own picture, the later ones append copies of it. A copy
    // brings along the id and box of the first, so both are set anew in each round.
    for (int i = 0; i < photos.boxes.size(); ++i) {
        pugi::xml_node picture = i == 0 ? photo : tree.append_copy(photo);
        set(identityOf(picture), "id", firstPicture + i);
        setBox(picture, photos.boxes[i]);
        // `value(i)` gives a null point past the end of the list, which is why tests can pass {}
        // for no captions. With `told` as ": we went", the second caption reads "Day 2: we went".
        if (const QPointF place = photos.captions.value(i); !place.isNull())
            appendTextBox(tree, firstCaption + i, "Name", {place, QSizeF(150, 20)}, {11, "tx1", "l", "t"},
                          QString("Day %1").arg(i + 1) + photos.told);
    }
    if (!words.isEmpty())
        appendTextBox(tree, remark, "Remark", {at, QSizeF(400, 26)}, {16, "tx1", "l", "t"}, words);
    return SlideFile::open(file.save()).value();
}

QRectF boxIn(const SlideFile& file, int id)
{
    return boxOf(findShape(file.shapeTree(), id));
}

// Works on a copy made by saving and opening, so the slide passed in keeps its title.
SlideFile withoutHeadline(const SlideFile& slide)
{
    SlideFile file = SlideFile::open(slide.save()).value();
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder == "title")
            file.shapeTree().remove_child(shape.node);
    return file;
}

} // namespace

// The large photo has to share its top with the second, while the second and third, 250 and 300
// wide at first, become one column with common left and right edges.
TEST(Album, setsUnevenPhotosInLineWithTheirCaptionsBelowThem)
{
    const SlideFile file = slideWith(uneven, "The last one will be our cover \u2192", {44, 460});
    const Work work = arrangedAs("album", file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QRectF first = boxIn(result, firstPicture), second = boxIn(result, firstPicture + 1),
                 third = boxIn(result, firstPicture + 2), words = boxIn(result, remark);
    EXPECT_NEAR(first.top(), second.top(), 1);
    EXPECT_NEAR(second.left(), third.left(), 1);
    EXPECT_NEAR(second.right(), third.right(), 1);
    for (int i = 0; i < uneven.boxes.size(); ++i) {
        const QRectF &was = uneven.boxes[i], now = boxIn(result, firstPicture + i);
        // Photos may be scaled but not stretched: the first starts as 430 by 290 and has to keep
        // its ratio of about 1.48.
        EXPECT_NEAR(now.width() / now.height(), was.width() / was.height(), 0.01);
        // The third photo has no caption, so its round ends at this condition. For the others the
        // caption's middle must lie below the photo and its top less than 6 from the edge, which
        // leaves room for the 4 points of air that AlbumTexts puts there.
        if (const QRectF name = boxIn(result, firstCaption + i); !uneven.captions[i].isNull()) {
            EXPECT_GT(name.center().y(), now.bottom());
            EXPECT_LT(name.top(), now.bottom() + 6);
        }
    }
    // The arrow at the end of the remark points to the right, so the remark must stay level with
    // the third photo and to the left of it.
    EXPECT_GT(sharedHeight(words, third), 0) << "its arrow would lead nowhere";
    EXPECT_LT(words.center().x(), third.left());
}

TEST(Album, letsOnePhotoGiveMuchForTheOrderOfAll)
{
    const Photos photos{{{40, 130, 330, 240}, {384, 130, 305, 190}, {384, 330, 250, 176}, {650, 330, 232, 134}},
                        {{44, 374}, {694, 140}, {388, 508}, {654, 466}}};
    const Work work = arrangedAs("album", slideWith(photos));
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    // The photos are checked in pairs, 0 with 1 and 2 with 3. The pairs start with heights of 240
    // and 190, and of 176 and 134; each has to end up with one top and one bottom.
    for (const int first : {0, 2}) {
        const QRectF left = boxIn(result, firstPicture + first), right = boxIn(result, firstPicture + first + 1);
        EXPECT_NEAR(left.top(), right.top(), 1);
        EXPECT_NEAR(left.bottom(), right.bottom(), 1);
    }
}

TEST(Album, keepsPhotosOfAboutOneSizeSo)
{
    // The first two cover nearly the same area, 215 by 215 and 300 by 152, though their heights
    // differ much. All three have to end at one height.
    const Photos photos{{{50, 140, 215, 215}, {285, 150, 300, 152}, {605, 245, 250, 125}},
                        {{54, 359}, {289, 306}, {609, 374}}};
    const Work work = arrangedAs("album", slideWith(photos));
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    for (const int other : {1, 2})
        EXPECT_NEAR(boxIn(result, firstPicture).height(), boxIn(result, firstPicture + other).height(), 1);
}

// One is far too tall to become as high as the others.
TEST(Album, bringsTheCaptionsOfARowInLineAndMakesThemReadable)
{
    // The middle photo is 200 by 300, the others 300 by 150: at one height it would be a third as
    // wide as they are. So the test asks for a common bottom, from where the captions start, and
    // not for a common top.
    const Photos photos{{{40, 150, 300, 150}, {360, 130, 200, 300}, {600, 160, 300, 150}},
                        {{44, 304}, {364, 434}, {604, 314}},
                        ": we went up to the old lighthouse and waited for the birds"};
    const Work work = arrangedAs("album", slideWith(photos));
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QRectF first = boxIn(result, firstCaption);
    for (const int other : {1, 2}) {
        EXPECT_NEAR(boxIn(result, firstPicture).bottom(), boxIn(result, firstPicture + other).bottom(), 1);
        EXPECT_NEAR(first.top(), boxIn(result, firstCaption + other).top(), 1);
    }
    // Captions are written with letters of 11, so they have to grow by more than a quarter to
    // pass. AlbumTexts lets them be tried with up to 1.7 times their size, here 18.7.
    for (const SlideShape& shape : readSlide(result).shapes)
        if (shape.id >= firstCaption && shape.id < firstCaption + 3)
            EXPECT_GT(shape.size(), 14);
}

TEST(Album, keepsARemarkBelowAllCaptions)
{
    const Photos photos{{{40, 120, 400, 264}, {480, 120, 210, 190}, {710, 175, 212, 174}},
                        {{44, 388}, {484, 314}, {714, 353}}};
    const Work work = arrangedAs("album", slideWith(photos, "(We copy nothing, we only look!)", {480, 460}));
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    // Looks at every caption, since the lowest one before need not be the lowest after the photos
    // have moved.
    for (int i = 0; i < photos.boxes.size(); ++i)
        EXPECT_GT(boxIn(result, remark).top(), boxIn(result, firstCaption + i).top());
}

TEST(Album, letsLargePhotosGiveToSmallOnesWhereNothingElseBringsThemInLine)
{
    // The lower photos already share a bottom at 522, while the upper two end at 362 and 319. The
    // upper ones must come in line without the lower row losing its own.
    const SlideFile file = slideWith(
        {{{36, 70, 520, 292}, {568, 70, 356, 249}, {36, 372, 225, 150}, {270, 372, 150, 150}, {568, 326, 260, 196}},
         {}});
    const Work work = arrangedAs("album", withoutHeadline(file));
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    EXPECT_NEAR(boxIn(result, firstPicture).bottom(), boxIn(result, firstPicture + 1).bottom(), 1);
    EXPECT_NEAR(boxIn(result, firstPicture + 2).bottom(), boxIn(result, firstPicture + 4).bottom(), 1);
}

TEST(Album, takesInACutOutFigureAndALongCaption)
{
    SlideFile file =
        slideWith({{{40, 130, 360, 235}, {640, 130, 240, 187}, {120, 385, 190, 142}}, {{408, 134}, {644, 319}}},
                  "Ten years, and three months of them free: they wait until the end of October", {316, 420});
    // The green part leaves a tenth of the image clear on each side: 60 of 600 across and 48 of
    // 480 down. The painter is a temporary that ends with its statement, so the image is free to
    // be saved after it.
    QImage figure(600, 480, QImage::Format_ARGB32);
    figure.fill(Qt::transparent);
    QPainter(&figure).fillRect(60, 48, 480, 384, Qt::darkGreen);
    QByteArray png;
    QBuffer buffer(&png);
    figure.save(&buffer, "PNG");
    // The second photo is a copy of the sample's. A crop left over from that would cut into the
    // clear edge, and the tenth that is checked below would no longer hold.
    pugi::xml_node fill = findShape(file.shapeTree(), firstPicture + 1).child("p:blipFill");
    fill.remove_child("a:srcRect");
    set(fill.child("a:blip"), "r:embed", file.addPicture(png));
    const Work work = arrangedAs("album", SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QRectF first = boxIn(result, firstPicture), second = boxIn(result, firstPicture + 1),
                 third = boxIn(result, firstPicture + 2);
    // What can be seen of the figure starts a tenth of its height below its box, so its box has to
    // begin that much higher than the first photo.
    EXPECT_NEAR(second.top() + second.height() / 10, first.top(), 1) << "what is clear around it doesn't count";
    EXPECT_GT(boxIn(result, remark).top(), third.bottom());
    // The long remark starts out beside the third photo. Below it, their middles may differ by a
    // quarter of the photo's width.
    EXPECT_NEAR(boxIn(result, remark).center().x(), third.center().x(), third.width() / 4);
}

TEST(Album, keepsACaptionThatPassesForTheHeadlineBelowItsPhoto)
{
    // With the title gone, the topmost text is the second photo's caption at 277, far above the
    // other one at 472.
    const SlideFile file = slideWith({{{40, 220, 330, 250}, {420, 60, 360, 215}}, {{44, 472}, {424, 277}}});
    const Work work = arrangedAs("album", withoutHeadline(file));
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QRectF first = boxIn(result, firstPicture), second = boxIn(result, firstPicture + 1);
    EXPECT_NEAR(first.top(), second.top(), 1);
    EXPECT_NEAR(first.bottom(), second.bottom(), 1);
    // Equal tops show that both captions were treated alike; one taken for a headline would stand
    // apart from the other.
    EXPECT_NEAR(boxIn(result, firstCaption).top(), boxIn(result, firstCaption + 1).top(), 1);
}

TEST(Album, leavesPhotosThatSaySomethingByTheirPlaces)
{
    const SlideFile joined = slideWith(uneven);
    appendMarkup(joined.shapeTree(), R"(<p:cxnSp><p:nvCxnSpPr><p:cNvPr id="500" name="Line"/><p:cNvCxnSpPr/><p:nvPr/>)"
                                     R"(</p:nvCxnSpPr><p:spPr><a:prstGeom prst="line"><a:avLst/></a:prstGeom>)"
                                     R"(<a:ln w="25400"><a:solidFill><a:srgbClr val="C00000"/></a:solidFill></a:ln>)"
                                     R"(</p:spPr></p:cxnSp>)");
    // The markup has no place of its own, so the line gets one here. It runs from 440 to 530 and
    // so reaches from the first photo, which ends at 470, into the second, which starts at 500.
    setBox(findShape(joined.shapeTree(), 500), {440, 200, 90, 30});
    // Three slides to be left alone. In the second the remark begins on the first photo; in the
    // third two photos of one size already stand at one top, 10 apart.
    const std::pair<const char*, SlideFile> slides[]{
        {"a line leads from one to another", SlideFile::open(joined.save()).value()},
        {"words lie on one", slideWith(uneven, "This is the entrance", {120, 250})},
        {"they stand in order", slideWith({{{40, 130, 430, 300}, {480, 130, 430, 300}}, {}})}};
    // Whatever outcome other than Done will pass, so the test doesn't fix how the refusal is
    // reported.
    for (const auto& [why, file] : slides)
        EXPECT_NE(arrangedAs("album", file).outcome, Work::Done) << why;
}
