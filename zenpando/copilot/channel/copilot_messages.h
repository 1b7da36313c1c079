// The messages between the module and the assistant.
#pragma once

#include "host/addons/copilot.h"
#include "zenpando/copilot/channel/copilot_bubbles.h"

#include <QJsonArray>
#include <QJsonObject>

class _Presentation;

enum class RErazodoReplyStatus { Error, Loading, Process, Finished };

// One message that came: an answer, or a call of one of the module's functions. Who is called answers with the same
// object: what the chat shows, then the status, then `toReplyJson`. Each setter replaces what was set before.
class RErazodoFuncContext
{
public:
    explicit RErazodoFuncContext(const ovcopilot::RErazodoIpcResult& result);
    explicit RErazodoFuncContext(const QVariantMap& map, int code = 0);

    RErazodoReplyStatus replyStatus() const; // until Process others follow
    bool hasFailed() const { return replyStatus() == RErazodoReplyStatus::Error; }
    int errorCode() const { return m_result.map["error_code"].toInt(); }

    const QJsonObject& data() const { return m_data; } // the whole message; empty when it can't be read
    QVariant dataValue(const QString& key) const { return m_data[key].toVariant(); }
    QJsonObject msgBody() const { return m_data["msg_body"].toObject(); }
    QJsonObject bizBody() const { return m_data["biz_body"].toObject(); }
    QString functionCode() const { return m_reply["function_code"].toString(); }
    QString messageText() const;                                                // of an answer
    QString chatSessionId() const { return m_data["chat_sess_id"].toString(); } // of an answer that opens a session

    void setReplyStatus(RErazodoReplyStatus status);
    void setTemplate(RErazodoBubbleTemplate type) { m_replyBubble["template"] = templateName(type); }
    void setBubble(const RErazodoBubbleData& data);
    void setTextBubble(const QString& text);
    void setBubbleId(const QString& id) { m_replyBubble["bubble_id"] = id; }
    void setEnableInput(bool on) { m_replyBubble["enable_input"] = on; }
    void setEnableInteractive(bool on) { m_replyBubble["enable_interactive"] = on; }
    void setIntentionCode(const QString& code) { m_replyBubble["intention_code"] = code; }
    void setNeedDecision(bool on) { m_replyBubble["need_decision"] = on; }
    void setDecisionPanel(const RErazodoDecisionPanel& panel);
    QVariantMap toReplyJson() const;

private:
    void readHeader();

    ovcopilot::RErazodoIpcResult m_result;
    QJsonObject m_data;
    QJsonObject m_reply;
    QJsonObject m_replyBubble;
};

// Asks the assistant to run a function, or to answer a text.
struct RErazodoFuncRequest {
    QString chatSessId; // empty: the session that is open
    QString bubbleId;
    bool stream = true;
    bool intention = false; // the assistant is to find out which function is meant
    QString functionCode;
    QJsonObject functionParameters;
    QString message;
    QString markdown; // in place of the message
    QJsonArray quoteResources;
    QJsonArray attachResources;
    QString productName;
    QJsonObject billingData;
    QString key; // why it is asked again: "retry_net" ... These two are only reported.
    QString actionKey;

    // By the names that a chat gives the arguments of a call; "msg_content" is the message.
    static RErazodoFuncRequest fromArguments(const QVariantMap& arguments);
    QJsonObject toJson() const;
};

// How a call is sent.
struct RErazodoIpcOptions {
    bool usesHttp = true;
    QJsonObject apiHeader; // more headers of the request
    QString apiPath;       // of a request that goes its own way
    QString apiMethod;
    int timeoutMs = -1; // below 0: the usual time
    QString component;

    QJsonObject toJson() const;
};

// Says which document a session is about, without telling its name. Empty without a document. Another text keeps
// sessions about one document apart.
QJsonObject buildChatSessionInfo(const _Presentation* presentation, const QString& extra = {});
