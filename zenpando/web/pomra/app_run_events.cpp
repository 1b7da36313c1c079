#include "zenpando/web/pomra/app_run_events.h"

#include "host/runtime/kdcinfoc.h"
#include "host/runtime/settings.h"

#include <QDateTime>
#include <QUuid>

namespace
{
const QString sessionKey = QStringLiteral("sessionid");
const QString lastOperationKey = QStringLiteral("lastoperation");
const QString timestampKey = QStringLiteral("timestamp");

constexpr int FirstSuccess = 1000;

const char* const failures[] = {
    "failed, app object is null",
    "failed, app runner is null",
    "failed, app manager is null",
    "failed, app center app runner is null",
    "failed, app center module is null",
    "failed, appId is empty",
    "failed, params is valid",
    "failed, load cef failed or user cancel the operation",
    "failed, cannot use app store",
    "failed, have no pending task",
    "failed, there are pending tasks",
    "failed, callchain runner is null",
    "failed, need login",
    "failed, launcher was not found",
    "failed, authenticate fail",
    "failed, entry object is null",
    "failed, pre-running environment check failed",
    "failed, task is null",
    "failed, plugin manager is null",
    "failed, load app object failed",
    "failed, cancel load app object",
    "failed, app object is loading",
    "failed, load plugin failed",
    "failed, app store main window is null",
    "failed, app store proxy is null",
    "failed, target command is null",
    "failed, main window is null",
    "failed, launch mode is silent",
    "failed, app center delegate is null",
    "failed, pomra core implement is null",
    "failed, command object is null",
    "failed, child process or client is null",
    "failed, pomra core manager is null",
    "failed, app load window is null",
    "failed, file is null",
    "failed, search app handler is null",
    "failed, framework dll is null",
    "failed, load open app manager dll failed",
    "failed, app entry object is null",
    "failed, start process failed",
    "failed, invoke method failed",
    "failed, launch app failed",
    "failed, no exe",
    "failed, plugin path is invalid",
    "failed, launch widget is null",
    "failed, host window is null",
    "failed, content area is null",
    "failed, launch end",
    "failed, launch app timeout",
    "failed, no clientWidget",
};

const char* const successes[] = {
    "success, start load app object",
    "success, start run app object",
    "success, app runner start run app",
    "success, load app object success",
    "success, launch end",
    "success, is ai preview mode",
    "success, start function operation",
    "success, function operation end",
    "success, start prepare",
    "success, prepare end",
};

QString newSession()
{
    return QUuid::createUuid().toString();
}

void post(QHash<QString, QString> event)
{
    if (KDcInfoC* collector = KDcInfoC::instance())
        collector->postGeneralEvent(QStringLiteral("vas_apprun_monitor"), event);
}
} // namespace

bool isAppRunReportEnabled()
{
    ovrt::KPluginsSettings settings;
    return settings.value(QStringLiteral("kappmgr/isNeedReport")).toBool() ||
           KDcInfoCDetail::getUuid().endsWith(QLatin1Char('4'));
}

QString appRunStatusText(int code)
{
    if (code >= 0 && code < int(std::size(failures)))
        return QLatin1String(failures[code]);
    if (code >= FirstSuccess && code < FirstSuccess + int(std::size(successes)))
        return QLatin1String(successes[code - FirstSuccess]);
    return QStringLiteral("failed");
}

void postAppRunEvent(const QString& appId, const QString& operation, const QString& result, const QString& source)
{
    if (appId.isEmpty() || operation.isEmpty() || result.isEmpty() || !isAppRunReportEnabled())
        return;
    post({{QStringLiteral("appid"), appId},
          {sessionKey, newSession()},
          {lastOperationKey, QString()},
          {QStringLiteral("operation"), operation},
          {QStringLiteral("result"), result},
          {timestampKey, QString::number(QDateTime::currentMSecsSinceEpoch())},
          {QStringLiteral("timeconsumption"), QString()},
          {QStringLiteral("issuccess"), QString()},
          {QStringLiteral("source"), source}});
}

void postAppRunSessionEvent(QVariantMap& run, const QString& appId, const QString& operation, const QString& result,
                            const QString& source)
{
    const QString id = appId.isEmpty() ? run.value(QStringLiteral("app_id")).toString() : appId;
    if (id.isEmpty() || operation.isEmpty() || result.isEmpty() || !isAppRunReportEnabled())
        return;
    if (!run.contains(sessionKey))
        run.insert(sessionKey, newSession());

    const qint64 now = QDateTime::currentMSecsSinceEpoch();
    const qint64 before = run.value(timestampKey, now).toLongLong();
    const bool hasFailed = result.startsWith(QLatin1String("failed"));
    post({{QStringLiteral("appid"), id},
          {sessionKey, run.value(sessionKey).toString()},
          {lastOperationKey, run.value(lastOperationKey).toString()},
          {QStringLiteral("operation"), operation},
          {QStringLiteral("result"), result},
          {timestampKey, QString::number(now)},
          {QStringLiteral("timeconsumption"), QString::number(now - before)},
          {QStringLiteral("issuccess"), hasFailed ? QStringLiteral("0") : QStringLiteral("1")},
          {QStringLiteral("source"), source}});
    run.insert(lastOperationKey, operation);
    run.insert(timestampKey, now);
}
