/*
 * Turns decks with a photo dark or light and checks whether the page stays light and later follows
 * its master again. The first test builds SoftPhotos before the change and asks it afterwards,
 * inside the same step. The second goes through changeLook, which has to lend the light page and
 * give it back.
 */
#include "zenpando/beautify/apply/memory/grounds/soft_photos.h"

#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/document/shapes/page_art.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

static Deck deckWithPhoto(Qt::GlobalColor photo, bool hasFade)
{
    Deck made = deck().slide(LayoutBlank).picture(plainImage(photo)).at(300, 0, 660, 540);
    if (!hasFade)
        return made;
    drawing::Color clear(drawing::Color::Background1);
    clear.setTransparency(1);
    drawing::Fill fill(drawing::FillType::Gradient);
    fill.setStops({{drawing::Color(drawing::Color::Background1), 0}, {clear, 1}});
    // The cover runs from 0 to 700 and the photo from 300 to 960, so the fade lies over 400 of the
    // photo's width.
    made.shape().at(0, 0, 700, 540).lastShape().setFill(fill);
    return made;
}

TEST(SoftPhotos, onWhiteKeepTheirPageLight)
{
    const TestRuntime runtime;
    testApplication();
    const struct {
        Qt::GlobalColor photo;
        bool hasFade, staysLight;
    } cases[] = {{Qt::white, true, true}, {Qt::darkGreen, true, false}, {Qt::white, false, false}};
    // Only the white photo with a fade keeps its page light. A dark green one, or a white one
    // without a fade, lets it turn dark with the master.
    for (const auto& one : cases) {
        const Deck made = deckWithPhoto(one.photo, one.hasFade);
        const SoftPhotos photos(made.on(1));
        ASSERT_EQ(made.tool().change([&] {
            made.on(1).master()->setColorMapping(drawing::SchemeColorMapping::dark());
            return photos.keepPageLight(made.on(1));
        }),
                  one.staysLight ? S_OK : S_FALSE);
        EXPECT_EQ(BEAUTIFYDOCUMENT::isPageDark(made.on(1)), !one.staysLight);
    }
}

TEST(SoftPhotos, giveTheirPageBackToItsDesignForTheNextOne)
{
    const TestRuntime runtime;
    testApplication();
    const Deck made = deckWithPhoto(Qt::white, true);
    _Slide& slide = made.on(1);
    // Dark comes first, so that something is lent; the light change must then clear both the
    // mapping and the ground.
    for (const bool isDark : {true, false}) {
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors, [&] {
                return slide.master()->setColorMapping(isDark ? drawing::SchemeColorMapping::dark()
                                                              : drawing::SchemeColorMapping::light());
            });
        }),
                  S_OK);
        EXPECT_EQ(slide.hasOwnColorMapping(), isDark);
        EXPECT_EQ(slide.followMasterBackground(), isDark ? TriFalse : TriTrue);
    }
}
