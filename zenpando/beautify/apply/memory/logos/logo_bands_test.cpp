/*
 * Builds small decks with a logo on a band and checks what becomes of the two. One test reads the
 * colour of the band afterwards; the others compare the height of the logo with that of the title.
 * For these, a copy of the slide stands for one of the two looks, so that the former and the new
 * state exist side by side.
 */
#include "zenpando/beautify/apply/memory/logos/logo_bands.h"

#include "zenpando/beautify/apply/memory/logos/title_beside_logo.h"
#include "zenpando/beautify/apply/memory/other_layout_test.h"
#include "zenpando/document/base/tag_keys.h"

#include "host/drawing/contrast.h"
#include "host/drawing/pictureatom.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(LogoBands, areDarkEnoughForWhiteLogos)
{
    const TestRuntime runtime;
    testApplication();
    // Black ink is the counter-check: its band has to stay too pale for white, which also shows
    // that the colour was too pale to begin with.
    for (const auto ink : {Qt::white, Qt::black}) {
        QImage name(60, 20, QImage::Format_ARGB32);
        name.fill(Qt::transparent);
        // A single line of ink on a transparent ground, since an opaque picture would not count as
        // white ink.
        for (int x = 5; x < 55; ++x)
            name.setPixelColor(x, 10, ink);
        drawing::Color pale = accent(1);
        pale.setBrightness(0.6);
        // The logo reaches from 102 to 122 and so lies wholly within the band, from 100 to 124.
        Deck made = deck().slide().shape("Band").at(0, 100, 960, 24).fill(pale).picture(name).at(800, 102, 60, 20);

        ASSERT_EQ(made.tool().change([&] { return darkenBandsOfLogos(made.on(1)); }), S_OK);

        const QRgb band = made.shape(1, 1).fill().color().toRgb(made.on(1).themeAgent().interpreter());
        EXPECT_EQ(drawing::contrast(band, 0xFFFFFFFF) >= drawing::readableContrast, ink == Qt::white);
    }
}

TEST(LogoBands, leaveTheirLogosInLineWithTheTitleWhereThatHasRoom)
{
    const TestRuntime runtime;
    testApplication();
    const struct {
        const char* what;
        double titleTop;
        double top;
        bool isTaken;
        bool isLevel;
        bool isInGap = false;
    } cases[] = {{"below the title", 30, 110, false, true},
                 {"between two pieces", 30, 110, false, true, true},
                 {"no room", 30, 110, true, false},
                 {"a footer", 30, 510, false, false},
                 {"a cover", 250, 110, false, false}};
    // The title ends at 90 in all cases but the cover, where it ends at 310 and is too low for a
    // logo beside it. The footer has its logo too near the lower edge.
    for (const auto& [what, titleTop, top, isTaken, isLevel, isInGap] : cases) {
        Deck made = deck().slide(LayoutTitleOnly).shape("Band").at(0, float(top), 960, 24);
        made.picture(plainImage(Qt::darkRed)).at(800, float(top) + 2, 60, 20);
        if (isInGap) {
            // The pieces end at 790 and begin at 870, which leaves the logo, from 800 to 860, in
            // the gap. They are 8 high and lie within its height.
            made.on(1).shapes().item("Band")->setFrame({0, top + 8, 790, 8});
            made.shape().at(870, float(top) + 8, 90, 8);
        }
        made.shape(1, 1).setFrame({60, titleTop, 500, 60});
        made.shape(1, 1).textFrame().textRange().setText("Harvest");
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        _Slide& now = made.on(2);
        // Removed from the copy only: the former slide must still have its band, or no logo would
        // be looked for.
        now.shapes().item("Band")->remove();
        // Covers the spot beside the title where the logo would go.
        if (isTaken)
            now.shapes().addShape("rect", 780, 40, 100, 40);

        ASSERT_EQ(made.tool().change([&] { return levelLogosWithoutBands(made.on(1), now), S_OK; }), S_OK);

        // A logo that stays has its middle at top + 12: it begins 2 below the top of the band and
        // is 20 high.
        const double expected = isLevel ? wordsOfTitle(now).center().y() : top + 12;
        EXPECT_NEAR(made.shape(2, 2).frame().center().y(), expected, 1) << what;
    }
}

TEST(LogoBands, ofALayoutLeaveTheLogoThatHasComeAlongInLineWithTheTitle)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
    slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
    made.shape(1, 1).setFrame({60, 30, 500, 60});
    made.shape(1, 1).textFrame().textRange().setText("Harvest");
    slide.layout()->shapes().addShape("rect", 0, 110, 960, 24);
    ASSERT_TRUE(slide.layout()->shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(Qt::darkRed)),
                                                    {800, 112, 60, 20}));
    // The copy is made before the look changes, and so keeps the old layout with the band as the
    // former slide.
    ASSERT_EQ(SlideRange({&slide}).copyTo(made.presentation(), 1, nullptr), S_OK);
    ASSERT_EQ(moveTo(other, slide), S_OK);
    // The title and the logo. The band has stayed behind with its layout.
    ASSERT_EQ(slide.shapes().count(), 2);

    ASSERT_EQ(made.tool().change([&] { return levelLogosWithoutBands(made.on(2), slide), S_OK; }), S_OK);

    EXPECT_NEAR(made.shape(1, 2).frame().center().y(), wordsOfTitle(slide).center().y(), 1);
}
