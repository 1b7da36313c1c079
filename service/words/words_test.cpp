#include "service/words/iconchoice.h"

#include <QFile>
#include <QJsonDocument>
#include <QJsonObject>

#include <gtest/gtest.h>

namespace
{

const QString folder = "bin/service-data";

std::string iconsFor(const QStringList& texts)
{
    static const Glossary glossary(folder);
    QFile list(folder + "/icons.json");
    list.open(QIODevice::ReadOnly);
    QStringList names;
    for (const QJsonObject& icon : chooseIcons(texts, QJsonDocument::fromJson(list.readAll()).array(), glossary))
        names += icon["id"].toString();
    return names.join(' ').toStdString();
}

} // namespace

TEST(Words, translatesHeadings)
{
    const Glossary glossary(folder);
    const std::pair<const char*, const char*> cases[] = {
        {"项目背景", "Project Background"},
        {"2024年工作总结", "2024 Work Summary"},
        {"市场分析：中国", "Market Analysis: China"},
        {"团队与预算", "Team and Budget"},
        {"Our plan", "Our plan"},
        {"魑魅项目", "Chī mèi xiàng mù"},
    };
    for (const auto& [text, english] : cases)
        EXPECT_EQ(glossary.english(text).toStdString(), english);
}

TEST(Words, findIcons)
{
    const std::pair<QStringList, const char*> cases[] = {
        {{"Budget", "Team", "Schedule"}, "calculator people calendar"},
        {{"预算", "团队", "进度"}, "calculator people kanban"},
        {{"Meetings in May", "Cars"}, "calendar-event car-front"},
        {{"Qwerty", "Xyzzy"}, "check-circle check-circle"},
        {{"Team", "Team", "Team"}, "people check-circle check-circle"},
    };
    for (const auto& [texts, icons] : cases)
        EXPECT_EQ(iconsFor(texts), icons);
}
