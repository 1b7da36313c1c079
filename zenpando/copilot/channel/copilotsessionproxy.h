// One session with the assistant, through the add-on that knows the way. It is closed when this object goes.
#pragma once

#include "zenpando/copilot/channel/copilot_messages.h"

#include <memory>

class DUvozuvuZevedoSessionProxy : public QObject
{
    Q_OBJECT

public:
    explicit DUvozuvuZevedoSessionProxy(QObject* parent = nullptr);
    ~DUvozuvuZevedoSessionProxy() override;

    // Each answers the id of the call; empty when it can't be sent, as without the add-on. The receiver's slot, which
    // takes the id and the result, is called later; see host/addons/copilot.h.
    QString getChatSession(const QJsonObject& sessionInfo, QObject* receiver, const QString& slot);
    QString sendCompletionMsg(const QJsonObject& request, QObject* receiver, const QString& slot,
                              const RErazodoIpcOptions& options = {});
    // "__request__": see copilot_rawrequest.h.
    QString copilotIpcCall(const ovcopilot::RErazodoIpcArg& argument, QObject* receiver, const QString& slot);
    void closeSession();

    QString chatSessionId() const;

private:
    struct DestroyChannel {
        void operator()(ICopilotSessionChannel* channel) const;
    };
    QString callMethod(const QString& method, const QJsonObject& data, QObject* receiver, const QString& slot,
                       const QJsonObject& options);

    std::unique_ptr<ICopilotSessionChannel, DestroyChannel> m_channel; // null without the add-on
    bool m_isOpen = false;
};
