/*
 * Keeps one entry for each key in the settings, holding the list's text and the time it was
 * written. It judges neither: age and content are checked by the caller.
 */
#include "zenpando/theme/changetheme/strip/theme_list_cache.h"

#include "host/runtime/settings.h"

namespace
{

const QString Group = QStringLiteral("zenpando/change_theme/");

} // namespace

bool readThemeListCache(const QString& key, QString& value, QString& stamp)
{
    // An empty key would leave only the group's own path. The outputs are untouched then.
    if (key.isEmpty())
        return false;
    const QVariantMap entry = ZEVPluginsSettings().value(Group + key).toMap();
    value = entry.value("cache_value").toString();
    stamp = entry.value("cache_stamp").toString();
    return true;
}

bool writeThemeListCache(const QString& key, const QString& value, const QString& stamp)
{
    if (key.isEmpty())
        return false;
    // Text and stamp go into one value, so they cannot come from different writes.
    ZEVPluginsSettings().setValue(Group + key, QVariantMap{{"cache_value", value}, {"cache_stamp", stamp}});
    return true;
}

bool removeThemeListCache(const QString& key)
{
    if (key.isEmpty())
        return false;
    ZEVPluginsSettings().remove(Group + key);
    return true;
}
