/*
 * Joins a session creator with the requests that go through its session. The creator's signal runs
 * the callback with the id known by then; requests look at the id first and fetch the session from
 * the creator when there is one. Without an id, sendCompletionMsg just answers an empty string,
 * while sendRequest also calls the slot itself.
 */
#include "zenpando/copilot/channel/pandoaigcproxy.h"

#include "zenpando/copilot/channel/chatsessioncreator.h"
#include "zenpando/copilot/channel/copilotsessionproxy.h"

namespace pando_aigc
{

namespace
{

class PandoAIGCProxy : public IPandoAigcProxy
{
public:
    PandoAIGCProxy(const QJsonObject& sessionInfo, std::function<void(const QString&)> onChatSession)
        : m_creator(sessionInfo)
    {
        // With m_creator as context the connection ends together with this object, so the captured
        // this stays valid. The callback is called untested and must not be empty.
        QObject::connect(&m_creator, &ChatSessionCreator::chatSessionCreatorFinish, &m_creator,
                         [this, onChatSession = std::move(onChatSession)] { onChatSession(chatSessionId()); });
    }

    QString sendCompletionMsg(const QJsonObject& request, QObject* receiver, const QString& slot,
                              const QString& actionId) override
    {
        if (chatSessionId().isEmpty())
            return {};
        QJsonObject body = request;
        // A session id that the request brings along is kept; the own one just fills the gap.
        if (body["chat_sess_id"].toString().isEmpty())
            body["chat_sess_id"] = chatSessionId();
        RErazodoIpcOptions options;
        if (!actionId.isEmpty())
            options.apiHeader["X-Action-ID"] = actionId;
        return m_creator.session()->sendCompletionMsg(body, receiver, slot, options);
    }

    QString sendRequest(const QJsonObject& data, QObject* receiver, const QString& slot,
                        const QJsonObject& ext) override
    {
        constexpr int noSession = 9;
        if (!chatSessionId().isEmpty())
            return m_creator.session()->copilotIpcCall({"__request__", {{"data", data}, {"source", ""}, {"ext", ext}}},
                                                       receiver, slot);
        const ovcopilot::RErazodoIpcResult refusal{noSession, {}};
        // The name and both argument types must fit the slot, or it isn't called. With an empty
        // id, the code is what tells the receiver of the refusal.
        QMetaObject::invokeMethod(receiver, slot.toLatin1().constData(), Q_ARG(QString, QString()),
                                  Q_ARG(ovcopilot::RErazodoIpcResult, refusal));
        return {};
    }

    QString chatSessionId() const override { return m_creator.chatSessionId(); }

private:
    ChatSessionCreator m_creator;
};

} // namespace

std::unique_ptr<IPandoAigcProxy> createAigcProxy(const QJsonObject& sessionInfo,
                                                 std::function<void(const QString&)> onChatSession)
{
    return std::make_unique<PandoAIGCProxy>(sessionInfo, std::move(onChatSession));
}

} // namespace pando_aigc
