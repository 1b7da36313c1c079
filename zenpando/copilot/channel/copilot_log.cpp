#include "zenpando/copilot/channel/copilot_log.h"

#include "host/runtime/kxloggerlite.h"
#include "host/runtime/settings.h"

#include <QJsonDocument>

void copilotLogInfo(const QString& tag, const QString& text)
{
    KxLoggerLite::writeInfo("kpandocopilotbase", tag + ' ' + text);
}

void copilotLogMap(const QString& tag, const QVariantMap& map)
{
    static const bool isOn = KSettings().value("kPandoCopilotBaseOpenWriteLog", false).toBool();
    if (isOn)
        copilotLogInfo(tag, QString::fromUtf8(QJsonDocument::fromVariant(map).toJson()));
}
