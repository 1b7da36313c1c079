#include "zenpando/document/description/textinfohelper.h"

#include <gtest/gtest.h>

TEST(TextMasking, keepsTheStructureAndHidesTheWords)
{
    using Type = TextDataType;
    const struct {
        const char* text;
        const char* sent;
        Type type = Type::Other;
        bool keepsThanks = false;
    } cases[] = {
        {"", ""},
        {"1. Introduction to AI", "1. Zzzzzzzzzzzz zz ZZ"},
        {"第一章 市场分析", "第一阿 阿阿阿阿"},
        {"首先，增长", "首先,阿阿"},
        {"Thank you!", "Thank you!", Type::Other, true},
        {"Thank you!", "Zzzzz zzz!"},
        {"Price: 100 USD. 2) next", "Zzzzz: 000 ZZZ. 2) zzzz"},
        {"Chapter 12 Summary", "Chapter 12 Zzzzzzz"},
        {"Our revenue grew 35% in 2023.", "Zzz zzzzzzz zzzz 00% zz 0000."},
        {"Sales Part One", "Zzzzz Part One"},
        {"sales PART TWO", "zzzzz PART TWO"},
        {"Part One of many", "Part One zz zzzz"},
        {"a) first", "a) zzzzz"},
        {"www.example.com", "zzz.zzzzzzz.zzz", Type::Url},
        {"https://example.com", "zzzzz://zzzzzzz.zzz", Type::Url},
        {"2023年", "0000阿", Type::Year},
        {"二〇二三年", "二*阿阿阿", Type::Year},
        {"3月", "3月", Type::Month},
        {"十二月", "十阿阿", Type::Month},
        {"12", "12"},
        {"99999999999999999999", "00000000000000000000"},
        {"August", "Zzzzzz", Type::Month},
        {"Aug.", "Zzz.", Type::Month},
        {"ＡＢＣ　１２", "ABC 12"},
        {"Ｈｅｌｌｏ", "Zzzzz"},
        {"你好，世界", "阿阿,阿阿"},
        {"a\U0001F600é", "a***"},
    };
    for (const auto& one : cases) {
        const QString text = QString::fromUtf8(one.text);
        Type type = Type::Other;
        const QString sent = TextInfoHelper(text, one.keepsThanks).desensitize(&type);
        EXPECT_EQ(sent.toStdString(), one.sent) << one.text;
        EXPECT_EQ(type, one.type) << one.text;
        EXPECT_EQ(sent.size(), text.size()) << one.text;
    }
}

TEST(TextMasking, canOnlyNormalize)
{
    TextDataType type = TextDataType::Other;
    EXPECT_EQ(TextNotDesensitized(QStringLiteral("Ｈｅｌｌｏ ２０２３ 你好，")).desensitize(&type),
              QStringLiteral("Hello 2023 你好,"));
    EXPECT_EQ(TextNotDesensitized("2023").desensitize(&type), "2023");
    EXPECT_EQ(type, TextDataType::Year);
}
