/*
 * Draws a basket and a river bed, each with a white box as its second part, darkens the deck and
 * expects that box to turn with the page while a wicker part keeps its colour.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/drawn_parts_test.h"

TEST(HidingBoxes, turnWithThePageBehindABasketAndWhereTheyCutARiverBedIntoTheEarth)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb white = 0xFFFFFFFF, wicker = 0xFFC68E4E, wood = 0xFF8A5A2B, base = 0xFF6B4420, water = 0xFF9DC3E6;
    // The trapezoid in front spans the white box's full width and 135 of its 145 points of height,
    // about 93%, so the box counts as hidden.
    const std::vector<DrawnPart> basket{{{325, 75, 230, 260}, wood, "blockArc"},
                                        {{320, 200, 240, 145}, white},
                                        {{305, 205, 270, 135}, wicker, "trapezoid"},
                                        {{299, 196, 282, 17}, wood, "roundRect"},
                                        {{338, 338, 204, 10}, base}};
    // Here the box lies within the earth, but its top edge of 150 points is open to the page,
    // about a third of its frame's 440 points around, so it counts as a gap.
    const std::vector<DrawnPart> river{{{50, 340, 410, 130}, wicker},
                                       {{180, 340, 150, 70}, white, "flowChartManualOperation"},
                                       {{198, 376, 114, 34}, water, "flowChartManualOperation"},
                                       {{82, 250, 70, 90}, wood, "trapezoid"}};
    for (const auto& [parts, staying] : {std::pair(basket, 2), {river, 0}}) {
        Deck deck = ::deck().slide();
        const std::vector<Shape*> drawn = draw(deck, parts);
        // A box with a stroke would be passed over, so the parts get no outline.
        drawing::Outline none;
        none.setFill(Fill(drawing::FillType::None));
        for (Shape* part : drawn)
            part->setLine(none);

        darken(deck, {});

        const auto seen = [&](const Shape* part) {
            return part->fill().color().toRgb(deck.on(1).themeAgent().interpreter()) | 0xFF000000;
        };
        EXPECT_LT(drawing::contrast(seen(drawn[1]), 0xFF0F1830), 1.1);
        EXPECT_EQ(seen(drawn[size_t(staying)]), wicker);
    }
}
