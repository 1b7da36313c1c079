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

// A row may name several classes: the first one that somebody has registered counts.
QString classIn(const QString& names)
{
    const QStringList classes = names.split(QLatin1Char('|'));
    const auto known = std::ranges::find_if(classes, KCommandFactory::isRegistered);
    return known == classes.end() ? classes.first() : *known;
}

KCommand* makeList(KMainWindow& window, const QString& name)
{
    KxListCommand* list = nullptr;
    for (const CommandRow& row : commandRows(QStringLiteral("list/") + name)) {
        KCommand* member = commandOf(window, row);
        if (member && !list)
            list = new KxListCommand(&window, window.commands());
        if (member)
            list->addSubCommand(member);
    }
    return list;
}

KCommand* makeCommand(KMainWindow& window, const CommandRow& row)
{
    if (row.className == QLatin1String("KxListCommand"))
        return makeList(window, row.name);
    if (row.proxy.isEmpty() || !KCommandFactory::isRegistered(row.className))
        return KCommandFactory::createCommand(row.className, &window, window.commands());
    if (row.proxy == QLatin1String("pane"))
        return new KxTaskPaneProxyCommand(&window, window.commands(), row.className);
    auto* proxy = new KProxyCommand(&window, window.commands(), row.className);
    proxy->setDelayLoadLib(false); // its button shows whether the target can be used
    return proxy;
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
            rows.append({at, text("name"), classIn(text("class")),
                         ovrt::kCachedTr("pando_pandouil", text("text").toUtf8(), text("text").toUtf8()), text("icon"),
                         text("entry"), text("size"), text("callback"), text("proxy")});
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
    KCommand* command = makeCommand(window, row);
    if (!command)
        return nullptr;
    command->setText(row.text);
    command->setTip(row.text);
    command->setIcon(KDrawHelper::loadIcon(row.icon));
    command->setProperty("icon", row.icon);
    command->setProperty("callback", row.callback);
    commands.addCommand(row.name, command);
    return command;
}
