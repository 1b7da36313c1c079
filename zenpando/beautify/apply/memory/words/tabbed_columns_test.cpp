/*
 * Measures where the words after tabs begin, changes the typeface inside a step of the tool, and
 * expects them at nearly the same place.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"

#include <gtest/gtest.h>

TEST(TabbedColumns, aHeadingStaysAboveItsColumnInLettersOfAnotherWidth)
{
    const TestRuntime runtime;
    testApplication();
    // Both ways, since wider letters can run past a tab stop and narrower ones can end before an
    // earlier one.
    for (const auto& [face, other] : {std::pair("DejaVu Sans", "Carlito"), {"Carlito", "DejaVu Sans"}}) {
        // The longer words have one tab fewer, so another width can shift this heading without
        // shifting the entry below.
        Deck made = deck().slide(LayoutBlank).textBox("How probable\t\tFruit\rFew\t\t\tPears").at(20, 20, 800, 100);
        const TextRange words = made.lastShape().textFrame().textRange();
        words.font().setSize(24);
        words.font().setName(face);
        const text::TextBody& body = *made.lastShape().drawing().textBody();
        // Asks the layout anew at each call, so it serves before and after the change.
        const auto leftOf = [&](const char* word) {
            return body.layout().rectangle(int(body.text().indexOf(word)), 1).left();
        };
        const double heading = leftOf("Fruit"), entry = leftOf("Pears");

        const auto change = [&] { return words.font().setName(other); };
        // Stops here on failure: words whose face never changed could pass the comparisons below.
        ASSERT_EQ(made.tool().change([&] { return changeLook({&made.on(1)}, SlideMemory::Fonts, change); }), S_OK);
        // 20 twips are one point.
        EXPECT_NEAR(leftOf("Fruit"), heading, 20) << face;
        EXPECT_NEAR(leftOf("Pears"), entry, 20) << face;
    }
}
