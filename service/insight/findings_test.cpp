#include "service/insight/findings.h"

#include "service/insight/figures.h"

#include <gtest/gtest.h>

namespace
{

QString said(const QString& table)
{
    QStringList texts;
    for (const Finding& finding : findingsIn(table))
        texts.append(finding.text);
    return texts.join(" / ");
}

} // namespace

TEST(Figures, areReadAsTheyAreWritten)
{
    const struct {
        const char* text;
        bool decimalComma;
        double value;
        const char* unit;
    } cases[] = {{"1,234.5", false, 1234.5, ""}, {"1.234,5", true, 1234.5, ""}, {"1.234.567", true, 1234567, ""},
                 {"(12)", false, -12, ""},       {"−5 %", false, -5, "%"},      {"¥3万", false, 30000, "¥万"},
                 {"$1.2", false, 1.2, "$"},      {"40 kg", false, 40, "kg"},    {"12'500", false, 12500, ""},
                 {"1 250", false, 1250, ""},     {"+7", false, 7, ""},          {"76.1 ± 0.3 %", false, 76.1, "%"},
                 {"USD 5", false, 5, "USD"},     {"US$5*", false, 5, "US$"}};
    for (const auto& one : cases) {
        const std::optional<Figure> figure = readFigure(one.text, one.decimalComma);
        ASSERT_TRUE(figure) << one.text;
        EXPECT_DOUBLE_EQ(figure->value, one.value) << one.text;
        EXPECT_EQ(figure->unit, QString::fromUtf8(one.unit)) << one.text;
    }
    for (const char* text : {"", "north", "3 to 5", "12.05.2024", "Room 12 in the new house", "-", "Oak-2", "B12"})
        EXPECT_FALSE(readFigure(text, false)) << text;
    EXPECT_TRUE(hasDecimalCommas({"3,5", "1.250"}));
    EXPECT_FALSE(hasDecimalCommas({"1,250", "3.5"}));
}

TEST(Findings, areTrueOfTheCells)
{
    const struct {
        const char* table;
        const char* said;
    } cases[] = {
        // Times down, and the same times across.
        {"Quarter|Sales||Q1|10||Q2|30||Q3|20||Q4|25",
         "Sales rose from 10 in Q1 to 25 in Q4 (+150 %) / "
         "Sales is highest for Q2 (30) and lowest for Q1 (10) / Sales moves most from Q1 (10) to Q2 (30)"},
        {"|Q1|Q2|Q3||Sales|10|30|20", "Sales rose from 10 in Q1 to 20 in Q3 (+100 %) / "
                                      "Sales is highest for Q2 (30) and lowest for Q1 (10)"},
        // A total takes no part, by its label or as the sum.
        {"City|Shops||Bonn|5||Köln|20||Trier|15||Total|40",
         "Shops is highest for Köln (20) and lowest for Bonn (5) / Köln makes up 50 % of the sum of Shops"},
        {"City|Shops||Bonn|5||Köln|20||Trier|15||In the west|40",
         "Shops is highest for Köln (20) and lowest for Bonn (5) / Köln makes up 50 % of the sum of Shops"},
        // Percentages are never added, and change by points; no percent of a base of nothing.
        {"Year|Share||2021|12 %||2022|15 %||2023|9 %", "Share fell from 12 % in 2021 to 9 % in 2023 (-3 points) / "
                                                       "Share is highest for 2022 (15 %) and lowest for 2023 (9 %)"},
        {"Year|Profit||2021|-5||2022|0||2023|8",
         "Profit rose from -5 in 2021 to 8 in 2023 / Profit is highest for 2023 (8) and lowest for 2021 (-5)"},
        // Of several rows the one that has moved most, and how they stand in the end.
        {"Item|2026|2027|2028|Total||Soil|42|9|10|61||Beds|60|15|6|81||Water|11|8|8|27",
         "Beds fell from 60 in 2026 to 6 in 2028 (-90 %) / Beds is ahead in 2 of 3 / "
         "In 2028, Soil is highest (10) and Beds lowest (6)"},
        {"类别|Vegetables||June|42||July|118", "Vegetables rose from 42 in June to 118 in July (+181 %) / "
                                               "Vegetables is highest for July (118) and lowest for June (42)"},
        // A hundred in each row: nobody has to say that these are percentages.
        {"|2000|2008||Yes|34|26||No|66|74",
         "Yes fell from 34 in 2000 to 26 in 2008 (-8 points) / No is ahead throughout / "
         "Yes is highest for 2000 (34) and lowest for 2008 (26)"},
        // Ties, gaps and columns that measure nothing.
        {"No|Name|Points||1|Ann|7||2|Ben|7||3|Cem|4||4|Dora|",
         "Points is highest for Ann and Ben (7) and lowest for Cem (4) / 3 entries have a value for Points"},
        {"年份|销售额||2021|¥3万||2022|¥4万||2023|¥6万",
         "销售额由2021的¥3万上升到2023的¥6万（+100 %） / 销售额最高的是2023（¥6万），最低的是2021（¥3万）"},
        // Numbers in names are none, and those in cells may say how sure they are.
        {"Model|Accuracy|Speed||Oak-1|81.5 ± 0.4 %|12 ms||Oak-2|86.0 ± 0.2 %|31 ms||Elm-7|79.9 ± 1 %|9 ms",
         "Accuracy is highest for Oak-2 (86.0 ± 0.2 %) and lowest for Elm-7 (79.9 ± 1 %) / Speed is highest for Oak-2 "
         "(31 ms) and lowest for Elm-7 (9 ms)"},
        // Words only, and too little to say anything.
        {"Name|Team||Ann|Sales||Ben|Sales||Cem|Design", "The table lists 3 entries / “Sales” stands there 2 times"},
        {"Name|Team||Ann|Sales||Ben|Sales||Cem|Design|| | ",
         "The table lists 3 entries / “Sales” stands there 2 times"},
        {"No|Task|Who||1|Call|Ann||2|Write letters|Ben||3|Print|Cem",
         "The table lists 3 entries / Most is written about “Write letters”"},
        {"One cell", ""},
        {"A|B", ""},
    };
    for (const auto& one : cases)
        EXPECT_EQ(said(one.table).toStdString(), one.said) << one.table;
}

TEST(Findings, followTheFigures)
{
    EXPECT_TRUE(said("Quarter|A|B||Q1|5|3||Q2|6|4||Q3|7|9").contains("A is ahead in 2 of 3"));
    EXPECT_TRUE(said("Quarter|A|B||Q1|5|30||Q2|6|40||Q3|7|9").contains("B is ahead throughout"));
    QStringList rows{"City|Shops"};
    for (int i = 1; i < 60; ++i)
        rows.append(QString("Town number %1|%2").arg(i).arg(i * i % 57 + 1));
    EXPECT_TRUE(said(rows.join("||")).startsWith("Town number 1 to Town number 59: "));
}
