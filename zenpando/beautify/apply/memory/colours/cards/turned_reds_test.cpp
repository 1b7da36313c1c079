/*
 * Checks that the outlines of a red and a blue box change back although both fills have become
 * gradients. TurnedReds is built while fills and lines are still plain, then the lines are swapped
 * by hand before keep() runs.
 */
#include "zenpando/beautify/apply/memory/colours/cards/turned_reds.h"
#include "zenpando/beautify/apply/memory/colours/speaking/speaking_colors_test.h"

TEST(TurnedReds, changeTheirLinesBackWhereTheThemeHasMadeTheirFillsGradients)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutBlank);
    const auto setLine = [](Shape& shape, const Fill& fill) {
        drawing::Outline line = shape.line();
        line.setFill(fill);
        shape.setLine(line);
    };
    std::vector<Shape*> boxes;
    for (const QRgb color : {red, blue}) {
        boxes.push_back(&made.shape().at(boxes.empty() ? 100 : 400, 200, 200, 100).lastShape());
        boxes.back()->setFill(plain(color));
        setLine(*boxes.back(), plain(color));
    }
    _Slide& slide = made.on(1);
    const TurnedReds before(colored::thingsOf(slide, slide.themeAgent().interpreter()));
    // A gradient has no plain colour, so the fills drop out of the decision and the lines alone
    // settle it.
    Fill gradient(drawing::FillType::Gradient);
    gradient.setStops({{Color::fromRgb(blue), 0}, {Color::fromRgb(navy), 1}});
    for (Shape* box : boxes)
        box->setFill(gradient);
    setLine(*boxes[0], plain(blue));
    setLine(*boxes[1], plain(red));

    before.keep(slide);

    EXPECT_EQ(boxes[0]->line().fill(), plain(red));
    EXPECT_EQ(boxes[1]->line().fill(), plain(blue));
    // The fills were recorded as red and blue, yet no plain colour may be put over the gradient.
    for (const Shape* box : boxes)
        EXPECT_EQ(box->fill(), gradient);
}
