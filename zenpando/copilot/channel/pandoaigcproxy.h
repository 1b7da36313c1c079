// A feature's own session with the assistant, from the user's agreement to the last answer.
#pragma once

#include "zenpando/copilot/channel/copilot_messages.h"

#include <functional>
#include <memory>

namespace pando_aigc
{

class IPandoAigcProxy
{
public:
    virtual ~IPandoAigcProxy() = default; // closes the session; nothing is told afterwards

    // Answers the id of the call; empty when there is no session. The receiver's slot, which takes the id and the
    // result, is called later.
    virtual QString sendCompletionMsg(const QJsonObject& request, QObject* receiver, const QString& slot,
                                      const QString& actionId = {}) = 0;
    // A request of its own kind, with the options that say where it goes. Without a session the slot is called at once,
    // with an empty id and the code 9.
    virtual QString sendRequest(const QJsonObject& data, QObject* receiver, const QString& slot,
                                const QJsonObject& ext) = 0;
    virtual QString chatSessionId() const = 0;
};

// Calls back once, in a later turn, with the id of the session; empty when there is none. Without session information
// it is about the active presentation.
std::unique_ptr<IPandoAigcProxy> createAigcProxy(const QJsonObject& sessionInfo,
                                                 std::function<void(const QString& chatSessionId)> onChatSession);

} // namespace pando_aigc
