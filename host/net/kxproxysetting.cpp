#include "host/net/kxproxysetting.h"

#include "host/runtime/addresses.h"

#include <mutex>

namespace
{
// Asked from network threads as well.
class ProxyFactory : public QNetworkProxyFactory
{
public:
    void set(const KxProxyInfo& info)
    {
        const std::lock_guard guard(m_lock);
        m_info = info;
    }

    QList<QNetworkProxy> queryProxy(const QNetworkProxyQuery& query) override
    {
        KxProxyInfo info;
        {
            const std::lock_guard guard(m_lock);
            info = m_info;
        }
        if (info.type == KxProxyInfo::None || isThisMachine(query.peerHostName()))
            return {QNetworkProxy::NoProxy};
        if (info.type == KxProxyInfo::System)
            return systemProxyForQuery(query);
        const auto type = info.type == KxProxyInfo::Http ? QNetworkProxy::HttpProxy : QNetworkProxy::Socks5Proxy;
        return {QNetworkProxy(type, info.hostName, static_cast<quint16>(info.port), info.user, info.password)};
    }

private:
    std::mutex m_lock;
    KxProxyInfo m_info;
};

ProxyFactory* factory = nullptr; // the toolkit owns it
} // namespace

KxProxySetting::KxProxySetting()
{
    qRegisterMetaType<KxProxyInfo>("KxProxyInfo");
    factory = new ProxyFactory;
    QNetworkProxyFactory::setApplicationProxyFactory(factory);
}

KxProxySetting* KxProxySetting::instance()
{
    static KxProxySetting* const setting = new KxProxySetting; // as long as the toolkit has the factory
    return setting;
}

void KxProxySetting::setProxyInfo(const KxProxyInfo& info)
{
    m_info = info;
    factory->set(info);
    emit proxyChange(info);
}

QNetworkProxy::ProxyType KxProxySetting::adaptQtNetworkProxyType(int type)
{
    return type == KxProxyInfo::None ? QNetworkProxy::NoProxy : QNetworkProxy::DefaultProxy;
}
