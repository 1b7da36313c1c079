/*
 * Each test draws boxes with words, darkens the page and reads the colours back through the
 * slide's theme. They check that boxes stand out from the dark page or from each other, and in the
 * first two that this isn't won by the easy way of lightening a box under white words.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/drawn_parts_test.h"

TEST(DrawnThings, aBoxWithWhiteWordsGetsDarkerOnAPageInItsHue)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb magenta = 0xFFA50E82, purple = 0xFF8E4A9A;
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    // The magenta box comes last, so that boxes.back() finds it below.
    const std::vector<Shape*> boxes = draw(made, {{{400, 96, 330, 112}, 0xFFE87D37, "rect", "The pool"},
                                                  {{400, 222, 280, 66}, 0xFF14967C, "rect", "The coaches"},
                                                  {{400, 304, 262, 46}, 0xFF6A9E1F, "rect", "The camp"},
                                                  {{400, 368, 300, 38}, magenta, "rect", "Insurance"}});
    for (Shape* box : boxes)
        box->textFrame().textRange().font().setColor(Color::fromRgb(0xFFFFFFFF));
    darken(made, {}, purple);
    const QRgb now = boxes.back()->fill().color().toRgb(slide.themeAgent().interpreter());
    // By the WCAG formula magenta has about 1.2:1 on this purple. Going lighter to reach 2:1 would
    // leave white words less than 3:1 on the box, so the way out is down.
    EXPECT_LT(drawing::relativeLuminance(now), drawing::relativeLuminance(magenta));
    EXPECT_GE(drawing::contrast(now, purple), 2.0f);
}

TEST(DrawnThings, aDarkBoxGetsNoLighterInTheDarkThanItsWhiteWordsLetIt)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb teal = 0xFF134A61, night = 0xFF293B6B;
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    // Teal and night are both dark, at about 1.1:1, so the boxes would nearly vanish if they
    // stayed as they are.
    const std::vector<Shape*> boxes = draw(made, {{{60, 100, 130, 62}, teal, "roundRect", "The field"},
                                                  {{240, 100, 130, 62}, teal, "roundRect", "The van"},
                                                  {{420, 100, 130, 62}, 0xFFED7D31, "roundRect", "The plate"}});
    for (Shape* box : boxes)
        box->textFrame().textRange().font().setColor(Color::fromRgb(0xFFFFFFFF));
    darken(made, {}, night);
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const QRgb box = boxes.front()->fill().color().toRgb(theme);
    const QRgb words = boxes.front()->textFrame().textRange().font().color().toRgb(theme);
    // This bound and the last one pull against each other: a box lightened to just 2:1 on the
    // night gives white words about 5.4:1, and any further lightening takes from that.
    EXPECT_GE(drawing::contrast(box, night), 2.0f);
    // The words must stay exactly white, so the contrast can't be met by recolouring them.
    EXPECT_EQ(words, 0xFFFFFFFF);
    EXPECT_GE(drawing::contrast(words, box), drawing::readableContrast);
}

TEST(DrawnThings, theBlackBoxesOfAPlanAreToldFromItsLightGreyOnesInTheDark)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb black = 0xFF17171D, grey = 0xFFD9D9D9;
    Deck made = deck().slide();
    std::vector<DrawnPart> shifts;
    for (const QRgb color : {0xFFFFC000, 0xFFFFC000, 0xFF2354FF, 0xFF2354FF, black, black, black, grey})
        shifts.push_back({{60 + 100 * double(shifts.size()), 200, 84, 60}, color, "rect", "N"});
    // Boxes 4 to 6 are the black ones and 7 is the grey; at steps of 100 with a width of 84, 16
    // points of page show between neighbours.
    const std::vector<Shape*> boxes = draw(made, shifts);
    darken(made, {});
    const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
    // Alpha is set to full so that it plays no part in the comparison.
    const auto colorOf = [&](size_t box) { return boxes[box]->fill().color().toRgb(theme) | 0xFF000000; };
    // Boxes that shared a colour before must share one after, or the plan loses its meaning.
    EXPECT_EQ(colorOf(4), colorOf(6));
    EXPECT_GE(drawing::contrast(colorOf(6), colorOf(7)), 1.8f);
}
