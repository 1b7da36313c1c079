/*
 * The page and the colour mapping of a slide are changed together, then the slide is painted and
 * neighbouring pixels are compared, so what counts is what is seen and not which fills are set.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/slidepainter.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;
using drawing::Fill;
using drawing::SchemeColorMapping;

// The slide must leave its master's background before its own can show the ground. The mapping
// goes into the same change, since Text1 is resolved by it.
static HRESULT changePage(Deck& made, QRgb ground, const SchemeColorMapping& mapping)
{
    return made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
            made.on(1).setFollowMasterBackground(false);
            made.on(1).background().item(1)->setFill(Fill::solid(Color::fromRgb(ground)));
            return made.on(1).setColorMapping(mapping);
        });
    });
}

TEST(ClearParts, whatLiesOnThePageAndOnAPalePanelIsSeenOnBoth)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb sand = 0xFFEAE6CF, blue = 0xFF5E93AE, navy = 0xFF0F1830, wine = 0xFF3A0F1E;
    Deck made = deck().slide();
    made.shape().at(300, 100, 400, 300).fill(Color::fromRgb(sand));
    made.shape().at(320, 120, 300, 40).fill(Color::fromRgb(blue));
    made.shape().at(600, 300, 10, 10).fill(Color(Color::Text1));
    Shape& pointer = made.shape().at(100, 200, 400, 100).lastShape();
    pointer.drawing().setGeometry(drawing::Geometry2D("line"));
    pointer.setFill(Fill());
    drawing::Outline line;
    line.setFill(Fill::solid(Color(Color::Text1)));
    line.setWidth(6 * 12700);
    pointer.setLine(line);

    // Nothing is undone between the grounds, so wine starts from what navy has left.
    for (const QRgb ground : {navy, wine}) { // one after the other
        ASSERT_EQ(changePage(made, ground, SchemeColorMapping::dark()), S_OK);
        const QImage seen = drawing::paintSlide(made.on(1), made.on(1).size().toSize());
        // The line falls by 1 in 4 from (100, 200): its first two places are on the page, the next
        // two on the panel, which begins at 300. The last is inside the small square. 15 pixels
        // further down is past the line's 6 points of width.
        for (const QPoint place :
             {QPoint(140, 210), QPoint(280, 245), QPoint(320, 255), QPoint(460, 290), QPoint(605, 305)})
            EXPECT_GE(drawing::contrast(seen.pixel(place), seen.pixel(place + QPoint(0, 15))), 3) << place.x();
    }

    // Back on white, the line must have its plain Text1 fill again, with nothing left of the
    // colours in between.
    ASSERT_EQ(changePage(made, 0xFFFFFFFF, SchemeColorMapping::light()), S_OK);
    EXPECT_EQ(pointer.line().fill(), line.fill());
}
