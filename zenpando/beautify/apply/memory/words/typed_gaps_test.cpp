#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(TypedGaps, wordsBelowAPictureStayBelowIt)
{
    const TestRuntime runtime;
    testApplication();
    const std::pair<float, bool> cases[] = {{22, false}, {25, false}, {22, true}, {25, true}};
    for (const auto& [size, inLines] : cases) {
        Deck made = deck().slide(LayoutBlank).textBox("Apples" + QString("\r").repeated(10) + "Pears");
        const TextRange words = made.at(20, 20, 400, 400).lastShape().textFrame().textRange();
        words.font().setSize(24);
        words.paragraphFormat().setRuleBefore(inLines);
        words.paragraphFormat().setSpaceBefore(inLines ? 0.2f : 4);
        const auto middle = [&] {
            const TextRange last = words.paragraph(words.paragraphCount());
            return last.boundTop() + last.boundHeight() / 2;
        };
        const double former = middle();
        made.picture(plainImage(Qt::darkGreen)).at(30, 70, 300, former - 90);

        const auto change = [&] { return words.font().setSize(size); };
        ASSERT_EQ(made.tool().change([&] { return changeLook({&made.on(1)}, SlideMemory::Fonts, change); }), S_OK);
        EXPECT_NEAR(middle(), former, 1.5) << size << inLines;
    }
}
