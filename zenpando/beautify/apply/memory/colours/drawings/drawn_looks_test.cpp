/*
 * Checks what DrawnLooks does with the fills of drawn shapes once the page or the area below them
 * is recoloured. Each test draws shapes, builds a DrawnLooks from their things while the old
 * colours are still there, then recolours and calls keep within one change. The outcome is either
 * the very colour as before or one with enough contrast that still has its hue.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/drawn_looks.h"

#include "zenpando/beautify/apply/memory/colours/drawings/drawn_parts_test.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/fillformat.h"

// By the usual WCAG luminance the red has a contrast of almost 4 to the amber arrow but only about
// 1.2 to the purple, so dots left as they are would miss the 2.4 asked for.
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
    // Only the dots are handed over, by index, which relies on the things coming in the order of
    // drawing.
    const DrawnLooks before({&things[1], &things[2]}, {}, SlideGrounds(slide, SlideGrounds::PageAlone));
    ASSERT_EQ(made.tool().change([&] {
        shapes.front()->setFill(Fill::solid(Color::fromRgb(purple)));
        return before.keep(slide);
    }),
              S_OK);
    for (const int dot : {1, 2}) {
        const QRgb now = shapes[size_t(dot)]->fill().color().toRgb() | 0xFF000000;
        EXPECT_GE(drawing::contrast(now, purple), 2.4f);
        // Qt gives grey and white a hue of -1, so this also rules out a dot that is bleached to
        // reach the contrast.
        EXPECT_EQ(QColor(now).hslHue(), 0);
    }
}

TEST(DrawnLooks, aLemonStarFromADarkPageShinesOnAWhiteOne)
{
    const TestRuntime runtime;
    testApplication();
    // Lemon has about 1.07 to white and must change, while amber has about 1.64, more than the
    // 1.45 asked for, and must not.
    for (const auto& [yellow, stays] : {std::pair(0xFFFFFF00, false), {0xFFFFC000, true}}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        slide.setFollowMasterBackground(false);
        slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFF101830)));
        const Shape& star = *draw(made, {{{800, 300, 50, 50}, yellow, "star5"}}).front();
        const std::vector<colored::Thing> things = colored::thingsOf(slide, slide.themeAgent().interpreter());
        const DrawnLooks before({&things[0]}, {}, SlideGrounds(slide, SlideGrounds::PageAlone));
        ASSERT_EQ(made.tool().change([&] {
            slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFFFFFFFF)));
            return before.keep(slide);
        }),
                  S_OK);
        const QRgb now = star.fill().color().toRgb() | 0xFF000000;
        EXPECT_EQ(now == yellow, stays);
        EXPECT_GE(drawing::contrast(now, 0xFFFFFFFF), 1.45f);
        // Lemon has a hue of 60 and must move to between 42 and 52, where amber, with 45, is
        // already.
        EXPECT_NEAR(QColor(now).hslHue(), 47, 5) << "neither olive nor orange";
    }
}

TEST(DrawnLooks, aYellowDiscStaysYellowOnACardThatTurnsPale)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb yellow = 0xFFFFC925;
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    slide.setFollowMasterBackground(false);
    slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFF3C4353)));
    const std::vector<Shape*> shapes =
        draw(made, {{{40, 20, 880, 480}, 0xFFFFFFFF, "rect"}, {{317, 175, 102, 102}, yellow, "ellipse"}});
    const std::vector<colored::Thing> things = colored::thingsOf(slide, slide.themeAgent().interpreter());
    // The card isn't among the things to keep. The disc has about 1.54 to it before and 1.38
    // after, and so small a loss must not change the yellow.
    const DrawnLooks before({&things[1]}, {}, SlideGrounds(slide, SlideGrounds::PageAlone));
    ASSERT_EQ(made.tool().change([&] {
        shapes.front()->setFill(Fill::solid(Color::fromRgb(0xFFF2F2F2)));
        return before.keep(slide);
    }),
              S_OK);
    EXPECT_EQ(shapes.back()->fill().color().toRgb() | 0xFF000000, yellow);
}

TEST(DrawnLooks, aPatientStaysInOneColourOnAWhitePageAndThePillowPale)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb skin = 0xFFC9C7D6, white = 0xFFFFFFFF;
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    slide.setFollowMasterBackground(false);
    slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFF17161C)));
    // Head, body and legs overlap by 5 and 15 points, so a change to one of them alone would show
    // as a seam.
    const std::vector<Shape*> shapes = draw(made, {{{100, 220, 80, 73}, skin, "ellipse"},
                                                   {{175, 230, 260, 80}, skin},
                                                   {{420, 245, 200, 56}, skin},
                                                   {{90, 292, 80, 22}, white}});
    // Without an edge, only its fill can set the pillow off from the page.
    shapes[3]->lineFormat().setVisible(false);
    const std::vector<colored::Thing> things = colored::thingsOf(slide, slide.themeAgent().interpreter());
    const DrawnLooks before({&things[0], &things[1], &things[2], &things[3]}, {},
                            SlideGrounds(slide, SlideGrounds::PageAlone));
    ASSERT_EQ(made.tool().change([&] {
        slide.background().item(1)->setFill(Fill::solid(Color::fromRgb(white)));
        return before.keep(slide);
    }),
              S_OK);
    for (const size_t part : {0, 1, 2})
        EXPECT_EQ(shapes[part]->fill().color().toRgb() | 0xFF000000, skin) << part;
    const float pillow = drawing::contrast(shapes[3]->fill().color().toRgb() | 0xFF000000, white);
    // White on white has a contrast of 1, so the pillow must get darker, and the upper limit keeps
    // it pale.
    EXPECT_GE(pillow, 1.4f);
    EXPECT_LE(pillow, 2.0f);
}
