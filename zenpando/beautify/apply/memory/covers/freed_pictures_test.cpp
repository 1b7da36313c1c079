/*
 * Builds the same cover twice, with or without a picture placeholder in its layout, and runs
 * alignFreedPictures from the one to the other. The present cover never has the placeholder; only
 * if the former had it may the picture move to the left edge of the title's words.
 */
#include "zenpando/beautify/apply/memory/covers/freed_pictures.h"

#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/design.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;

TEST(FreedPictures, standInLineWithTheWordsWhereTheirPlaceHasGone)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF place(140, 300, 90, 90);
    const auto cover = [&](bool hasPlace) {
        Deck made = deck().slide(LayoutPictureCaption);
        // Only the title stays, so the picture added below becomes shape 2.
        while (made.on(1).shapes().count() > 1)
            made.shape(1, 2).remove();
        Shape& title = made.shape(1, 1);
        title.setFrame({72, 100, 500, 80});
        title.textFrame().textRange().setText("Your turn");
        title.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
        // The placeholder gets 200 by 200 points from 100, 280, which takes in the picture's
        // centre at 185, 345.
        for (Shape* one : made.on(1).layout()->shapes().range())
            if (PlaceholderKind(one->placeholderKind()) == PlaceholderKind::Picture)
                hasPlace ? one->setFrame(place.adjusted(-40, -20, 70, 90)) : one->remove();
        return made.picture(plainImage(Qt::darkGreen)).at(140, 300, 90, 90);
    };
    for (const bool hadPlace : {true, false}) {
        const Deck former = cover(hadPlace), now = cover(false);
        ASSERT_EQ(now.tool().change([&] { return alignFreedPictures(former.on(1), now.on(1)), S_OK; }), S_OK);
        const double left = shapeWordBounds(now.shape(1, 1)).left();
        EXPECT_NEAR(now.shape(1, 2).left(), hadPlace ? left : place.left(), 1);
    }
}
