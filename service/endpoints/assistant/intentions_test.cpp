/*
 * Runs a table of messages through intentionOf and compares the function number and the parameters
 * with what each row expects. The rows cover plain wishes, refusals and complaints, and requests
 * that must be turned down, in English and in Chinese. One loop serves them, so a new case needs
 * just a new row. The language flag goes with the message and isn't derived from it, so a Chinese
 * row has to set it.
 */
#include "service/endpoints/assistant/intentions.h"

#include <gtest/gtest.h>

#include <QJsonDocument>

TEST(Intentions, areFoundInBothLanguages)
{
    // Function and parameters are checked separately, as neither follows from the other: "Other
    // colours, please" expects function 4 without any color, and "a dark blue theme for a tech
    // talk" expects function 8 with both color and style.
    const struct {
        const char* message;
        bool inChinese;
        int function;
        const char* parameters;
    } cases[] = {
        {"make it blue", false, 4, R"({"color":["blue"]})"},
        {"something greener", false, 4, R"({"color":["green"]})"},
        {"Other colours, please", false, 4, "{}"},
        {"a business look", false, 8, R"({"style":["business"]})"},
        {"a dark blue theme for a tech talk", false, 8, R"({"color":["blue","black"],"style":["tech style"]})"},
        {"friendlier fonts", false, 16, R"({"changefont":["cartoon"]})"},
        {"turn this into steps", false, 2, R"({"action_key":"步骤"})"},
        {"make a diagram of it", false, 2, "{}"},
        {"beautify this slide", false, 1, "{}"},
        {"show me some designs for this slide", false, 32, "{}"},
        {"换成蓝色", true, 4, R"({"color":["蓝色"]})"},
        {"暖一点的颜色", true, 4, R"({"color":["橙色"]})"},
        {"商务风格", true, 8, R"({"style":["商务"]})"},
        {"换个活泼一点的字体", true, 16, R"({"changefont":["卡通"]})"},
        {"把这段文字变成流程图", true, 2, R"({"action_key":"步骤"})"},
        {"美化这一页", true, 1, "{}"},
        {"给这页推荐几个设计", true, 32, "{}"},
        {"What is the weather like in Reading?", false, 0, "{}"}, // no colour in the town
        {"今天天气怎么样", true, 0, "{}"},
        {"", false, 0, "{}"},
        // What somebody has had enough of is not what he wants.
        {"I don't like the blue", false, 4, R"({"color":["red","orange","yellow","green","purple"]})"},
        {"Less blue, more green", false, 4, R"({"color":["green"]})"},
        {"Use green instead of blue", false, 4, R"({"color":["green"]})"},
        {"Can't you make it blue?", false, 4, R"({"color":["blue"]})"},
        {"It's not blue enough", false, 4, R"({"color":["blue"]})"},
        {"don't make it blue", false, 0, "{}"},
        {"my slides are too dark", false, 8, R"({"color":["white"]})"},
        {"a bit lighter, please", false, 8, R"({"color":["white"]})"},
        {"the fonts are too childish", false, 16,
         R"({"changefont":["simple","business","chinese style","gradient style","tech style",
             "literary and artistic freshness"]})"},
        {"我不喜欢蓝色", true, 4, R"({"color":["红色","橙色","黄色","绿色","紫色"]})"},
        {"能不能换成蓝色", true, 4, R"({"color":["蓝色"]})"},
        {"不要蓝色，换成绿色", true, 4, R"({"color":["绿色"]})"},
        {"幻灯片太暗了", true, 8, R"({"color":["白色"]})"},
        // Single things, and colours that have no name here.
        {"delete the red circle on slide 3", false, 0, "{}"},
        {"make only the title red", false, 0, "{}"},
        {"make the title red", false, 0, "{}"},
        {"add a picture of a tree", false, 0, "{}"},
        {"add a diagram of this", false, 2, "{}"},
        {"more contrast", false, 0, "{}"},
        {"make it the colour of honey", false, 4, R"({"color":["yellow"]})"},
        {"make it the colour of a peacock", false, 0, "{}"},
        {"只把标题变成红色", true, 0, "{}"},
        {"删除第三页的红色圆形", true, 0, "{}"},
        {"加一张树的图片", true, 0, "{}"},
        {"提高对比度", true, 0, "{}"},
    };
    for (const auto& one : cases) {
        const Intention found = intentionOf(QString::fromUtf8(one.message), one.inChinese);
        // EXPECT lets the loop go on after a mismatch, so one run shows every failing row. The
        // message is printed because the line number is the same for each of them.
        EXPECT_EQ(found.function, one.function) << one.message;
        // Parsed objects are compared, so spaces and line breaks in the expected JSON don't
        // matter, but the order inside an array does: ["blue","black"] isn't ["black","blue"].
        // JSON with a typing error parses to an empty object and would pass for "{}".
        EXPECT_EQ(found.parameters, QJsonDocument::fromJson(one.parameters).object())
            << one.message << QJsonDocument(found.parameters).toJson().constData();
    }
}
