#include "service/insight/findings.h"

#include "service/insight/figures.h"
#include "service/insight/summaryslide.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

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
        // Years across: each row is told over them, and their sum is no year.
        {"Item|2026|2027|2028|Total||Soil|42|9|10|61||Beds|60|15|6|81||Water|11|8|8|27",
         "Soil fell from 42 in 2026 to 10 in 2028 (-76 %) / Beds fell from 60 in 2026 to 6 in 2028 (-90 %) / "
         "Water fell from 11 in 2026 to 8 in 2028 (-27 %)"},
        // What a chart shows on one scale is compared: the one that has moved most, and how they stand in the end.
        {"类别|Soil|Beds|Water||2026|42|60|11||2027|9|15|8||2028|10|6|8",
         "Beds fell from 60 in 2026 to 6 in 2028 (-90 %) / Beds is ahead in 2 of 3 / "
         "In 2028, Soil is highest (10) and Beds lowest (6)"},
        // Columns of a table may count anything.
        {"Year|Hives|Honey in kg|Jars||2026|3|41|80||2027|5|70|130",
         "Hives rose from 3 in 2026 to 5 in 2027 (+67 %) / Honey in kg rose from 41 in 2026 to 70 in 2027 (+71 %) / "
         "Jars rose from 80 in 2026 to 130 in 2027 (+63 %)"},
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
        // One bar has another colour, so that it stands in a series of its own.
        {"类别| | ||Bonn|9| ||Trier| |5||Köln|7| ||Ulm|6| ",
         "The value is highest for Bonn (9) and lowest for Trier (5) / There are 4 values"},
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

TEST(Findings, areMadeOnlyWhereTheyHold)
{
    // A list that is too long for its description arrives without its end.
    QStringList towns{"City|Shops"}, countries{"类别|2005|1995"};
    for (int i = 1; i < 60; ++i) {
        towns.append(QString("Town number %1|%2").arg(i).arg(i * i % 57 + 1));
        countries.append(QString("Country %1|%2|%3").arg(i).arg(90 - i).arg(80 - i));
    }
    const QString cutTowns = towns.join("||"), cutCountries = countries.mid(0, 40).join("||");
    const struct {
        const char* claim;
        QString holds, fails;
    } cases[] = {
        // Times are told from the first to the last, whichever way they stand, and only where that is known.
        {"Sales rose from 10 in 2021 to 30 in 2023", "Year|Sales||2023|30||2022|20||2021|10",
         "Year|Sales||2023|10||2022|20||2021|30"},
        {"Sales fell from", "Month|Sales||Q1 '24|30||Q4 '23|40", "Day|Sales||5/6/24|40||6/5/24|30||4/7/24|50"},
        {"Sales is the same in Q1 and Q3: 5", "Quarter|Sales||Q1|5||Q2|7||Q3|5", "Quarter|Sales||Q1|5||Q2|5||Q3|6"},
        {"(+100 %)", "Year|Sales||2021|10||2022|20", "Year|Sales||2021|-10||2022|20"},
        {"(+6 points)", "Year|Share in %||2021|10||2022|16", "Year|Members||2021|10||2022|16"},
        // Leaders need all that they are compared with, on one scale.
        {"B is ahead throughout", "类别|A|B||Q1|5|30||Q2|6|40||Q3|7|9", "Quarter|A|B||Q1|5|30||Q2|6|40||Q3|7|9"},
        {"A is ahead in 2 of 3", "类别|A|B||Q1|5|3||Q2|6|4||Q3|7|9", "类别|A|B||Q1|5|3||Q2|4|4||Q3|7|9"},
        {"Country 1 is ahead", "类别|2005|1995||Country 1|9|8||Country 2|7|6||Country 3|5|4", cutCountries},
        {"In 2005, Country 1 is highest", "类别|2005|1995||Country 1|9|8||Country 2|7|6||Country 3|5|4", cutCountries},
        // Nameless series are still series; a name may sound like a sum, and two rows may have one name.
        {"The value is highest for Korea (524) and lowest for Mexico (384)",
         "类别| ||Mexico|384||Turkey|408||Korea|524", "类别| ||Mexico|424||Turkey|408||Korea|524"},
        {"The value is highest for Bonn (9)", "类别| | ||Bonn|9| ||Trier|5| ||Köln|7|8||Ulm|6| ",
         "类别| | ||Bonn|9|6||Trier|5|12||Köln|7|8"},
        {"Total pupils rose from 14 in 1995 to 20 in 2010", "类别|Total pupils||1995|14||2003|17||2010|20",
         "类别|Total pupils|Girls||1995|14|6||2003|17|7||2010|20|8"},
        {"Shops is highest for Bonn (9)", "City|Shops||Bonn|9||Trier|5||Köln|7", "City|Shops||Bonn|9||Bonn|5||Köln|7"},
        {"Town number 1 to Town number 59: Shops is highest", cutTowns, "City|Shops||Bonn|9||Trier|5||Köln|7"},
        {"Shops is 5 throughout", "City|Shops||Bonn|5||Trier|5||Köln|5", "City|Shops||Bonn|5||Trier|5||Köln|6"},
        {"Bonn makes up 50 % of the sum", "City|Shops||Bonn|10||Trier|6||Köln|4",
         "City|Average score||Bonn|10||Trier|6||Köln|4"},
        {"Sales moves most from 2022 (20) to 2023 (50)", "Year|Sales||2023|50||2022|20||2021|10||2020|5",
         "Year|Sales||2023|50||2022|20||2021|10||2020|55"},
        {"3 entries have a value for Points", "Name|Points||Ann|7||Ben|7||Cem|4||Dora|",
         "Name|Points||Ann|7||Ben|7||Cem|4||Dora|5"},
        // A chart is no list of words.
        {"The table lists", "Name|Team||Ann|Sales||Ben|Sales", "类别|Team||Ann|Sales||Ben|Sales"},
        {"“Sales” stands there 2 times", "Name|Team||Ann|Sales||Ben|Sales||Cem|Design",
         "Name|Team||Ann|Sales||Ben|Sales||Cem|Design||Dora|Design"},
        {"Most is written about “Write letters”", "No|Task|Who||1|Call|Ann||2|Write letters|Ben||3|Print|Cem",
         "No|Task|Who||1|Call|Ann||2|Write letters|Ben||3|Print everything|Cem"},
    };
    for (const auto& one : cases) {
        EXPECT_TRUE(said(one.holds).contains(one.claim)) << one.claim << "\n" << said(one.holds).toStdString();
        EXPECT_FALSE(said(one.fails).contains(one.claim)) << one.claim << "\n" << said(one.fails).toStdString();
    }
}

TEST(Findings, standWhereTheUserHasRoom)
{
    SlideFile slide = sampleSlide(Chart);
    const QRectF room(240, 40, 660, 460); // beside a strip of the ground
    for (const pugi::xml_node& shape : shapesIn(slide.shapeTree()))
        setBox(shape, placeholderKind(shape) == "title" ? QRectF(240, 40, 660, 60) : QRectF(260, 140, 600, 340));
    makeSummarySlide(slide, {"Honey", {}, {}, {{"Highest", "Honey is highest for 2027"}}}, true);
    for (const pugi::xml_node& shape : shapesIn(slide.shapeTree()))
        EXPECT_TRUE(room.contains(boxOf(shape))) << idOf(shape);
}
