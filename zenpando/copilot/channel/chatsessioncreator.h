// Opens one session with the assistant, once the user may have it.
#pragma once

#include "zenpando/copilot/channel/copilot_messages.h"

class DUvozuvuZevedoSessionProxy;

namespace pando_aigc
{

class ChatSessionCreator : public QObject
{
    Q_OBJECT

public:
    explicit ChatSessionCreator(const QJsonObject& sessionInfo, QObject* parent = nullptr); // begins at once

    DUvozuvuZevedoSessionProxy* session() const { return m_session; }
    QString chatSessionId() const { return m_chatSessionId; } // empty without a session

signals:
    void chatSessionCreatorFinish(bool isOpen); // once, in a later turn

private slots:
    void onChatSessionResult(const QString& requestId, const ovcopilot::RErazodoIpcResult& result); // called by name

private:
    void onCertifyFinished(bool isCertified);

    const QJsonObject m_sessionInfo;
    DUvozuvuZevedoSessionProxy* m_session = nullptr; // a child
    QString m_chatSessionId;
};

} // namespace pando_aigc
