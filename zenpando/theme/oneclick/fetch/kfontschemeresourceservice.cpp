/*
 * Sends a font scheme request built by a TokenRequest and turns the reply into a list of font
 * records. request() remembers the id of the latest request; an answer that does not belong to it
 * is reported as an empty list. The handles are kept so that the destructor can cancel what is
 * still out.
 */
#include "zenpando/theme/oneclick/fetch/kfontschemeresourceservice.h"

#include "host/net/kpomranetwork.h"
#include "host/runtime/jsonhelper.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/online/requests/template_bodies.h"
#include "zenpando/web/utils/module_version.h"
#include "zenpando/web/utils/request_headers.h"

#include <QJsonArray>
#include <QTimer>

using slide_theme::ThemeFontInfos;

namespace
{

constexpr int FontSchemeKeyId = 83;
constexpr int Timeout = 5000;

// Empty elements leave entries without a name at the end.
ThemeFontInfos readFonts(const QJsonArray& files)
{
    ThemeFontInfos fonts;
    for (const QJsonValue file : files)
        if (!file.toObject().isEmpty())
            fonts.append({.mb_id = file["mb_id"].toInt(),
                          .font_type = file["extra"]["font_type"].toInt(),
                          .use_type = file["extra"]["use_type"].toInt(),
                          .resource_name = file["resource_name"].toString(),
                          .md5 = file["md5"].toString(),
                          .file_size = file["file_size"].toInt(),
                          .storage_url = file["storage_url"].toString()});
    // Three elements with one empty give two records and, after this, a third that is blank, so
    // the length still matches the service's list.
    fonts.resize(files.size());
    return fonts;
}

} // namespace

KFontSchemeResourceService::~KFontSchemeResourceService()
{
    // The answer lambdas hold a bare this, so they must not run after the object is gone.
    if (KPomraNetWork* network = getPomraNetWork())
        for (const int handle : std::as_const(m_handles))
            network->cancel(handle);
}

void KFontSchemeResourceService::request(const QVariantMap& arguments)
{
    const TokenRequest request("font_scheme", TokenRequest::parameters(arguments, FontSchemeKeyId));
    // Set before the checks, so that a request that cannot be sent still outdates the earlier
    // ones.
    m_requestId = request.requestId;
    KPomraNetWork* network = getPomraNetWork();
    if (!network || !request.isValid()) {
        // The zero timer lets the caller return first, and with this as its context it lapses when
        // the object is deleted.
        QTimer::singleShot(0, this, [this] { emit result({}); });
        return;
    }

    QVariantMap headers = request.headers();
    applyPomraLoginState(headers, request.url);
    const QVariantMap options{{"data", request.body}, {"header", headers}, {"bRawData", true}, {"plgName", "zenpando"}};
    const auto onAnswer = [this, request](const QByteArray& body) {
        const QJsonObject reply = JsonHelper::convertByteArrayToQJson(body);
        const bool isAwaited = request.requestId == m_requestId && request.isAnsweredBy(reply);
        emit result(isAwaited ? readFonts(reply["data"]["lists"][0]["rely_file_list"].toArray()) : ThemeFontInfos());
    };
    m_handles.append(network->request(
        request.url, options, KPomraNetWork::Post, getModuleBaseName(), getModuleFileVersion(), onAnswer,
        [this](auto&) { emit result({}); }, Timeout));
}
