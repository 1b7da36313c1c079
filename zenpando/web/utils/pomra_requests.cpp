#include "zenpando/web/utils/pomra_requests.h"

#include "host/net/kpomranetwork.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/utils/module_version.h"
#include "zenpando/web/utils/request_headers.h"
#include "zenpando/web/utils/service_urls.h"

#include <QCoreApplication>
#include <QJsonDocument>
#include <QTimer>
#include <QUrl>
#include <QUrlQuery>

void sendPomraRequest(const QString& path, const QJsonObject& body, PomraMethod method, const PomraRequestDone& done)
{
    constexpr int timeoutMs = 5000;
    KPomraNetWork* network = getPomraNetWork();
    if (!network)
        return QTimer::singleShot(0, qApp, [done] { done(false); });

    QUrl url(getDomainUrlWithPath("pomraapiquarx", path));
    QUrlQuery query(url);
    query.addQueryItem("rmsp", KPomraUtils::makeRmspValue(getModuleAppTag()));
    url.setQuery(query);
    QVariantMap headers{{"content-type", "application/json"}};
    applyPomraLoginState(headers, url);
    QVariantMap request{{"header", headers}};
    if (!body.isEmpty())
        request.insert("data", QJsonDocument(body).toJson());
    network->request(
        url.toString(QUrl::FullyEncoded), request,
        method == PomraMethod::Delete ? KPomraNetWork::Delete : KPomraNetWork::Post, getModuleBaseName(),
        getModuleFileVersion(),
        [done](const QByteArray& reply) { done(QJsonDocument::fromJson(reply)["code"].toInt(-1) == 0); },
        [done](const auto&) { done(false); }, timeoutMs);
}
