#include "zenpando/web/utils/request_headers.h"

#include "host/net/kdownloadparams.h"
#include "host/runtime/addresses.h"
#include "host/runtime/kdcinfoc.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/web/utils/service_urls.h"

#include <QNetworkAccessManager>
#include <QNetworkRequest>

namespace
{
const QString tokenHeader = QStringLiteral("X-Pop-Token");
const QString cookieHeader = QStringLiteral("Cookie");

const KPomraLoginProvider* loginProvider()
{
    const IKPomraCoreLite* core = getPomraCoreLite();
    const KPomraAccount* account = core ? core->account() : nullptr;
    return account ? account->loginProvider() : nullptr;
}
} // namespace

void setZqClientHeaders(QNetworkRequest& request, const QString& entrance)
{
    const QString client = KDcInfoCDetail::getVersion();
    const QString plugin = getPluginVersion();
    request.setRawHeader("Zq-Client-Type", "personal");
    request.setRawHeader("Zq-Client-Version", client.toUtf8());
    request.setRawHeader("Zq-Client-Plugin-Version", (plugin.isEmpty() ? client : plugin).toUtf8());
    if (!entrance.isEmpty())
        request.setRawHeader("Zq-Client-Entrance", entrance.toUtf8());
}

void applyPomraLoginState(QVariantMap& headers, const QUrl& url)
{
    const KPomraLoginProvider* login = loginProvider();
    if (!login)
        return;
    login->setHeaders(url, headers);
    login->setCookie(url, headers);
}

void applyPomraLoginCookies(QNetworkRequest& request, QNetworkAccessManager* manager)
{
    const KPomraLoginProvider* login = loginProvider();
    if (!manager || !login)
        return;
    login->fillCookieJar(request.url(), *manager->cookieJar());
    login->setRequestHeaders(request);
}

void setPomraLoginHeaders(KDownloadParams& download, const QString& cookie, const QUrl& url)
{
    if (!loginProvider() || !secureUrl(url) || !isServiceHost(url))
        return;
    QVariantMap headers{{cookieHeader, cookie}};
    applyPomraLoginState(headers, url);
    if (!headers.contains(tokenHeader)) {
        download.setCookie(cookie);
        return;
    }
    download.setHeader(tokenHeader, headers.value(tokenHeader).toString());
    download.setCookie(headers.value(cookieHeader).toString());
}
