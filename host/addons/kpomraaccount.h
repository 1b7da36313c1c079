// The user's account with the online services. Signed out until signIn() succeeds.
#pragma once

#include "host/base/sinklist.h"

#include <QDateTime>
#include <QMap>
#include <QNetworkRequest>
#include <QObject>
#include <QVariantMap>

#include <functional>

class NetworkManager;
class QNetworkCookieJar;

// Hears of sign-in and sign-out. Held weakly as long as it is entered.
class IUserInfoEvent
{
public:
    virtual ~IUserInfoEvent() = default;
    virtual void onUserInfoChanged(bool signedIn) = 0;
};

// Marks requests as the user's. Only for addresses that may be sent to and whose host a service is configured under.
class KPomraLoginProvider
{
public:
    KPomraLoginProvider(const QString& token, const QString& cookie);

    void setHeaders(const QUrl& url, QVariantMap& headers) const; // "X-Pop-Token"
    void setCookie(const QUrl& url, QVariantMap& headers) const;  // "Cookie"
    void setRequestHeaders(QNetworkRequest& request) const;
    void fillCookieJar(const QUrl& url, QNetworkCookieJar& jar) const;

private:
    QString m_token;
    QString m_cookie;
};

class KPomraAccount : public QObject
{
    Q_OBJECT

public:
    KPomraAccount();
    ~KPomraAccount() override;

    bool isSignedIn() const { return !m_userId.isEmpty(); }
    QString userId() const { return m_userId; }
    QString cookieText() const { return m_cookie; } // "name=value" joined by ";"
    QMap<QString, QDateTime> memberships() const { return m_memberships; }
    const KPomraLoginProvider* loginProvider() const { return m_provider.get(); } // null when signed out

    // As the option "user", else under the login name of the system.
    // done runs once when the attempt ends, whatever its end: ask isSignedIn() again.
    void signIn(const QVariantMap& options, std::function<void()> done);
    void signOut();

    void addUserInfoEvent(IUserInfoEvent* listener);
    void removeUserInfoEvent(IUserInfoEvent* listener);

private:
    void take(const QByteArray& reply);
    void tell();

    NetworkManager* m_network;
    QString m_userId;
    QString m_cookie;
    QMap<QString, QDateTime> m_memberships;
    std::unique_ptr<KPomraLoginProvider> m_provider;
    SinkList<IUserInfoEvent> m_listeners;
};

KPomraAccount* pomraAccount(); // null when no runtime runs
