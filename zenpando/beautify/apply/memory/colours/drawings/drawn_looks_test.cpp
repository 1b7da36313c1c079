#include "zenpando/beautify/apply/memory/colours/drawings/drawn_looks.h"

#include "zenpando/beautify/apply/memory/colours/drawings/drawn_parts_test.h"
#include "zenpando/document/slides/slidegrounds.h"

TEST(DrawnLooks, redDotsAreSeenOnAnArrowThatTurnsPurple)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb purple = 0xFF7C3A70;
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    const std::vector<Shape*> shapes = draw(made, {{{40, 286, 880, 34}, 0xFFFFC000, "rightArrow"},
                                                   {{108, 294, 18, 18}, 0xFFC00000, "ellipse"},
                                                   {{236, 294, 18, 18}, 0xFFC00000, "ellipse"}});
    const std::vector<colored::Thing> things = colored::thingsOf(slide, slide.themeAgent().interpreter());
    const DrawnLooks before({&things[1], &things[2]}, {}, SlideGrounds(slide, SlideGrounds::PageAlone));
    ASSERT_EQ(made.tool().change([&] {
        shapes.front()->setFill(Fill::solid(Color::fromRgb(purple)));
        return before.keep(slide);
    }),
              S_OK);
    for (const int dot : {1, 2}) {
        const QRgb now = shapes[size_t(dot)]->fill().color().toRgb() | 0xFF000000;
        EXPECT_GE(drawing::contrast(now, purple), 2.4f);
        EXPECT_EQ(QColor(now).hslHue(), 0);
    }
}
