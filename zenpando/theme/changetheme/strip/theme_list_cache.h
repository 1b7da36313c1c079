// The last list of themes for each position of the service, kept among the user's settings. False for an empty key.
#pragma once

#include <QString>

bool readThemeListCache(const QString& key, QString& value, QString& stamp); // empty texts when nothing is kept
bool writeThemeListCache(const QString& key, const QString& value, const QString& stamp);
bool removeThemeListCache(const QString& key);
