/*
 * Checks the record kept in a picture's tags, the candidates for a number of pictures, their
 * placing on the slide, the preview, and the placing from a template. The placing tests lay photos
 * on slide 1, place them by a candidate or a template, and read the shapes back. A candidate
 * points to data that its context owns, so the context has to stay alive until the candidate has
 * been used.
 */
#include "zenpando/picture/collage/collage_preview.h"
#include "zenpando/picture/collage/kplacingpicturescontext.h"
#include "zenpando/picture/collage/template_collage.h"

#include "host/document/pictureformat.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "zenpando/document/base/tag_keys.h"

#include <QBuffer>
#include <QRegularExpression>
#include <QXmlStreamReader>

namespace
{

// Side by side, each in its own proportions.
Deck photos(const QVector<QSize>& sizes)
{
    testApplication();
    Deck made = deck().slide();
    float left = 40;
    for (const QSize& size : sizes) {
        // The hue follows the position, so the pictures differ in colour: 40, 135, 230, 325, then
        // 420 % 360 = 60.
        made.picture(plainImage(QColor::fromHsl(int(left) % 360, 200, 128), size.width(), size.height()));
        // A photo of 400 by 300 becomes 90 by 67.5 points. The step of 95 leaves 5 points between
        // neighbours, so nothing overlaps at the start.
        made.at(left, 200, 90, 90 * float(size.height()) / float(size.width()));
        left += 95;
    }
    return made;
}

std::vector<Shape*> shapesOf(Deck& made)
{
    return made.on(1).shapes().range().shapes();
}

// The first candidate for so many pictures.
KPlacingPicturesScheme candidate(KPlacingPicturesContext& context, const std::vector<Shape*>& pictures, int count,
                                 bool crop)
{
    // The empty key makes the given pictures count. front() needs at least one candidate, so count
    // must be one that has a layout.
    context.initFromPictures({}, pictures);
    return context.buildSchemes(count, crop).front();
}

void expectApart(const std::vector<Shape*>& pictures)
{
    // One of the two rectangles is made smaller by 0.1 on each side, so that shared edges and
    // rounding do not count as an overlap.
    for (Shape* one : pictures)
        for (Shape* other : pictures)
            EXPECT_TRUE(one == other ||
                        !placedRect(*one).intersects(placedRect(*other).adjusted(0.1, 0.1, -0.1, -0.1)));
}

} // namespace

TEST(PlacingInfo, keepsOneNameForEachKind)
{
    KPlacingPicturesInfo info;
    EXPECT_FALSE(info.fromJson({}));
    EXPECT_FALSE(info.fromJson("[]"));
    EXPECT_TRUE(info.fromJson(R"({"spacing":"wide","margin":{"left":12.5},"last_crop_picture":"aB[2]"})"));
    // A spacing that is no number leaves the default of 5, while the other entries of the same
    // record are still read.
    EXPECT_EQ(info.spacing, 5);
    // This has to come before setCode, which files the code under the kind that is set; it comes
    // back below as lastFullPicture.
    info.fullPicture = true;
    info.setCode("Ab");
    EXPECT_EQ(info.lastCropPicture, "aB[2]");
    KPlacingPicturesInfo again;
    again.fromJson(info.toJson());
    EXPECT_EQ(again.lastFullPicture, "Ab");
    EXPECT_EQ(again.margin, QMarginsF(12.5, 0, 0, 0));
    // Only the left margin differs from zero, so the other sides are not written.
    EXPECT_FALSE(info.toJson().contains("top"));
    // A margin this close to zero counts as none, and the whole entry is left out.
    info.margin = {1e-13, 0, 0, 0};
    EXPECT_FALSE(info.toJson().contains("margin"));
}

TEST(Collage, aSchemeWithoutACodeIsNamedByItsNumber)
{
    CollageLayout layout;
    layout.frames.resize(3);
    // Three frames and the ordinal 2 give the code 3-2. No data is needed for that.
    const KPlacingPicturesScheme scheme(nullptr, layout, 2);
    EXPECT_EQ(scheme.code, "3-2");
    EXPECT_TRUE(scheme.name.isEmpty() && scheme.keepUserCrop && scheme.frameGeometry == 4);
}

TEST(Collage, picturesComeBackWithALargerLayout)
{
    Deck made = photos({{400, 300}, {300, 400}, {300, 300}});
    // Taken before anything is placed: the size of the third photo, 300 by 300, by which it is
    // recognised when it returns.
    const QVector<QSizeF> before{shapesOf(made)[2]->picture().naturalSize()};
    KPlacingPicturesContext context(made.on(1));
    const std::vector<Shape*> all = shapesOf(made);
    KPlacingPicturesScheme three = candidate(context, all, 3, true);
    // The reference stays good through the next buildSchemes, because the context resets its data
    // object and does not replace it.
    KPlacingPicturesData& data = *three.data;
    ASSERT_EQ(made.tool().change([&] { return applyPlacingScheme(three, made.on(1), true); }), S_OK);
    expectApart(shapesOf(made));
    const QString key = readPlacingInfo(*all[0]);
    // The key finds the same shapes in the same order, from the back, so placing has not changed
    // how they are stacked.
    EXPECT_EQ(collectCollagePictures(made.on(1), key), all);

    // These candidates share the data object with the first one. Placing two frames takes the
    // third picture off the slide and into the pool.
    const std::vector<KPlacingPicturesScheme> two = context.buildSchemes(2, true);
    ASSERT_EQ(made.tool().change([&] { return applyPlacingScheme(two.front(), made.on(1), true); }), S_OK);
    EXPECT_EQ(made.on(1).shapes().count(), 2);
    EXPECT_EQ(data.pool.size(), 1U);
    three.data = &data;
    ASSERT_EQ(made.tool().change([&] { return applyPlacingScheme(three, made.on(1), true); }), S_OK);
    ASSERT_EQ(made.on(1).shapes().count(), 3);
    // The shape that came back must show the picture that was taken away, and the next line wants
    // it to carry the group id of the others.
    EXPECT_EQ(made.shape(1, 3).picture().naturalSize(), before[0]);
    EXPECT_EQ(made.shape(1, 3).tags().value(TagKey::placingPicture), all[0]->tags().value(TagKey::placingPicture));
}

TEST(Collage, wholePicturesAreNeverDistorted)
{
    Deck made = photos({{400, 300}, {300, 900}, {900, 200}, {300, 300}, {640, 480}});
    // Read before the placing, so that the check below does not rest on sizes that the placing may
    // have touched.
    const QVector<QSizeF> sizes = [&] {
        QVector<QSizeF> all;
        for (Shape* shape : shapesOf(made))
            all += shape->picture().naturalSize();
        return all;
    }();
    KPlacingPicturesContext context(made.on(1));
    const KPlacingPicturesScheme scheme = candidate(context, shapesOf(made), 5, false);
    ASSERT_EQ(made.tool().change([&] { return applyPlacingScheme(scheme, made.on(1), true); }), S_OK);
    expectApart(shapesOf(made));
    // Shape and size are matched by index, which works only while the stacking order stays as it
    // was.
    for (int i = 0; i < sizes.size(); ++i) {
        const QRectF frame = shapesOf(made)[i]->frame();
        // The two proportions are divided by each other, so the tolerance is one percent for wide
        // and narrow pictures alike.
        EXPECT_NEAR(frame.width() / frame.height() / (sizes[i].width() / sizes[i].height()), 1, 0.01);
    }
    const KPlacingPicturesContext::Current current = [&] {
        KPlacingPicturesContext again(made.on(1));
        // One picture of the five is enough for a new context: the tags lead from it to the whole
        // collage, hence the count of 5 below.
        again.initFromPictures({}, {shapesOf(made)[1]});
        return again.currentInfo();
    }();
    EXPECT_EQ(current.count, 5);
    EXPECT_EQ(current.scheme, scheme.code);
    EXPECT_FALSE(current.crop);
    // Twice the default spacing of 5, as each of two neighbours adds its own.
    EXPECT_EQ(current.spacing2, 10);
}

TEST(Collage, candidatesCountAnew)
{
    Deck made = photos({{400, 300}, {300, 400}});
    KPlacingPicturesContext context(made.on(1));
    context.initFromPictures("diagram_7", shapesOf(made)); // the key of something else
    // Compared with the deck at the end: building candidates must leave the document as it is.
    const std::string before = made.saved().toStdString();
    EXPECT_EQ(context.buildSchemes(0, true).size(), 0U);
    EXPECT_EQ(context.buildSchemes(-3, true).size(), 0U);
    EXPECT_EQ(context.buildSchemes(2, true).size(), 6U);
    // Twenty is cut to nine pictures. That nine candidates come out as well is the number of
    // layouts that pass, not the limit itself.
    EXPECT_EQ(context.buildSchemes(20, true).size(), 9U);
    // One asks for every number of pictures from 1 to 9. The deck has only two photos, so the
    // sizes of the rest are made up.
    const std::vector<KPlacingPicturesScheme> all = context.buildSchemes(1, false);
    EXPECT_EQ(all.front().code, "1-1");
    // The ordinals end at 12 for each number of pictures, so 5-12 is there and 5-13 is not.
    EXPECT_EQ(std::ranges::count_if(all, [](auto& one) { return one.code == "5-12"; }), 1);
    EXPECT_EQ(std::ranges::count_if(all, [](auto& one) { return one.code == "5-13"; }), 0);
    EXPECT_TRUE(made.saved().toStdString() == before);
}

TEST(Collage, itsAreaIsAsLargeAsItsPictures)
{
    // 120000 / 12 = 10000, whose root is 100, which gives 400 by 300. Around the middle (200, 150)
    // that starts exactly at the corner of the slide.
    EXPECT_EQ(defaultCollageArea({100, 100, 200, 100}, 120000, {960, 540}), QRectF(0, 0, 400, 300));
    // The root of 100000 is about 316, so the height would be about 949. It is cut to 82 percent
    // of 540, and the width shrinks with it.
    const QRectF tall = defaultCollageArea({400, 200, 100, 100}, 1200000, {960, 540});
    EXPECT_DOUBLE_EQ(tall.height(), 540 * 0.82);
    EXPECT_NEAR(tall.width() / tall.height(), 4.0 / 3, 1e-9);
}

TEST(CollagePreview, drawsAFrameForEachPicture)
{
    Deck made = photos({{400, 300}, {300, 900}});
    KPlacingPicturesContext context(made.on(1));
    // Writes the preview into a buffer and reads it back as rectangles, which also shows that the
    // XML is well formed.
    const auto rectsOf = [&](bool crop) {
        QVector<QRect> rects;
        QBuffer svg;
        svg.open(QIODevice::ReadWrite);
        writeCollagePreviewSvg(candidate(context, shapesOf(made), 2, crop), svg, {0, 0, 83, 83});
        QXmlStreamReader reader(svg.data());
        while (!reader.atEnd())
            if (reader.readNext() == QXmlStreamReader::StartElement && reader.name() == "rect") {
                const auto number = [&](const char* name) { return reader.attributes().value(name).toInt(); };
                rects += QRect(number("x"), number("y"), number("width"), number("height"));
            }
        EXPECT_FALSE(reader.hasError());
        return rects;
    };
    const QVector<QRect> cropped = rectsOf(true);
    ASSERT_EQ(cropped.size(), 2);
    const QRect drawn = cropped[0] | cropped[1];
    // Inside the border of the 83 by 83 pixels lie 81 by 81, and the free pixel round each frame
    // leaves 79 by 79 from (2, 2). Cutting off fractions may cost up to two more pixels.
    EXPECT_TRUE(QRect(2, 2, 79, 79).contains(drawn) && drawn.contains(QRect(2, 2, 77, 77))); // rounded down
    const QVector<QRect> whole = rectsOf(false);
    ASSERT_EQ(whole.size(), 2);
    // The second photo is three times as high as wide. Adding 2 gives back the pixels left free
    // round the frame, and the wide tolerance allows for whole pixels in so small a drawing.
    EXPECT_NEAR(double(whole[1].height() + 2) / (whole[1].width() + 2), 3, 0.35);

    // Only the canvas has a size here, so it stands in for the area. 81 / 10 gives the scale 8.1,
    // and the frame gets 81 - 2 = 79 pixels.
    CollageLayout one;
    one.canvas = CollageFrame::ofSize(10, 10);
    one.frames = {CollageFrame::ofSize(10, 10)};
    QBuffer svg;
    svg.open(QIODevice::WriteOnly);
    writeCollagePreviewSvg(KPlacingPicturesScheme(nullptr, one, 1), svg, {0, 0, 83, 83});
    EXPECT_TRUE(svg.data().contains(R"(x="2" y="2" width="79" height="79")"));
}

TEST(TemplateCollage, neverLosesAPicture)
{
    // The left and the right half of a canvas of 100 by 100.
    const QVector<QRectF> halves{{0, 0, 50, 100}, {50, 0, 50, 100}};
    // The first case is a template that can be used as it stands. The others leave out or spoil a
    // part, or name a code for whole pictures; in each both pictures must still find a place.
    const struct {
        const char* name;
        bool fullPicture;
        QString code;
        QVector<QRectF> frames;
        QVector<int> order;
        QSizeF canvas;
    } cases[] = {
        {"its frames", false, "2-2", halves, {1, 0}, {100, 100}},
        {"no frames", false, {}, {}, {0, 1}, {100, 100}},
        {"fewer frames", false, {}, halves.mid(0, 1), {0, 1}, {100, 100}},
        {"a repeated index", false, {}, halves, {0, 0}, {100, 100}},
        {"an index beyond", false, {}, halves, {7, -1}, {100, 100}},
        {"no canvas", false, {}, halves, {0, 1}, {}},
        {"a pattern", true, "A", halves, {0, 1}, {100, 100}},
        {"a number", true, "2-2", halves, {0, 1}, {100, 100}},
        {"too many letters", true, QString(100, 'a'), halves, {0, 1}, {100, 100}},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        Deck made = photos({{400, 300}, {300, 400}});
        std::vector<Shape*> pictures = shapesOf(made);
        // A copy, because the call may reorder the vector that it is given.
        const std::vector<Shape*> given = pictures;
        const CollageTemplate design{one.fullPicture, one.code,   {100, 100, 400, 300},
                                     one.canvas,      one.frames, one.order};
        ASSERT_EQ(made.tool().change([&] { return applyPlacingFromTemplate(made.on(1), design, pictures); }), S_OK);
        EXPECT_EQ(made.on(1).shapes().count(), 2);
        expectApart(shapesOf(made));
        // The area of the template, with one point of tolerance on each side.
        for (Shape* picture : shapesOf(made))
            EXPECT_TRUE(QRectF(99, 99, 402, 302).contains(placedRect(*picture)));
        // The order {1, 0} puts the second picture first; in the other cases the given order
        // stays.
        EXPECT_EQ(pictures[0] == given[1], one.order == (QVector<int>{1, 0}));
        // The vector and the stacking must agree afterwards: the first picture lies behind the
        // second.
        EXPECT_LT(pictures[0]->zOrderPosition(), pictures[1]->zOrderPosition());
    }
    Deck made = photos({{400, 300}, {300, 400}});
    std::vector<Shape*> pictures = shapesOf(made);
    const QRectF before = pictures[0]->frame();
    // S_FALSE also passes as success in an HRESULT check, so the exact value is compared, and the
    // frame must not have moved.
    EXPECT_EQ(applyPlacingFromTemplate(made.on(1), {false, {}, {0, 0, 9, 9}, {9, 9}, halves, {0}}, pictures), S_FALSE);
    EXPECT_EQ(pictures[0]->frame(), before);
}

TEST(TemplateCollage, aPictureThatMustNotBeCutForgetsItsCrop)
{
    for (const bool isWhole : {true, false}) {
        Deck made = photos({{400, 300}, {300, 400}});
        std::vector<Shape*> pictures = shapesOf(made);
        Shape& picture = *pictures[0];
        // A quarter is cut off on the left and on the right, so 200 by 300 of the 400 by 300 stay
        // visible. The frame of 100 by 150 shows them undistorted.
        picture.picture().setSourceRectangle({0.25, 0, 0.25, 0});
        picture.setFrame({0, 0, 100, 150});
        picture.tags().add(PlacingTag::denyCrop, "true");
        const CollageTemplate design{isWhole, {}, {100, 100, 400, 300}, {}, {}, {0, 1}};
        ASSERT_EQ(made.tool().change([&] { return applyPlacingFromTemplate(made.on(1), design, pictures); }), S_OK);
        const drawing::RelativeRectangle cut = picture.picture().sourceRectangle();
        EXPECT_TRUE(!isWhole || cut.isNull());
        const QRectF frame = picture.frame();
        // Works back from the frame to the uncut picture, which must still be 4:3. With the values
        // set above: 100 / 0.5 * 1 / 150 = 1.33.
        EXPECT_NEAR(frame.width() / (1 - cut.left - cut.right) * (1 - cut.top - cut.bottom) / frame.height(), 4.0 / 3,
                    0.01);
        // The mark holds for one placing only and is gone afterwards.
        EXPECT_FALSE(picture.tags().contains(PlacingTag::denyCrop));
    }
}

TEST(TemplateCollage, wholePicturesOnTheirSideGetALayoutThatSuitsThem)
{
    Deck made = photos({{400, 300}, {400, 300}});
    std::vector<Shape*> pictures = shapesOf(made);
    // On its side the first photo is seen as 300 by 400, the second still as 400 by 300. Without
    // spacing, side by side at equal height they fill 400 by 192 of the area, one above the other
    // only 144 by 300.
    pictures[0]->setRotation(90);
    const CollageTemplate design{true, "A", {100, 100, 400, 300}, {}, {}, {0, 1}}; // one above the other
    ASSERT_EQ(made.tool().change([&] { return applyPlacingFromTemplate(made.on(1), design, pictures); }), S_OK);
    EXPECT_LE(placedRect(*pictures[0]).right(), placedRect(*pictures[1]).left());
}
