/*
 * Recolours rows of equal shapes after OddColors has read them, and checks which fills come back.
 * One test has a single odd step, the other a set with a different colour for each shape.
 */
#include "zenpando/beautify/apply/memory/colours/cards/odd_colors.h"

#include "zenpando/beautify/apply/memory/colours/speaking/speaking_colors_test.h"

// The first step turns from brick to crimson, both reds, so its meaning has not changed and it
// keeps the new fill. What varies is the new colour of the others: rust is too near to crimson and
// gives way to olive, while teal stands apart and stays.
TEST(OddColors, theOneStepThatStoodOutDoesSoWhereTheOthersHaveComeNear)
{
    constexpr QRgb olive = 0xFF7B6F4B, brick = 0xFFA5300F, crimson = 0xFFD23B47, rust = 0xFFC6521A, teal = 0xFF2E7D7A;
    const TestRuntime runtime;
    testApplication();
    for (const auto& [ofOthers, comeBack] : {std::pair(rust, true), {teal, false}}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        std::vector<Shape*> steps;
        for (const QRgb color : {brick, olive, olive, olive}) {
            const float way = 60 * float(steps.size());
            steps.push_back(&made.shape().at(60 + way, 100 + way, 178, 44).text("Step").lastShape());
            steps.back()->setFill(plain(color));
        }
        ASSERT_EQ(made.tool().change([&, color = ofOthers] {
            // Must be read before the loop below repaints the steps, since it records the looks
            // that may come back.
            const OddColors odd(colored::thingsOf(slide, slide.themeAgent().interpreter()));
            for (Shape* step : steps)
                step->setFill(plain(step == steps.front() ? crimson : color));
            odd.keep(slide);
            return S_OK;
        }),
                  S_OK);
        EXPECT_EQ(steps.front()->fill(), plain(crimson));
        EXPECT_EQ(steps.back()->fill(), plain(comeBack ? olive : ofOthers));
    }
}

// Covers both sides of the limit of half a set: one change in five is undone (2 < 5), three in
// five are left (6 > 5).
TEST(OddColors, theOneOfManyColoursThatHasChangedAloneComesBack)
{
    constexpr std::array colors{0xFFF8CBAD, 0xFFFFE699, 0xFFD9E2C3, 0xFFC9A27A, 0xFFE0A030};
    const TestRuntime runtime;
    testApplication();
    for (const size_t changed : {size_t(1), size_t(3)}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        std::vector<Shape*> kinds;
        // The words matter here, as shapes without text are not gathered into sets.
        for (const QRgb color : colors)
            kinds.push_back(&made.shape()
                                 .at(40 + 170 * float(kinds.size()), 200, 150, 80)
                                 .text("Cheese")
                                 .fill(Color::fromRgb(color))
                                 .lastShape());
        const OddColors before(colored::thingsOf(slide, slide.themeAgent().interpreter()));
        for (size_t i = 0; i < changed; ++i)
            kinds[i]->setFill(plain(blue));
        before.keep(slide);
        EXPECT_EQ(kinds.front()->fill(), plain(changed == 1 ? colors.front() : blue));
    }
}
