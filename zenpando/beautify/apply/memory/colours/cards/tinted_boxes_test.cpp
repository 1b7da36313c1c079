/*
 * Sets up a pale box with an edge, changes fills, lines or the theme, and checks which ground the
 * box ends up with. The first two tests use TintedBoxes directly: it is built on the slide before
 * the change and asked to keep its boxes inside the same tool action, after the new colours are
 * set. The third goes through changeLook instead, so it covers the way this is called as part of a
 * whole change of colours.
 */
#include "zenpando/beautify/apply/memory/colours/cards/tinted_boxes.h"
#include "zenpando/beautify/apply/memory/colours/drawings/drawn_parts_test.h"
#include "zenpando/beautify/apply/memory/slidememory.h"

TEST(TintedBoxes, goWithTheirRedEdges)
{
    const TestRuntime runtime;
    testApplication();
    const Color red = Color::fromRgb(0xFFB02A2A), pink = Color::fromRgb(0xFFF2DCDB);
    Color tint = accent(1);
    tint.setBrightness(0.8);
    struct Change {
        Color area, edge, nextArea;
    };
    // First the ground takes an accent's tint while the edge stays red, so the former pink has to
    // return. Then the ground stays pink while the edge takes the accent, so the accent's tint is
    // due.
    for (const auto& [area, edge, nextArea] : {Change{tint, red, pink}, {pink, accent(1), tint}}) {
        Deck made = deck().slide();
        Shape& box = made.shape().text("Where it begins").at(100, 150, 300, 120).fill(pink).lastShape();
        setLine(box, red);
        const TintedBoxes boxes(colored::thingsOf(made.on(1), made.on(1).themeAgent().interpreter()));
        ASSERT_EQ(made.tool().change([&, &next = area, &line = edge] {
            setLine(box, line);
            box.setFill(Fill::solid(next));
            return boxes.keep(made.on(1));
        }),
                  S_OK);
        EXPECT_EQ(box.fill(), Fill::solid(nextArea));
    }
}

TEST(TintedBoxes, goWithTheMarkedStepInTheColourOfTheirEdges)
{
    const TestRuntime runtime;
    testApplication();
    const Color yellow = Color::fromRgb(0xFFFFCA25), cream = Color::fromRgb(0xFFFFF2CC);
    const auto tintOf = [](Color color) {
        color.setBrightness(0.8);
        return color;
    };
    // The note's edge and ground are both sent to accent 1, away from the step. With a yellow step
    // the edge turns yellow again and the former cream returns, as yellow is no scheme colour.
    // With a step in accent 2 the edge takes that accent and the ground its tint at brightness
    // 0.8.
    for (const auto& [nextStep, nextArea] : {std::pair(yellow, cream), {accent(2), tintOf(accent(2))}}) {
        Deck made = deck().slide();
        Shape& step = made.shape().text("Transfer").at(500, 100, 100, 50).fill(yellow).lastShape();
        // Two boxes of the step's size in one dark fill: with fewer than two likes the yellow one
        // wouldn't count as marked.
        for (const double left : {200.0, 350.0})
            made.shape().at(left, 100, 100, 50).fill(Color::fromRgb(0xFF3C4353));
        Shape& note = made.shape().text("Check the papers").at(100, 200, 300, 80).fill(cream).lastShape();
        setLine(note, yellow);
        const TintedBoxes boxes(colored::thingsOf(made.on(1), made.on(1).themeAgent().interpreter()));
        ASSERT_EQ(made.tool().change([&, &next = nextStep] {
            step.setFill(Fill::solid(next));
            setLine(note, accent(1));
            note.setFill(Fill::solid(tintOf(accent(1))));
            return boxes.keep(made.on(1));
        }),
                  S_OK);
        EXPECT_EQ(note.line().fill(), Fill::solid(nextStep));
        EXPECT_EQ(note.fill(), Fill::solid(nextArea));
    }
}

TEST(TintedBoxes, pickedForTheAccentAroundThemGoWithItInAnotherTheme)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb blue = 0xFF4472C4, paleBlue = 0xFFDDEBF7, violet = 0xFF8F7CF8;
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    // The outline refers to accent 1, so changing the master's scheme recolours it without
    // touching the shape.
    const auto setAccent = [&](QRgb color) {
        drawing::ThemeColorScheme scheme = slide.master()->colorScheme();
        scheme.setColor(Color::Accent1, Color::fromRgb(color));
        return slide.master()->setColorScheme(scheme);
    };
    // Blue has to be in place before the look changes, for the pale blue ground to share the hue
    // of its edge.
    ASSERT_EQ(made.tool().change([&] { return setAccent(blue); }), S_OK);
    Shape& box = made.shape().text("A copy").at(100, 150, 300, 120).fill(Color::fromRgb(paleBlue)).lastShape();
    setLine(box, accent(1));
    // A tint of the wrong accent, as the new look might give: the box must leave accent 3 for the
    // accent of its edge.
    Color tint = accent(3);
    tint.setBrightness(0.8);
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors, [&] {
            box.setFill(Fill::solid(tint));
            return setAccent(violet);
        });
    }),
              S_OK);
    EXPECT_EQ(box.line().fill(), Fill::solid(accent(1)));
    // Only the scheme colour is compared; how bright the tint is stays open here.
    EXPECT_EQ(box.fill().color().getScheme(), accent(1).getScheme());
}
