#include "zenpando/copilot/channel/copilot_messages.h"

#include "host/document/presentation.h"
#include "zenpando/document/designs/presentation_files.h"

#include <QCryptographicHash>
#include <QJsonArray>
#include <QJsonDocument>

namespace
{

QString hashed(const QString& first, const QString& second)
{
    const QByteArray text = (first + '_' + second).toUtf8();
    return QString::fromLatin1(QCryptographicHash::hash(text, QCryptographicHash::Sha256).toBase64());
}

} // namespace

RErazodoFuncContext::RErazodoFuncContext(const ovcopilot::RErazodoIpcResult& result)
    : m_result(result)
    , m_data(QJsonDocument::fromJson(result.map["data"].toString().toUtf8()).object())
{
}

RErazodoReplyStatus RErazodoFuncContext::replyStatus() const
{
    if (m_result.map["msg_failed"].toBool() || !m_result.map["error_code"].toString().isEmpty())
        return RErazodoReplyStatus::Error;
    return m_result.map["msg_finished"].toBool() ? RErazodoReplyStatus::Finished : RErazodoReplyStatus::Process;
}

QString RErazodoFuncContext::messageText() const
{
    return msgBody()["message"].toObject()["content"].toString();
}

QJsonObject RErazodoFuncRequest::toJson() const
{
    QJsonObject request{{"bubble_id", bubbleId}, {"stream", stream}, {"intention", intention}};
    if (!chatSessId.isEmpty())
        request["chat_sess_id"] = chatSessId;
    request["msg_body"] =
        QJsonObject{{"message", QJsonObject{{"role", "user"}, {"content_type", "text"}, {"content", message}}},
                    {"quote_resources", QJsonArray()},
                    {"attach_resources", QJsonArray()}};
    request["biz_body"] = QJsonObject{{"function_code", functionCode}, {"function_parameters", functionParameters}};
    return request;
}

QJsonObject RErazodoIpcOptions::toJson() const
{
    QJsonObject options{{"use_http", usesHttp}, {"use_sse", false}};
    if (!apiHeader.isEmpty())
        options["api_header"] = apiHeader;
    if (!apiPath.isEmpty())
        options["api_path"] = apiPath;
    if (!apiMethod.isEmpty())
        options["api_method"] = apiMethod;
    return options;
}

QJsonObject buildChatSessionInfo(const _Presentation* presentation, const QString& extra)
{
    if (!presentation)
        return {};
    constexpr int localDocument = 3;
    QString symbol = hashed(presentation->integrityValue(), presentation->path() + '/' + presentation->name());
    if (!extra.isEmpty())
        symbol = hashed(symbol, extra);
    return {{"sess_type", 2},
            {"scenes", QJsonArray{QJsonObject{{"type", localDocument}, {"symbol", symbol}}}},
            {"platform_info",
             QJsonObject{{"client_type", "quarx-pc"}, {"component", "pando"}, {"entry", ""}, {"product", "QUARX"}}}};
}
