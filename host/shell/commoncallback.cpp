/*
 * Keeps callbacks by name in one table and runs for a command the one named by its "callback"
 * property; an empty or unknown name runs nothing.
 */
#include "host/shell/commoncallback.h"

#include "host/shell/kcommand.h"

#include <QHash>

namespace commoncallback
{

namespace
{

QHash<QString, Callback>& callbacks()
{
    // Made at the first call, so it is there however early a callback is registered.
    static QHash<QString, Callback> known;
    return known;
}

} // namespace

void registerCallback(const QString& name, const Callback& callback)
{
    if (callback)
        callbacks().insert(name, callback);
    else
        callbacks().remove(name);
}

void run(KCommand& command)
{
    const QString name = command.property("callback").toString();
    if (const Callback callback = name.isEmpty() ? Callback() : callbacks().value(name))
        callback(command);
}

} // namespace commoncallback
