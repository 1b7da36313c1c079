/*
 * Checks that a lone orange note or gold star gets its colour back when the new one would blend in
 * or no longer warn, and otherwise keeps the new one.
 */
#include "zenpando/beautify/apply/memory/colours/speaking/speaking_colors_test.h"

TEST(LoneHues, anOrangeNoteTurnsNeitherBlueLikeTheBoxesNorGreen)
{
    const TestRuntime runtime;
    testApplication();
    const Fill orange = plain(0xFFF59E0B);
    // The second value tells whether the orange returns. Accent 1 is also given to the boxes, so
    // the note would join them. The yellow differs from them and still warns, so it may stay,
    // while the green stands alone but warns of nothing.
    for (const auto& [ofNote, stays] : {std::pair(1, true), {4, false}, {6, true}}) { // blue, yellow, green
        Deck made = deck().slide();
        const std::array boxes{&made.shape().at(40, 100, 400, 200).text("Nights").lastShape(),
                               &made.shape().at(40, 320, 300, 60).text("Days").lastShape()};
        for (Shape* box : boxes)
            box->setFill(plain(blue));
        Shape& note = made.shape().at(500, 100, 120, 80).text("Too few").lastShape();
        note.setFill(orange);
        ASSERT_EQ(made.tool().change([&, accentOfNote = ofNote] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
                for (Shape* box : boxes)
                    box->setFill(Fill::solid(accent(1)));
                note.setFill(Fill::solid(accent(accentOfNote)));
                return S_OK;
            });
        }),
                  S_OK);
        EXPECT_EQ(note.fill() == orange, stays) << ofNote;
    }
}

TEST(LoneHues, aGoldStarStaysGoldBesideBoxesThatChange)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    Shape& box = made.shape().at(40, 100, 400, 200).text("Exam").lastShape();
    Shape& other = made.shape().at(40, 320, 300, 60).text("Play").lastShape();
    for (Shape* one : {&box, &other})
        one->setFill(plain(blue));
    // Without text it qualifies only as a sign, for which its 46 points are within the limit of
    // 64.
    Shape& star = made.shape().at(420, 60, 46, 46).lastShape();
    star.setFill(plain(amber));
    giveAccents(made, {&box, &star, &other});
    EXPECT_EQ(star.fill(), plain(amber));
}
