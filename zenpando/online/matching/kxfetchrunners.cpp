#include "zenpando/online/matching/kxfetchrunners.h"

#include "zenpando/online/requests/client_body.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/signing.h"

#include <QJsonObject>

namespace
{
constexpr int Timeout = 10000; // ms
} // namespace

KxFetchRunnerBase::KxFetchRunnerBase(QObject* parent)
    : KxRunnerBase(parent)
{
    sendAsUser();
}

void KxFetchRunnerBase::fetch(QNetworkAccessManager* manager, const QString& entrance, const QString& url,
                              const QVariantMap& body)
{
    init(entrance, manager, url, Timeout, QJsonObject::fromVariantMap(body), QString());
}

KxFeatureDownloadRunner::KxFeatureDownloadRunner(QObject* parent)
    : KxFetchRunnerBase(parent)
{
}

void KxFeatureDownloadRunner::request(QNetworkAccessManager* manager, const QString& voucher, int index,
                                      const QString& entrance)
{
    m_index = index;
    QVariantMap body = clientBody();
    body.insert("dlVoucher", voucher);
    fetch(manager, entrance, makeApiUrl(ApiPath::FeatureDownload, ApiProxy::Ai), body);
}

KxMultiFeatureDownloadRunner::KxMultiFeatureDownloadRunner(QObject* parent)
    : KxFetchRunnerBase(parent)
{
}

void KxMultiFeatureDownloadRunner::request(QNetworkAccessManager* manager, const QStringList& vouchers,
                                           const std::vector<int>& indexes, const QString& entrance)
{
    m_indexes = indexes;
    QVariantMap body = clientBody();
    body.insert("dlVouchers", vouchers);
    fetch(manager, entrance, makeApiUrl(ApiPath::FeatureDownloads, ApiProxy::Ai), body);
}

KxFetchfileurlsRunner::KxFetchfileurlsRunner(QObject* parent)
    : KxFetchRunnerBase(parent)
{
}

void KxFetchfileurlsRunner::request(QNetworkAccessManager* manager, const QVariantList& ids)
{
    QVariantMap body = clientBody();
    body.insert("app_id", "mb_quarx_client");
    body.insert("ids", ids);
    const QString signature = makeRequestSig(body, signingConstant(SigningConstant::Template));
    if (signature.isEmpty())
        return refuse();
    body.insert("sig", signature);
    fetch(manager, QString(), makeApiUrl(ApiPath::SignedFileUrls, ApiProxy::Easy), body);
}
