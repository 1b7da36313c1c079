// What makes objects by key. Static items enter themselves while the module loads, and leave when it unloads. A later
// item of the same key replaces the first.
#pragma once

#include "host/addons/runatload.h"
#include "host/runtime/kxloggerlite.h"

#include <QHash>
#include <QStringList>

template<class Item>
class KeyedItems
{
public:
    static void enter(const char* key, const Item* item)
    {
        const QString name = QString::fromLatin1(key);
        runAtLoad(
            [item, name] {
                if (all().contains(name))
                    KxLoggerLite::writeWarning(QStringLiteral("zenpando"),
                                               QStringLiteral("two items for the key \"%1\"").arg(name));
                all().insert(name, item);
            },
            [name] { all().remove(name); });
    }

    static const Item* find(const QString& key) { return all().value(key); } // null for an unknown one
    static QStringList keys() { return all().keys(); }

private:
    static QHash<QString, const Item*>& all()
    {
        static auto* items = new QHash<QString, const Item*>;
        return *items;
    }
};
