// Reports of how the start of an application from a page went. Only a sample of all devices sends them.
#pragma once

#include <QString>
#include <QVariantMap>

enum class AppRunStatus { NoApplication = 0, NoApplicationManager = 2 };

bool isAppRunReportEnabled();
QString appRunStatusText(int code); // "failed" for an unknown one
inline QString appRunStatusText(AppRunStatus status)
{
    return appRunStatusText(static_cast<int>(status));
}

void postAppRunEvent(const QString& appId, const QString& operation, const QString& result, const QString& source);
// One of a run's events. The run is kept in the parameters of its application context.
void postAppRunSessionEvent(QVariantMap& run, const QString& appId, const QString& operation, const QString& result,
                            const QString& source);
