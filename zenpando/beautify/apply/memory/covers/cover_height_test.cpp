/*
 * Puts words above or beside a shape on the layout, records them with CoverHeight, removes the
 * shape and checks whether keep() moves both texts together to the middle.
 */
#include "zenpando/beautify/apply/memory/covers/cover_height.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

TEST(CoverHeight, isTheMiddleWhereTheDrawingBelowHasGone)
{
    enum Change { ArtGoes, ArtStays, ThereWasNone };
    for (const Change change : {ArtGoes, ArtStays, ThereWasNone}) {
        Deck made = deck().slide(LayoutTitle);
        _Slide& slide = made.on(1);
        Shape &title = made.shape(1, 1), &names = made.shape(1, 2);
        title.textFrame().textRange().setText("Harvest");
        title.setFrame({100, 20, 760, 80});
        names.textFrame().textRange().setText("Ann Lee");
        names.setFrame({100, 120, 760, 60});
        // At 80 of 540 the strip is about 15 percent of the page, well over the 5 that count as
        // large.
        Shape* meadow = change == ThereWasNone ? nullptr : slide.layout()->shapes().addShape("rect", 0, 460, 960, 80);

        // Has to come before the shape goes, since the constructor looks for it.
        const CoverHeight before(slide);
        if (change == ArtGoes)
            meadow->remove();
        ASSERT_EQ(made.tool().change([&] { return before.keep(slide), S_OK; }), S_OK);

        EXPECT_EQ(title.top() > 100, change == ArtGoes) << change;
        EXPECT_NEAR(names.top() - title.top(), 100, 0.01);
    }
}

TEST(CoverHeight, isTheMiddleWhereTheDrawingBesideLowWordsHasGone)
{
    for (const bool hasPhotoAbove : {false, true}) {
        Deck made = deck().slide(LayoutTitle);
        _Slide& slide = made.on(1);
        Shape &title = made.shape(1, 1), &names = made.shape(1, 2);
        title.textFrame().textRange().setText("Harvest");
        title.setFrame({200, 320, 400, 80});
        names.textFrame().textRange().setText("Ann Lee");
        names.setFrame({200, 420, 400, 60});
        // At 200 the photo stands above the words and shares their width, so isLowCover rejects
        // the cover; at 640 it is beside them.
        made.picture(plainImage(Qt::darkGreen)).at(hasPhotoAbove ? 200 : 640, 60, 280, 220);
        Shape* stalk = slide.layout()->shapes().addShape("rect", 0, 100, 120, 400);

        const CoverHeight before(slide);
        stalk->remove();
        ASSERT_EQ(made.tool().change([&] { return before.keep(slide), S_OK; }), S_OK);

        // The title starts at 320, and the way to the middle is far longer than 20.
        EXPECT_EQ(title.top() < 300, !hasPhotoAbove);
        EXPECT_NEAR(names.top() - title.top(), 100, 0.01);
    }
}
