#include "host/runtime/addresses.h"

#include "host/runtime/folders.h"
#include "host/runtime/hostconfig.h"
#include "host/runtime/localpaths.h"

#include <algorithm>

namespace
{
constexpr int LongestAddress = 4096;
constexpr int HttpPort = 80;
constexpr int HttpsPort = 443;

int portOf(const QUrl& url)
{
    return url.port(url.scheme() == QLatin1String("https") ? HttpsPort : HttpPort);
}

bool hasHost(const QUrl& url, const QUrl& other)
{
    return url.host() == other.host() || (isThisMachine(url.host()) && isThisMachine(other.host()));
}

bool isAddonFile(const QUrl& url)
{
    return url.isLocalFile() && url.host().isEmpty() &&
           LocalPaths::inside(ovrt::dirs::resources(QStringLiteral("zenpando")), url.toLocalFile());
}

bool isAddonResource(const QUrl& url)
{
    return url.scheme() == QLatin1String("qrc") && url.host().isEmpty() &&
           url.adjusted(QUrl::NormalizePathSegments).path().startsWith(QLatin1String("/web/"));
}
} // namespace

bool ovrt::ovsafe::KProcess::checkUrl(const QString& text)
{
    if (text.isEmpty() || text.size() > LongestAddress)
        return false;
    if (std::any_of(text.begin(), text.end(), [](QChar c) { return c.category() == QChar::Other_Control; }))
        return false;
    const QUrl url(text);
    const bool isWeb = url.scheme() == QLatin1String("http") || url.scheme() == QLatin1String("https");
    return url.isValid() && isWeb && !url.host().isEmpty() && url.userInfo().isEmpty();
}

bool secureUrl(const QUrl& url)
{
    if (!ovrt::ovsafe::KProcess::checkUrl(url.toString(QUrl::FullyEncoded)))
        return false;
    if (url.scheme() == QLatin1String("https"))
        return true;
    const QList<QUrl> services = HostConfig::instance().domainAddresses();
    return isThisMachine(url.host()) && std::any_of(services.begin(), services.end(), [&](const QUrl& service) {
               return isThisMachine(service.host()) && portOf(service) == portOf(url);
           });
}

bool secureUrl(const QString& url)
{
    return ovrt::ovsafe::KProcess::checkUrl(url) && secureUrl(QUrl(url));
}

bool isModulePage(const QUrl& url)
{
    if (isAddonFile(url) || isAddonResource(url))
        return true;
    const QUrl server(HostConfig::instance().domain(QStringLiteral("pomraclientweb")));
    return secureUrl(server) && secureUrl(url) && url.scheme() == server.scheme() && url.host() == server.host() &&
           portOf(url) == portOf(server);
}

bool isServiceHost(const QUrl& url)
{
    const QList<QUrl> services = HostConfig::instance().domainAddresses();
    return std::any_of(services.begin(), services.end(), [&](const QUrl& service) { return hasHost(url, service); });
}

bool isThisMachine(const QString& host)
{
    return host == QLatin1String("127.0.0.1") || host == QLatin1String("::1") || host == QLatin1String("localhost") ||
           host.endsWith(QLatin1String(".localhost"));
}

QString ovolite::getDomainFromUrl(const QString& text)
{
    return QUrl(text).host();
}
