// The theme that the service recommends for the document. It is asked for while the user still looks at his slides.
#include "zenpando/fulltext/window/pageapi/kxbeautifyfulltextjsapi.h"

#include "host/document/presentation.h"
#include "host/net/kpomranetwork.h"
#include "host/runtime/jsonhelper.h"
#include "host/runtime/kdcinfoc.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/fulltext/window/steps/steps_log.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/utils/module_version.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/signing.h"

#include <QDateTime>
#include <QJsonDocument>
#include <QRandomGenerator>
#include <QUrl>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr quint32 OwnError = 0xFF000000;
constexpr int mostToDrawFrom = 5;

FutureError errorOf(const QJsonObject& reply)
{
    return {OwnError, QString::fromUtf8(QJsonDocument(reply).toJson(QJsonDocument::Compact))};
}

int themeIdOfPresentation(_Presentation* presentation)
{
    _Slide* slide = getSlideByIndex(presentation, 1);
    return slide ? slide->tags().value(TagKey::slideThemeId).toInt() : 0;
}

} // namespace

Future<QJsonObject> KxBeautifyFullTextJsApi::postPomraJson(const QString& path, const QVariantMap& body,
                                                           const QVariantMap& headers)
{
    const Promise<QJsonObject> promise;
    KPomraNetWork* network = getPomraNetWork();
    if (!network)
        return Future<QJsonObject>::rejected({OwnError, "no network"});
    QVariantMap header = headers;
    header.insert("Content-Type", "application/json");
    if (const KPomraAccount* account = getPomraAccount())
        header.insert("Cookie", account->cookieText());
    const QString url = getDomainUrlWithPath("pomraapiquarx", path) +
                        "?rmsp=" + QUrl::toPercentEncoding(KPomraUtils::makeRmspValue(getModuleAppTag()));
    const auto answered = [promise](const QByteArray& text) {
        const QJsonObject reply = QJsonDocument::fromJson(text).object();
        if (reply["result"] == "ok")
            promise.resolve(reply["data"].toObject());
        else
            promise.reject(errorOf(reply));
    };
    const auto failed = [promise](const ovpomraresnetwork::DownloadFailInfo& reason) {
        promise.reject({OwnError, reason.description});
    };
    constexpr int timeout = 10000; // ms
    network->post(url, {{"header", header}, {"data", JsonHelper::variantMapSerialize(body).toUtf8()}, {"bRawData", true}},
                  KPomraNetWork::Post, getModuleBaseName(), getModuleFileVersion(), answered, failed, timeout);
    return promise.future();
}

Future<KxBeautifyFullTextJsApi::Recommendation> KxBeautifyFullTextJsApi::fetchRecommendedTemplate()
{
    _Presentation* presentation = m_controller->sourcePresentation();
    QVariantMap body{{"limit", mostToDrawFrom},
                     {"platform", 8},
                     {"isRecStyle", true},
                     {"mb_apps", QVariantList{3}},
                     {"mb_types", QVariantList{0}},
                     {"content_package_params",
                      QVariantMap{{"blackIds", QVariantList{themeIdOfPresentation(presentation)}}}},
                     {"position", "AUTOAIQXRLZTMB880"},
                     {"hdid", KDcInfoCDetail::getHdid()}};
    PageDataCache unshared;
    buildEncryptedPageData(body, unshared, presentation, 1);
    return postPomraJson("/deliver/meta/v1/rec", body, {}).then(this, [](const QJsonObject& data) {
        const QJsonArray items = data["items"].toArray();
        const int count = qMin(items.size(), mostToDrawFrom);
        const QJsonObject item = count > 0 ? items[QRandomGenerator::global()->bounded(count)].toObject() : QJsonObject();
        Recommendation found;
        found.theme.templateId = found.theme.templateFileId = item["id"].toInt();
        found.theme.name = item["name"].toString();
        found.theme.mobanType = item["moban_type"].toInt();
        found.tags = item["tag_groups"][0]["taggroup_list"].toArray().toVariantList();
        if (item["id"].toInt() == 0 || item["resource_key"].toInt() == 0)
            return Future<Recommendation>::rejected(errorOf(data));
        return fetchTemplateDownloadInfo(found, item);
    });
}

Future<KxBeautifyFullTextJsApi::Recommendation>
KxBeautifyFullTextJsApi::fetchTemplateDownloadInfo(Recommendation found, const QJsonObject& item)
{
    const QVariantMap body{{"id", item["id"].toInt()},
                           {"rid", item["rid"].toInt()},
                           {"resource_key_id", item["resource_key"].toInt()},
                           {"timestamp", QDateTime::currentSecsSinceEpoch()},
                           {"device_id", ovolite::deviceID()}};
    const QByteArray text = JsonHelper::variantMapSerialize(body).toUtf8();
    const QVariantMap headers{{"caller", "pc_windows"},
                              {"token", QString::fromLatin1(aes256EcbEncryptBase64WithBuiltInKey(text))},
                              {"quarx-pomra-request-id", KPomraUtils::generateTraceId()}};
    return postPomraJson("/download/pre/v2/token/theme_mb_zt", body, headers)
        .then(qApp, [found](const QJsonObject& data) {
            const QJsonObject file = data["lists"][0].toObject();
            if (file["storage_url"].toString().isEmpty())
                return Future<Recommendation>::rejected(errorOf(data));
            Recommendation complete = found;
            complete.theme.md5 = file["md5"].toString();
            complete.theme.storageUrl = file["storage_url"].toString();
            complete.theme.fileSize = file["file_size"].toInt();
            for (const QJsonValue font : file["extra"]["font_list"].toArray())
                complete.theme.fonts.append({font["id"].toInt(), font["font_type"].toInt(1), font["use_type"].toInt(1),
                                             font["name"].toString(), font["md5"].toString(),
                                             font["file_size"].toInt(), font["storage_url"].toString()});
            return Future<Recommendation>::resolved(complete);
        });
}

void KxBeautifyFullTextJsApi::requestRecommendedTheme()
{
    if (m_recommendedTheme || m_isThemeRequested)
        return;
    notify("matching");
    m_guard.start(KxBeautifyFullTextGuard::ThemeRecommended);
    m_isThemeRequested = true;
    fetchRecommendedTemplate().finally(this, [this, work = std::make_shared<OpenWork>("recommend a theme")](
                                                 const Settled<Recommendation>& result) {
        m_isThemeRequested = false;
        const bool starts = std::exchange(m_startsWithTheme, false);
        if (!result.isOk()) {
            fulltext_beautify::logStepError("request theme failed: " + result.error().message);
            if (starts)
                notify("failed", {{"message", "network error"}});
            return;
        }
        m_recommendedTheme = result.value();
        if (!starts)
            return;
        m_guard.stop(KxBeautifyFullTextGuard::ThemeRecommended);
        m_controller->startFulltextbeautify(m_recommendedTheme->tags, m_recommendedTheme->theme);
    });
}
