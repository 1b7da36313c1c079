#include "zenpando/web/utils/kxnetworkmanager.h"

#include "host/net/networkmanager.h"
#include "zenpando/core/zenpandomanager.h"

#include <QNetworkReply>

KxNetworkManager* KxNetworkManager::instance()
{
    ZenPandoManager* module = ZenPandoManager::instance();
    return module ? module->service<KxNetworkManager>([] { return new KxNetworkManager; }) : nullptr;
}

KxNetworkManager::KxNetworkManager()
    : m_manager(new NetworkManager(this))
{
    connect(m_manager, &QNetworkAccessManager::finished, this, &KxNetworkManager::onFinished);
}

QNetworkAccessManager* KxNetworkManager::networkAccessManager() const
{
    return m_manager;
}

QNetworkReply* KxNetworkManager::get(const QNetworkRequest& request)
{
    return m_manager ? m_manager->get(request) : nullptr;
}

QNetworkReply* KxNetworkManager::post(const QNetworkRequest& request, const QByteArray& body)
{
    return m_manager ? m_manager->post(request, body) : nullptr;
}

void KxNetworkManager::onFinished(QNetworkReply* reply)
{
    if (reply)
        reply->deleteLater();
}
