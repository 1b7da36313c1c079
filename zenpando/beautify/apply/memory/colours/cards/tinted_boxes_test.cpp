#include "zenpando/beautify/apply/memory/colours/cards/tinted_boxes.h"
#include "zenpando/beautify/apply/memory/colours/drawings/drawn_parts_test.h"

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
