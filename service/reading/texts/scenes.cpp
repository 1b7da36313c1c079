/*
 * Sorts a text by keywords: sceneOf takes the subject with the most hits, isFestive needs just
 * one. The patterns heed case, so the text must come in lower case.
 */
#include "service/reading/texts/scenes.h"

#include <QRegularExpression>

QString sceneOf(const QString& lowerCaseText)
{
    static const std::pair<const char*, QRegularExpression> scenes[] = {
        {"education", QRegularExpression("lesson|school|student|teach|learn|course|教学|课程|学生")},
        {"business", QRegularExpression("revenue|market|sales|customer|quarter|budget|市场|销售|业绩")},
        {"technology", QRegularExpression("software|data|system|network|engineer|技术|数据|系统")},
        {"health", QRegularExpression("patient|medical|health|doctor|健康|医疗")},
    };
    QString scene = "general";
    // Without a hit it stays "general"; on a tie the earlier entry wins, as a later one needs
    // more.
    int most = 0;
    for (const auto& [name, words] : scenes) {
        if (const int count = lowerCaseText.count(words); count > most) {
            most = count;
            scene = name;
        }
    }
    return scene;
}

bool isFestive(const QString& lowerCaseText)
{
    // "celebrat" is open at its end for "celebrate" and "celebration"; "party" must be a whole
    // word, which leaves out "counterparty".
    static const QRegularExpression words(
        "new year|festival|celebrat|\\bparty\\b|birthday|holiday|kindergarten|children|\\bkids\\b|"
        "春节|新年|中秋|端午|节日|庆典|生日|传统|国风|儿童|幼儿");
    return lowerCaseText.contains(words);
}
