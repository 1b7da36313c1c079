#include "zenpando/beautify/apply/memory/words/hidden_texts.h"

#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(HiddenTexts, aCopyBelowTheWordsInSightGoes)
{
    const TestRuntime runtime;
    testApplication();
    for (const auto& [below, count] : {std::pair("Anna, Ben and Carl", 2), {"A forgotten note", 3}}) {
        Deck made = deck().slide(LayoutBlank);
        made.textBox(below).at(100, 300, 300, 40);
        made.shape().at(90, 290, 400, 60).fill(accent(1));
        made.textBox("Members: Anna, Ben and Carl").at(100, 300, 380, 40);
        ASSERT_EQ(made.tool().change([&] { return removeHiddenCopies(made.on(1)); }), S_OK);
        EXPECT_EQ(made.on(1).shapes().count(), count) << below;
    }
}
