/*
 * Lays a slightly lighter window over a dark shape of the slide's size on the layout, and checks
 * at four places that the window counts as seen.
 */
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

TEST(SlideGrounds, showAFaintWindowWhereverItsEdgesLie)
{
    for (const double way : {0., 1., 2., 3.}) {
        Deck made = deck().slide();
        const QRectF window(300 + way, 100 + way, 400, 300);
        // The large shape goes in first, so the window lies over it. Their greys are five steps
        // apart in each channel, 0x23 against 0x28.
        for (const auto& [place, grey] : {std::pair(QRectF({}, made.on(1).size()), 0xFF232323), {window, 0xFF282828}}) {
            Shape& shape = *made.on(1).layout()->shapes().addShape("rect", 0, 0, 10, 10);
            shape.setFrame(place);
            shape.setFill(drawing::Fill::solid(drawing::Color::fromRgb(grey)));
            shape.lineFormat().setVisible(false);
        }
        EXPECT_TRUE(isSeenOn(SlideGrounds(made.on(1), SlideGrounds::PageAlone), window)) << way;
    }
}
