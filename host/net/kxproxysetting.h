// The one proxy of the application. Addresses of this machine are always reached directly.
#pragma once

#include <QMetaType>
#include <QNetworkProxy>
#include <QObject>
#include <QString>

struct KxProxyInfo {
    enum Type { System, None, Http, Socks5 };

    int type = System;
    int port = 0;
    QString hostName;
    QString user;
    QString password;
};
Q_DECLARE_METATYPE(KxProxyInfo)

class KxProxySetting : public QObject
{
    Q_OBJECT
public:
    static KxProxySetting* instance();

    KxProxyInfo getProxyInfo() const { return m_info; }
    void setProxyInfo(const KxProxyInfo& info); // for this process only

    // The type for a network manager of one's own: "none" or "as the application does".
    static QNetworkProxy::ProxyType adaptQtNetworkProxyType(int type);

signals:
    void proxyChange(const KxProxyInfo& info);

private:
    KxProxySetting();

    KxProxyInfo m_info;
};
