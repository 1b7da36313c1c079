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

TEST(TintedBoxes, pickedForTheAccentAroundThemGoWithItInAnotherTheme)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb blue = 0xFF4472C4, paleBlue = 0xFFDDEBF7, violet = 0xFF8F7CF8;
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    const auto setAccent = [&](QRgb color) {
        drawing::ThemeColorScheme scheme = slide.master()->colorScheme();
        scheme.setColor(Color::Accent1, Color::fromRgb(color));
        return slide.master()->setColorScheme(scheme);
    };
    ASSERT_EQ(made.tool().change([&] { return setAccent(blue); }), S_OK);
    Shape& box = made.shape().text("A copy").at(100, 150, 300, 120).fill(Color::fromRgb(paleBlue)).lastShape();
    setLine(box, accent(1));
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
    EXPECT_EQ(box.fill().color().getScheme(), accent(1).getScheme());
}
