/*
 * Writes the log lines of slide conversion under one tag, with the function's name in front, and
 * JSON objects only when a setting allows it.
 */
#include "zenpando/convert/slide/convert_log.h"

#include "host/runtime/kxloggerlite.h"
#include "host/runtime/settings.h"

#include <QJsonDocument>

namespace slide_convert
{

namespace
{

const QString tag = QStringLiteral("zenpando slide beautify convert");

bool isConvertDebugLogOn()
{
    // Read once, at the first call, so a changed setting counts only after a restart; off by
    // default.
    static const bool isOn = KSettings().value("slide_beautify_convert", false).toBool();
    return isOn;
}

} // namespace

void logInfo(const QString& function, const QString& message)
{
    KxLoggerLite::writeInfo(tag, function + ' ' + message);
}

void logError(const QString& function, const QString& message)
{
    KxLoggerLite::writeError(tag, function + ' ' + message);
}

void logJson(const QString& function, const QJsonObject& object)
{
    if (isConvertDebugLogOn())
        logInfo(function, QString::fromUtf8(QJsonDocument(object).toJson()));
}

} // namespace slide_convert
