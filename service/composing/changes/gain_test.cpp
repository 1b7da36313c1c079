/*
 * Mirrors the boxes of a sample slide and checks that changesSides tells the result from the slide
 * as it was.
 */
#include "service/composing/changes/gain.h"

#include "service/package/geometry.h"
#include "service/reading/samples_test.h"

#include <gtest/gtest.h>

TEST(Gain, seesThatTextAndPictureHaveChangedPlaces)
{
    const SlideFile file = sampleSlide(Photo);
    const SlideContent before = readSlide(file);
    EXPECT_FALSE(changesSides(before, before));
    for (const SlideShape& shape : before.shapes) {
        const QRectF& box = shape.box;
        // The nodes belong to the file, so reading it again finds the mirrored boxes.
        setBox(shape.node, {QPointF(file.size().width() - box.right(), box.top()), box.size()});
    }
    EXPECT_TRUE(changesSides(before, readSlide(file)));
}
