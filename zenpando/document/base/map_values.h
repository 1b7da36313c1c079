// Members of what pages and services say.
#pragma once

#include <QVariantMap>

inline QString textIn(const QVariantMap& map, const char* key)
{
    return map.value(QLatin1String(key)).toString();
}
