/*
 * Signs the user in with the online service, keeps what the reply says and tells the listeners.
 * signIn() posts the user's name, take() turns the reply into id, cookie, memberships and a login
 * provider, and signOut() clears all of these. Being signed in means having a user id. The
 * provider adds token and cookie to requests, and each of its methods first asks mayCarryLogin(),
 * so that other hosts don't receive them.
 */
#include "host/addons/kpomraaccount.h"

#include "host/net/kcommonhttpaccess.h"
#include "host/net/networkmanager.h"
#include "host/runtime/addresses.h"
#include "host/runtime/appinfo.h"
#include "host/runtime/kdomainmgr.h"
#include "host/runtime/runtime.h"

#include <QJsonDocument>
#include <QJsonObject>
#include <QNetworkCookie>
#include <QNetworkCookieJar>
#include <QTimer>

#include <pwd.h>
#include <unistd.h>

namespace
{

constexpr int SignInTimeout = 10000;

bool mayCarryLogin(const QUrl& url)
{
    return secureUrl(url) && isServiceHost(url);
}

// A user without an entry in the password database is named by the number: user id 1000 gives
// "1000".
QString loginName()
{
    const passwd* user = getpwuid(getuid());
    return user ? QString::fromLocal8Bit(user->pw_name) : QString::number(getuid());
}

} // namespace

KPomraLoginProvider::KPomraLoginProvider(const QString& token, const QString& cookie)
    : m_token(token)
    , m_cookie(cookie)
{
}

void KPomraLoginProvider::setHeaders(const QUrl& url, QVariantMap& headers) const
{
    if (mayCarryLogin(url))
        headers.insert(QStringLiteral("X-Pop-Token"), m_token);
}

void KPomraLoginProvider::setCookie(const QUrl& url, QVariantMap& headers) const
{
    if (mayCarryLogin(url))
        headers.insert(QStringLiteral("Cookie"), m_cookie);
}

void KPomraLoginProvider::setRequestHeaders(QNetworkRequest& request) const
{
    if (!mayCarryLogin(request.url()))
        return;
    request.setRawHeader("X-Pop-Token", m_token.toUtf8());
    request.setRawHeader("Cookie", m_cookie.toUtf8());
}

void KPomraLoginProvider::fillCookieJar(const QUrl& url, QNetworkCookieJar& jar) const
{
    if (!mayCarryLogin(url))
        return;
    // The text is split first because parseCookies() would read what follows a ";" as attributes
    // of the same cookie. From "a=1; b=2" come two cookies, a and b.
    for (const QString& cookie : m_cookie.split(QLatin1Char(';'), Qt::SkipEmptyParts))
        jar.setCookiesFromUrl(QNetworkCookie::parseCookies(cookie.trimmed().toUtf8()), url);
}

KPomraAccount::KPomraAccount()
    : m_network(new NetworkManager(this))
{
}

KPomraAccount::~KPomraAccount() = default;

void KPomraAccount::signIn(const QVariantMap& options, std::function<void()> done)
{
    const KDomainMgr* domains = KDomainMgr::instance();
    const QUrl url((domains ? domains->getDomainUrl(QStringLiteral("home")) : QString()) +
                   QStringLiteral("/standin/signin"));
    if (!secureUrl(url)) {
        // Put off to the event loop, so that done runs after signIn() has returned, as it does
        // when a request is sent.
        if (done)
            QTimer::singleShot(0, this, std::move(done));
        return;
    }

    QNetworkRequest request(url);
    request.setRawHeader("Content-Type", "application/json");
    // The login name stands in only when the option is absent; an empty "user" is sent as it is.
    const QJsonObject body{{QStringLiteral("user"), options.value(QStringLiteral("user"), loginName()).toString()}};
    auto* access = new KCommonHttpAccess(m_network->post(request, QJsonDocument(body).toJson(QJsonDocument::Compact)),
                                         QString(), SignInTimeout);
    access->setParent(this);
    // The reply is taken in before done runs, so that done sees the new state. The access object
    // is still emitting its signal here, hence deleteLater() instead of delete.
    connect(access, &KCommonHttpAccess::done, this, [this, done](KCommonHttpAccess* access) {
        if (!access->isNetworkError() && !access->isTimeout())
            take(access->rawResult());
        access->deleteLater();
        if (done)
            done();
    });
    access->go();
}

void KPomraAccount::take(const QByteArray& reply)
{
    const QJsonObject user = QJsonDocument::fromJson(reply).object();
    const QString id = user.value(QLatin1String("userId")).toString();
    // A reply without a user id changes nothing: whoever was signed in before stays so, and no
    // listener is told.
    if (id.isEmpty())
        return;

    m_userId = id;
    m_cookie = user.value(QLatin1String("cookie")).toString();
    m_memberships.clear();
    const QJsonObject memberships = user.value(QLatin1String("memberships")).toObject();
    for (auto membership = memberships.begin(); membership != memberships.end(); ++membership)
        m_memberships.insert(membership.key(), QDateTime::fromString(membership.value().toString(), Qt::ISODate));
    // This deletes the previous provider, as signOut() does, so a pointer from loginProvider()
    // must not be kept across either.
    m_provider = std::make_unique<KPomraLoginProvider>(user.value(QLatin1String("token")).toString(), m_cookie);
    KQUARXUserInfo::setUserId(id);
    tell();
}

void KPomraAccount::signOut()
{
    if (!isSignedIn())
        return;
    m_userId.clear();
    m_cookie.clear();
    m_memberships.clear();
    m_provider.reset();
    KQUARXUserInfo::setUserId({});
    tell();
}

void KPomraAccount::addUserInfoEvent(IUserInfoEvent* listener)
{
    m_listeners.add(listener);
}

void KPomraAccount::removeUserInfoEvent(IUserInfoEvent* listener)
{
    m_listeners.remove(listener);
}

void KPomraAccount::tell()
{
    // The state is read once before the round, so all listeners of it hear the same value.
    m_listeners.forEach([signedIn = isSignedIn()](IUserInfoEvent* listener) { listener->onUserInfoChanged(signedIn); });
}

KPomraAccount* pomraAccount()
{
    Runtime* runtime = Runtime::instance();
    return runtime ? runtime->service<KPomraAccount>() : nullptr;
}
