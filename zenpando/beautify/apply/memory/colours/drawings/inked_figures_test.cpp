/*
 * Draws eight dark and light pairs as one figure, recolours some of them together with the page,
 * and checks that each part is as light or dark as it was.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/drawn_parts_test.h"

// White faces below black hair, on a page that has turned or got another dark colour, and taken some parts along.
TEST(InkedFigures, keepTheirOwnLightAndDarkOnAnyPage)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb black = 0xFF191919, white = 0xFFFFFFFF;
    for (const QRgb page : {white, 0xFF5C2C57}) {
        Deck made = deck().slide();
        made.on(1).setFollowMasterBackground(false);
        Shape& ground = *made.on(1).background().item(1);
        ground.setFill(Fill::solid(Color::fromRgb(black)));
        // Sixteen parts are just enough for a figure, and each pair touches the next, so all fall
        // into one heap.
        std::vector<DrawnPart> parts;
        for (int person = 0; person < 8; ++person) {
            parts.push_back({{100.0 + 30 * person, 100, 30, 30}, black});
            parts.push_back({{105.0 + 30 * person, 110, 20, 30}, white});
        }
        const std::vector<Shape*> shapes = draw(made, parts);
        // Other shapes than freeforms would not be gathered.
        for (Shape* shape : shapes)
            shape->drawing().setGeometry(freeForm());
        ASSERT_EQ(changeColors(made,
                               [&] {
                                   // Three pairs change and five stay, which tears the figure.
                                   for (size_t i = 0; i < 6; ++i) // as it goes where each is seen on its own
                                       shapes[i]->setFill(Fill::solid(Color::fromRgb(i % 2 ? black : page)));
                                   return ground.setFill(Fill::solid(Color::fromRgb(page)));
                               }),
                  S_OK);
        for (size_t i = 0; i < shapes.size(); ++i) {
            const QRgb color = shapes[i]->fill().color().toRgb() | 0xFF000000;
            EXPECT_EQ(drawing::relativeLuminance(color) > 0.5f, i % 2 == 1) << i;
            // On the white page a white face would have a contrast of 1. The limit lies a little
            // under the 1.4 that shadeOff() aims at.
            if (i % 2 == 1)
                EXPECT_GE(drawing::contrast(color, page), 1.3f) << i;
        }
    }
}
