#include "zenpando/online/requests/template_bodies.h"

#include "host/runtime/codecs.h"
#include "host/runtime/jsonhelper.h"
#include "host/runtime/kdcinfoc.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/signing.h"

#include <QDateTime>
#include <QUrl>

namespace
{
const QString requestIdName = QStringLiteral("quarx-pomra-request-id");
}

QVariantMap templateInfoBody(int templateId, const QString& rmsp)
{
    return {{"ids", QVariantList{QVariantMap{{"id", templateId}}}},
            {"rmsp", rmsp},
            {"resource_type", "changetheme_mb"},
            {"mb_app", 3},
            {"channel", "newest_0_previewbtn"},
            {"guid", KDcInfoCDetail::getGuid()},
            {"hdid", KDcInfoCDetail::getHdid()},
            {"uuid", KDcInfoCDetail::getUuid()},
            {"sub_channel", "pc_pomra_lumeo_themeppt"},
            {"dist", "1.1"},
            {"mb_platform", 8}};
}

QVariantMap TokenRequest::parameters(const QVariantMap& arguments, int resourceKeyId)
{
    return {{"rid", arguments["rid"].toInt()},
            {"id", arguments["id"].toInt()},
            {"third_id", arguments["third_id"].toString()},
            {"sun_ids", arguments["sun_ids"].toList()},
            {"origin", arguments["origin"].toString()},
            {"resource_key_id", resourceKeyId},
            {"device_id", ovolite::deviceID()},
            {"timestamp", QDateTime::currentMSecsSinceEpoch()}};
}

TokenRequest::TokenRequest(const QString& resource, const QVariantMap& parameters)
    : url(KPomraUtils::getDomainUrl("pomraapiquarx") + "/download/pre/v2/token/" + resource +
          "?rmsp=" + QUrl::toPercentEncoding(KPomraUtils::makeRmspValue(getModuleAppTag())))
    , requestId(KPomraUtils::generateTraceId())
    , body(JsonHelper::variantMapSerialize(parameters).toUtf8())
{
    if (!KRsaEncrypt::rsaEncrypt(QString::fromLatin1(secretNamed("rsa.token")), body, token))
        token.clear();
    token.remove('\r').remove('\n');
}

QVariantMap TokenRequest::headers() const
{
    return {{"Content-Type", "application/json; charset=utf8"},
            {requestIdName, requestId},
            {"caller", "pomra_pc"},
            {"token", token}};
}

bool TokenRequest::isAnsweredBy(const QJsonObject& reply) const
{
    return reply[requestIdName].toString() == requestId;
}
