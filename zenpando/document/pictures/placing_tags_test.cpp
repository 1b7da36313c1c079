/*
 * Checks the crop arithmetic on bare numbers first, then whole placements on a real shape, and
 * last the reading of tag texts. The placement tests run in sequence on one shape, since a later
 * placement depends on the tags and the frame that the earlier one left. Frames are points and
 * recorded sizes twips, twenty to a point.
 */
#include "zenpando/document/pictures/placing_tags.h"

#include "host/document/pictureformat.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

using drawing::RelativeRectangle;

namespace
{

// Compares with a tolerance because fitCropToFrame passes its numbers through floats.
void expectCrop(const RelativeRectangle& crop, const RelativeRectangle& expected)
{
    EXPECT_NEAR(crop.left, expected.left, 1e-5);
    EXPECT_NEAR(crop.top, expected.top, 1e-5);
    EXPECT_NEAR(crop.right, expected.right, 1e-5);
    EXPECT_NEAR(crop.bottom, expected.bottom, 1e-5);
}

// The frame has as many points as the image has pixels, so the uncropped picture starts
// undistorted.
Deck photo(int width = 400, int height = 300)
{
    testApplication();
    return deck().slide().picture(plainImage(Qt::red, width, height)).at(100, 100, float(width), float(height));
}

} // namespace

TEST(PlacingTags, cropsCoverTheFrame)
{
    // In the first case a picture of 4 by 3 must cover a square: 3 of its 4 units stay visible,
    // and the remaining quarter is split into 0.125 for each side.
    const struct {
        QSizeF picture;
        QSizeF frame;
        RelativeRectangle crop;
        RelativeRectangle fitted;
    } cases[] = {
        {{4, 3}, {10, 10}, {}, {0.125, 0, 0.125, 0}},
        {{4, 3}, {400, 300}, {}, {}},
        {{100, 100}, {50, 100}, {0, 0, 0, 0.5}, {0.25, 0, 0.25, 0}},     // goes on as far down as it must
        {{100, 400}, {100, 200}, {0, 0, 0, 0.75}, {0, 0, 0, 0.5}},       // from the top on
        {{100, 100}, {100, 50}, {0.25, 0, 0.25, 0}, {0, 0.25, 0, 0.25}}, // shows more where it has to
    };
    for (const auto& one : cases) {
        RelativeRectangle crop = one.crop;
        fitCropToFrame(one.picture, one.frame, crop);
        SCOPED_TRACE(one.frame.width());
        expectCrop(crop, one.fitted);
    }
    // Left and right together cut away everything, so there is no visible part to start from and
    // the crop must come back untouched.
    RelativeRectangle unchanged{0.5, 0, 0.5, 0};
    fitCropToFrame({10, 10}, {10, 5}, unchanged);
    EXPECT_EQ(unchanged, (RelativeRectangle{0.5, 0, 0.5, 0}));
}

TEST(PlacingTags, theUsersSizeAndCropOutliveTheCollage)
{
    Deck made = photo();
    Shape& shape = made.lastShape();
    shape.picture().setSourceRectangle({0.1, 0, 0.1, 0});
    ASSERT_EQ(placePictureInFrameCropped(true, shape, {0, 0, 100, 200}), S_OK);
    EXPECT_EQ(shape.frame(), QRectF(0, 0, 100, 200));
    // The new frame has the proportions of the first one, so the user's crop must return exactly.
    // It could not if the narrow crop of the frame before were the starting point.
    ASSERT_EQ(placePictureInFrameCropped(true, shape, {50, 50, 400, 300}), S_OK);
    expectCrop(shape.picture().sourceRectangle(), {0.1, 0, 0.1, 0});

    // A picture that he has sized since then has another size of his own.
    shape.setFrame({0, 0, 200, 200});
    // 200 points are 4000 twips. This size differs from the collage's 8000 by 6000 and therefore
    // counts as the user's.
    EXPECT_EQ(placingUserViewportIntSize(&shape, true), QSize(4000, 4000));
    KPlacingViewportTags tags(shape);
    tags.read();
    EXPECT_EQ(tags.userViewport.toSize(), QSize(4000, 4000));
    tags.clear();
    EXPECT_FALSE(placingUserViewportSize(nullptr, true).isValid());
}

TEST(PlacingTags, aPictureThatWasSizedInItsCollageKeepsItsProportions)
{
    Deck made = photo();
    Shape& shape = made.lastShape();
    ASSERT_EQ(placePictureInFrameCropped(true, shape, {0, 0, 100, 100}), S_OK);
    shape.setFrame({0, 0, 200, 200});
    ASSERT_EQ(placePictureInFrameCropped(true, shape, {0, 0, 400, 200}), S_OK);
    // The square of 200 shows 0.75 of the width, so the whole is 266.7 by 200. Covering 400 by 200
    // enlarges it to 400 by 300, and the surplus of 100 is a sixth at the top and at the bottom.
    expectCrop(shape.picture().sourceRectangle(), {0, 1.0 / 6, 0, 1.0 / 6});
}

TEST(PlacingTags, freshAndWholePicturesLeaveNoRecord)
{
    Deck made = photo();
    Shape& shape = made.lastShape();
    ASSERT_EQ(placePictureInFrameCropped(false, shape, {0, 0, 100, 100}), S_OK);
    expectCrop(shape.picture().sourceRectangle(), {0.125, 0, 0.125, 0});
    ASSERT_EQ(placePictureInFrameWhole(shape, {0, 0, 100, 100}), S_OK);
    EXPECT_EQ(shape.frame(), QRectF(0, 12.5, 100, 75));
    expectCrop(shape.picture().sourceRectangle(), {});
    // Neither way of placing may write tags, or a later layout would take its values for the
    // user's.
    EXPECT_EQ(shape.tags().count(), 0);
}

TEST(PlacingTags, aTurnedPictureFillsTheFrameAsItIsSeen)
{
    Deck made = photo();
    Shape& shape = made.lastShape();
    shape.setRotation(90);
    ASSERT_EQ(placePictureInFrameCropped(false, shape, {100, 100, 300, 400}), S_OK);
    // Seen as 300 by 400, the shape is 400 by 300 in its own frame, which are the photo's
    // proportions, so nothing is cut.
    expectCrop(shape.picture().sourceRectangle(), {});
    EXPECT_EQ(placedRect(shape), QRectF(100, 100, 300, 400));
    EXPECT_EQ(shape.frame(), QRectF(50, 150, 400, 300));
}

TEST(PlacingTags, otherTextsReadAsNone)
{
    QSizeF size;
    // The text for the width is passed over while the height beside it is still read.
    parseViewportJson(R"({"width":"a","height":3})", size);
    EXPECT_EQ(size.height(), 3);
    parseViewportJson("[1]", size);
    EXPECT_EQ(size.height(), 3);
    RelativeRectangle crop{1, 2, 3, 4};
    parseRelativeRectJson(R"({"top":0.5})", crop);
    EXPECT_EQ(crop, (RelativeRectangle{1, 0.5, 3, 4}));
    EXPECT_EQ(placingGroupIdOf(placingKeyOf("9.1")), "9.1");
    EXPECT_EQ(placingGroupIdOf("diagram_9"), "");
}
