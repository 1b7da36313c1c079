#include "zenpando/web/utils/zenbeautifyinfocoll.h"

#include "host/net/networkmanager.h"
#include "host/runtime/appinfo.h"
#include "host/runtime/kdcinfoc.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/signing.h"

#include <QCoreApplication>
#include <QNetworkReply>

namespace
{
enum CollectDetail { Version = 1, Channel = 2, Hdid = 5, Uuid = 6 };

QString detail(CollectDetail kind)
{
    QString value;
    return _ovo_GetCollectDetail(kind, value) == S_OK ? value : QString();
}
} // namespace

ZenBeautifyInfoColl::ZenBeautifyInfoColl(QObject* parent)
    : QObject(parent)
{
}

QString ZenBeautifyInfoColl::address(const QString& action, const QStringList& params) const
{
    QString query = QStringLiteral("dm=/2019/quarx/client/app&userid=") + KQUARXUserInfo::userId() +
                    QStringLiteral("&action=") + action + QStringLiteral("&GUID=") + getInfoGuid() + QStringLiteral("&HDID=") +
                    detail(Hdid) + QStringLiteral("&UUID=") + detail(Uuid) + QStringLiteral("&version=") +
                    detail(Version) + QStringLiteral("&channel=") + detail(Channel) + QStringLiteral("&workboard=") +
                    QCoreApplication::applicationName() + QLatin1Char('&');
    QStringList pairs;
    for (int i = 0; i < params.size(); ++i)
        pairs.append(QLatin1Char('p') + QString::number(i) + QLatin1Char('=') + params[i]);
    query += pairs.join(QLatin1Char('&'));
    return getDomainUrlWithPath(QStringLiteral("icquarx"), QStringLiteral("/quarxv6internet/infos.ads")) +
           QStringLiteral("?v=D1S1E2&d=") + QString::fromLatin1(encodeUtf8Radix64(query));
}

void ZenBeautifyInfoColl::postInfo(const QString& action, const QStringList& params)
{
    if (!ovrt::infocollect::isEnabled())
        return;
    if (!m_network)
        m_network = new NetworkManager(this);
    QNetworkReply* reply = m_network->get(QNetworkRequest(address(action, params)));
    connect(reply, &QNetworkReply::finished, this, &ZenBeautifyInfoColl::_onRequestFinish);
}

void ZenBeautifyInfoColl::_onRequestFinish()
{
    if (auto* reply = qobject_cast<QNetworkReply*>(sender()))
        reply->deleteLater();
}
