#include "service/endpoints/assistant/intentions.h"

#include <gtest/gtest.h>

#include <QJsonDocument>

TEST(Intentions, areFoundInBothLanguages)
{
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
    };
    for (const auto& one : cases) {
        const Intention found = intentionOf(QString::fromUtf8(one.message), one.inChinese);
        EXPECT_EQ(found.function, one.function) << one.message;
        EXPECT_EQ(found.parameters, QJsonDocument::fromJson(one.parameters).object())
            << one.message << QJsonDocument(found.parameters).toJson().constData();
    }
}
