/*
 * Tests the way from typed text to a tip: the sorting of texts into model types, the limits on how
 * often tips come, and the tip itself beside its slide. The limits are tested with stored counts
 * and a made-up answer of the service, without asking it. The last test goes through edit events,
 * so text must change between their start and end.
 */
#include "host/runtime/settings.h"
#include "host/shell/kxview.h"
#include "zenpando/beautify/pageapi/pageapi_test.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/ksceneevent.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/scene/tips/ksceneballoonsconfigs.h"
#include "zenpando/scene/tips/kscenebeautifytipsassistant.h"
#include "zenpando/scene/tips/kxscenetips.h"

#include <QDate>
#include <QPushButton>

TEST(SceneTips, comeForDatesAndPercentages)
{
    const struct {
        const char* texts;
        const char* model;
    } cases[] = {
        {"Founded 1998\nListed in 2007\nToday, 2024, in ten countries", "timeline"},
        {"2021-03 plan, 2021-09 build, 2022-01 open", "timeline"},
        {"1998年成立，2007年上市，2024年全球化", "timeline"},
        {"3月5日 启动\n4月12日 评审\n6月1日 发布", "timeline"},
        {"Founded 1998, listed 2007", ""},
        {"1250.5 of 19990 and 20231", ""},
        {"37.5% of users, 62.5 % of sales", "numdgm"},
        {"增长了12％，下降了8％", "numdgm"},
        {"Only 50% of them", ""},
        {"", ""},
    };
    // The near misses matter most: two years are one short of a timeline, one percentage is one
    // short of a diagram, and 19990 and 20231 are too long for years.
    for (const auto& one : cases)
        EXPECT_EQ(modelOfTexts(one.texts), one.model) << one.texts;
}

class RareTips : public WithPageApi
{
protected:
    // "numdgm" has room for 9 everywhere, so in a test with it only the total can be what stops a
    // tip.
    static QByteArray limits(int week, int day, int process, int totalOfWeek)
    {
        return QStringLiteral(R"({"result": "ok", "data": {"timeline": {"weekly": %1, "daily": %2, "process": %3},
            "numdgm": {"weekly": 9, "daily": 9, "process": 9}, "total": {"weekly": %4, "daily": 9, "process": 9}}})")
            .arg(week)
            .arg(day)
            .arg(process)
            .arg(totalOfWeek)
            .toUtf8();
    }
    // The counts are a text with the week's number first and the day's after it; the day's may be
    // left out, as in "3".
    static void store(const QString& week, const QString& day, const QString& counts)
    {
        ovrt::KPluginsSettings settings;
        settings.beginGroup(getModuleAppTag());
        settings.beginGroup("sceneballoons");
        settings.setValue("weekly", week);
        settings.setValue("daily", day);
        settings.setValue("timeline", counts);
    }
};

TEST_F(RareTips, comeNoMoreOftenThanTheServiceAllows)
{
    const QDate date = QDate::currentDate();
    // dayOfWeek() is 1 on Monday, so a Wednesday, 3, goes back by 1 - 3 = -2 days.
    const QString monday = date.addDays(1 - date.dayOfWeek()).toString(Qt::ISODate);
    const QString today = date.toString(Qt::ISODate);
    const struct {
        QString week;
        QString day;
        const char* counts;
        int allowed;
    } cases[] = {{monday, today, "1,1", 0},
                 {monday, "2001-01-01", "1,1", 1},
                 {monday, "2001-01-01", "3", 0},
                 {"2001-01-01", "2001-01-01", "3,1", 1}};
    for (const auto& one : cases) {
        store(one.week, one.day, one.counts);
        // Made after store(), so that it finds the counts of this case; its own count for the
        // process starts at 0.
        KSceneBalloonsConfigs tips;
        EXPECT_FALSE(tips.canShowTip("timeline")); // nothing is known yet
        tips.readLimits(limits(3, 1, 1, 9));
        // Asking counts, so the second call finds the process limit of 1 used up and the sum is at
        // most 1.
        EXPECT_EQ(int(tips.canShowTip("timeline")) + int(tips.canShowTip("timeline")), one.allowed) << one.counts;
        EXPECT_FALSE(tips.canShowTip("cover"));
    }

    store("2001-01-01", "2001-01-01", "");
    KSceneBalloonsConfigs tips;
    tips.readLimits(limits(9, 9, 9, 2));
    // Three are asked for and the type would allow 9, but the total of 2 a week ends it.
    EXPECT_EQ(int(tips.canShowTip("numdgm")) + int(tips.canShowTip("numdgm")) + int(tips.canShowTip("numdgm")), 2);
}

TEST_F(RareTips, standBesideTheSlideThatWasTypedOn)
{
    const Deck talk = open(deck()
                               .slide()
                               .textBox("Founded 1998, listed 2007")
                               .at(60, 60, 500, 200)
                               .slide()
                               .textBox("1998, 2007, 2024")
                               .at(60, 60, 500, 200)
                               .saved());
    ZenPandoManager* module = ZenPandoManager::instance();
    // An edit as the assistant sees it: it compares the text at the end with that at the
    // beginning.
    const auto write = [&](const QString& text) {
        module->getSceneEvent()->notifyEnterUnitEdit(talk.shape(1, 1).id(), true);
        BEAUTIFYDOCUMENT::setShapeText(&talk.shape(1, 1), text);
        module->getSceneEvent()->notifyEnterUnitEdit(talk.shape(1, 1).id(), false);
    };
    KxSceneTips* tip = KSceneBeautifyTipsAssistant::instance()->tipsForCurrentView();
    ASSERT_TRUE(tip);
    write("Founded 1998, listed in 2007");
    EXPECT_FALSE(tip->isVisible());
    module->getSceneEvent()->notifyEnterUnitEdit(talk.shape(1, 1).id(), true);
    // Slide 2 has three dates and would suit a timeline, but the edit began on slide 1, so its end
    // is ignored.
    talk.on(2).select(); // which nobody has typed on
    module->getSceneEvent()->notifyEnterUnitEdit(talk.shape(1, 1).id(), false);
    turn(5);
    EXPECT_FALSE(tip->isVisible());
    talk.on(1).select();
    write("Founded 1998, listed in 2007, worldwide 2024");
    waitUntil([&] { return tip->isVisible(); }, PatientMs);
    ASSERT_TRUE(tip->isVisible());
    talk.on(2).select();
    // The tip notices the other slide only when the view paints or gets a mouse move, hence the
    // wait.
    waitUntil([&] { return !tip->isVisible(); }, PatientMs);
    EXPECT_FALSE(tip->isVisible());
    talk.on(1).select();
    // Shown directly, so the limits play no part here.
    tip->showTip(talk.on(1).id(), "timeline");

    QStringList answers;
    QObject::connect(tip, &KxSceneTips::okClicked, [&](int slide, const QString& model, const QString& action) {
        answers = QStringList{QString::number(slide), model, action};
    });
    // findChild() gives the first button, which is the one for "try", since the tip makes it
    // before the close button.
    tip->findChild<QPushButton*>()->click();
    EXPECT_EQ(answers, (QStringList{"1", "timeline", "try"}));
    EXPECT_FALSE(tip->isVisible());
}
