// The messages between the module and the assistant.
#pragma once

#include "host/addons/copilot.h"

#include <QJsonObject>

class _Presentation;

enum class RErazodoReplyStatus { Error, Loading, Process, Finished };

// One message that came: an answer, or a call of one of the module's functions.
class RErazodoFuncContext
{
public:
    explicit RErazodoFuncContext(const ovcopilot::RErazodoIpcResult& result);

    RErazodoReplyStatus replyStatus() const; // until Process others follow
    bool hasFailed() const { return replyStatus() == RErazodoReplyStatus::Error; }
    int errorCode() const { return m_result.map["error_code"].toInt(); }

    const QJsonObject& data() const { return m_data; } // the whole message; empty when it can't be read
    QJsonObject msgBody() const { return m_data["msg_body"].toObject(); }
    QJsonObject bizBody() const { return m_data["biz_body"].toObject(); }
    QString functionCode() const { return bizBody()["function_code"].toString(); }
    QString messageText() const; // of an answer

private:
    ovcopilot::RErazodoIpcResult m_result;
    QJsonObject m_data;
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

    QJsonObject toJson() const;
};

// How a call is sent.
struct RErazodoIpcOptions {
    bool usesHttp = true;
    QJsonObject apiHeader; // more headers of the request
    QString apiPath;       // of a request that goes its own way
    QString apiMethod;

    QJsonObject toJson() const;
};

// Says which document a session is about, without telling its name. Empty without a document. Another text keeps
// sessions about one document apart.
QJsonObject buildChatSessionInfo(const _Presentation* presentation, const QString& extra = {});
