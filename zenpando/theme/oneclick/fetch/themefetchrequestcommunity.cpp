/*
 * Asks for the files of a theme, or of one of its page types, by means of a TokenRequest.
 * requestThemeUrl keeps the parameters and the token request, because parseReply needs them to
 * tell whether the answer belongs to the question and to label the files. readContents then files
 * the entries under their item counts. Success is code 0 here.
 */
#include "zenpando/theme/oneclick/fetch/themefetchrequestcommunity.h"

#include "host/runtime/jsonhelper.h"
#include "zenpando/theme/oneclick/ioneclickthemeschedule.h"

#include <QJsonArray>

namespace slide_theme
{

namespace
{

// Indexed by PageType, so the order must stay the same. AllPages is 5, one past the end, and gives
// the empty text.
const QStringList pageTypeNames{"title", "sectionTitle", "text", "contents", "endPage"};
// Indexed by resourceType; WholeTheme, 9, picks "theme_mb_zt".
const QStringList resourceTypeNames{"picture",     "icon",          "picture_border", "mb",
                                    "chart",       "word_theme_mb", "textstyle_set",  "webchart",
                                    "theme_mb_ys", "theme_mb_zt",   "theme_mb_dy"};
const QList<int> knownCodes{0, 4010104, 400000100, 400000102, 403020100, 500000100};

} // namespace

void ThemeFetchRequestCommunity::requestThemeUrl(const TemplateTokenParam& param)
{
    const QString page = pageTypeNames.value(param.pageType, "");
    writeThemeLog("slide_theme::ThemeFetchRequestCommunity::requestThemeUrl",
                  QStringLiteral("start request theme template %1 info").arg(page.isEmpty() ? "all page" : page));
    m_param = param;
    QVariantMap parameters = TokenRequest::parameters({{"id", param.templateId}}, param.resourceKeyId);
    parameters["slide_type"] = page;
    // Replaces the token request of an earlier call, so an answer is checked against the latest
    // one.
    m_sent.emplace(resourceTypeNames.value(param.resourceType), parameters);
    if (!m_sent->isValid())
        return failUnsent();

    QNetworkRequest request(m_sent->url);
    const QVariantMap headers = m_sent->headers();
    for (auto header = headers.begin(); header != headers.end(); ++header)
        request.setRawHeader(header.key().toUtf8(), header->toString().toUtf8());
    addLogin(request);
    post(request, m_sent->body);
}

bool ThemeFetchRequestCommunity::parseReply(const QByteArray& body)
{
    const QJsonObject reply = JsonHelper::convertByteArrayToQJson(body);
    if (!has(reply, {"msg", "result", "time-stamp", "quarx-pomra-request-id", "data"}) || !reply["code"].isDouble())
        return false;
    m_errorMessage = reply["msg"].toString();
    if (reply["result"] != "ok")
        return false;
    // A number that is not whole reads as -1 rather than 0, which would pass for success.
    const int code = reply["code"].toInt(-1);
    m_errorCode = knownCodes.contains(code) ? code : ThemeErrorInfo::noCode;
    if (m_errorCode != 0 || !m_sent->isAnsweredBy(reply) || !has(reply["data"].toObject(), {"lists"}))
        return false;
    m_contents = {QString::number(m_param.templateId), {}, QString::fromUtf8(body), false};
    return readContents(reply["data"]["lists"].toArray());
}

bool ThemeFetchRequestCommunity::readContents(const QJsonArray& files)
{
    for (const QJsonValue file : files) {
        bool isNumber = false;
        // The count comes as text: "4" is taken as 4, while a JSON number gives an empty string
        // and fails the reply.
        const int count = file["item_cnt"].toString().toInt(&isNumber);
        if (!isNumber || count < 0 || !has(file.toObject(), {"storage_url", "md5"}, QJsonValue::String) ||
            !file["file_size"].isDouble())
            return false;
        // A later file with the same count replaces the earlier one.
        m_contents.params[count] =
            std::make_shared<ThemeTemplateParam>(ThemeTemplateParam{.storageUrl = file["storage_url"].toString(),
                                                                    .md5 = file["md5"].toString(),
                                                                    .fileSize = file["file_size"].toInt(),
                                                                    .templateId = m_param.templateId,
                                                                    .itemCount = count});
    }
    // An empty list also ends here, as a success without files.
    return true;
}

} // namespace slide_theme
