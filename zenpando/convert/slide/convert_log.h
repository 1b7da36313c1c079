// The log of slide conversion. What slides and answers say goes there only when a setting asks for it.
#pragma once

#include <QJsonObject>
#include <QString>

namespace slide_convert
{

void logInfo(const QString& function, const QString& message);
void logError(const QString& function, const QString& message);
void logJson(const QString& function, const QJsonObject& object);

} // namespace slide_convert
