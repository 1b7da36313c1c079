/*
 * Switches the language to Chinese and fails for each command text, and each reason why a
 * presentation couldn't be opened, that still has nothing but Latin letters.
 */
#include "host/document/presentation.h"
#include "host/runtime/language.h"
#include "host/shell/commandrows.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

namespace
{

// One character from 0x250 on is enough to make this false. An empty text counts as Latin, as
// all_of holds for no characters, so a missing text fails like an untranslated one.
bool isLatin(const QString& text)
{
    return std::all_of(text.begin(), text.end(), [](QChar c) { return c.unicode() < 0x250; });
}

} // namespace

// Whoever adds a command adds its text to the catalogues.
TEST(CommandTexts, areThereInChinese)
{
    TestRuntime runtime;
    ovrt::i18n::setLanguage("zh_CN");
    for (const char* place : {"ribbon", "quick", "quickhelp", "menu", "pane", "status", "list", "feature"}) {
        for (const CommandRow& row : commandRows(place)) {
            EXPECT_FALSE(isLatin(row.text)) << row.text.toStdString();
        }
    }
    ovrt::i18n::setLanguage("en_US");
}

TEST(CommandTexts, sayInChineseWhatIsWrongWithAFile)
{
    TestRuntime runtime;
    ovrt::i18n::setLanguage("zh_CN");
    QString why;
    EXPECT_FALSE(_Presentation::open(QByteArray("no deck"), {}, &why));
    EXPECT_FALSE(isLatin(why)) << why.toStdString();
    EXPECT_FALSE(_Presentation::open(QStringLiteral("/nowhere/deck.pptx"), {}, &why));
    EXPECT_FALSE(isLatin(why)) << why.toStdString();
    ovrt::i18n::setLanguage("en_US");
}
