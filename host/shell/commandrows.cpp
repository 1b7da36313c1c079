/*
 * Merges rows of JSON that describe commands, the program's own and those from the folders of
 * add-ons, and makes commands of them when a window asks. `commandRows` picks the rows of a place
 * from the merged list, and `commandOf` turns one into a command or finds the one that the window
 * already has under that name. Lists are made through the same two functions, so they can contain
 * other lists.
 */
#include "host/shell/commandrows.h"

#include "host/runtime/configvalues.h"
#include "host/runtime/language.h"
#include "host/shell/kcommand.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/widgets/kskin.h"

#include <QDir>
#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

namespace
{

using Rows = QList<QJsonObject>;

const QString OwnRows = QStringLiteral(":/pando/shell/commands.json");

QString textIn(const QJsonObject& row, const char* key)
{
    return row.value(QLatin1String(key)).toString();
}

QStringList& foldersOfAddOns()
{
    static QStringList folders;
    return folders;
}

// A file that can't be opened or isn't a JSON array adds nothing.
void readRows(const QString& path, Rows& rows)
{
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        return;
    for (const QJsonValue& row : QJsonDocument::fromJson(file.readAll()).array())
        rows.append(row.toObject());
}

int find(const Rows& rows, const QString& place, const QString& name)
{
    const auto row = std::ranges::find_if(
        rows, [&](const QJsonObject& one) { return textIn(one, "place") == place && textIn(one, "name") == name; });
    return row == rows.end() ? -1 : int(row - rows.begin());
}

// False while the row that it follows isn't there yet.
bool putInPlace(const QJsonObject& row, Rows& rows)
{
    const QString place = textIn(row, "place");
    // A later row with the same place and name replaces the earlier one where it stands; its
    // "after" isn't looked at then.
    if (const int plain = find(rows, place, textIn(row, "name")); plain >= 0) {
        rows[plain] = row;
        return true;
    }
    const QString after = textIn(row, "after");
    // Goes before the first row of its place, so of two such rows the later one stands first. A
    // place that has no rows yet begins at the end.
    if (after.isEmpty()) {
        rows.insert(std::ranges::find_if(rows, [&](const auto& one) { return textIn(one, "place") == place; }), row);
        return true;
    }
    const int before = find(rows, place, after);
    if (before >= 0)
        rows.insert(before + 1, row);
    return before >= 0;
}

Rows rowsWith(const QStringList& folders)
{
    Rows rows;
    readRows(OwnRows, rows);
    Rows waiting;
    for (const QString& folder : folders)
        for (const QFileInfo& file : QDir(folder).entryInfoList(QDir::Files, QDir::Name))
            readRows(file.filePath(), waiting);
    // Repeats until a pass places nothing, since a neighbour may itself be waiting. If C follows
    // B, and B follows A, which is there, the first pass places B and the second C. Rows that wait
    // for each other end the loop too, as their number stays the same.
    for (int left = -1; left != waiting.size();) {
        left = waiting.size();
        for (const QJsonObject& row : std::exchange(waiting, {}))
            if (!putInPlace(row, rows))
                waiting.append(row);
    }
    // Those whose neighbour is missing end their group.
    for (const QJsonObject& row : qAsConst(waiting)) {
        const auto isBeside = [&](const auto& one) { return textIn(one, "place") == textIn(row, "place"); };
        // Searched from the back: `base()` of the match is the position just behind it.
        const auto last = std::find_if(rows.rbegin(), rows.rend(), isBeside);
        rows.insert(last == rows.rend() ? rows.end() : last.base(), row);
    }
    return rows;
}

const Rows& allRows()
{
    static Rows rows;
    // Empty before the first call, which therefore reads the rows even without any add-on. Later
    // only a change in the list of folders does so, not one in their files.
    static std::optional<QStringList> known;
    if (known != foldersOfAddOns()) {
        rows = rowsWith(foldersOfAddOns());
        known = foldersOfAddOns();
    }
    return rows;
}

// Null if no member can be had, so no empty list appears. A list must not contain itself, even
// through another: the window knows it only after its members are made, and the calls would never
// end.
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

void addCommandRows(const QString& folder)
{
    foldersOfAddOns().append(folder);
}

// Takes away one entry, so a folder that was added twice still counts. Commands already made from
// its rows stay in their windows.
void withdrawCommandRows(const QString& folder)
{
    foldersOfAddOns().removeOne(folder);
}

QList<CommandRow> commandRows(const QString& place)
{
    QList<CommandRow> rows;
    for (const QJsonObject& row : allRows()) {
        const QString at = textIn(row, "place");
        const QByteArray text = textIn(row, "text").toUtf8();
        // The slash keeps "list/ab" out of "list/a", while "list/a/b" belongs to it. The values
        // must come in the order of the fields of `CommandRow`.
        if (row.contains(QLatin1String("name")) && (at == place || at.startsWith(place + QLatin1Char('/'))))
            rows.append({at, textIn(row, "name"), textIn(row, "class"), ovrt::kCachedTr("pando_pandouil", text, text),
                         textIn(row, "icon"), textIn(row, "entry"), textIn(row, "size"), textIn(row, "callback"),
                         textIn(row, "proxy")});
    }
    return rows;
}

KCommand* commandOf(KMainWindow& window, const CommandRow& row)
{
    if (!row.entry.isEmpty() && ovrt::oventrycontrol::isEntryNeedHide(row.entry))
        return nullptr;
    KCommands& commands = *window.commands();
    // The first row to ask shapes the command; text, icon and callback of a later one with the
    // same name are not applied.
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
