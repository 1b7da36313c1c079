/*
 * Each test builds one slide, changes its colours inside a call that remembers the former look,
 * and then compares outlines. Between them they go through the three relations that LineRelations
 * keeps: equal edges, edges in the hue of their area, and ways in a hue of their own.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/drawn_parts_test.h"
#include "zenpando/beautify/apply/memory/slidememory.h"

// Three frames alike in fill and outline form one group, which the change splits.
TEST(LineRelations, equalFramesGoOnHavingEqualEdges)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    std::vector<Shape*> frames;
    for (const float left : {40, 340, 640}) {
        frames.push_back(&made.shape().at(left, 150, 220, 200).fill(Color::fromRgb(0xFFFFFDF6)).lastShape());
        setLine(*frames.back(), Color::fromRgb(0xFFC9B48A));
    }
    ASSERT_EQ(changeColors(made,
                           [&] {
                               Color tint = accent(1);
                               tint.setBrightness(0.8);
                               for (Shape* frame : frames) {
                                   frame->setFill(Fill::solid(tint));
                                   // One accent stands against two greys. The third frame has the
                                   // same grey as the second, so comparing the first two shows
                                   // whether the group is one again.
                                   setLine(*frame, frame == frames.front() ? accent(1) : Color::fromRgb(0xFFC8C8C8));
                               }
                               return S_OK;
                           }),
              S_OK);
    EXPECT_EQ(frames[0]->line().fill(), frames[1]->line().fill());
}

// Equal outlines have to stay equal although the ground differs from sign to sign.
TEST(LineRelations, equalSignsGoOnHavingEqualEdgesInTheDarkWhereOneLiesOnABlackBar)
{
    const TestRuntime runtime;
    testApplication();
    const Color black = Color::fromRgb(0xFF000000);
    Deck made = deck().slide();
    Shape& bar = *made.on(1).shapes().addLine(320, 150, 320, 350);
    setLine(bar, black);
    drawing::Outline thick = bar.line();
    // There are 12700 units to a point, so the bar is 20 points wide and reaches from 310 to 330.
    // The sign at 308 lies across it, and the other two lie beside it.
    thick.setWidth(20 * 12700);
    bar.setLine(thick);
    std::vector<Shape*> signs;
    for (const float left : {100, 200, 308}) {
        signs.push_back(&made.shape().at(left, 150, 24, 24).text("").fill(Color::fromRgb(0xFF339966)).lastShape());
        setLine(*signs.back(), black);
    }
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors,
                          [&] { return made.on(1).setColorMapping(drawing::SchemeColorMapping::dark()); });
    }),
              S_OK);
    for (const Shape* sign : signs)
        EXPECT_EQ(sign->line().fill(), signs.front()->line().fill());
}

// The line follows the theme and the areas do not, so a new accent alone brings the line into
// their hue.
TEST(LineRelations, aWayThroughAPlanKeepsItsHueWithTheAreas)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb orange = 0xFFD9772B, dullGreen = 0xFF6F8167;
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    drawing::ThemeColorScheme scheme = slide.master()->colorScheme();
    const auto setAccent = [&](QRgb color) {
        scheme.setColor(Color::Accent2, Color::fromRgb(color));
        return slide.master()->setColorScheme(scheme);
    };
    // Set outside changeLook(), so that orange belongs to the look that is remembered.
    ASSERT_EQ(made.tool().change([&] { return setAccent(orange); }), S_OK);
    // A fixed green: tellWays() acts only while every area has exactly its former colour.
    for (const float left : {40, 340, 640})
        made.shape().at(left, 150, 220, 100).fill(Color::fromRgb(0xFF3F7D3A)).text("Area");
    Shape& way = *slide.shapes().addLine(60, 300, 700, 300);
    setLine(way, accent(2));
    ASSERT_EQ(made.tool().change(
                  [&] { return changeLook({&slide}, SlideMemory::Colors, [&] { return setAccent(dullGreen); }); }),
              S_OK);
    // Compared as a resolved colour, since only what is seen matters here and not how the fill
    // names it.
    EXPECT_EQ(way.line().fill()->color().toRgb(slide.themeAgent().interpreter()), orange);
}

// The change touches the fill alone, so the outline would keep its old orange without
// followAreas().
TEST(LineRelations, anEdgeInTheHueOfItsAreaGoesWithThat)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    Shape& field = made.shape().text("Pinot Noir").at(100, 150, 300, 120).fill(Color::fromRgb(0xFFF8CBAD)).lastShape();
    setLine(field, Color::fromRgb(0xFFC55A11));
    Color tint = accent(1);
    tint.setBrightness(0.8);
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Scheme, [&] { return field.setFill(Fill::solid(tint)); });
    }),
              S_OK);
    // Only the theme colour has to be the same, because the outline may be a darker or lighter
    // shade of it.
    EXPECT_EQ(field.line().fill()->color().getScheme(), field.fill().color().getScheme());
}
