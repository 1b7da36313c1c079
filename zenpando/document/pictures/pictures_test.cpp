// Pictures on their way to services and back, crops, templates and scratch presentations.
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/document/designs/presentation_files.h"
#include "zenpando/document/designs/templatadata.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/document/pictures/picture_crops.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/leaf_shapes.h"
#include "zenpando/document/shapes/shape_copies.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/fetchshapesinfoop.h"
#include "zenpando/document/slides/shape_originals.h"

#include "host/document/design.h"
#include "host/document/fillformat.h"
#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/document/tags.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/testing/hostfixture.h"

#include <QRandomGenerator>
#include <QRegularExpression>

using namespace BEAUTIFYDOCUMENT;
using drawing::PictureAtom;
using drawing::PictureAtomPtr;

namespace
{

// Noise, so that its file is large.
PictureAtomPtr picture(int width, int height, quint32 seed = 1, PictureAtom::Type type = PictureAtom::Png)
{
    // The seed alone decides the pixels, so two calls with the same arguments give equal pictures
    // in separate atoms. Noise hardly packs, which puts 900 by 600 pixels far above the 102400
    // bytes of PictureReduction::smallestFile, while 20 by 20, at most 1600 bytes of pixels, stays
    // far below.
    QImage image(width, height, QImage::Format_RGB32);
    QRandomGenerator random(seed);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            image.setPixel(x, y, random.generate());
    return PictureAtom::fromImage(image, type);
}

PictureAtomPtr vectorPicture(int width, int height)
{
    // States a size and draws nothing. The size is what the tests read back.
    const QString text = "<svg xmlns='http://www.w3.org/2000/svg' width='%1' height='%2'/>";
    return PictureAtom::fromData(text.arg(width).arg(height).toUtf8());
}

// A rectangle; the file calls itself a ninth of an inch wide.
PictureAtomPtr tinyMetafile()
{
    // The exclusive or of the ten words that come before it in the list. Whoever changes the 160,
    // the 80 or the 1440 has to work it out again. 160 units at 1440 to the inch make the ninth of
    // an inch.
    constexpr quint16 checksum = 0x5241;
    QByteArray file;
    QDataStream words(&file, QIODevice::WriteOnly);
    // QDataStream writes the high byte first unless told otherwise, and metafiles keep their words
    // low byte first.
    words.setByteOrder(QDataStream::LittleEndian);
    // The cast keeps the braced list to one type. With a quint16 among the ints the loop would not
    // compile.
    for (const int word : {0xCDD7, 0x9AC6, 0,      0,  0,   160,    80, 1440, 0, 0, int(checksum), // its size
                           1,      9,      0x300,  29, 0,   0,      7,  0,    0, 5, 0,
                           0x020B, 0,      0,      5,  0,   0x020C, 80, 160, // the window
                           7,      0,      0x041B, 80, 160, 0,      0,  3,    0, 0})
        words << quint16(word);
    return PictureAtom::fromData(file);
}

// Gives the atom itself, so comparing two results asks whether shapes share one object, not
// whether their pixels are alike. It serves backgrounds as well, whose fill is read in the same
// way.
PictureAtomPtr pictureOf(Shape* shape)
{
    return shape->drawing().picture().blip().blipAtom();
}

// Each test begins with a new presentation whose first slide has been emptied, so shape counts and
// item numbers start from nothing.
class DocumentPictures : public testing::Test
{
protected:
    DocumentPictures()
    {
        testApplication();
        document = _Presentation::create();
        page = document->slides().item(1);
        page->shapes().range().remove();
    }

    // Frames are in points, 72 to the inch. The density of a picture follows from that: 900 pixels
    // across 90 points are 720 dots per inch, well over the 200 that PictureReduction asks for.
    Shape* add(const PictureAtomPtr& atom, const QRectF& frame = {0, 0, 100, 100})
    {
        return page->shapes().addPicture(atom, frame);
    }

    // Owns the slide that page points to, and the shapes on it. After document.reset() page and
    // each Shape pointer taken from it dangle, so tests that close the document go on with atoms
    // and copies of their own.
    std::unique_ptr<_Presentation> document;
    _Slide* page = nullptr;
};

} // namespace

TEST(PictureSizes, theLongerSideIsBounded)
{
    // The longer side comes down to 256 and the other follows: 750 * 256 / 1000 = 192. Pictures
    // within the bound are not enlarged, and 256 itself is within it. In the last case the height
    // would be 256 / 1250, about 0.2, and is held at one pixel.
    const struct {
        QSize own;
        QSize scaled;
    } cases[] = {{{1000, 750}, {256, 192}},
                 {{750, 1000}, {192, 256}},
                 {{125, 100}, {125, 100}},
                 {{256, 25}, {256, 25}},
                 {{1250, 1}, {256, 1}}};
    for (const auto& one : cases) {
        QImage image(one.own, QImage::Format_Mono);
        image.fill(0);
        EXPECT_EQ(computeScaledImageSize(ovpt::VariantImage(image), 256), one.scaled) << one.own.width();
    }
    // The minimum of one pixel is for pictures that have pixels. A null image gives an empty size.
    EXPECT_TRUE(computeScaledImageSize(ovpt::VariantImage(), 1024).isEmpty());
}

TEST_F(DocumentPictures, sharedPicturesShareTheirSmallerCopy)
{
    // Four cases for one cache. The first two show the same atom at 648 and 1296 dots per inch
    // across, so both are dense. The third has 300 pixels on 300 points, 72 dots per inch, and is
    // left alone for that. The fourth is very dense, 20 pixels on one point, but its file is too
    // small to be worth the work.
    const PictureAtomPtr large = picture(900, 600);
    Shape* first = add(large);
    Shape* second = add(large, {200, 0, 50, 50});
    Shape* coarse = add(picture(300, 300, 2), {0, 200, 300, 300});
    Shape* small = add(picture(20, 20), {0, 0, 1, 1});
    CompressedPictures cache;
    const PictureReduction reduction;
    for (Shape* shape : {first, second, coarse, small})
        compressShapePicture(&shape->drawing(), reduction, cache);
    EXPECT_EQ(pictureOf(first)->image().orgWidth(), 450);
    EXPECT_EQ(pictureOf(first)->image().orgHeight(), 300);
    // The second shape got its copy from the cache. Encoding the picture again would have given
    // equal pixels in another atom, and the saved file would carry both.
    EXPECT_EQ(pictureOf(first), pictureOf(second));
    EXPECT_LT(pictureOf(first)->data().size(), large->data().size());
    // Pictures that are left as they are add no entry.
    EXPECT_EQ(cache.size(), 1u);
    EXPECT_EQ(pictureOf(coarse)->image().orgWidth(), 300);
    EXPECT_EQ(pictureOf(small)->image().orgWidth(), 20);
    // No shape is a failure, but a shape without a picture simply has nothing to reduce.
    EXPECT_EQ(compressShapePicture(nullptr, reduction, cache), E_FAIL);
    EXPECT_EQ(compressShapePicture(&page->shapes().addTextBox(0, 0, 9, 9)->drawing(), reduction, cache), S_OK);

    Base64Pictures texts;
    EXPECT_EQ(blipToBase64Png(large, 90, texts), S_OK);
    // The text is found under the atom it was made from. Had the call stored nothing, the brackets
    // would add an empty text here, and the size would not match. 600 * 90 / 900 = 60.
    EXPECT_EQ(QImage::fromData(QByteArray::fromBase64(texts[large])).size(), QSize(90, 60));
    // A missing atom and an atom that can't be decoded give different errors, so callers can tell
    // a wrong call from a bad picture.
    EXPECT_EQ(blipToBase64Png(nullptr, 90, texts), E_INVALIDARG);
    EXPECT_EQ(blipToBase64Png(PictureAtom::fromData("no picture"), 90, texts), E_FAIL);
    EXPECT_EQ(blipFormatName(large), "png");
}

TEST_F(DocumentPictures, theSmallerCopyOutlivesTheDocumentWithItsSource)
{
    CompressedPictures cache;
    // Watches the atom without keeping it alive. Once the block below has ended and the document
    // is gone, the key in the cache is what still holds it.
    std::weak_ptr<const PictureAtom> source;
    {
        const PictureAtomPtr large = picture(900, 600, 8);
        source = large;
        EXPECT_EQ(compressShapePicture(&add(large)->drawing(), {}, cache), S_OK);
    }
    document.reset();
    EXPECT_FALSE(source.expired()); // else another picture could take its place in memory, and its copy
}

TEST_F(DocumentPictures, imagesForServicesAreAsLargeAsNeeded)
{
    const PictureAtomPtr large = picture(900, 600);
    // One atom on two shapes: 900 pixels on 90 points are 720 dots per inch, on 900 points they
    // are 72. The picture is the same, so the frame of the shape decides whether an image is made.
    drawing::AbstractShape* dense = &add(large, {0, 0, 90, 60})->drawing();
    drawing::AbstractShape* coarse = &add(large, {0, 0, 900, 600})->drawing();
    QImage image;
    EXPECT_EQ(renderBlipToImage(coarse, large, {}, &image), E_FAIL);
    EXPECT_TRUE(image.isNull());
    EXPECT_EQ(renderBlipToImage(dense, large, {}, &image), S_OK);
    EXPECT_EQ(image.size(), QSize(450, 300));
    // 200 dots per inch, as QImage counts them: 200 / 0.0254 = 7874 to the metre.
    EXPECT_EQ(image.dotsPerMeterX(), 7874);

    const PictureAtomPtr vectors = vectorPicture(12, 8);
    // Both are drawn for the coarse shape that was refused above. The test for density does not
    // hold back small files and vector pictures, and they are not scaled to 450 either.
    const std::pair<PictureAtomPtr, QSize> whole[] = {{picture(40, 20), {40, 20}}, {vectors, {12, 8}}};
    for (const auto& [atom, size] : whole) {
        EXPECT_EQ(renderBlipToImage(coarse, atom, {}, &image), S_OK);
        EXPECT_EQ(image.size(), size);
    }
    for (const PictureAtomPtr& unreadable : {PictureAtomPtr(), PictureAtom::fromData("no picture")})
        EXPECT_EQ(renderBlipToImage(dense, unreadable, {}, &image), E_FAIL);
}

TEST(PictureCrops, fitIntoOtherFrames)
{
    const PictureAtomPtr wide = picture(1000, 500);
    const QRectF square(0, 0, 7500, 7500);
    using drawing::RelativeRectangle;
    // At the height of the square the picture is twice as wide as the frame, so half of it has to
    // go, a quarter on either side. The parts are fractions of the picture, in the order left,
    // top, right, bottom.
    EXPECT_EQ(computeFitCrop(wide, square, PictureFit::Fill), (RelativeRectangle{0.25, 0, 0.25, 0}));
    // At the width of the square the picture is half as high as the frame. Negative parts reach
    // beyond the picture: half its height of empty room above and below.
    EXPECT_EQ(computeFitCrop(wide, square, PictureFit::Show), (RelativeRectangle{0, -0.5, 0, -0.5}));
    // Aligned left, the picture loses the whole half on the right.
    EXPECT_EQ(computeFitCrop(wide, square, PictureFit::Fill, AlignPictureLeft), (RelativeRectangle{0, 0, 0.5, 0}));
    // A frame without a size has no proportions to fit, and the answer is no crop.
    EXPECT_EQ(computeFitCrop(wide, {}, PictureFit::Fill), RelativeRectangle());

    // The order is offset of the picture, size of the picture, size of the frame, position of the
    // frame. The target leaves the picture's four at zero, since working them out is the task of
    // the two functions.
    const CropState source{0, 0, 200, 100, 200, 100, 0, 0};
    const CropState target{0, 0, 0, 0, 100, 100, 10, 20};
    // The fixed region keeps the target's frame and covers it. The height of 100 already fits, so
    // the picture stays 200 by 100 and its sides are cut.
    EXPECT_EQ(fixedRegionCrop(source, target), (CropState{0, 0, 200, 100, 100, 100, 10, 20}));
    // The variable region keeps what was seen and gives up the frame's height. At a width of 100
    // the picture is 50 high, and the frame shrinks with it, centred in the target: 20 + (100 -
    // 50) / 2 = 45.
    EXPECT_EQ(variableRegionCrop(source, target), (CropState{0, 0, 100, 50, 100, 50, 10, 45}));
    // A picture that reached over one side goes on covering the frame.
    const CropState shifted{0, 40, 200, 200, 200, 100, 0, 0};
    // To cover 100 by 90 the picture of 200 by 200 is halved, and its offset of 40 becomes 20. At
    // 100 high it has 10 to spare, 5 on either side, so an offset above 5 would leave a bare
    // strip.
    const CropState covering = fixedRegionCrop(shifted, {0, 0, 0, 0, 100, 90, 0, 0});
    EXPECT_EQ(covering.pictureOffsetY, 5);
}

TEST_F(DocumentPictures, framesTakeTheCropThatTheirTagAsksFor)
{
    const CropState source{0, 0, 200, 100, 200, 100, 0, 0};
    const CropState target{0, 0, 0, 0, 100, 100, 10, 20};
    Shape* shape = add(picture(200, 100), {0, 0, 200, 100});
    EXPECT_EQ(adjustPictureClip(source, shape, target), S_OK);
    EXPECT_EQ(shape->frame(), QRectF(10, 20, 100, 100));
    // 100 of the 200 points are hidden, half of them on the left: 50 / 200.
    EXPECT_NEAR(shape->picture().sourceRectangle().left, 0.25, 1e-4);
    // Without the tag the fixed region was used. "0" asks for the variable one, which gives the
    // frame of 100 by 50 at 45 worked out in the test above. Source describes the state before any
    // fitting, so it can be passed again although the shape has changed.
    shape->tags().add(TagKey::unitPictureClipFlag, "0");
    EXPECT_EQ(adjustPictureClip(source, shape, target), S_OK);
    EXPECT_EQ(shape->frame(), QRectF(10, 45, 100, 50));

    // S_FALSE says that nothing was done. These rectangles use twentieths of a point: the 10 here
    // are half a point, and the 4000 on the next line are the 200 points found in the frame after
    // it.
    EXPECT_EQ(cropPictureToRect(&shape->drawing(), {0, 0, 10, 10}, PictureFit::GrowFrame), S_FALSE);
    EXPECT_EQ(cropPictureToRect(&shape->drawing(), {0, 0, 4000, 4000}, PictureFit::GrowFrame, AlignPictureTop), S_OK);
    EXPECT_EQ(shape->frame(), QRectF(0, 0, 200, 100));
    EXPECT_EQ(cropPictureToRect(&shape->drawing(), {0, 0, 2000, 2000}, PictureFit::Fill), S_OK);
    EXPECT_NEAR(shape->picture().sourceRectangle().left, 0.25, 1e-4);
    EXPECT_EQ(cropPictureToRect(nullptr, {}, PictureFit::Fill), S_FALSE);

    shape->flip(Shape::Horizontal);
    // Takes back the flip, the crop and the size together. Left over from the crop, the frame
    // would distort the whole picture.
    EXPECT_EQ(resetMediaPicture(shape, true), S_OK);
    EXPECT_EQ(shape->horizontalFlip(), TriFalse);
    EXPECT_TRUE(shape->picture().sourceRectangle().isNull());
    EXPECT_EQ(shape->frame().size(), shape->picture().naturalSize());
}

TEST_F(DocumentPictures, aFillCoversItsShape)
{
    Shape* shape = page->shapes().addShape("rect", 0, 0, 100, 100);
    shape->fillFormat().setPicture(picture(100, 200));
    EXPECT_EQ(fitPictureFillToShape(shape, {100, 200}), S_OK);
    // At the shape's width of 100 the picture is 200 high, 100 more than the shape. Negative
    // insets let it reach 50 beyond the top and 50 beyond the bottom. Positive ones would leave a
    // border.
    EXPECT_EQ(shape->fillFormat().stretchInsets(), (QVector<int>{0, -50, 0, -50}));
    // A picture without a width has no proportions to work with.
    EXPECT_EQ(fitPictureFillToShape(shape, {0, 200}), E_INVALIDARG);
}

TEST_F(DocumentPictures, walksReachLeavesAndEachMasterOnce)
{
    struct Count : EnumLeafShapeOp {
        int shapes = 0;
        int backgrounds = 0;
        // The number of the shape at which the walk is to stop. The count never gets to -1, so
        // without a change the walk runs to its end.
        int last = -1;
        bool visitShape(Shape& shape) override
        {
            EXPECT_NE(shape.type(), ShapeType::Group);
            return ++shapes != last;
        }
        // The count is above zero once raised, so this always tells the walk to go on.
        bool visitBackground(Shape&) override { return ++backgrounds; }
    };
    Shape* a = page->shapes().addShape("rect", 0, 0, 9, 9);
    Shape* b = page->shapes().addShape("rect", 0, 0, 9, 9);
    Shape* c = page->shapes().addShape("rect", 0, 0, 9, 9);
    // Groups in a group: a and b in one, that one and c in another. The walk must come down to
    // three leaves and hand over neither group.
    Shape* inner = ShapeRange({a, b}).group();
    ShapeRange({inner, c}).group();
    Count count;
    EXPECT_TRUE(visitSlideLeafShapes(*page, count));
    EXPECT_EQ(count.shapes, 3);
    EXPECT_EQ(count.backgrounds, 0);
    // A slide that follows its master has no background of its own to visit. The shapes are
    // counted once more in the next walk, so only the backgrounds are looked at after it.
    page->setFollowMasterBackground(false);
    EXPECT_TRUE(visitSlideLeafShapes(*page, count));
    EXPECT_EQ(count.backgrounds, 1);
    Count stopping;
    stopping.last = 2;
    // The false from the second shape ends the walk and comes back as its result, so callers can
    // tell a walk that was stopped from one that finished.
    EXPECT_FALSE(visitSlideLeafShapes(*page, stopping));
    EXPECT_EQ(stopping.shapes, 2);

    // Carries the masters already visited from one call to the next. Slides that share a master
    // can pass the same set and have its shapes handled once. A master that is skipped still
    // counts as success.
    std::set<int> seen;
    Count masters;
    EXPECT_TRUE(visitSlideMasterLeafShapes(*page, masters, seen));
    const int once = masters.shapes;
    EXPECT_GT(once, 0);
    EXPECT_TRUE(visitSlideMasterLeafShapes(*page, masters, seen));
    EXPECT_EQ(masters.shapes, once);
    Count all;
    EXPECT_TRUE(visitPresentationMasterLeafShapes(*document, all));
    EXPECT_EQ(all.shapes, once);

    std::vector<int> order;
    visitSlideShapeTree(*page, [&](Shape& shape) {
        order.push_back(shape.id());
        return true;
    });
    // Members come before their group: a and b, then the group of both, then c, then the outer
    // group.
    EXPECT_EQ(order, (std::vector<int>{a->id(), b->id(), inner->id(), c->id(), inner->parentGroup()->id()}));
}

TEST_F(DocumentPictures, aSlideComesBackFromAServiceWithItsOriginals)
{
    const PictureAtomPtr photo = picture(900, 600, 3);
    const PictureAtomPtr poster = picture(900, 600, 4);
    const PictureAtomPtr ground = picture(900, 600, 5);
    Shape* plain = add(photo, {0, 0, 90, 60});
    Shape* film = add(poster, {100, 0, 90, 60});
    ASSERT_EQ(film->drawing().setMedia("moving pictures", 0), S_OK);
    plain->addExtData("note", "kept");
    // A fill of its own is what puts the background into the walk, for marking, reducing and
    // restoring alike.
    page->setFollowMasterBackground(false);
    ASSERT_EQ(page->background().item(1)->drawing().setFill(drawing::Fill::picture(ground)), S_OK);

    ShapeOriginals originals;
    // Marking goes first. It keeps the large pictures and the media and tags the shapes they came
    // from. After the reduction there would only be small copies left to keep.
    MarkRefShapeOp mark(&originals);
    visitSlideLeafShapes(*page, mark);
    CompressOp reduce({}, &originals);
    visitSlideLeafShapes(*page, reduce);
    // What is sent shows the film as its poster. The media itself waits in the originals.
    EXPECT_FALSE(film->drawing().hasMedia());
    for (Shape* shape : {plain, film, page->background().item(1)})
        EXPECT_EQ(pictureOf(shape)->image().orgWidth(), 450);

    // The answer is another document, and the open one may have closed meanwhile.
    QByteArray file;
    ASSERT_EQ(document->saveToBytes(file), S_OK);
    document.reset();
    const std::unique_ptr<_Presentation> answer = _Presentation::open(file);
    _Slide* slide = answer->slides().item(1);
    // Nothing but the tags that went through the file ties the answer's shapes to the originals.
    // The originals own what they hold, so they work for another document after the first is
    // closed.
    RestoreBlipAtomOp restore(originals);
    visitSlideLeafShapes(*slide, restore);

    // The same atom as before, not an equal picture decoded anew, so full quality is back.
    EXPECT_EQ(pictureOf(slide->shapes().item(1)), photo);
    EXPECT_EQ(pictureOf(slide->shapes().item(2)), poster);
    EXPECT_EQ(slide->shapes().item(2)->drawing().media(), "moving pictures");
    EXPECT_EQ(slide->shapes().item(1)->extData("note"), "kept");
    EXPECT_EQ(pictureOf(slide->background().item(1)), ground);
    // The marks have done their work once the shape is restored and must not stay in the user's
    // file.
    for (Shape* shape : slide->shapes().range())
        EXPECT_FALSE(shape->tags().contains(TagKey::originalShape));
}

TEST_F(DocumentPictures, texturesKeepTheSizeOfTheirTiles)
{
    const PictureAtomPtr texture = picture(900, 600, 5);
    drawing::Fill tiled = drawing::Fill::picture(texture);
    // Tiles take their size from the pixels, so a picture half as wide would repeat twice as
    // often. The stretched background of the test before, with a picture as large, does come down
    // to 450.
    tiled.setStretched(false);
    page->setFollowMasterBackground(false);
    ASSERT_EQ(page->background().item(1)->drawing().setFill(tiled), S_OK);
    ShapeOriginals originals;
    CompressOp reduce({}, &originals);
    visitSlideLeafShapes(*page, reduce);
    EXPECT_EQ(pictureOf(page->background().item(1)), texture);
}

TEST_F(DocumentPictures, whatACropLetsSeeKeepsItsPixels)
{
    const PictureAtomPtr large = picture(1800, 900, 8);
    Shape* whole = add(large);
    Shape* cropped = add(large, {0, 0, 100, 100});
    const PictureAtomPtr other = picture(1800, 900, 9);
    Shape* coarse = add(other, {0, 0, 400, 400}); // 1800 pixels would take 16 inches
    for (Shape* shape : {cropped, coarse}) {
        drawing::Fill fill = shape->drawing().picture();
        // Leaves 0.35 of the width and 0.7 of the height in view, 630 by 630 pixels of 1800 by
        // 900.
        fill.setSourceRectangle({0.25, 0, 0.4, 0.3});
        shape->drawing().setPicture(fill);
    }
    CompressedPictures cache;
    for (Shape* shape : {whole, cropped, coarse})
        compressShapePicture(&shape->drawing(), PictureReduction(), cache);
    EXPECT_EQ(pictureOf(whole)->image().orgWidth(), 450);
    // The bound of 450 holds for the 630 pixels in view, so the whole picture becomes 1800 * 450 /
    // 630 = 1286 wide. The uncropped shape needs another size of the same picture, which is why
    // the cache's key has the side in it.
    EXPECT_EQ(pictureOf(cropped)->image().orgWidth(), 1286); // 450 of them are seen
    // 400 points for 0.35 of the width make 1143 for the whole, and 1800 pixels on these are about
    // 113 dots per inch. Below 200 the picture stays, though more than 450 of its pixels are in
    // view.
    EXPECT_EQ(pictureOf(coarse), other);
}

TEST_F(DocumentPictures, metafilesComeAsSharpAsTheyAreShown)
{
    Shape* shape = add(tinyMetafile(), {0, 0, 400, 200});
    CompressOp reduce{PictureReduction()};
    visitLeafShapes(*shape, reduce);
    EXPECT_EQ(pictureOf(shape)->type(), PictureAtom::Png);
    // Two pixels for each of the 400 points, whatever small size the file states. At 144 dots per
    // inch the png is not dense, so the bound of 450 does not cut it down.
    EXPECT_EQ(pictureOf(shape)->image().orgWidth(), 800);

    drawing::Fill tiled = drawing::Fill::picture(tinyMetafile());
    tiled.setStretched(false);
    ASSERT_EQ(shape->drawing().setPicture(tiled), S_OK);
    visitLeafShapes(*shape, reduce);
    EXPECT_EQ(pictureOf(shape)->type(), PictureAtom::Png);
    EXPECT_EQ(pictureOf(shape)->image().orgWidth(), tinyMetafile()->image().orgWidth()); // so are its tiles
}

TEST_F(DocumentPictures, vectorPicturesStayVectorPictures)
{
    const PictureAtomPtr vectors = vectorPicture(9, 6);
    const PictureAtomPtr raster = picture(900, 600, 6);
    Shape* shape = add(raster, {0, 0, 90, 60});
    // The shape has the picture twice: as vectors, and as a raster image for programs that can't
    // draw them.
    ASSERT_EQ(shape->drawing().setSvg({vectors, raster}), S_OK);
    ShapeOriginals originals;
    MarkRefShapeOp mark(&originals);
    CompressOp reduce{PictureReduction()};
    RestoreBlipAtomOp restore(originals);
    visitLeafShapes(*shape, mark);
    visitLeafShapes(*shape, reduce);
    // The raster image shrinks and the vectors stay as they are. Restoring has to bring back the
    // pair, not just the raster image.
    EXPECT_EQ(pictureOf(shape)->image().orgWidth(), 450);
    EXPECT_EQ(shape->drawing().svg().getSvgBilpAtom(), vectors);
    visitLeafShapes(*shape, restore);
    EXPECT_EQ(shape->drawing().svg(), drawing::Svg(vectors, raster));
}

TEST_F(DocumentPictures, whatOtherSystemsShowInThePlaceOfAPictureStays)
{
    const PictureAtomPtr photo = picture(900, 600, 7);
    Shape* shape = add(photo, {0, 0, 90, 60});
    const pugi::xml_node plain = shape->node().child("p:blipFill");
    // Two forms of one picture, of which a reader takes the one it has the means for. The fallback
    // reuses the relationship id of the plain form, so it shows the same photo without a second
    // part in the file.
    const std::string forms = std::string(R"(<mc:AlternateContent><mc:Choice Requires="ma"><p:blipFill><a:blip/>)"
                                          R"(</p:blipFill></mc:Choice><mc:Fallback><p:blipFill><a:blip r:embed=")") +
                              plain.child("a:blip").attribute("r:embed").value() +
                              R"("/><a:stretch><a:fillRect/></a:stretch></p:blipFill></mc:Fallback>)"
                              "</mc:AlternateContent>";
    const pugi::xml_node written = document->journal().insertXml(shape->node(), forms, plain);
    // Comes after the insertion, since the old element gave both the id and the place for the new
    // ones.
    document->journal().remove(plain);

    ShapeOriginals originals;
    MarkRefShapeOp mark(&originals);
    CompressOp reduce{PictureReduction()};
    RestoreBlipAtomOp restore(originals);
    visitLeafShapes(*shape, mark);
    visitLeafShapes(*shape, reduce);
    EXPECT_EQ(pictureOf(shape)->image().orgWidth(), 450);
    visitLeafShapes(*shape, restore);
    EXPECT_EQ(pictureOf(shape), photo);
    // The pictures were exchanged within the fallback. Writing a plain fill in place of the two
    // forms would have lost the choice.
    EXPECT_STREQ(written.first_child().attribute("Requires").value(), "ma");
    EXPECT_TRUE(written.child("mc:Fallback"));
}

TEST_F(DocumentPictures, aSlideIsCountedForMatchingLayouts)
{
    // One photo for the five shapes, so what sets them apart is the frame, the tags and the media.
    const PictureAtomPtr photo = picture(30, 30);
    add(photo, {0, 0, 100, 100});
    add(photo, {0, 0, 50, 80}); // an icon
    Shape* cut = add(photo, {0, 0, 20, 20});
    cut->tags().add(TagKey::diagramModelType, "creativeCrop");
    cut->tags().add(TagKey::diagramGroupCode, "g");
    Shape* inDiagram = add(photo, {0, 0, 100, 100});
    inDiagram->tags().add(TagKey::unitType, "l_d");
    ASSERT_EQ(add(photo, {0, 0, 100, 100})->drawing().setMedia("moving pictures", 0), S_OK);
    FetchShapesInfoOp before;
    visitSlideLeafShapes(*page, before);
    EXPECT_EQ(before.pictureCount(), 2);
    EXPECT_EQ(before.videoCount(), 1);
    EXPECT_EQ(before.cropGroupCounts(), (QMap<QString, int>{{"g", 1}}));
    EXPECT_FALSE(before.hasGraphicUnit());
    EXPECT_FALSE(before.hasTableHead());

    // The tag on the text box makes a graphic unit, which "l_d" on a picture did not.
    page->shapes().addTextBox(0, 0, 9, 9)->tags().add(TagKey::unitType, "l_f");
    page->shapes().addTable(3, 1, 0, 0, 90, 90);
    // A new operation for each walk, so that its answers come from that walk alone.
    FetchShapesInfoOp withText;
    visitSlideLeafShapes(*page, withText);
    EXPECT_TRUE(withText.hasGraphicUnit());
    // A table of 3 by 1 does not count as one with a head, the one of 3 by 2 below does.
    EXPECT_FALSE(withText.hasTableHead());
    page->shapes().addTable(3, 2, 0, 0, 90, 90);
    FetchShapesInfoOp withTable;
    visitSlideLeafShapes(*page, withTable);
    EXPECT_TRUE(withTable.hasTableHead());
}

TEST_F(DocumentPictures, marksAloneAreTakenAway)
{
    Shape* shape = page->shapes().addTextBox(0, 0, 9, 9);
    shape->tags().add(TagKey::unitType, "f");
    // Without originals the operation removes its own marks, and the flag for the other tags has
    // no effect.
    MarkRefShapeOp clear(nullptr, MarkRefShapeOp::ClearBeautifyTags);
    visitSlideLeafShapes(*page, clear);
    EXPECT_EQ(shape->tags().count(), 1); // taking marks away takes nothing else
    shape->tags().clear();
    ShapeOriginals originals;
    // A text box has no picture or media to bring back, so with this flag it gets no mark. Without
    // the flag, below, it is marked with its id.
    MarkRefShapeOp sparing(&originals, MarkRefShapeOp::OnlyWhatHasOriginals);
    visitSlideLeafShapes(*page, sparing);
    EXPECT_EQ(shape->tags().count(), 0);
    MarkRefShapeOp mark(&originals);
    visitSlideLeafShapes(*page, mark);
    EXPECT_EQ(shape->tags().value(TagKey::originalShapeId).toInt(), shape->id());
    shape->tags().add(TagKey::unitType, "f");
    MarkRefShapeOp markPlain(&originals, MarkRefShapeOp::ClearBeautifyTags);
    visitSlideLeafShapes(*page, markPlain);
    EXPECT_FALSE(shape->tags().contains(TagKey::unitType));
    // The same call as for marking, with null for the originals: this is how marks are removed.
    MarkRefShapeOp unmark(nullptr);
    visitSlideLeafShapes(*page, unmark);
    EXPECT_EQ(shape->tags().count(), 0);
}

TEST_F(DocumentPictures, templatesBringTheirDesignAndNoSlide)
{
    const std::unique_ptr<_Presentation> source = _Presentation::create();
    source->slides().item(1)->design()->setName("Brought along");
    source->pageSetup().setSize(720, 540);
    QByteArray file;
    ASSERT_EQ(source->saveToBytes(file), S_OK);

    slide_theme::TemplataData data;
    EXPECT_TRUE(data.isEmpty());
    data.setFileData(file);
    const slide_theme::TemplataData copy = data;
    // Empty data is ignored: the presentation and the file size stay. Copies share one opened
    // presentation, which is why the two pointers are equal.
    data.setFileData({});
    EXPECT_EQ(data.presentation(), copy.presentation());
    EXPECT_EQ(data.fileSize(), file.size());

    Design* design = copy.importDesign(*document);
    ASSERT_TRUE(design);
    EXPECT_EQ(design->name(), "Brought along");
    // The design is added after the one the document already has. The slide that the template
    // needs to carry it does not come along.
    EXPECT_EQ(design->index(), 2);
    EXPECT_EQ(document->slides().count(), 1);
    // A presentation can't import its own design.
    EXPECT_EQ(copy.importDesign(*copy.presentation()), nullptr);
    EXPECT_NE(QMetaType::type("slide_theme::TemplataData"), int(QMetaType::UnknownType)); // waits in queued signals

    // Another source takes the place of the old one.
    data.setFileData("no presentation");
    EXPECT_EQ(data.presentation(), nullptr);
    // There is data, although no presentation can be read from it. isEmpty() therefore does not
    // tell whether an import will succeed.
    EXPECT_FALSE(data.isEmpty());
    EXPECT_EQ(data.importDesign(*document), nullptr);
    // The copy keeps the presentation it shared before. Setting a new source changes just the
    // object it is called on.
    EXPECT_TRUE(copy.presentation());
}

TEST_F(DocumentPictures, slidesOfFilesComeInTheTargetsSize)
{
    QTemporaryDir folder;
    const QString path = folder.filePath("source.pptx");
    const std::unique_ptr<_Presentation> source = _Presentation::create();
    source->pageSetup().setSize(720, 540);
    ASSERT_EQ(source->saveAs(path), S_OK);

    // Starts with a value that is no key of the map, so the check below shows that the call wrote
    // the match.
    QString key = "none";
    const QMap<QString, QStringList> schemes = {{"other", {"#000000"}}, {"same", accentColorNames(source.get())}};
    EXPECT_EQ(insertSlideFromFileMatchingScheme(document.get(), atTheEnd, path, {}, 1, &key, schemes), S_OK);
    EXPECT_EQ(key, "same");
    EXPECT_EQ(document->slides().count(), 2);
    EXPECT_EQ(document->slides().item(1), page);
    // The file has one slide. This failure and that of the missing file leave the count of slides
    // at 2, so nothing half inserted remains.
    EXPECT_EQ(insertSlideFromFileMatchingScheme(document.get(), 1, path, {}, 2), E_FAIL);
    EXPECT_EQ(insertSlideFromFileMatchingScheme(document.get(), 1, folder.filePath("missing"), {}, 1), E_FAIL);
    EXPECT_EQ(document->slides().count(), 2);

    const std::unique_ptr<_Presentation> scratch = createPresentationLikeFile(path);
    EXPECT_EQ(getSlideSize(scratch.get()), QSizeF(720, 540));
    // The file gives its page size and none of its slides. A slide is there when the last argument
    // asks for one, as on the next line.
    EXPECT_EQ(scratch->slides().count(), 0);
    EXPECT_EQ(createPresentationLikeFile({}, {}, true)->slides().count(), 1);

    EXPECT_EQ(presentationFilePath(source.get()), path);
    EXPECT_EQ(presentationFilePath(document.get()), "");
}

TEST_F(DocumentPictures, copiesComeWithMissingLayoutsOnce)
{
    const std::unique_ptr<_Presentation> source = _Presentation::create();
    _Slide* from = source->slides().item(1);
    // Both presentations are made in the same way, so the new name is what makes this layout
    // missing in the target.
    from->layout()->setName("Only here");
    _Slide* again = source->slides().range(1).item(1)->duplicate();
    const int layouts = page->master()->layoutCount();
    // Two slides with one layout between them add it once.
    EXPECT_EQ(copyMissingLayouts(page, SlideRange({from, again})), S_OK);
    EXPECT_EQ(page->master()->layoutCount(), layouts + 1);
    EXPECT_TRUE(page->master()->layoutByName("Only here"));

    Shape* a = from->shapes().addShape("rect", 0, 0, 9, 9);
    Shape* b = from->shapes().addShape("rect", 20, 0, 9, 9);
    Shape* both = ShapeRange({a, b}).group();
    drawing::AbstractShape* copy = copyShapeToSlide(page, &both->drawing());
    ASSERT_TRUE(copy);
    EXPECT_TRUE(copy->isGroup());
    EXPECT_EQ(page->shapes().count(), 1);
    EXPECT_EQ(copyShapeToSlide(page, nullptr), nullptr);

    ShapeRange copies;
    // A caller that takes the copies leaves the selection alone. Without that argument, as in the
    // next paste, the copy is selected: item 4, after one shape from copyShapeToSlide and two from
    // this call.
    EXPECT_EQ(pasteToSlideAndSelect(page, ShapeRange({both, from->shapes().item(1)}), &copies), S_OK);
    EXPECT_EQ(copies.count(), 2);
    EXPECT_EQ(document->selection().shapes().count(), 0);
    EXPECT_EQ(pasteToSlideAndSelect(page, ShapeRange({both})), S_OK);
    EXPECT_EQ(document->selection().shapes().item(1), page->shapes().item(4));
}

TEST_F(DocumentPictures, editsAreTakenBackWholly)
{
    Shape* shape = add(picture(900, 600), {0, 0, 90, 60});
    // Gives resetMediaPicture something to take back. The other shapes are set up likewise: the
    // picture is dense enough to be reduced, and the fill has other proportions than its shape.
    shape->flip(Shape::Vertical);
    drawing::AbstractShape* drawn = &shape->drawing();
    Shape* filled = page->shapes().addShape("rect", 0, 0, 100, 100);
    filled->fillFormat().setPicture(picture(100, 200));
    const CropState source{0, 0, 200, 100, 200, 100, 0, 0};
    const CropState target{0, 0, 0, 0, 100, 100, 10, 20};
    // Some edits return what they made and others an HRESULT. This brings them to one signature
    // for the table.
    const auto code = [](const void* made) { return made ? S_OK : E_FAIL; };

    const std::unique_ptr<_Presentation> other = _Presentation::create();
    _Slide* from = other->slides().item(1);
    from->layout()->setName("Only here");
    Shape* foreign = from->shapes().addTextBox(0, 0, 50, 20);
    QTemporaryDir folder;
    const QString path = folder.filePath("other.pptx");
    ASSERT_EQ(other->saveAs(path), S_OK);
    slide_theme::TemplataData data;
    data.setFilePath(path);

    const std::pair<const char*, std::function<HRESULT()>> edits[] = {
        {"compressShapePicture",
         [&] {
             // A cache of its own for each run. A shared one would hand a second run the copy made
             // by the first.
             CompressedPictures cache;
             return compressShapePicture(drawn, {}, cache);
         }},
        {"cropPictureToRect",
         [&] {
             return cropPictureToRect(drawn, {0, 0, 2000, 2000}, PictureFit::Fill);
         }},
        {"resetMediaPicture", [&] { return resetMediaPicture(shape, true); }},
        {"fitPictureFillToShape",
         [&] {
             return fitPictureFillToShape(filled, {100, 200});
         }},
        {"applyFixedRegionPictureCrop", [&] { return applyFixedRegionPictureCrop(source, target, shape); }},
        {"adjustPictureClip", [&] { return adjustPictureClip(source, shape, target); }},
        {"insertPlacingPicturePlaceholder", [&] { return code(insertPlacingPicturePlaceholder(page)); }},
        {"insertCollagePlaceholder", [&] { return code(insertCollagePlaceholder(page)); }},
        {"copyShapeToSlide", [&] { return code(copyShapeToSlide(page, &foreign->drawing())); }},
        {"pasteToSlideAndSelect", [&] { return pasteToSlideAndSelect(page, ShapeRange({foreign})); }},
        {"copyMissingLayouts", [&] { return copyMissingLayouts(page, SlideRange({from})); }},
        {"importDesign", [&] { return code(data.importDesign(*document)); }},
        {"insertSlideFromFileMatchingScheme",
         [&] { return insertSlideFromFileMatchingScheme(document.get(), 1, path, {}, 1); }},
    };
    for (const auto& [name, edit] : edits)
        expectWholeEdit(*document, name, edit);
}

// Runs on the presentation and window of HostFixture, for what needs the application around a
// document. The fixture's presentation has three slides.
class DocumentFiles : public HostFixture
{
};

TEST_F(DocumentFiles, slideThumbnailsGoWithTheApplication)
{
    const QStringList paths = exportSlideThumbnails(&presentation(), {161, 91});
    ASSERT_EQ(paths.size(), 3);
    EXPECT_EQ(QImage(paths[0]).size(), QSize(160, 90));
    // A name for each slide, so that no thumbnail overwrites another.
    EXPECT_EQ(paths.toSet().size(), 3);
    const PictureAtomPtr atom = picture(400, 200);
    const QString kept = exportBlipImage(atom, {100, 100}, true);
    EXPECT_EQ(QImage(kept).size(), QSize(100, 100));
    EXPECT_EQ(exportBlipImage(nullptr), "");

    // The signal is sent without ending the application. The files are looked for right
    // afterwards, so they must be gone by the time it returns.
    emit kxApp->quitting();
    for (const QString& path : paths)
        EXPECT_FALSE(QFile::exists(path));
    // Exported pictures are not bound to the application's run as thumbnails are.
    EXPECT_TRUE(QFile::exists(kept));
}

TEST_F(DocumentFiles, temporaryFilesAreRemovedInTheBackground)
{
    QTemporaryDir folder;
    writeFile(folder.filePath("a"), "a");
    writeFile(folder.filePath("b"), "b");
    KRemoveTempFileMgr remover;
    remover.removeFiles({});
    // An empty name in the middle must not keep the rest from being removed. Files go in the order
    // of the list, so once "b" is gone "a" can be checked without waiting.
    remover.removeFiles({folder.filePath("a"), QString(), folder.filePath("b")});
    EXPECT_TRUE(waitUntil([&] { return !QFile::exists(folder.filePath("b")); }));
    EXPECT_FALSE(QFile::exists(folder.filePath("a")));
    EXPECT_EQ(ZenPandoManager::instance()->getRemoveTempFileMgr(), ZenPandoManager::instance()->getRemoveTempFileMgr());

    // Nobody waits for a long list.
    QStringList many;
    for (int i = 0; i < 100; ++i) {
        many.append(folder.filePath(QString::number(i)));
        writeFile(many.last(), "a");
    }
    {
        // Leaving the block destroys the manager while most of its list is still to do. It drops
        // what is left, so the last of the 100 files is still there.
        KRemoveTempFileMgr ending;
        ending.removeFiles(many);
    }
    EXPECT_TRUE(QFile::exists(many.last()));

    // Eight digits for the folder and 32 hexadecimal digits for the name. A second call must give
    // another key, or one upload would replace the other.
    const QString key = makeTempPptxObjectKey();
    EXPECT_TRUE(QRegularExpression("^/lumeo-service/temp/\\d{8}/pptx/[0-9a-f]{32}\\.pptx$").match(key).hasMatch());
    EXPECT_NE(key, makeTempPptxObjectKey());
}

TEST_F(DocumentFiles, placeholdersAreSmallPicturesOnTheSlide)
{
    _Slide* slide = presentation().slides().item(1);
    Shape* grey = insertPlacingPicturePlaceholder(slide);
    ASSERT_TRUE(grey);
    EXPECT_EQ(grey->type(), ShapeType::Picture);
    Shape* collage = insertCollagePlaceholder(slide);
    ASSERT_TRUE(collage);
    // The natural size comes from the picture, whatever size it has on the slide.
    EXPECT_EQ(collage->picture().naturalSize(), QSizeF(480, 270));
}

TEST_F(DocumentFiles, recommendationsSampleShortTexts)
{
    _Slide* first = presentation().slides().item(1);
    // Takes the fixture's own texts off the first slide, so that the three written below lead the
    // sample.
    first->shapes().range().remove();
    const auto write = [&](const QString& text) { setShapeText(first->shapes().addTextBox(0, 0, 100, 20), text); };
    write("A few. words\rhere");
    write("...");
    write(QString(50, 'x'));
    RecommendationSample sample;
    ASSERT_EQ(collectRecommendationTexts(&sample), S_OK);
    EXPECT_EQ(sample.name, presentation().name());
    // Spaces, full stops and the paragraph break are dropped. A text with nothing else in it stays
    // as an empty entry, and 50 letters are cut to 40. Later slides may add texts, so three are
    // compared.
    EXPECT_EQ(sample.texts.mid(0, 3), (QStringList{"Afewwordshere", "", QString(40, 'x')}));
    for (int i = 0; i < 12; ++i)
        write("text");
    collectRecommendationTexts(&sample);
    // The first slide alone now has 15 texts, and the sample stops at 10.
    EXPECT_EQ(sample.texts.size(), 10);

    QTemporaryDir folder;
    const QString path = folder.filePath("other.pptx");
    ASSERT_EQ(presentation().saveCopyAs(path, {}), S_OK);
    EXPECT_EQ(openPresentationFile(folder.filePath("missing.pptx")), nullptr);
    _Presentation* opened = openPresentationFile(path);
    ASSERT_TRUE(opened);
    // The window takes the opened presentation as its active one. The test holds a plain pointer
    // and does not own it.
    EXPECT_EQ(window().activePresentation(), opened);
    EXPECT_FALSE(thumbnailSizeForScreenType(0).isValid());
    EXPECT_GE(thumbnailSizeForScreenType(PhoneScreen).height(), 213);
}
