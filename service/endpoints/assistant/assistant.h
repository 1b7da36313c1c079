// The assistant: sessions, and functions that are called in them. It follows rules and understands nothing.
#pragma once

#include "service/http/routes.h"

#include <QStringList>

class Assistant
{
public:
    void addRoutes(Routes& routes);

private:
    HttpReply open();
    HttpReply complete(const QJsonObject& request) const;
    HttpReply close(const QString& path);

    QStringList m_sessions; // the oldest first
};
