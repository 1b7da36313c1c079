/*
 * Turns a page and the boxes on it from one accent to another and looks at the boxes' fills
 * afterwards. A shared helper builds the slide and makes the change; the tests give it the fills
 * before and the accents that the change puts in their stead. One has a red box beside the others,
 * one has steps of one hue on a dark slide.
 */
#include "zenpando/beautify/apply/memory/colours/speaking/speaking_colors_test.h"

#include "zenpando/document/slides/colours/shared_colors.h"

#include "host/document/design.h"

// Boxes on a page in a shade of the first accent, which turns into one of the second.
static std::vector<Shape*> changePageBelow(Deck& made, const std::vector<Fill>& former, const std::vector<int>& next)
{
    const auto shadeOf = [](int number) {
        Color shade = accent(number);
        shade.setBrightness(-0.5);
        return Fill::solid(shade);
    };
    Shape& page = *made.on(1).master()->background().item(1);
    page.setFill(shadeOf(1));
    std::vector<Shape*> boxes;
    for (const Fill& fill : former) {
        boxes.push_back(&made.shape().at(20 + 190 * float(boxes.size()), 200, 160, 60).text("Farm").lastShape());
        boxes.back()->setFill(fill);
    }
    // `next` needs an accent for each fill in `former`, as both are read by the same index. The
    // former transparency is carried over, so a glassy box is still glassy in the change.
    EXPECT_EQ(changeColors(made,
                           [&] {
                               page.setFill(shadeOf(2));
                               for (size_t i = 0; i < boxes.size(); ++i) {
                                   Color color = accent(next[i]);
                                   color.setTransparency(former[i].transparency());
                                   boxes[i]->setFill(Fill::solid(color));
                               }
                               return S_OK;
                           }),
              S_OK);
    return boxes;
}

TEST(PageDress, boxesThatFollowTheirPageDoNotJoinTheOneThatWarns)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    const Fill blueOne = Fill::solid(accent(1)), redOne = plain(red);
    const std::vector<Shape*> boxes = changePageBelow(made, {blueOne, blueOne, blueOne, redOne}, {2, 2, 2, 4});
    const drawing::SchemeColorInterpreter theme = made.on(1).themeAgent().interpreter();
    // The red box is back in its red though the change gave it accent 4. The others have to leave
    // the old blue, but keep 30 degrees or more away from that red.
    EXPECT_EQ(boxes.back()->fill(), redOne);
    EXPECT_GE(BEAUTIFYDOCUMENT::hueDistance(boxes.front()->fill().color().toRgb(theme), red), 30);
    EXPECT_NE(boxes.front()->fill(), blueOne);
}

TEST(PageDress, stepsInOneHueAreStepsInOneHueAgain)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    drawing::ThemeColorScheme scheme = made.on(1).master()->colorScheme();
    scheme.setColor(Color::Accent5, Color::fromRgb(0xFF7AA5F0)); // a lighter blue
    scheme.setColor(Color::Light1, Color::fromRgb(0xFF101820));  // dark before and after
    scheme.setColor(Color::Dark1, Color::fromRgb(0xFFF5F7FC));
    ASSERT_EQ(made.on(1).master()->setColorScheme(scheme), S_OK);
    const Fill dark = Fill::solid(accent(1)), light = Fill::solid(accent(5));
    Color glass = accent(1);
    glass.setTransparency(0.2);
    const double former = QColor(light.color().toRgb(made.on(1).themeAgent().interpreter())).lightnessF();
    // The change tears the steps apart into accents 6 and 2. One accent in two shades has to come
    // out of it, the lighter again on the lighter box.
    const std::vector<Shape*> boxes = changePageBelow(made, {light, light, Fill::solid(glass), dark}, {6, 6, 2, 2});
    const Color first = boxes.front()->fill().color(), last = boxes.back()->fill().color();
    EXPECT_EQ(first.getScheme(), last.getScheme());
    EXPECT_GT(first.brightness(), last.brightness());
    // 7AA5F0 has the lightness 0.71, so the first box may end between 0.61 and 0.81.
    EXPECT_NEAR(QColor(first.toRgb(made.on(1).themeAgent().interpreter())).lightnessF(), former, 0.1);
    EXPECT_NEAR(boxes[2]->fill().transparency(), 0.2, 0.01);
    EXPECT_EQ(last.transparency(), 0);
}
