/*
 * Checks quickTextJson from outside, on boxes made of plain lists of lines. textOf builds an
 * ordinary box, with() changes one value of it, and the first test compares the kind that comes
 * out. For the second, pointsOf turns the ranges back into short strings, so that offsets, levels
 * and marks are all checked against the typed text.
 */
#include "service/reading/texts/quicktext.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QStringList>

#include <gtest/gtest.h>

namespace
{

// Before a line: '>' one level down.
QJsonObject textOf(const QStringList& lines, double size = 20, double top = 200)
{
    QJsonArray text;
    // A copy, since the '>' signs are taken off; the length is counted after that.
    for (QString line : lines) {
        int level = 0;
        for (; line.startsWith('>'); line.remove(0, 1))
            ++level;
        text.append(QJsonObject{{"charCount", line.size()},
                                {"data", line},
                                {"outLine", level},
                                {"font", QJsonArray{QJsonObject{{"fontSize", size}}}}});
    }
    // By default neither the first slide nor the last, with a title placeholder elsewhere: a box
    // becomes the title of its slide only if a case changes that.
    return {{"shapeID", 7},
            {"shapeType", 17},
            {"left", 60},
            {"top", top},
            {"width", 400},
            {"height", 40},
            {"text", text},
            {"lineCount", lines.size()},
            {"slideAttribute", QJsonObject{{"slideCount", 9}, {"activeSlideIndex", 3}, {"isHasTitlePlaceHold", true}}}};
}

QJsonObject with(QJsonObject shape, const char* key, const QJsonValue& value)
{
    // A key that the slide's attributes already have is changed there, others go to the shape.
    // "isMultOutline" is not among the defaults and has to be named to reach the slide.
    if (!shape["slideAttribute"].toObject().contains(key) && QString(key) != "isMultOutline") {
        shape[key] = value;
        return shape;
    }
    QJsonObject around = shape["slideAttribute"].toObject();
    around[key] = value;
    shape["slideAttribute"] = around;
    return shape;
}

// "level:text" of each range, without the mark that goes; '/' where a paragraph is to end.
std::string pointsOf(const QStringList& lines)
{
    // The same text that the offsets count in: one character for each paragraph's mark, and no
    // '>', which textOf removes as well. A case can't use '>' within its words.
    const QString whole = QString(lines.join('\r') + '\r').remove('>');
    QStringList points;
    const QJsonValue ranges = quickTextJson(textOf(lines)).value("text_range");
    for (const QJsonValue range : ranges[0].toArray()) {
        const int start = range[0].toInt(), end = range[1].toInt();
        // Ends are inclusive, hence the 1; the '\r' that comes along is trimmed below.
        QString text = whole.mid(start, end - start + 1);
        // A range without a fourth value gives an empty mark here and false for "split".
        const QString mark = range[3]["bulletCustom"].toString();
        // The mark has to be the very beginning of the range, blanks behind it included, or
        // cutting it by its size would take letters of the text.
        EXPECT_TRUE(text.startsWith(mark));
        points += QString::number(range[2].toInt()) + ':' + text.mid(mark.size()).trimmed() +
                  (range[3]["split"].toBool() ? "/" : "");
    }
    return points.join(" ").toStdString();
}

} // namespace

TEST(QuickText, tellsKindsApart)
{
    // 71 characters without the last blank, so it is too long for a title and has a full stop
    // besides. "It rains." below fails by its full stop alone.
    const QString sentence = "We dig the beds in spring, and then we sow what the neighbours gave us. ";
    const QJsonObject title = with(textOf({"Our garden"}, 30), "placeholderType", 1);
    const QJsonObject heading = textOf({"Our garden"}, 30);
    // Each case differs little from its neighbour, to pin down one rule: "Our garden" at size 30
    // is a "TextTitle" as a placeholder and an "OtherTitle" without, and at size 14 a
    // "SmallTextTitle".
    const std::pair<QJsonObject, const char*> cases[] = {
        {with(title, "activeSlideIndex", 1), "CoverTitle"},
        {with(title, "placeholderType", 3), "CoverTitle"},
        {with(with(textOf({"Thank you!"}, 40), "placeholderType", 3), "activeSlideIndex", 9), "BottomTitle"},
        {title, "TextTitle"},
        {with(textOf({"Our garden"}, 20, 20), "isHasTitlePlaceHold", false), "TextTitle"},
        {heading, "OtherTitle"},
        {textOf({"Our garden"}, 14), "SmallTextTitle"},
        {textOf({sentence}), "OtherText"},
        {textOf({"It rains."}), "OtherText"},
        {textOf({sentence, sentence}), "MultPara"},
        {textOf({"Soil", ">Sand", "Water"}), "MultOutline"},
        {with(textOf({"Soil", "Water"}), "isMultOutline", true), "MultOutline"},
        {with(textOf({"Soil", "Water"}), "rotation", 90), "OtherText"},
        {with(textOf({"Soil", "Water"}), "textAttribute", QJsonObject{{"textOrientation", 5}}), "OtherText"},
    };
    for (const auto& [shape, kind] : cases)
        EXPECT_EQ(quickTextJson(shape)["type"].toString(), kind) << QJsonDocument(shape).toJson().toStdString();
    // A line without letters is no text, so there is no kind to tell.
    EXPECT_TRUE(quickTextJson(textOf({""})).isEmpty());
}

TEST(QuickText, findsPointsAndWhatWasTypedBeforeThem)
{
    // Numbers and bullets go, while letters that name choices and decimals such as "2.5" stay.
    // Numbered lines sink to level 2 below a line that introduces them.
    const std::pair<QStringList, const char*> cases[] = {
        {{"1. Budget", "2. Team", "3. Schedule"}, "1:Budget 1:Team 1:Schedule"},
        {{"- Budget", "- Team"}, "1:Budget 1:Team"},
        {{"1、项目背景", "2、团队"}, "1:项目背景 1:团队"},
        {{"一、背景", "1. 市场", "2. 用户", "二、计划"}, "1:背景 2:市场 2:用户 1:计划"},
        {{"1. Budget", "It is small", "2. Team", "It is large"}, "1:Budget 2:It is small 1:Team 2:It is large"},
        {{"We need:", "1. Soil", "2. Water"}, "1:We need: 2:Soil 2:Water"},
        {{"Jobs:", "1. Dig", "2. Sow", "Tools:", "1. Spade"}, "1:Jobs: 2:Dig 2:Sow 1:Tools: 2:Spade"},
        {{"Our garden in spring", "Jobs:", "1. Dig", "2. Sow"}, "1:Our garden in spring 1:Jobs: 2:Dig 2:Sow"},
        {{"Spring: sow", "Summer: water"}, "1:Spring/ 2:sow 1:Summer/ 2:water"},
        {{"A) Soil", "B) Beans"}, "1:A) Soil 1:B) Beans"},
        {{"Soil", ">1) Sand", ">2) Clay"}, "1:Soil 2:Sand 2:Clay"},
        {{"2.5 tons of soil", "1.5 tons of sand"}, "1:2.5 tons of soil 1:1.5 tons of sand"},
    };
    for (const auto& [lines, points] : cases)
        EXPECT_EQ(pointsOf(lines), points);
}
