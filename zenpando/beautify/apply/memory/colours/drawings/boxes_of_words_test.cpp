#include "zenpando/beautify/apply/memory/colours/drawings/drawn_parts_test.h"

TEST(DrawnThings, aBoxWithWhiteWordsGetsDarkerOnAPageInItsHue)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb magenta = 0xFFA50E82, purple = 0xFF8E4A9A;
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    const std::vector<Shape*> boxes = draw(made, {{{400, 96, 330, 112}, 0xFFE87D37, "rect", "The pool"},
                                                  {{400, 222, 280, 66}, 0xFF14967C, "rect", "The coaches"},
                                                  {{400, 304, 262, 46}, 0xFF6A9E1F, "rect", "The camp"},
                                                  {{400, 368, 300, 38}, magenta, "rect", "Insurance"}});
    for (Shape* box : boxes)
        box->textFrame().textRange().font().setColor(Color::fromRgb(0xFFFFFFFF));
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors, [&] {
            slide.setFollowMasterBackground(false);
            slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(purple)));
            return slide.setColorMapping(drawing::SchemeColorMapping::dark());
        });
    }),
              S_OK);
    const QRgb now = boxes.back()->fill().color().toRgb(slide.themeAgent().interpreter());
    EXPECT_LT(drawing::relativeLuminance(now), drawing::relativeLuminance(magenta));
    EXPECT_GE(drawing::contrast(now, purple), 2.0f);
}
