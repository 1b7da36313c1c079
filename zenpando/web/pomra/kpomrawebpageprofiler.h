// How long a page takes to show. Its widget marks the moments and asks for one report.
#pragma once

#include <QHash>
#include <QString>

class KPomraWebPageProfiler
{
public:
    explicit KPomraWebPageProfiler(const QString& pageType = {});

    void markBrowserCreated();
    void markLoadRestarted(); // after the error page
    void markLoadFinished();
    void markScriptReady(); // the first time counts

    void reportLoadSucceeded(); // once for each load
    void reportLoadFailed(const QString& reason);

private:
    void send(const QString& type, qint64 end, QHash<QString, QString> values = {}) const;

    // ms since the epoch; 0 for what has not happened yet
    qint64 m_created = 0;
    qint64 m_browserCreated = 0;
    qint64 m_loadStarted = 0;
    qint64 m_loadFinished = 0;
    qint64 m_scriptReady = 0;
    qint64 m_reported = 0;
    QString m_pageType;
};
