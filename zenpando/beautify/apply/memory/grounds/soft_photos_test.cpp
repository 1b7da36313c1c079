#include "zenpando/beautify/apply/memory/grounds/soft_photos.h"

#include "zenpando/document/shapes/page_art.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(SoftPhotos, onWhiteKeepTheirPageLight)
{
    const TestRuntime runtime;
    testApplication();
    const struct {
        Qt::GlobalColor photo;
        bool hasFade, staysLight;
    } cases[] = {{Qt::white, true, true}, {Qt::darkGreen, true, false}, {Qt::white, false, false}};
    for (const auto& one : cases) {
        Deck made = deck().slide(LayoutBlank).picture(plainImage(one.photo)).at(300, 0, 660, 540);
        if (one.hasFade) {
            drawing::Color clear(drawing::Color::Background1);
            clear.setTransparency(1);
            drawing::Fill fill(drawing::FillType::Gradient);
            fill.setStops({{drawing::Color(drawing::Color::Background1), 0}, {clear, 1}});
            made.shape().at(0, 0, 700, 540).lastShape().setFill(fill);
        }
        const SoftPhotos photos(made.on(1));
        ASSERT_EQ(made.tool().change([&] {
            made.on(1).master()->setColorMapping(drawing::SchemeColorMapping::dark());
            return photos.keepPageLight(made.on(1));
        }),
                  one.staysLight ? S_OK : S_FALSE);
        EXPECT_EQ(BEAUTIFYDOCUMENT::isPageDark(made.on(1)), !one.staysLight);
    }
}
