#include "zenpando/web/pomra/kpomrawebpageprofiler.h"

#include "host/runtime/appinfo.h"
#include "host/runtime/kxloggerlite.h"
#include "zenpando/web/utils/kpomrautils.h"

#include <QDateTime>

namespace
{
qint64 now()
{
    return QDateTime::currentMSecsSinceEpoch();
}

// Empty when one of the two moments has not come.
QString duration(qint64 from, qint64 to)
{
    return from && to ? QString::number(to - from) : QString();
}
} // namespace

KPomraWebPageProfiler::KPomraWebPageProfiler(const QString& pageType)
    : m_created(now())
    , m_pageType(pageType)
{
}

void KPomraWebPageProfiler::markBrowserCreated()
{
    markLoadRestarted();
    m_browserCreated = m_loadStarted;
}

void KPomraWebPageProfiler::markLoadRestarted()
{
    m_loadStarted = now();
    m_loadFinished = m_scriptReady = m_reported = 0;
}

void KPomraWebPageProfiler::markLoadFinished()
{
    m_loadFinished = now();
}

void KPomraWebPageProfiler::markScriptReady()
{
    if (m_scriptReady == 0)
        m_scriptReady = now();
}

void KPomraWebPageProfiler::reportLoadSucceeded()
{
    if (m_reported != 0)
        return;
    m_reported = now();
    if (m_scriptReady == 0)
        m_scriptReady = m_reported;
    send(QStringLiteral("webloadsuc"), m_reported);
}

void KPomraWebPageProfiler::reportLoadFailed(const QString& reason)
{
    send(QStringLiteral("webloadfai"), now(), {{QStringLiteral("error_reason"), reason}});
}

void KPomraWebPageProfiler::send(const QString& type, qint64 end, QHash<QString, QString> values) const
{
    values.insert(QStringLiteral("load_type"), type);
    values.insert(QStringLiteral("cef_time"), duration(m_created, m_browserCreated));
    values.insert(QStringLiteral("webload_time"), duration(m_loadStarted, m_loadFinished));
    values.insert(QStringLiteral("jsinit_time"), duration(m_loadStarted, m_scriptReady));
    values.insert(QStringLiteral("total_time"), duration(m_created, end));
    values.insert(QStringLiteral("version"), QStringLiteral("6.0"));
    values.insert(QStringLiteral("pagetype"), m_pageType);
    values.insert(QStringLiteral("apptype"), ovrt::appName().toLower());
    KPomraUtils::postCommonEvent(QStringLiteral("pomra_common_webpage_perf"), values);

    QString line;
    for (auto value = values.cbegin(); value != values.cend(); ++value)
        line += value.key() + QLatin1Char(':') + value.value() + QStringLiteral("; ");
    KxLoggerLite::writeInfo(QStringLiteral("KPomraWebPageProfiler"), line);
}
