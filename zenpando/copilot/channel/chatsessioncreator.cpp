#include "zenpando/copilot/channel/chatsessioncreator.h"

#include "zenpando/copilot/channel/copilot_log.h"
#include "zenpando/copilot/channel/copilotsessionproxy.h"
#include "zenpando/copilot/channel/kxpandoaigccertification.h"
#include "zenpando/web/utils/host_access.h"

namespace pando_aigc
{

ChatSessionCreator::ChatSessionCreator(const QJsonObject& sessionInfo, QObject* parent)
    : QObject(parent)
    , m_sessionInfo(sessionInfo.isEmpty() ? buildChatSessionInfo(getActivePresentation()) : sessionInfo)
{
    auto* certification = new KxPandoAIGCCertification(this);
    connect(certification, &KxPandoAIGCCertification::certifyFinished, this, &ChatSessionCreator::onCertifyFinished);
    certification->startCertification();
}

void ChatSessionCreator::onCertifyFinished(bool isCertified)
{
    copilotLogInfo("pando_aigc::ChatSessionCreator::onCertifyFinished",
                   isCertified ? "isCertified: 1" : "isCertified: 0");
    if (isCertified && !m_session && !m_sessionInfo.isEmpty()) {
        m_session = new DUvozuvuZevedoSessionProxy(this);
        if (!m_session->getChatSession(m_sessionInfo, this, "onChatSessionResult").isEmpty())
            return;
    }
    emit chatSessionCreatorFinish(false);
}

void ChatSessionCreator::onChatSessionResult(const QString&, const ovcopilot::RErazodoIpcResult& result)
{
    const RErazodoFuncContext answer(result);
    if (answer.hasFailed())
        copilotLogInfo("pando_aigc::ChatSessionCreator::onChatSessionResult",
                       QStringLiteral("reply status error errorCode: %1").arg(answer.errorCode()));
    else if (answer.replyStatus() != RErazodoReplyStatus::Finished)
        return;
    else
        m_chatSessionId = answer.chatSessionId();
    emit chatSessionCreatorFinish(!m_chatSessionId.isEmpty());
}

} // namespace pando_aigc
