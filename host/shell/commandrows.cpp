#include "host/shell/commandrows.h"

#include "host/runtime/configvalues.h"
#include "host/runtime/language.h"
#include "host/shell/kcommand.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kskin.h"

#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

namespace
{

const QJsonArray& allRows()
{
    static const QJsonArray rows = [] {
        QFile file(QStringLiteral(":/pando/shell/commands.json"));
        return file.open(QIODevice::ReadOnly) ? QJsonDocument::fromJson(file.readAll()).array() : QJsonArray();
    }();
    return rows;
}

} // namespace

QList<CommandRow> commandRows(const QString& place)
{
    QList<CommandRow> rows;
    for (const QJsonValue& value : allRows()) {
        const QJsonObject row = value.toObject();
        const auto text = [&row](const char* key) { return row.value(QLatin1String(key)).toString(); };
        const QString at = text("place");
        if (at == place || at.startsWith(place + QLatin1Char('/')))
            rows.append({at, text("name"), text("class"),
                         ovrt::kCachedTr("pando_pandouil", text("text").toUtf8(), text("text").toUtf8()), text("icon"),
                         text("entry"), text("size")});
    }
    return rows;
}

KCommand* commandOf(KMainWindow& window, const CommandRow& row)
{
    if (!row.entry.isEmpty() && ovrt::oventrycontrol::isEntryNeedHide(row.entry))
        return nullptr;
    KCommands& commands = *window.commands();
    if (KCommand* known = commands.findCommand(row.name))
        return known;
    KCommand* command = KCommandFactory::createCommand(row.className, &window, &commands);
    if (!command)
        return nullptr;
    command->setText(row.text);
    command->setTip(row.text);
    command->setIcon(KDrawHelper::loadIcon(row.icon));
    command->setProperty("icon", row.icon);
    commands.addCommand(row.name, command);
    return command;
}
