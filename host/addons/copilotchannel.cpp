/*
 * Sends the assistant's calls as POST requests and hands each outcome to a slot of the caller.
 * asyncCall() lets pathOf() turn the call's name into a path, posts, and answers an id that the
 * slot gets again with the result. The state kept between calls is the session id: the reply to
 * "get_chat_session" sets it, and "close_session" needs it for its path. A session can therefore
 * be closed only after the reply that opened it has come.
 */
#include "host/addons/copilotchannel.h"

#include "host/net/kpomranetwork.h"
#include "host/runtime/kdomainmgr.h"

#include <QDateTime>
#include <QDir>
#include <QJsonDocument>
#include <QPointer>
#include <QUuid>

using ovcopilot::RErazodoIpcArg;
using ovcopilot::RErazodoIpcResult;

namespace
{

const QString base = QStringLiteral("/zavuri/v5/ai/");
constexpr int NoAnswer = 1;

RErazodoIpcResult resultOf(const QByteArray& body, qint64 begin)
{
    RErazodoIpcResult result;
    result.map = {{"data", QString::fromUtf8(body)},
                  {"duration", QDateTime::currentMSecsSinceEpoch() - begin},
                  {"msg_finished", true}};
    return result;
}

// The service's own words win where the body is JSON that has them. A body of {"error_code": 5}
// gives 5 with the network's message; an empty body gives NoAnswer with that message.
RErazodoIpcResult failureOf(const ovpomraresnetwork::DownloadFailInfo& reason, qint64 begin)
{
    RErazodoIpcResult result = resultOf(reason.content, begin);
    const QJsonObject told = QJsonDocument::fromJson(reason.content).object();
    result.map["msg_failed"] = true;
    result.map["error_code"] = told["error_code"].toInt(NoAnswer);
    result.map["error_message"] = told["error_message"].toString(reason.errorMsg);
    return result;
}

} // namespace

QString CopilotChannel::asyncCall(const QString& method, const RErazodoIpcArg& argument, QObject* receiver,
                                  const QString& slot)
{
    constexpr int timeoutMs = 20000;
    const QString path = pathOf(argument);
    const QString server = KDomainMgr::instance()->getDomainUrl("aiapichatserver");
    KPomraNetWork* network = KPomraNetWork::instance();
    // The outer method has one permitted name; what is wanted stands in argument.method. With an
    // empty id nothing has been posted, and the slot won't be called.
    if (method != "copilotIpcCall" || path.isEmpty() || server.isEmpty() || !network)
        return {};

    const QString id = QUuid::createUuid().toString(QUuid::WithoutBraces);
    const QByteArray body = QJsonDocument(argument.params["data"].toJsonObject()).toJson(QJsonDocument::Compact);
    const QVariantMap options{
        {"data", body}, {"header", argument.params["ext"].toJsonObject()["api_header"].toObject().toVariantMap()}};
    // The slot is found by its name at run time and must take exactly a QString and an
    // ovcopilot::RErazodoIpcResult.
    const auto answer = [id, slot, receiver = QPointer<QObject>(receiver)](const RErazodoIpcResult& result) {
        if (receiver)
            QMetaObject::invokeMethod(receiver, slot.toLatin1(), Q_ARG(QString, id),
                                      Q_ARG(ovcopilot::RErazodoIpcResult, result));
    };
    const bool opensSession = argument.method == "get_chat_session";
    const qint64 begin = QDateTime::currentMSecsSinceEpoch();
    // The channel may be gone when the reply comes. Only the session id is lost then; the receiver
    // still gets its answer.
    network->post(
        server + path, options, KPomraNetWork::Post, "copilot", {},
        [answer, begin, opensSession, channel = QPointer<CopilotChannel>(this)](const QByteArray& reply) {
            // Done before the answer, so that the slot already finds the new id in
            // chatSessionId().
            if (channel && opensSession)
                channel->takeSession(reply);
            answer(resultOf(reply, begin));
        },
        [answer, begin](const ovpomraresnetwork::DownloadFailInfo& reason) { answer(failureOf(reason, begin)); },
        timeoutMs);
    return id;
}

QString CopilotChannel::pathOf(const RErazodoIpcArg& argument) const
{
    if (argument.method == "get_chat_session")
        return base + "sessions";
    if (argument.method == "send_completion_msg")
        return base + "completions";
    if (argument.method == "close_session")
        return m_sessionId.isEmpty() ? QString() : base + "sessions/" + m_sessionId + "/close";
    // A caller's own path must lie below the base and be in its simplest form.
    // "/zavuri/v5/ai/../x" begins rightly but cleans to "/zavuri/v5/x", so it is refused.
    const QString own = argument.params["ext"].toJsonObject()["api_path"].toString();
    return argument.method == "__request__" && QDir::cleanPath(own) == own && own.startsWith(base) ? own : QString();
}

void CopilotChannel::takeSession(const QByteArray& answer)
{
    m_sessionId = QJsonDocument::fromJson(answer).object()["chat_sess_id"].toString();
}
