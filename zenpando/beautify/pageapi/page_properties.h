// What pages, and the services that work for them, leave for each other while the active presentation is open.
#pragma once

#include <QVariantMap>

QVariantMap& activePageProperties(); // not to be kept past the current call

inline void setPageProperty(const QString& key, const QVariant& value)
{
    activePageProperties().insert(key, value);
}
