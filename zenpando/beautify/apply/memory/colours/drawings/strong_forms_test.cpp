/*
 * Checks that forms which sink into a changed ground stand out again. Each test builds StrongForms
 * in the old look, changes one fill by hand and calls keep, which is the order that the class
 * needs.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/strong_forms.h"

#include "zenpando/beautify/apply/memory/colours/drawings/drawn_parts_test.h"

#include <tuple>

TEST(StrongForms, darkBoxesAndSmallPaleThingsStandOutOnAPageThatTurns)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb white = 0xFFFFFFFF, black = 0xFF000000, night = 0xFF182549, slate = 0xFF3C4353, grass = 0xFFC6E377;
    // A visible edge could let hasSunk pass over a form, so the lines are taken away.
    drawing::Outline none;
    none.setFill(Fill());
    for (const auto& [page, next, size, color, least] :
         {std::tuple(white, night, QSizeF(110, 70), slate, 2.f), {black, white, QSizeF(9, 13), grass, 1.8f}}) {
        Deck made = deck().slide();
        // The panel lies beneath the forms and acts as their page, since formsOf adds filled
        // shapes to the ground as it meets them.
        Shape& panel = *draw(made, {{{20, 20, 900, 480}, page}}).front();
        const std::vector<Shape*> forms =
            draw(made, {{{{100, 200}, size}, color}, {{{300, 200}, size}, color}, {{{500, 200}, size}, color}});
        for (Shape* form : forms)
            form->setLine(none);
        const StrongForms before(made.on(1));
        panel.setFill(Fill::solid(Color::fromRgb(next)));

        ASSERT_EQ(before.keep(made.on(1)), S_OK);

        EXPECT_GE(drawing::contrast(forms.front()->fill().color().toRgb() | 0xFF000000, next), least);
        // The forms share their former and present colours, so they make one group and must end in
        // one fill.
        for (const Shape* form : forms)
            EXPECT_EQ(form->fill(), forms.front()->fill());
    }
}

TEST(StrongForms, whiteSignsOnDarkDiscsAreWhiteAgainWhereTheyTurnedWithThePage)
{
    const TestRuntime runtime;
    testApplication();
    constexpr QRgb white = 0xFFFFFFFF, disc = 0xFF404040, night = 0xFF0F172E;
    drawing::Outline none;
    none.setFill(Fill());
    Deck made = deck().slide();
    const std::vector<Shape*> parts = draw(made, {{{100, 200, 90, 90}, disc}, {{130, 230, 30, 30}, white}});
    for (Shape* part : parts)
        part->setLine(none);
    const StrongForms before(made.on(1));
    // The sign has now nearly the colour of its disc, and white, its former colour, is tried
    // before any shade.
    parts.back()->setFill(Fill::solid(Color::fromRgb(night)));

    ASSERT_EQ(before.keep(made.on(1)), S_OK);

    EXPECT_EQ(parts.back()->fill(), Fill::solid(Color::fromRgb(white)));
}
