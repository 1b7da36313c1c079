// What the module tells the telemetry.
#include "host/runtime/kdcinfoc.h"
#include "host/runtime/settings.h"
#include "host/testing/testruntime.h"
#include "zenpando/web/pomra/app_run_events.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/pomra/kpomrawebpageprofiler.h"
#include "zenpando/web/utils/telemetry.h"

#include <QCoreApplication>

#include <gtest/gtest.h>

namespace
{
class Reports : public testing::Test
{
protected:
    Reports()
    {
        KDcInfoC::instance()->setSink([this](const QString& name, const QMap<QString, QString>& fields) {
            names.append(name);
            last = fields;
        });
    }
    ~Reports() override { KDcInfoC::instance()->setSink({}); }

    TestRuntime runtime;
    QStringList names;
    QMap<QString, QString> last;
};
} // namespace

TEST_F(Reports, commonEventsNameTheirComponentAndAreMirroredWhenMarked)
{
    KPomraUtils::postCommonEvent("shown", {{"ababab_kpomra_kdc_all_event_efefef", "true"}});
    EXPECT_EQ(names, QStringList{"shown"});
    EXPECT_EQ(last["component"], QCoreApplication::applicationName().toLower());

    KPomraUtils::postCommonEvent("marked", {{"component", "own"}, {"ababab_kpomra_kdc_all_event_efefef", "1"}});
    EXPECT_EQ(names, (QStringList{"shown", "marked", "pomra_commonality_data_pomrasvr"}));
    EXPECT_EQ(last["component"], "own");
    EXPECT_EQ(last["sub_event_id"], "marked");
}

TEST_F(Reports, aPageReportsItsSuccessOnceForEachLoad)
{
    KPomraWebPageProfiler page("pane");
    page.reportLoadFailed("no browser");
    EXPECT_EQ(last["load_type"], "webloadfai");
    EXPECT_EQ(last["error_reason"], "no browser");
    EXPECT_EQ(last["cef_time"] + last["webload_time"] + last["jsinit_time"], "");
    EXPECT_NE(last["total_time"], "");

    page.markBrowserCreated();
    runEvents(5);
    page.markLoadFinished();
    page.reportLoadSucceeded();
    page.reportLoadSucceeded();
    EXPECT_EQ(names.size(), 2);
    EXPECT_EQ(last["load_type"], "webloadsuc");
    EXPECT_EQ(last["pagetype"], "pane");
    EXPECT_GE(last["webload_time"].toInt(), 5);
    EXPECT_GE(last["jsinit_time"].toInt(), last["webload_time"].toInt()); // the script never said that it runs

    page.markLoadRestarted();
    page.reportLoadSucceeded();
    EXPECT_EQ(names.size(), 3);
}

TEST_F(Reports, runsOfApplicationsAreReportedBySomeDevicesOnly)
{
    KHostRegistry().setValue("uuid", "0123");
    postAppRunEvent("app", "open", "success", "");
    EXPECT_EQ(names, QStringList());

    KHostRegistry().setValue("uuid", "1234");
    postAppRunEvent("app", "open", "success", "");
    EXPECT_EQ(names, QStringList{"vas_apprun_monitor"});
    postAppRunEvent("", "open", "success", "");
    EXPECT_EQ(names.size(), 1);

    KHostRegistry().setValue("uuid", "0123");
    ovrt::KPluginsSettings().setValue("kappmgr/isNeedReport", true);
    QVariantMap run{{"app_id", "app"}};
    postAppRunSessionEvent(run, "", "open", "failed, no src", "page");
    EXPECT_EQ(last["appid"], "app");
    EXPECT_EQ(last["lastoperation"], "");
    EXPECT_EQ(last["timeconsumption"], "0");
    EXPECT_EQ(last["issuccess"], "0");
    const QString session = last["sessionid"];
    runEvents(5);
    postAppRunSessionEvent(run, "other", "run", "Failed", "");
    EXPECT_EQ(last["appid"], "other");
    EXPECT_EQ(last["sessionid"], session);
    EXPECT_EQ(last["lastoperation"], "open");
    EXPECT_GE(last["timeconsumption"].toInt(), 5);
    EXPECT_EQ(last["issuccess"], "1");
}

TEST_F(Reports, statusTexts)
{
    const struct {
        int code;
        const char* text;
    } cases[] = {
        {0, "failed, app object is null"},
        {12, "failed, need login"},
        {29, "failed, pomra core implement is null"},
        {49, "failed, no clientWidget"},
        {50, "failed"},
        {-1, "failed"},
        {999, "failed"},
        {1009, "success, prepare end"},
        {1010, "failed"},
        {1000, "success, start load app object"},
    };
    for (const auto& one : cases)
        EXPECT_EQ(appRunStatusText(one.code), one.text);
}

TEST_F(Reports, stepsAreTimedOnce)
{
    DurationMap durations;
    qint64 first = 0;
    {
        const ScopedDurationTimer outer(&durations, "match");
        runEvents(10);
        {
            const ScopedDurationTimer inner(&durations, "match");
        }
        first = durations["match"].total;
        runEvents(10);
    }
    EXPECT_GE(first, 10);
    EXPECT_EQ(durations["match"].total, first); // what came after the inner one is not counted
    updateDuration(durations, "match", DurationChange::Subtract, first);
    updateDuration(durations, "new", DurationChange::Subtract, 7);
    addDuration(durations, "new", 5);
    const ScopedDurationTimer nowhere(nullptr, "match");

    QMap<QString, QString> texts;
    durationsToText(durations, texts);
    EXPECT_EQ(texts, (QMap<QString, QString>{{"match", "0"}, {"new", "12"}}));
    EXPECT_EQ(makeEventArgs({{"a", "1"}, {"b", ""}}), (EventArgs{{"a", "1"}}));
}
