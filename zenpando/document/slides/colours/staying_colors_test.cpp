/*
 * Checks through keepShapesVisible that arrows and pale forms hold on to their colour when the
 * page changes. Each test builds a slide, records its ShapeContrasts, recolours it and compares
 * the outcome with the colour from the start.
 */
#include "zenpando/document/slides/visible_shapes.h"

#include "zenpando/document/slides/colours/shared_colors.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

#include <tuple>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;

constexpr QRgb night = 0xFF101418, white = 0xFFFFFFFF;

TEST(StayingColors, aYellowArrowIntoAPhotoIsAsNearToYellowAsThePageAllows)
{
    constexpr QRgb yellow = 0xFFFFC000, cream = 0xFFFAEACE, violet = 0xFF7C3A70;
    // On the night page the yellow has to come back exactly; on the white one it has to change,
    // but stay near in hue.
    for (const auto& [page, given] : {std::pair(night, cream), {white, violet}}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        Shape& ground = *slide.background().item(1);
        ground.setFill(Fill::solid(Color::fromRgb(night))); // whatever colour the theme has for pages
        made.picture(plainImage(0xFF1F6B3A)).at(240, 80, 490, 370);
        // The picture reaches from 240 to 730 across, so the line begins at 740 on the page and
        // ends at 560 inside the picture. Both grounds therefore count.
        Shape& arrow = *slide.shapes().addLine(740, 125, 560, 130);
        drawing::Outline line = arrow.line();
        line.setTail({drawing::LineEndType::Triangle});
        const auto draw = [&](QRgb color) {
            line.setFill(Fill::solid(Color::fromRgb(color)));
            arrow.setLine(line);
        };
        draw(yellow);
        // Taken while the arrow is yellow; any later, the given colour would be recorded as the
        // one to keep.
        const ShapeContrasts before(slide);
        ground.setFill(Fill::solid(Color::fromRgb(page)));
        draw(given);
        ASSERT_EQ(keepShapesVisible(slide, before), S_OK);
        const QRgb now = arrow.line().fill()->color().toRgb();
        EXPECT_EQ(now == yellow, page == night);
        EXPECT_LE(hueDistance(now, yellow), 10);
        EXPECT_GE(drawing::contrast(now, page), 2);
        // A dark brown could pass the checks of hue and contrast, so lightness has a floor of its
        // own.
        EXPECT_GE(QColor(now).lightnessF(), 0.45);
    }
}

TEST(StayingColors, aToothStaysPaleOnAWhitePageByItsEdgeOrItsHue)
{
    constexpr QRgb cream = 0xFFFFFDF0, grey = 0xFFBFBFBF;
    // The cream can be darkened within its hue. White has none, so without an edge nothing holds
    // it pale.
    for (const auto& [color, hasEdge, isPale] :
         {std::tuple(cream, true, true), {cream, false, true}, {white, true, true}, {white, false, false}}) {
        Deck made = deck().slide();
        Shape& ground = *made.on(1).background().item(1);
        ground.setFill(Fill::solid(Color::fromRgb(night)));
        Shape& tooth = made.shape().at(100, 170, 75, 110).fill(Color::fromRgb(color)).lastShape();
        tooth.drawing().setGeometry(drawing::Geometry2D("flowChartMerge"));
        drawing::Outline edge = tooth.line();
        edge.setFill(hasEdge ? Fill::solid(Color::fromRgb(grey)) : Fill(drawing::FillType::None));
        tooth.setLine(edge);
        const ShapeContrasts before(made.on(1));
        ground.setFill(Fill::solid(Color::fromRgb(white)));
        ASSERT_EQ(keepShapesVisible(made.on(1), before), S_OK);
        const QColor now(tooth.fill().color().toRgb(made.on(1).themeAgent().interpreter()));
        EXPECT_EQ(now.lightnessF() > 0.75, isPale) << hasEdge;
        // The exact colour is expected just where there is an edge: the cream without one stays
        // pale, but a little darker.
        EXPECT_EQ(now.rgb() == color, hasEdge);
    }
}
