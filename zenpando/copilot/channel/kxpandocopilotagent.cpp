/*
 * Opens one session and sends function calls in it, holding back those that come before the
 * session is answered. requestChatSession leads to onGetChatSession and then to onChatSession,
 * which sends the waiting messages or, without an id, refuses them. sendCompletionMsg queues a
 * message or hands it to send, which files the callback under the id of the call, where
 * onSendCompletionMsg finds it. m_isSessionReady means answered, not successful: with it set and
 * an empty m_sessionId, messages fail until requestChatSession is called again.
 */
#include "zenpando/copilot/channel/kxpandocopilotagent.h"

#include "zenpando/copilot/channel/copilot_log.h"
#include "zenpando/copilot/channel/copilotsessionproxy.h"
#include "zenpando/web/utils/host_access.h"

#include <QJsonDocument>
#include <QPointer>
#include <QTimer>

#include <utility>

using Agent = KxPandoCopilotAgent;

Agent::KxPandoCopilotAgent(QObject* parent, const QString& productName, const QString& intentionCode)
    : QObject(parent)
    , m_productName(productName)
    , m_intentionCode(intentionCode)
{
}

Agent::~KxPandoCopilotAgent() = default;

void Agent::requestChatSession()
{
    // After a refusal both conditions are false, so another call tries again with the same proxy.
    if (m_isSessionRequested || !m_sessionId.isEmpty())
        return;
    m_isSessionReady = false;
    m_isSessionRequested = true;
    if (!m_session)
        m_session = new DUvozuvuZevedoSessionProxy(this);
    const QJsonObject info = buildChatSessionInfo(getActivePresentation());
    // An empty id means that the slot won't be called, so the failure is delivered from here;
    // otherwise the waiting messages would stay in the queue. The timer keeps it out of the
    // caller's stack.
    if (info.isEmpty() || m_session->getChatSession(info, this, "onGetChatSession").isEmpty())
        QTimer::singleShot(0, this, [this] { onChatSession({}); });
}

void Agent::onGetChatSession(const QString&, const ovcopilot::RErazodoIpcResult& result)
{
    const RErazodoFuncContext answer(result);
    logSummarize(QStringLiteral("[copilot] onGetChatSession: error %1").arg(answer.errorCode()));
    if (answer.hasFailed())
        onChatSession({});
    else if (answer.replyStatus() == RErazodoReplyStatus::Finished)
        onChatSession(answer.chatSessionId());
}

void Agent::onChatSession(const QString& id)
{
    m_sessionId = id;
    m_isSessionReady = true;
    m_isSessionRequested = false;
    // A callback may delete the agent. The loop runs over the list taken out of m_pending, which
    // outlives the agent, and self tells when to stop.
    const QPointer<Agent> self(this);
    for (const PendingMessage& message : std::exchange(m_pending, {})) {
        if (!self)
            return;
        if (!id.isEmpty())
            send(message);
        else if (message.callback)
            message.callback(NotSent, {});
    }
}

void Agent::sendCompletionMsg(const QString& functionCode, const QVariantMap& parameters, CompletionCallback callback)
{
    PendingMessage message{functionCode, parameters, std::move(callback)};
    if (m_isSessionReady)
        send(message);
    else
        m_pending.push_back(std::move(message));
}

void Agent::send(const PendingMessage& message)
{
    if (m_sessionId.isEmpty()) {
        logSummarize(QStringLiteral("[copilot] sendCompletionMsg no session"));
        return fail(message.callback);
    }
    RErazodoFuncRequest request = RErazodoFuncRequest::fromArguments(message.parameters);
    request.stream = false;
    request.chatSessId = m_sessionId;
    request.functionCode = message.functionCode;
    request.functionParameters = QJsonObject::fromVariantMap(message.parameters);
    request.productName = m_productName;
    request.billingData = {{"intention_code", m_intentionCode}};
    const QJsonObject body = request.toJson();
    const RErazodoIpcOptions options{.apiHeader = {{"X-Action-ID", m_reportInfo.value("action_id")}}};
    const QString id = m_session->sendCompletionMsg(body, this, "onSendCompletionMsg", options);
    if (id.isEmpty())
        return fail(message.callback);
    // An empty callback is filed too: onSendCompletionMsg drops replies with unknown ids, and the
    // result event would be lost with them.
    m_callbacks[id] = message.callback;

    m_reportInfo["request_id"] = id;
    m_reportInfo["session_id"] = m_sessionId;
    const QString parameters =
        QString::fromUtf8(QJsonDocument(request.functionParameters).toJson(QJsonDocument::Compact));
    logSummarize(QStringLiteral("[copilot] sendCompletionMsg: %1 letters").arg(parameters.size()));
    copilotLogMap("KxPandoCopilotAgent::sendCompletionMsg", message.parameters);
    postSummarizeEvent("ai_createrequest", m_reportInfo,
                       {{"function_code", message.functionCode}, {"ai_request_info", parameters}});
}

void Agent::fail(const CompletionCallback& callback)
{
    // The lambda needs its own copy, as the message that holds the callback may be gone when the
    // timer fires.
    if (callback)
        QTimer::singleShot(0, this, [callback] { callback(NotSent, {}); });
}

void Agent::dropMessages()
{
    // Answers still to come find no entry in m_callbacks and are dropped after their log line.
    m_pending.clear();
    m_callbacks.clear();
}

void Agent::onSendCompletionMsg(const QString& requestId, const ovcopilot::RErazodoIpcResult& result)
{
    const RErazodoFuncContext answer(result);
    const QString content = answer.messageText(), error = result.map["error_code"].toString();
    logSummarize(QStringLiteral("[copilot] onSendCompletionMsg: error %1, %2 letters")
                     .arg(error.isEmpty() ? QStringLiteral("0") : error)
                     .arg(content.size()));
    if (!m_callbacks.contains(requestId))
        return;
    if (result.code == 0 && !result.map["msg_finished"].toBool())
        return; // a part of the answer
    // Taken out before it is called, so a second reply with this id is ignored and the callback
    // may send anew or delete the agent.
    const CompletionCallback callback = m_callbacks.take(requestId);
    if (result.code != 0) {
        if (callback)
            callback(NotSent, {});
        return;
    }
    copilotLogMap("KxPandoCopilotAgent::onSendCompletionMsg", answer.msgBody().toVariantMap());
    const bool hasFailed = !error.isEmpty() && result.map["msg_failed"].toBool();
    postSummarizeEvent("ai_requestresult", m_reportInfo,
                       {{"duration", result.map["duration"].toString()},
                        {"function_code", answer.functionCode()},
                        {"content_detail", content},
                        {"result", hasFailed ? "fail" : "success"},
                        {"fail_reason", error.isEmpty() ? answer.data()["msg_fail_reason"].toString() : error}});
    if (callback)
        callback(error.toInt(), content);
}
