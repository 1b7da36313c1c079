// The assistant: what its add-on "ovcopilotsdk" and its callers share.
#pragma once

#include <QMetaType>
#include <QObject>
#include <QVariantMap>

namespace ovcopilot
{

struct RErazodoIpcArg {
    QString method;     // "get_chat_session", "send_completion_msg", "close_session", "__request__"
    QVariantMap params; // "data", "ext" and "source"
};

struct RErazodoIpcResult {
    int code = 0;    // 0: the call went through
    QVariantMap map; // "data", the answer as JSON text; "duration", "msg_finished"; for failures "msg_failed" ...
};

} // namespace ovcopilot
Q_DECLARE_METATYPE(ovcopilot::RErazodoIpcArg)
Q_DECLARE_METATYPE(ovcopilot::RErazodoIpcResult)

// One caller's way to the assistant, with one session at a time.
class ICopilotSessionChannel
{
public:
    virtual ~ICopilotSessionChannel() = default;

    // Answers the id of the call; empty when it can't be sent. The receiver's slot, which takes the id and the result,
    // is called in a later turn, unless the receiver has gone. A close is sent even when the channel goes at once.
    virtual QString asyncCall(const QString& method, const ovcopilot::RErazodoIpcArg& argument, QObject* receiver,
                              const QString& slot) = 0;
    virtual QString chatSessionId() const = 0; // of the session that was opened last
    virtual bool isAIServerV5() const = 0;     // sessions are closed by a request of their own
};

// "CreateCopilotSessionChannel" and "DestroyCopilotChannel", as the add-on exports them.
using CreateCopilotChannelFunction = ICopilotSessionChannel* (*)();
using DestroyCopilotChannelFunction = void (*)(ICopilotSessionChannel*);
