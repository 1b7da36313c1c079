#include "zenpando/web/utils/service_urls.h"

#include "host/runtime/appinfo.h"
#include "host/runtime/configvalues.h"
#include "host/runtime/kdcinfoc.h"
#include "host/runtime/kdomainmgr.h"
#include "zenpando/core/moduleresources.h"

#include <QCoreApplication>
#include <QDateTime>
#include <QLocale>
#include <QRegularExpression>

#include <limits>

namespace
{
const char* const apiPaths[] = {
    "/pandov3/match",
    "/pandov3/match/tmpl",
    "/pandov3/fetch/aiicon",
    "/pandov3/fetch/fileurls",
    "/pandov3/fetch/fileurlssig",
    "/pandov3/fetch/tmpldetail",
    "/pandov3/fetch/supporting",
    "/pandov3/feature/download",
    "/pandov3/feature/downloads",
    "/pandov3/feature/stylembs",
    "/pandov3/feature/stylembs/booth",
    "/pandov3/sm/fetch/tmplsInfo/bycattdxs",
    "/pandov3/record/use",
    "/pandov3/multi/scene/match",
    "/pandov3/multi/distribute/limit",
    "/pandov3/multi/feedback/add",
};
} // namespace

QString getDomainUrlWithPath(const QString& key, const QString& path)
{
    const KDomainMgr* domains = KDomainMgr::instance();
    if (key.isEmpty() || !domains || !QCoreApplication::instance())
        return {};
    return domains->getDomainUrl(key) + path;
}

QString makeApiUrl(ApiPath path, ApiProxy proxy)
{
    const QString start =
        proxy == ApiProxy::Easy ? QStringLiteral("/proxy/easy") : QStringLiteral("/proxy/orvik/api/easy");
    return getDomainUrlWithPath(QStringLiteral("pomraapiquarx"), start + QLatin1String(apiPaths[int(path)]));
}

QString getChangeThemeModalUrl()
{
    return getDomainUrlWithPath(
        QStringLiteral("pomraclientweb"),
        ovrt::ovcmc::value(QStringLiteral("PANDOBeautify"), QStringLiteral("ChangeThemeModalPath")));
}

QString webResourceRoot()
{
    return QStringLiteral("qrc:/web");
}

bool isHostApp(const char* name)
{
    return QCoreApplication::applicationName().compare(QLatin1String(name), Qt::CaseInsensitive) == 0;
}

bool isTabroHostApp()
{
    return isHostApp("tabro");
}

bool isQuarxHostApp()
{
    return isHostApp("quarx");
}

const char* getModuleAppTag()
{
    if (isTabroHostApp())
        return "zentabro";
    return isQuarxHostApp() ? "zenquarx" : "zenpando";
}

const char* getProtocolVersion()
{
    return "1.0";
}

QString getClientVersion()
{
    KUserInformation information;
    return failed(_ovo_GetUserInformation(information)) ? QString() : information.version;
}

QString getPluginVersion()
{
    static const QRegularExpression version(QStringLiteral("\\d+\\.\\d+\\.\\d+\\.\\d+"));
    return version.match(getModuleResourceDir()).captured();
}

QString getInfoGuid()
{
    static const QRegularExpression marks(QStringLiteral("[{}-]"));
    return KDcInfoCDetail::getGuid().remove(marks);
}

quint32 currentSecsSinceEpoch()
{
    constexpr qint64 last = std::numeric_limits<quint32>::max();
    return quint32(qMin(QDateTime::currentSecsSinceEpoch(), last));
}

QString httpDateNow()
{
    return QLocale(QLocale::English)
        .toString(QDateTime::currentDateTimeUtc(), QStringLiteral("ddd, dd MMM yyyy HH:mm:ss 'GMT'"));
}
