/*
 * Asks for the file of one theme and fills a record from the answer. requestThemeUrl clears the
 * record and posts the id. parseReply checks the envelope, then the three codes in turn, and
 * readFile takes the address, size and md5 of the first list entry. readExtra adds the file key
 * and fonts, whose absence does not fail the request.
 */
#include "zenpando/theme/oneclick/fetch/themefetchrequest.h"

#include "host/runtime/configvalues.h"
#include "host/runtime/jsonhelper.h"
#include "host/runtime/kdcinfoc.h"
#include "zenpando/online/requests/template_bodies.h"
#include "zenpando/theme/oneclick/ioneclickthemeschedule.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/utils/request_headers.h"
#include "zenpando/web/utils/service_urls.h"

#include <QJsonArray>
#include <QJsonDocument>

namespace slide_theme
{

namespace
{

constexpr int UnknownCode = std::numeric_limits<int>::min();

// Codes outside the list become UnknownCode: 2000101 stays as it is, 5 does not.
int knownCode(int code)
{
    static const QList<int> known{1000000, 2000100, 2000101, 2000102, 4010100, 4010101,
                                  4010102, 4010103, 4010104, 4010105, 4010106, 4999999};
    return known.contains(code) ? code : UnknownCode;
}

} // namespace

void ThemeFetchRequest::requestThemeUrl(int templateId)
{
    writeThemeLog("slide_theme::ThemeFetchRequest::requestThemeUrl", "start request theme template all page info");
    m_file = {};

    QVariant path;
    ovrt::onlineparams::getParam_extra("PANDOBeautify", "OneClickChangeThemePath", path);
    // The same value goes into the query and the body.
    const QString rmsp = KPomraUtils::makeRmspValue(getModuleAppTag());
    QNetworkRequest request(withRmsp(KPomraUtils::getDomainUrl("pomradownload") + path.toString(), rmsp));
    setZqClientHeaders(request, "theme_fetch");
    request.setRawHeader("Zq-Client-Plugin-Version", KDcInfoCDetail::getVersion().toUtf8());
    request.setRawHeader("X-Requested-With", "XMLHttpRequest");
    request.setRawHeader("Content-Type", "application/json; charset=utf8");
    addLogin(request);

    QVariantMap body = templateInfoBody(templateId, rmsp);
    // insert() replaces members of the same name that the body may have already.
    body.insert({{"remark", ""}, {"client_type", "changetheme_mb"}, {"version", ""}});
    post(request, QJsonDocument::fromVariant(body).toJson());
}

bool ThemeFetchRequest::parseReply(const QByteArray& body)
{
    m_errorCode = UnknownCode;
    // Kept before the checks, so that the text of a failed answer can be read too.
    m_file.replyText = QString::fromUtf8(body);
    const QJsonObject reply = JsonHelper::convertByteArrayToQJson(body);
    const auto codes = {"code", "errCode", "error_code"};
    if (!has(reply, {"result", "msg", "data"}) || !has(reply, codes, QJsonValue::Double))
        return false;
    m_errorMessage = reply["msg"].toString();
    // The first code that is not Success ends the loop and is the one reported. With 1000000,
    // 2000101, 1000000 the error code is 2000101.
    for (const char* key : codes) {
        m_errorCode = knownCode(reply[key].toInt());
        if (m_errorCode != Success)
            return false;
    }
    // A missing list gives an empty object, which readFile refuses.
    return reply["result"] == "ok" && m_errorMessage == "success" && readFile(reply["data"]["lists"][0].toObject());
}

bool ThemeFetchRequest::readFile(const QJsonObject& entry)
{
    if (!has(entry, {"md5", "storage_url"}, QJsonValue::String) || !entry["file_size"].isDouble())
        return false;
    m_file.md5 = entry["md5"].toString();
    m_file.storageUrl = entry["storage_url"].toString();
    m_file.fileSize = entry["file_size"].toInt();
    // readExtra returns nothing, so a file without extras is still a success.
    readExtra(entry["extra"].toObject());
    return true;
}

void ThemeFetchRequest::readExtra(const QJsonObject& extra)
{
    if (!extra["id"].isDouble() || !extra["file_key"].isString())
        return;
    m_file.templateFileId = extra["id"].toInt();
    m_file.fileKey = extra["file_key"].toString();
    for (const QJsonValue font : extra["font_list"].toArray()) {
        // A font that lacks a member ends the reading but keeps those before it: with a faulty
        // second of three, the list holds one.
        if (!has(font.toObject(), {"id", "file_size"}, QJsonValue::Double) ||
            !has(font.toObject(), {"name", "md5", "storage_url"}, QJsonValue::String))
            return;
        m_file.fonts.append({.mb_id = font["id"].toInt(),
                             .resource_name = font["name"].toString(),
                             .md5 = font["md5"].toString(),
                             .file_size = font["file_size"].toInt(),
                             .storage_url = font["storage_url"].toString()});
    }
}

} // namespace slide_theme
