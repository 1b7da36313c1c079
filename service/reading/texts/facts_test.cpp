/*
 * Runs factsIn over short texts and compares each of its four lists, joined by blanks, with what
 * is expected.
 */
#include "service/reading/texts/facts.h"

#include <gtest/gtest.h>

TEST(FactsOfTexts, areFoundAsTheyAreWritten)
{
    // Fields left out are empty strings, so a row also claims that nothing else is found: "12
    // March 2024" must give no year, and "2019-2024" neither years nor a telephone number.
    const struct {
        const char* text;
        QString years, telephoneNumbers, mails, companies;
    } cases[] = {
        {"Annual review 2024", "2024"},
        {"2024年度总结\r2025年展望", "2024 2025"},
        {"12 March 2024", ""},
        {"2024年3月12日", ""},
        {"2024-03-12", ""},
        {"Room 12024, 1850 beds, 3.2019", ""},
        {"From 2019 to 2024", "2019 2024"},
        {"Tel: +49 (0)30 123456-78", "", "+49 (0)30 123456-78"},
        {"电话：010-8888 6666", "", "010-8888 6666"},
        {"Call 5551234 now", "", "5551234"},
        {"ada.rowan@garden.example.org", "", "", "ada.rowan@garden.example.org"},
        {"Sales: 1234567 EUR, $12345678, 1 234 567", ""},
        {"2019-2024", ""},
        {"Rowan & Sons Ltd", "", "", "", "Rowan & Sons Ltd"},
        {"Company: Green Beds GmbH", "", "", "", "Green Beds GmbH"},
        {"绿色花园有限公司", "", "", "", "绿色花园有限公司"},
        {"We keep good company", "", "", "", ""},
    };
    for (const auto& one : cases) {
        const Facts facts = factsIn(QString::fromUtf8(one.text));
        // The text is printed on failure, since the rows have no names to tell them apart.
        EXPECT_EQ(facts.years.join(' '), one.years) << one.text;
        EXPECT_EQ(facts.telephoneNumbers.join(' '), one.telephoneNumbers) << one.text;
        EXPECT_EQ(facts.mails.join(' '), one.mails) << one.text;
        EXPECT_EQ(facts.companies.join(' '), one.companies) << one.text;
    }
}
