// The log of what goes to the assistant and comes back. The tag is the function that writes.
#pragma once

#include <QString>
#include <QVariantMap>

void copilotLogInfo(const QString& tag, const QString& text);
// Only when a setting asks for it: the words of users stand in there.
void copilotLogMap(const QString& tag, const QVariantMap& map);
