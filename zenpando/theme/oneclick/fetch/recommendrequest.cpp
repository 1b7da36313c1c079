/*
 * Posts the wanted style, the wanted colour and the themes already used, and reads one theme out
 * of the answer. request() clears the entry and stores the colour name, then post() of the base
 * class sends the body and later brings the reply to parseReply. readEntry fills the rest of the
 * entry once the members it demands are there, so the entry is to be read after isSuccess() is
 * true.
 */
#include "zenpando/theme/oneclick/fetch/recommendrequest.h"

#include "host/runtime/jsonhelper.h"
#include "zenpando/theme/oneclick/ioneclickthemeschedule.h"
#include "zenpando/web/utils/kpomrautils.h"

#include <QJsonArray>
#include <QJsonDocument>

namespace slide_theme
{

namespace
{

constexpr qint64 Success = 1000000;
constexpr qint64 ServerFailure = 4999999;

const QStringList styleTags{"simple", "business", "chinese", "cartoon", "technology"};
const QStringList colorTags{"red", "blue", "yellow", "green", "black", "white", "grey", "orange", "purple"};

// A code that is neither of the two becomes noCode, and so does a value that is no whole number,
// since toInt() gives 0 for it.
qint64 knownCode(const QJsonValue& value)
{
    const qint64 code = value.toInt();
    return code == Success || code == ServerFailure ? code : ThemeErrorInfo::noCode;
}

} // namespace

void RecommendRequest::request(const QSet<int>& tdxSet, const ThemeStyle& style)
{
    writeThemeLog("slide_theme::RecommendRequest::request", "start recommend theme template");
    m_entry = {};
    // Index 1 gives "blue"; an index outside the list, such as 9, gives an empty name, which is
    // sent as a tag all the same.
    m_entry.colorName = colorTags.value(style.colorIndex, "");

    QNetworkRequest request(withRmsp(KPomraUtils::getDomainUrl("pomraapiquarx") + "/proxy/newpando/api/theme_mb/v1/rec",
                                     KPomraUtils::makeRmspValue("theme")));
    request.setRawHeader("Content-Type", "application/json");
    QJsonArray used;
    for (const int tdx : tdxSet)
        used.append(tdx);
    const QJsonObject body{{"platform", 8},
                           {"tdx", used},
                           {"style_tags", QJsonArray{styleTags.value(style.styleIndex, "")}},
                           {"color_tags", QJsonArray{m_entry.colorName}},
                           {"filter_mb_type", 0}};
    post(request, QJsonDocument(body).toJson());
}

bool RecommendRequest::parseReply(const QByteArray& body)
{
    m_errorCode = ThemeErrorInfo::noCode;
    const QJsonObject reply = JsonHelper::convertByteArrayToQJson(body);
    if (!has(reply, {"result", "msg", "data"}) || !has(reply, {"errCode", "error_code"}, QJsonValue::Double))
        return false;
    m_errorText = reply["msg"].toString();
    m_errorCode = knownCode(reply["errCode"]);
    // The second code is read only when the first one is good, so a failure in either is the one
    // kept.
    if (m_errorCode == Success)
        m_errorCode = knownCode(reply["error_code"]);
    return m_errorCode == Success && reply["result"] == "ok" && m_errorText == "success" &&
           readEntry(reply["data"][0].toObject());
}

bool RecommendRequest::readEntry(const QJsonObject& entry)
{
    // The picture addresses are demanded but not stored, while file_type and moban_type may be
    // absent and then read as 0.
    if (!has(entry, {"id", "tdx"}, QJsonValue::Double) || !has(entry, {"theme_view_urls"}, QJsonValue::Array) ||
        !has(entry, {"name", "thumb_big_url", "thumb_medium_url", "thumb_small_url"}, QJsonValue::String))
        return false;
    m_entry.templateId = entry["id"].toInt();
    m_entry.tdx = entry["tdx"].toInt();
    m_entry.name = entry["name"].toString();
    m_entry.fileType = entry["file_type"].toInt();
    m_entry.mobanType = entry["moban_type"].toInt();
    return true;
}

} // namespace slide_theme
