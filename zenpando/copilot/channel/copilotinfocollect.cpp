#include "zenpando/copilot/channel/copilotinfocollect.h"

#include "host/document/cloudfileentry.h"
#include "host/document/presentation.h"
#include "host/runtime/kdcinfoc.h"
#include "zenpando/web/utils/host_access.h"

#include <QDateTime>
#include <QJsonDocument>

namespace copilot_info_collect
{

namespace
{

const QString naturalLanguage = QStringLiteral("nature_language"); // no function was named

QString firstOf(std::initializer_list<QString> texts)
{
    for (const QString& text : texts)
        if (!text.isEmpty())
            return text;
    return {};
}

QString actionWord(const QString& key)
{
    static const QHash<QString, QString> words{
        {"", ""},
        {"switch", "switch"},
        {"retry", "retry"},
        {"change", "change"},
        {"abort", "abort"},
        {"use", "use"},
        {"positive", "use"},
        {"abandon", "abandon"},
        {"negative", "abandon"},
        {"changeImages", "change"},
    };
    return words.value(key, QStringLiteral("adjust"));
}

void insertFilled(QHash<QString, QString>& fields, const QString& key, const QString& text)
{
    if (!text.isEmpty())
        fields.insert(key, text);
}

} // namespace

void ICopilotInfoCollect::setSessionInfo(const QVariantMap& arguments)
{
    funcCode = arguments["funcCode"].toString();
    taskId = arguments["task_id"].toString();
    chatSessId = arguments["chat_sess_id"].toString();
}

void KPandoCopilotInfoCollect::reportCreateRequest(const RErazodoFuncRequest& request)
{
    const QString function = firstOf({request.functionCode, funcCode, naturalLanguage});
    Fields fields = callFields();
    fields["function_code"] = function;
    if (!requestContent.isEmpty()) {
        fields["request_import_way"] = function == naturalLanguage ? "language" : "languagep+preset";
        fields["ai_request_content"] = requestContent;
    }
    fields["request_source"] = request.key == "retry_net"     ? "fail_retry"
                               : request.actionKey == "retry" ? "retry"
                                                              : "request";
    post("ai_createrequest", fields);
}

void KPandoCopilotInfoCollect::reportFinishRequest(const ovcopilot::RErazodoIpcResult& reply)
{
    const RErazodoFuncContext context(reply);
    if (context.replyStatus() != RErazodoReplyStatus::Finished && !context.hasFailed())
        return;
    const QString error = reply.map["error_code"].toString();
    Fields fields{
        {"result", error.isEmpty() ? "success" : "fail"},
        {"duration", reply.map["duration"].toString()},
        {"function_code",
         firstOf({context.functionCode(), reply.map["funcCode"].toString(), funcCode, naturalLanguage})},
        {"session_id", firstOf({context.chatSessionId(), chatSessId})},
        {"request_id", firstOf({reply.map["taskId"].toString(), taskId})},
    };
    if (!error.isEmpty()) {
        fields["fail_reason"] = error;
        fields["fail_message"] = reply.map["error_message"].toString();
    }
    insertFilled(fields, "ai_request_content", requestContent);
    insertFilled(fields, "response_content", context.messageText());
    post("ai_requestresult", fields);
}

void KPandoCopilotInfoCollect::reportDiscontinue()
{
    Fields fields = callFields();
    fields["scene"] = "discontinue";
    fields["function_code"] = firstOf({funcCode, naturalLanguage});
    post("ai_finishrequest", fields);
}

void KPandoCopilotInfoCollect::reportAnswerUse(const QString& actionKey, const QString& contentDetail)
{
    Fields fields = callFields();
    fields["answer_use"] = actionWord(actionKey);
    insertFilled(fields, "content_detail", contentDetail);
    post("ai_resultuse", fields);
}

void KPandoCopilotInfoCollect::reportResult(const QVariantMap& info, quint32 flags)
{
    Fields fields = callFields();
    insertFilled(fields, "answer_use", actionWord(info["infocollect_action_key"].toString()));
    insertFilled(fields, "content_detail", contentDetail(info, flags));
    fields["result"] = info["infocollect_result"].toBool() ? "success" : "fail";
    post("ai_resultuse", fields);
}

void KPandoCopilotInfoCollect::reportFunctionClick(const QVariantMap& info, int result)
{
    if (taskId.isEmpty())
        return;
    Fields fields = callFields();
    insertFilled(fields, "func_name", actionWord(info["infocollect_action_key"].toString()));
    insertFilled(fields, "content_detail", contentDetail(info, WithoutUse));
    fields["result"] = result == 1 ? "success" : result == 0 || result == 2 ? "fail" : "";
    post("ai_funcresult", fields);
}

void KPandoCopilotInfoCollect::reportFailure()
{
    post("ai_intercept",
         {{"fail_reason", "content_limit"}, {"function_code", funcCode}, {"ai_request_content", requestContent}});
}

KPandoCopilotInfoCollect::Fields KPandoCopilotInfoCollect::callFields() const
{
    return {{"function_code", funcCode}, {"session_id", chatSessId}, {"request_id", taskId}};
}

// Which result it was. Slide designs are told by the caller, the others stand among the items.
QString KPandoCopilotInfoCollect::contentDetail(const QVariantMap& info, quint32 flags) const
{
    constexpr int cardsOnAPage = 4, paid = 3;
    const auto code = AiBeatifyIntentionCode(info["function_code"].toInt());
    bool isNumber = false;
    const int index = info["infocollect_lastSuccessId"].toInt(&isNumber);
    if (!isNumber || index < 0)
        return {};

    QJsonObject detail;
    if (code == AiBeatifyIntentionCode::BeautifySlide) {
        const QJsonObject design = QJsonValue::fromVariant(info["infocollect_curSource"]).toObject();
        if (design.isEmpty())
            return {};
        detail = {{"template_id", design["tid"]},
                  {"template_payment_type", design["moban_type"].toVariant().toInt() == paid}};
    } else {
        const QJsonObject item = QJsonValue::fromVariant(items.value(index)).toObject();
        if (item.isEmpty())
            return {};
        if (code == AiBeatifyIntentionCode::Colors || code == AiBeatifyIntentionCode::Look)
            detail = {{"template_payment_type", item["pay_type"].toVariant().toInt() == paid}, {"tags", item["tags"]}};
        else if (code != AiBeatifyIntentionCode::Fonts)
            return {};
        detail["template_id"] = item["id"];
    }
    detail["template_order"] = QString::number(index % cardsOnAPage + 1);
    if (!(flags & WithoutUse)) {
        detail["change_use"] = flags & ChangedUse ? "yes" : "no";
        detail["adjustment_use"] = flags & AdjustedUse ? "yes" : "no";
    }
    return QString::fromUtf8(QJsonDocument(detail).toJson());
}

void KPandoCopilotInfoCollect::post(const QString& event, Fields fields)
{
    KDcInfoC* collector = KDcInfoC::instance();
    if (!collector)
        return;
    for (auto pair = m_extraParams.cbegin(); pair != m_extraParams.cend(); ++pair)
        fields[pair.key()] = pair.value();
    m_extraParams.clear();
    fields["comp"] = "pando";
    fields["ai_type"] = "ai_assistant";
    fields["current_time"] = QDateTime::currentDateTime().toString("yyyy-MM-dd  hh:mm:ss");
    if (const _Presentation* presentation = getActivePresentation()) {
        fields["integritycheckvalue"] = presentation->integrityValue();
        fields["cloud_file_id"] = cloudFileEntry(*presentation).fileId;
    }
    collector->postGeneralEvent(event, fields);
}

std::unique_ptr<ICopilotInfoCollect> createInfoCollect()
{
    return std::make_unique<KPandoCopilotInfoCollect>();
}

} // namespace copilot_info_collect
