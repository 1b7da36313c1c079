/*
 * Checks how fitObject sizes a chart in a flat place and when it refuses a picture that fills its
 * place. Each test puts a single shape on a 960 by 540 page, which the reading holds as object 0.
 */
#include "service/matching/fitting/objectfit.h"

#include <gtest/gtest.h>

namespace
{

struct Page {
    Page(SlideShape::Kind kind, const QRectF& box)
    {
        content.size = {960, 540};
        SlideShape shape;
        shape.kind = kind;
        shape.box = box;
        content.shapes += shape;
        reading.objects = {objectOf(content, {0})};
    }

    std::optional<PlannedObject> fit(const Place& place, const Stage& stage)
    {
        return fitObject(content, reading, 0, place, stage, measure);
    }

    SlideContent content;
    Reading reading;
    Measure measure;
};

} // namespace

TEST(Charts, keepTheirFormInAFlatPlace)
{
    const QRectF chart(500, 120, 360, 300);
    Place place;
    place.box = {50, 100, 860, 280};
    const auto fitted = Page(SlideShape::Kind::Chart, chart).fit(place, {});
    ASSERT_TRUE(fitted);
    // The chart's form is 1.2, so at 280 points of height a width from 280 to 392 passes.
    EXPECT_NEAR(fitted->box.width() / fitted->box.height(), chart.width() / chart.height(), 0.2);
    EXPECT_DOUBLE_EQ(fitted->box.height(), place.box.height());
}

TEST(Photos, areCutByMuchOnlyWhereTheDesignBringsItsOwnGround)
{
    Page page(SlideShape::Kind::Picture, {700, 120, 200, 300});
    Place place;
    place.fit = "fill";
    // Filling this scales the picture to 300 by 450, of which two thirds stay; a width of 220
    // keeps 300 of 330.
    place.box = {600, 100, 300, 300};
    Stage stage;
    stage.croppable = {0};
    EXPECT_TRUE(page.fit(place, stage));
    stage.room = {50, 100, 860, 380};
    EXPECT_FALSE(page.fit(place, stage));
    place.box.setWidth(220);
    EXPECT_TRUE(page.fit(place, stage));
}
