/*
 * Checks when a ground that a slide states for itself is given up. Both tests build a small deck,
 * give slides a background of their own and then see whether they follow their master again. One
 * calls dropStatedGround inside a change step, the other hands the whole deck to
 * dropLightGroundsInTheDark, and both have rounds in which the ground must stay.
 */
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
        // States the mapping that the slide has anyway, so that dropping it changes nothing to be
        // seen. Only the accent fill of the second round makes the slide differ from its master,
        // and then the mapping has to stay as well.
        slide.setColorMapping(drawing::SchemeColorMapping(slide.colorMapping()));
        if (!isSame)
            slide.background().item(1)->setFill(drawing::Fill::solid(accent(1)));

        EXPECT_EQ(made.tool().change([&] { return dropStatedGround(slide); }), isSame ? S_OK : S_FALSE);

        EXPECT_EQ(slide.followMasterBackground(), isSame ? TriTrue : TriFalse);
        EXPECT_EQ(slide.hasOwnColorMapping(), !isSame);
    }
}

TEST(StatedGrounds, lightPicturesOfADeckGoInADarkDesign)
{
    const TestRuntime runtime;
    testApplication();
    // Two slides that share the white picture on a dark master lose it. One slide alone keeps it,
    // as do two in a light design, though the call returns S_OK in these rounds too.
    for (const auto& [isDark, count] : {std::tuple(true, 2), {true, 1}, {false, 2}}) {
        Deck made = deck().slide().slide();
        made.on(1).master()->setColorMapping(isDark ? drawing::SchemeColorMapping::dark()
                                                    : drawing::SchemeColorMapping::light());
        QImage paper(160, 90, QImage::Format_RGB32);
        paper.fill(Qt::white);
        const drawing::PictureAtomPtr picture = drawing::PictureAtom::fromImage(paper);
        for (int number = 1; number <= count; ++number) {
            made.on(number).setFollowMasterBackground(false);
            made.on(number).background().item(1)->setFill(drawing::Fill::picture(picture));
        }

        EXPECT_EQ(dropLightGroundsInTheDark(made.presentation().slides().all()), S_OK);

        EXPECT_EQ(made.on(1).followMasterBackground(), isDark && count > 1 ? TriTrue : TriFalse);
    }
}
