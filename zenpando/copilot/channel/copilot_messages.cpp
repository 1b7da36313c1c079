#include "zenpando/copilot/channel/copilot_messages.h"

#include "host/document/cloudfileentry.h"
#include "host/document/presentation.h"
#include "host/runtime/capabilities.h"
#include "zenpando/document/designs/presentation_files.h"

#include <QCryptographicHash>
#include <QJsonArray>
#include <QJsonDocument>
#include <QStringList>

namespace
{

QString hashed(const QString& first, const QString& second)
{
    const QByteArray text = (first + '_' + second).toUtf8();
    return QString::fromLatin1(QCryptographicHash::hash(text, QCryptographicHash::Sha256).toBase64());
}

const QStringList& statusNames() // in the order of RErazodoReplyStatus
{
    static const QStringList names{"error", "loading", "process", "finished"};
    return names;
}

} // namespace

RErazodoFuncContext::RErazodoFuncContext(const ovcopilot::RErazodoIpcResult& result)
    : m_result(result)
    , m_data(QJsonDocument::fromJson(result.map["data"].toString().toUtf8()).object())
{
    readHeader();
}

RErazodoFuncContext::RErazodoFuncContext(const QVariantMap& map, int code)
    : RErazodoFuncContext(ovcopilot::RErazodoIpcResult{code, map})
{
}

void RErazodoFuncContext::readHeader()
{
    m_reply["msg_seq"] = m_data["msg_seq"].toString();
    m_reply["stream"] = m_data["stream"].toBool();
    const QString errorCode = m_result.map["error_code"].toString();
    if (const QJsonValue parent = m_data["parent_msg_seq"]; !parent.isUndefined() && !parent.isNull())
        m_reply["parent_msg_seq"] = parent.toString();
    const QJsonObject business = bizBody();
    if (const QJsonValue code = business["function_code"]; !code.isUndefined() && !code.isNull())
        m_reply["function_code"] = code.toString();
    if (const QJsonValue audit = business["audit_no_pass"]; !audit.isUndefined() && !audit.isNull())
        m_reply["audit_no_pass"] = audit.toBool();
    const bool hasFailed = !errorCode.isEmpty() || m_result.map["msg_failed"].toBool();
    setReplyStatus(hasFailed                               ? RErazodoReplyStatus::Error
                   : m_result.map["msg_finished"].toBool() ? RErazodoReplyStatus::Finished
                                                           : RErazodoReplyStatus::Process);
    m_reply["error_code"] = errorCode;
    m_reply["error_message"] = errorCode.isEmpty() ? QString() : m_result.map["error_message"].toString();
}

RErazodoReplyStatus RErazodoFuncContext::replyStatus() const
{
    const int status = statusNames().indexOf(m_reply["reply_status"].toString());
    return status < 0 ? RErazodoReplyStatus::Loading : RErazodoReplyStatus(status);
}

void RErazodoFuncContext::setReplyStatus(RErazodoReplyStatus status)
{
    m_reply["reply_status"] = statusNames().value(int(status));
}

QString RErazodoFuncContext::messageText() const
{
    return msgBody()["message"].toObject()["content"].toString();
}

void RErazodoFuncContext::setBubble(const RErazodoBubbleData& data)
{
    setTemplate(data.type);
    if (const QJsonValue json = bubbleDataToJson(data); !json.isUndefined())
        m_replyBubble["bubble_data"] = json;
}

void RErazodoFuncContext::setTextBubble(const QString& text)
{
    setTemplate(RErazodoBubbleTemplate::Text);
    m_replyBubble["bubble_data"] = text;
}

void RErazodoFuncContext::setDecisionPanel(const RErazodoDecisionPanel& panel)
{
    m_replyBubble["decision_panel"] = decisionPanelToJson(panel);
}

QVariantMap RErazodoFuncContext::toReplyJson() const
{
    QJsonObject reply = m_reply;
    reply["reply_input"] = QJsonObject();
    reply["reply_bubble"] = m_replyBubble;
    reply["response_data"] = QJsonObject::fromVariantMap(m_result.map);
    return reply.toVariantMap();
}

RErazodoFuncRequest RErazodoFuncRequest::fromArguments(const QVariantMap& arguments)
{
    RErazodoFuncRequest request;
    request.chatSessId = arguments["chat_sess_id"].toString();
    request.bubbleId = arguments["bubble_id"].toString();
    request.stream = arguments.value("stream", true).toBool();
    request.intention = arguments["intention"].toBool();
    request.functionCode = arguments["function_code"].toString();
    request.message = arguments["msg_content"].toString();
    if (const QVariant rich = arguments["rich_content"]; !rich.toString().isEmpty() || !rich.toList().isEmpty())
        request.markdown =
            QString::fromUtf8(QJsonDocument(QJsonValue::fromVariant(rich).toArray()).toJson(QJsonDocument::Compact));
    request.quoteResources = QJsonValue::fromVariant(arguments["quote_resources"]).toArray();
    request.attachResources = QJsonValue::fromVariant(arguments["attach_resources"]).toArray();
    request.key = arguments["key"].toString();
    request.actionKey = arguments["action_key"].toString();
    return request;
}

QJsonObject RErazodoFuncRequest::toJson() const
{
    QJsonObject request{{"bubble_id", bubbleId}, {"stream", stream}, {"intention", intention}};
    if (!chatSessId.isEmpty())
        request["chat_sess_id"] = chatSessId;
    const QJsonObject said{{"role", "user"},
                           {"content_type", markdown.isEmpty() ? "text" : "markdown"},
                           {"content", markdown.isEmpty() ? message : markdown}};
    request["msg_body"] =
        QJsonObject{{"message", said}, {"quote_resources", quoteResources}, {"attach_resources", attachResources}};
    QJsonObject business{{"function_code", functionCode}, {"function_parameters", functionParameters}};
    if (!productName.isEmpty())
        business["product_name"] = productName;
    if (!billingData.isEmpty())
        business["billing_data"] = billingData;
    request["biz_body"] = business;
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
    if (timeoutMs >= 0)
        options["timeout_ms"] = timeoutMs;
    if (!component.isEmpty())
        options["component"] = component;
    return options;
}

QJsonObject buildChatSessionInfo(const _Presentation* presentation, const QString& extra)
{
    if (!presentation)
        return {};
    if (ovolite::isSupported(ovolite::AssistantOfItsOwn))
        return {{"sess_type", 2},
                {"basic_info", QJsonObject{{"app_symbol", "aigc"}}},
                {"platform_info", QJsonObject{{"client_type", "quarx-pc"},
                                              {"component", "pando"},
                                              {"entry", "default"},
                                              {"product", "QUARX"},
                                              {"carrier", "default"}}}};
    constexpr int cloudDocument = 2, localDocument = 3;
    const QString cloudFile = cloudFileEntry(*presentation).fileId;
    const bool isInCloud = cloudFile.toULongLong() != 0;
    QString symbol = isInCloud ? cloudFile : hashed(presentation->integrityValue(), presentation->fullName());
    if (!extra.isEmpty())
        symbol = hashed(symbol, extra);
    return {
        {"sess_type", 2},
        {"scenes", QJsonArray{QJsonObject{{"type", isInCloud ? cloudDocument : localDocument}, {"symbol", symbol}}}},
        {"platform_info",
         QJsonObject{{"client_type", "quarx-pc"}, {"component", "pando"}, {"entry", ""}, {"product", "QUARX"}}}};
}
