// Forwards the calls of the assistant's users to its service.
#pragma once

#include "host/addons/copilot.h"

#include <QJsonObject>

class CopilotChannel : public QObject, public ICopilotSessionChannel
{
    Q_OBJECT

public:
    QString asyncCall(const QString& method, const ovcopilot::RErazodoIpcArg& argument, QObject* receiver,
                      const QString& slot) override;
    QString chatSessionId() const override { return m_sessionId; }
    bool isAIServerV5() const override { return true; }

private:
    QString pathOf(const ovcopilot::RErazodoIpcArg& argument) const; // empty for a call that isn't known
    void takeSession(const QByteArray& answer);

    QString m_sessionId;
};
