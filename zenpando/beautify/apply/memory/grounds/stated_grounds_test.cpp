#include "zenpando/beautify/apply/memory/grounds/stated_grounds.h"

#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(StatedGrounds, goWhereTheSlideLooksTheSameWithoutThem)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isSame : {true, false}) {
        Deck made = deck().slide(LayoutTitleOnly);
        _Slide& slide = made.on(1);
        made.shape(1, 1).textFrame().textRange().setText("Harvest");
        slide.setFollowMasterBackground(false);
        slide.setColorMapping(drawing::SchemeColorMapping(slide.colorMapping()));
        if (!isSame)
            slide.background().item(1)->setFill(drawing::Fill::solid(accent(1)));

        EXPECT_EQ(made.tool().change([&] { return dropStatedGround(slide); }), isSame ? S_OK : S_FALSE);

        EXPECT_EQ(slide.followMasterBackground(), isSame ? TriTrue : TriFalse);
        EXPECT_EQ(slide.hasOwnColorMapping(), !isSame);
    }
}
