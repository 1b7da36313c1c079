// A feature's talk with the assistant: one session, in which it calls functions by their names.
#pragma once

#include "zenpando/copilot/channel/copilot_messages.h"
#include "zenpando/copilot/channel/summarize_reports.h"

#include <functional>
#include <vector>

class DUvozuvuZevedoSessionProxy;

class KxPandoCopilotAgent : public QObject
{
    Q_OBJECT

public:
    static constexpr int NotSent = -1;
    // NotSent, or what the service says: 0 for an answer. Called once, in a later turn, unless the agent has gone.
    using CompletionCallback = std::function<void(int errorCode, const QString& content)>;

    KxPandoCopilotAgent(QObject* parent, const QString& productName, const QString& intentionCode);
    ~KxPandoCopilotAgent() override; // closes the session

    void requestChatSession(); // nothing while one is open or on its way
    // Waits for the session, which it doesn't ask for.
    void sendCompletionMsg(const QString& functionCode, const QVariantMap& parameters, CompletionCallback callback);
    void dropMessages(); // that wait or are out: nobody wants their answers any more

    // Goes with all events. "action_id" goes with the messages, too; "request_id" and "session_id" are filled in.
    void setReportInfo(const SummarizeFields& info) { m_reportInfo = info; }
    SummarizeFields reportInfo() const { return m_reportInfo; }

private slots: // called by name
    void onGetChatSession(const QString& requestId, const ovcopilot::RErazodoIpcResult& result);
    void onSendCompletionMsg(const QString& requestId, const ovcopilot::RErazodoIpcResult& result);

private:
    struct PendingMessage {
        QString functionCode;
        QVariantMap parameters;
        CompletionCallback callback;
    };

    void onChatSession(const QString& id);
    void send(const PendingMessage& message);
    void fail(const CompletionCallback& callback);

    const QString m_productName;
    const QString m_intentionCode;
    DUvozuvuZevedoSessionProxy* m_session = nullptr; // a child, made when first needed
    bool m_isSessionReady = false;                   // asked for and answered, also without an id
    bool m_isSessionRequested = false;
    QString m_sessionId;
    std::vector<PendingMessage> m_pending;
    QMap<QString, CompletionCallback> m_callbacks; // by the ids of their calls
    SummarizeFields m_reportInfo;
};
