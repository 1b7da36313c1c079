// What of the installation's add-ons and small applications is there. Names may come from a page: a name that is no
// plain file name is that of nothing.
#pragma once

#include <QString>
#include <QVariant>

#include <memory>

class KAppContext;

namespace KPomraUtils
{
// The library "addons/(name)/(name)" below the frameworks folder. The path is told in any case.
bool addonLibraryPath(const QString& name, QString& path);
bool addonFolderExists(const QString& name);

QString pluginLibraryPath(const QString& name); // as its manifest says; empty for an unknown plug-in
bool pluginLibraryExists(const QString& name);
bool isPluginLoaded(const QString& name); // known, and the list of all is complete
bool isPluginLoadedOrInstalled(const QString& name);
bool isPluginAvailable(const QString& name);

// Does the file beside the plug-in's library hold "1" under the key? Nothing is loaded for it.
bool readPluginIniFlag(const QString& name, const QString& key, const QString& iniFile);

bool isAppAvailable(const QString& appId);
QVariant appProperty(const QString& appId, const char* key);
QString appStringProperty(const QString& appId, const char* key);
bool runApp(const QString& appId, const std::shared_ptr<KAppContext>& context);
} // namespace KPomraUtils
