/*
 * Posts a template id to the service and turns whatever comes back into a single requestFinish
 * signal. The finish lambda is the common end of success, network failure and a request that can't
 * be sent.
 */
#include "zenpando/theme/template/download/requesttemplateinfo.h"

#include "host/net/kpomranetwork.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/online/requests/template_bodies.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/utils/module_version.h"
#include "zenpando/web/utils/request_headers.h"
#include "zenpando/web/utils/service_urls.h"

#include <QJsonDocument>
#include <QJsonObject>
#include <QPointer>
#include <QUrl>
#include <QUrlQuery>

namespace slide_theme
{

void RequestTemplateInfo::request(int templateId)
{
    constexpr int timeoutMs = 5000;
    // The guarded pointer makes a reply that arrives after this object's destruction do nothing.
    // Empty or unparsable bytes give a null document, whose "result" isn't "ok", so they end in an
    // empty map just like a refusal by the service.
    const auto finish = [self = QPointer(this)](const QByteArray& reply) {
        const QJsonDocument answer = QJsonDocument::fromJson(reply);
        if (self)
            emit self->requestFinish(answer["result"] == "ok" ? answer["data"].toObject().toVariantMap()
                                                              : QVariantMap());
    };
    QUrl url(getDomainUrlWithPath("pomraapiquarx", "/proxy/download/download/adapter/v1/theme_mb"));
    KPomraNetWork* network = getPomraNetWork();
    if (!network || !url.isValid()) {
        // Queued, so that the signal comes after request() has returned here too, and a caller may
        // connect after calling.
        QMetaObject::invokeMethod(
            this, [finish] { finish({}); }, Qt::QueuedConnection);
        return;
    }

    // Made once, because the same value goes into the query and into the body.
    const QString rmsp = KPomraUtils::makeRmspValue(QStringLiteral("zenpando"));
    url.setQuery(QUrlQuery{{"rmsp", rmsp}});
    QVariantMap headers{{"Content-Type", "application/json; charset=utf8"}};
    applyPomraLoginState(headers, url);
    const QVariantMap options{{"data", KPomraUtils::variantToJson(templateInfoBody(templateId, rmsp))},
                              {"header", headers},
                              {"bRawData", true},
                              {"plgName", "zenpando"}};
    network->request(
        url.toString(QUrl::FullyEncoded), options, KPomraNetWork::Post, getModuleBaseName(), getModuleFileVersion(),
        finish, [finish](const auto&) { finish({}); }, timeoutMs);
}

} // namespace slide_theme
