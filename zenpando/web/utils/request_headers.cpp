#include "zenpando/web/utils/request_headers.h"

#include "host/net/kdownloadparams.h"
#include "host/runtime/addresses.h"
#include "host/runtime/kdcinfoc.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/web/utils/service_urls.h"

#include <QNetworkAccessManager>
#include <QNetworkCookie>
#include <QNetworkCookieJar>
#include <QNetworkRequest>

namespace
{
const QString tokenHeader = QStringLiteral("X-Pop-Token");
const QString cookieHeader = QStringLiteral("Cookie");

const KPomraLoginProvider* loginProvider()
{
    const KPomraAccount* account = getPomraAccount();
    return account ? account->loginProvider() : nullptr;
}

// Managers outlive a login: the cookies of whoever was signed in at the last request go, those of the services stay.
void replaceLogin(QNetworkCookieJar& jar, const QNetworkCookieJar& login, const QUrl& url)
{
    const char lastLogin[] = "lastLogin";
    for (const QNetworkCookie& cookie : jar.property(lastLogin).value<QList<QNetworkCookie>>())
        jar.deleteCookie(cookie);
    const QList<QNetworkCookie> cookies = login.cookiesForUrl(url);
    for (const QNetworkCookie& cookie : cookies)
        jar.insertCookie(cookie);
    jar.setProperty(lastLogin, QVariant::fromValue(cookies));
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
    if (!manager)
        return;
    const KPomraLoginProvider* login = loginProvider();
    QNetworkCookieJar cookies;
    if (login) {
        login->fillCookieJar(request.url(), cookies);
        login->setRequestHeaders(request);
    }
    replaceLogin(*manager->cookieJar(), cookies, request.url());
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
