#include "zenpando/beautify/apply/memory/colours/cards/accents_apart.h"

#include "zenpando/beautify/apply/memory/changed_colors_test.h"

#include "host/document/shape.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Fill;

TEST(AccentsApart, partsOfABarThatHaveMetInOneHueGoByTheirOwnNamesAgain)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    std::vector<Shape*> parts;
    float top = 100;
    for (const float height : {120.f, 90.f, 30.f}) {
        parts.push_back(&made.shape().at(100, top, 180, height).text("Wages").lastShape());
        parts.back()->setFill(Fill::solid(accent(int(parts.size()))));
        top += height;
    }
    const AccentsApart before(colored::thingsOf(made.on(1), made.on(1).themeAgent().interpreter()));
    parts[0]->setFill(Fill::solid(accent(2)));

    before.keep(made.on(1));

    for (const int number : {1, 2, 3})
        EXPECT_EQ(parts[size_t(number) - 1]->fill(), Fill::solid(accent(number)));
}
