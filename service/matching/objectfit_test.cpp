#include "service/matching/objectfit.h"

#include <gtest/gtest.h>

TEST(Charts, keepTheirFormInAFlatPlace)
{
    SlideContent content;
    content.size = {960, 540};
    SlideShape chart;
    chart.kind = SlideShape::Kind::Chart;
    chart.box = {500, 120, 360, 300};
    content.shapes += chart;
    Reading reading;
    reading.objects = {objectOf(content, {0})};
    Place place;
    place.box = {50, 100, 860, 280};
    Measure measure;
    const auto fitted = fitObject(content, reading, 0, place, {}, measure);
    ASSERT_TRUE(fitted);
    const double form = fitted->box.width() / fitted->box.height();
    EXPECT_NEAR(form, chart.box.width() / chart.box.height(), 0.2);
    EXPECT_DOUBLE_EQ(fitted->box.height(), place.box.height());
}

TEST(Photos, areCutByMuchOnlyWhereTheDesignBringsItsOwnGround)
{
    SlideContent content;
    content.size = {960, 540};
    SlideShape photo;
    photo.kind = SlideShape::Kind::Picture;
    photo.box = {700, 120, 200, 300};
    content.shapes += photo;
    Reading reading;
    reading.objects = {objectOf(content, {0})};
    Place place;
    place.fit = "fill";
    place.box = {600, 100, 300, 300};
    Stage stage;
    stage.croppable = {0};
    Measure measure;
    EXPECT_TRUE(fitObject(content, reading, 0, place, stage, measure));
    stage.room = {50, 100, 860, 380};
    EXPECT_FALSE(fitObject(content, reading, 0, place, stage, measure));
    place.box.setWidth(220);
    EXPECT_TRUE(fitObject(content, reading, 0, place, stage, measure));
}
