/*
 * Takes a table through a change of scheme and back, and looks at its style after each. Every case
 * has a deck of its own, with a figure in one cell that is either red or black. Both changes run
 * through changeColors(), while the first scheme is set directly, so that it is the state to
 * return to.
 */
#include "zenpando/beautify/apply/memory/changed_colors_test.h"

#include "host/document/design.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/builtintablestyles.h"
#include "host/drawing/tablegraphic.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

#include <array>

using drawing::Color;

TEST(StyledTables, stayGreyAndTurnNoRedAroundAFigureThatWarns)
{
    // Three colours serve six accents, so the fourth is like the first. Blue and dark grey both
    // turn into reds, and only the third place gets another hue, a purple.
    constexpr std::array<QRgb, 3> former{0xFF4F81BD, 0xFF333333, 0xFF9BBB59}, next{0xFFD23B47, 0xFFEF6F61, 0xFF7C3A70};
    // With a red figure the first accent may not turn red, nor take the second, which is red as
    // well: the third is left. Without one it may. The grey second accent would become loud, and
    // takes the dark style instead.
    const struct {
        QByteArray own;
        bool warns;
        QByteArray given;
    } cases[] = {{"accent1", true, "accent3"}, {"accent1", false, "accent1"}, {"accent2", false, "dk1"}};
    const TestRuntime runtime;
    testApplication();
    for (const auto& [own, warns, given] : cases) {
        Deck made = deck().slide();
        Shape& shape = *made.on(1).shapes().addTable(3, 2, 100, 100, 500, 200);
        const auto style = [&] { return shape.drawing().getGraphicData()->styleId().toUtf8(); };
        ASSERT_EQ(shape.table()->changeStyle(objtable::builtInTableStyleIn(own, style())), S_OK);
        TextRange figure = shape.table()->cell(2, 2)->textFrame().textRange();
        figure.setText("118");
        figure.font().setColor(Color::fromRgb(warns ? 0xFFC0504D : 0xFF000000));
        const auto setColors = [&](const std::array<QRgb, 3>& accents) {
            drawing::ThemeColorScheme scheme = made.on(1).master()->colorScheme();
            for (size_t number = 0; number < 6; ++number)
                scheme.setColor(Color::Accent1 + int(number), Color::fromRgb(accents[number % accents.size()]));
            return made.on(1).master()->setColorScheme(scheme);
        };
        ASSERT_EQ(setColors(former), S_OK);
        const QByteArray before = style();
        ASSERT_EQ(changeColors(made, [&] { return setColors(next); }), S_OK);
        EXPECT_EQ(objtable::builtInTableColor(style()), given) << own.data();
        ASSERT_EQ(changeColors(made, [&] { return setColors(former); }), S_OK);
        EXPECT_EQ(style(), before) << "no trace of the look that was tried";
    }
}
