#include "host/runtime/language.h"
#include "host/shell/commandrows.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

// Whoever adds a command adds its text to the catalogues.
TEST(CommandTexts, areThereInChinese)
{
    TestRuntime runtime;
    ovrt::i18n::setLanguage("zh_CN");
    for (const char* place : {"ribbon", "quick", "quickhelp", "menu", "pane", "status"}) {
        for (const CommandRow& row : commandRows(place)) {
            const bool isLatin =
                std::all_of(row.text.begin(), row.text.end(), [](QChar c) { return c.unicode() < 0x250; });
            EXPECT_FALSE(isLatin) << row.text.toStdString();
        }
    }
    ovrt::i18n::setLanguage("en_US");
}
