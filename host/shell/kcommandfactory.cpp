/*
 * Keeps one table from class name to the item that makes the command, which createCommand() looks
 * up for proxies, clones and other callers.
 */
#include "host/shell/kcommandfactory.h"

#include "host/shell/kcommand.h"

#include <QHash>

namespace
{

QHash<QString, const KCommandFactoryItemBase*>& items()
{
    // Made at first use and never deleted, so static objects can register and unregister in
    // whatever order they start and end.
    static auto* all = new QHash<QString, const KCommandFactoryItemBase*>;
    return *all;
}

} // namespace

void KCommandFactory::registerCommand(const QString& className, const KCommandFactoryItemBase* item)
{
    if (item && !className.isEmpty())
        items().insert(className, item);
}

void KCommandFactory::unregisterCommand(const QString& className)
{
    items().remove(className);
}

bool KCommandFactory::isRegistered(const QString& className)
{
    return items().contains(className);
}

QStringList KCommandFactory::registeredNames()
{
    QStringList names = items().keys();
    names.sort();
    return names;
}

KCommand* KCommandFactory::createCommand(const QString& className, QObject* hostObject, QObject* parent)
{
    const KCommandFactoryItemBase* item = items().value(className);
    KCommand* command = item ? item->create(hostObject, parent) : nullptr;
    // KCommand::clone() needs this name to make another.
    if (command)
        command->setFactoryName(className);
    return command;
}
