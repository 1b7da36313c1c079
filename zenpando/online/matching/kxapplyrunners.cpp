#include "zenpando/online/matching/kxapplyrunners.h"

#include "host/net/networkmanager.h"
#include "zenpando/online/requests/client_body.h"
#include "zenpando/web/utils/service_urls.h"

#include <QNetworkCookieJar>

namespace
{
constexpr int Timeout = 10000; // ms

const QStringList tasksOfTheirOwn{"carousel",      "collage",         "beautitable",    "beautivideo", "creativecrop",
                                  "texttodiagram", "creativepicture", "creativecutout", "titlecontent"};

QString serviceUrl(const QString& path)
{
    return getDomainUrlWithPath(QStringLiteral("pomraapiquarx"), path);
}
} // namespace

QString KxApplyRunner::taskName(const QJsonArray& featureTypes)
{
    const QString feature = featureTypes.first().toString();
    return QStringLiteral("apply") + (tasksOfTheirOwn.contains(feature) ? feature : QStringLiteral("smartlayout"));
}

void KxApplyRunner::request(QNetworkAccessManager* manager, const Task& task, const QString& entrance,
                            const QString& requestId)
{
    const QString name = taskName(task.templateInfo[QLatin1String("featureTypes")].toArray());
    const QJsonObject thumbnail{{"width", task.thumbnailSize.width()}, {"height", task.thumbnailSize.height()}};
    const QJsonObject data{{"smallThumb", thumbnail},
                           {"genFile", task.generateFile},
                           {"genThumb", task.generateThumbnail},
                           {"thumbType", "jpg"},
                           {"templateInfo", task.templateInfo},
                           {"userSlideObjectKey", task.userSlideObjectKey},
                           {"recognizeDataObjectKey", task.recognizeDataObjectKey},
                           {"denyCrop", task.denyCrop},
                           {"applyParams", QJsonObject::fromVariantMap(task.parameters)}};
    init(entrance, manager, serviceUrl(QStringLiteral("/proxy/orvik/api/service/task/") + name), Timeout,
         QJsonObject({{"data", data}, {"task", name}}), requestId);
}

KxGetApplyFileUrlRunner::KxGetApplyFileUrlRunner(QObject* parent)
    : KxRunnerBase(parent)
    , m_network(new NetworkManager(this))
{
    sendAsUser();
}

void KxGetApplyFileUrlRunner::request(const QString& voucher, const QString& requestId, const QString& address)
{
    const QString usual = QStringLiteral("/proxy/quibo-beautify/beautify/v1/download/pomra_simpleeasy");
    QVariantMap body = clientBody();
    body.insert("dlVoucher", voucher);
    m_network->setCookieJar(new QNetworkCookieJar);
    init(QString(), m_network, address.isEmpty() ? serviceUrl(usual) : address, Timeout,
         QJsonObject::fromVariantMap(body), requestId);
}

void KxGetApplyFileUrlRunner::prepareRequest(QNetworkRequest& request)
{
    prepareBareRequest(request);
}
