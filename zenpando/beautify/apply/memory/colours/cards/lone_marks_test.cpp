/*
 * Checks that a lone scarlet mark gets another hue when its navy neighbours turn pink, and keeps
 * its own when they turn green.
 */
#include "zenpando/beautify/apply/memory/colours/cards/lone_marks.h"
#include "zenpando/beautify/apply/memory/colours/speaking/speaking_colors_test.h"

TEST(LoneMarks, theOneRedMilestoneStandsOutAmongOthersThatHaveTurnedRed)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb scarlet = 0xFFC00000, pink = 0xFFD23B47;
    for (const auto& [next, stays] : {std::pair(pink, false), {green, true}}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        std::vector<Shape*> milestones;
        // Equal sizes, 150 points apart at one height, give the last mark four likes in its row.
        for (int number = 0; number < 5; ++number) {
            milestones.push_back(&made.shape().at(100 + 150 * float(number), 250, 22, 22).lastShape());
            milestones.back()->setFill(plain(number == 4 ? scarlet : navy));
        }
        const LoneMarks marks(colored::thingsOf(slide, slide.themeAgent().interpreter()));
        for (int number = 0; number < 4; ++number)
            milestones[size_t(number)]->setFill(plain(next));
        ASSERT_EQ(marks.keep(slide), S_OK);
        const QColor seen(milestones.back()->fill().color().toRgb(slide.themeAgent().interpreter()));
        EXPECT_EQ(seen.rgb() == scarlet, stays);
        // A changed mark must have a hue from 30 to 325, well away from red at both ends of the
        // circle. Greys have hue -1 in Qt and would fail too.
        EXPECT_GE(std::min(seen.hslHue(), 355 - seen.hslHue()), stays ? 0 : 30);
    }
}
