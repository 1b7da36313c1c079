/*
 * Paints the first part of a three-part bar in the accent of the third and checks what
 * AccentsApart gives back, once with all parts free and once with the second one's fill kept.
 */
#include "zenpando/beautify/apply/memory/colours/cards/accents_apart.h"

#include "zenpando/beautify/apply/memory/changed_colors_test.h"

#include "host/document/shape.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Fill;

TEST(AccentsApart, partsOfABarThatHaveMetInOneHueGoByTheirOwnNamesAgainButForSignals)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isSignal : {false, true}) {
        Deck made = deck().slide();
        std::vector<Shape*> parts;
        float top = 100;
        for (const float height : {120.f, 90.f, 30.f}) {
            parts.push_back(&made.shape().at(100, top, 180, height).text("Wages").lastShape());
            parts.back()->setFill(Fill::solid(accent(int(parts.size()))));
            top += height;
        }
        const std::vector things = colored::thingsOf(made.on(1), made.on(1).themeAgent().interpreter());
        colored::KeptLooks kept;
        // A kept part enters no set, so the green that it gets later must outlast keep().
        if (isSignal)
            kept.emplace(things[1].place, colored::KeptLook{.fill = parts[1]->fill()});
        const AccentsApart before(things, kept);
        const Fill green = Fill::solid(drawing::Color::fromRgb(0xFF2E7D32));
        // Accents 1 and 3 were two hues and are one now, which is what sets keep() going.
        parts[0]->setFill(Fill::solid(accent(3)));
        if (isSignal)
            parts[1]->setFill(green);

        before.keep(made.on(1));

        EXPECT_EQ(parts[0]->fill(), Fill::solid(accent(1)));
        EXPECT_EQ(parts[1]->fill(), isSignal ? green : Fill::solid(accent(2)));
    }
}
