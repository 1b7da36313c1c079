#include "zenpando/web/pomra/plugins_and_apps.h"

#include "host/addons/kpluginmanager.h"
#include "host/runtime/folders.h"
#include "host/runtime/kappmgr.h"
#include "host/runtime/localpaths.h"
#include "zenpando/web/pomra/app_run_events.h"

#include <QFileInfo>
#include <QSettings>

namespace
{
const KPlugin* findPlugin(const QString& name)
{
    const KPluginManager* plugins = KPluginManager::getInstance();
    return plugins ? plugins->getPlugin(name) : nullptr;
}

const KAppObj* findApp(const QString& appId)
{
    const KAppMgr* applications = KAppMgr::instance();
    return applications ? applications->getApp(appId) : nullptr;
}

QString addonFolder(const QString& name)
{
    return QStringLiteral("%1/addons/%2").arg(ovrt::dirs::frameworks(), name);
}
} // namespace

namespace KPomraUtils
{
bool addonLibraryPath(const QString& name, QString& path)
{
    path.clear();
    if (!LocalPaths::plainName(name))
        return false;
    path = addonFolder(name) + QLatin1Char('/') + ovrt::getLibFileName(name);
    return QFileInfo(path).isFile();
}

bool addonFolderExists(const QString& name)
{
    return LocalPaths::plainName(name) && QFileInfo(addonFolder(name)).isDir();
}

QString pluginLibraryPath(const QString& name)
{
    const KPlugin* plugin = findPlugin(name);
    return plugin ? plugin->libraryPath() : QString();
}

bool pluginLibraryExists(const QString& name)
{
    return QFileInfo(pluginLibraryPath(name)).isFile();
}

bool isPluginLoaded(const QString& name)
{
    const KPluginManager* plugins = KPluginManager::getInstance();
    return plugins && plugins->isLoadFinished() && plugins->getPlugin(name);
}

bool isPluginLoadedOrInstalled(const QString& name)
{
    return isPluginLoaded(name) || pluginLibraryExists(name);
}

bool isPluginAvailable(const QString& name)
{
    QString path;
    return findPlugin(name) || addonLibraryPath(name, path);
}

bool readPluginIniFlag(const QString& name, const QString& key, const QString& iniFile)
{
    QString library = pluginLibraryPath(name);
    if (library.isEmpty() && !addonLibraryPath(name, library))
        return false;
    const QString path = QFileInfo(library).absolutePath() + QLatin1Char('/') + iniFile;
    return QFileInfo(path).isFile() &&
           QSettings(path, QSettings::IniFormat).value(key, QStringLiteral("0")).toString() == QLatin1String("1");
}

bool isAppAvailable(const QString& appId)
{
    const KAppObj* application = findApp(appId);
    return application && application->isAvailable();
}

QVariant appProperty(const QString& appId, const char* key)
{
    const KAppObj* application = findApp(appId);
    return application ? application->value(key) : QVariant();
}

QString appStringProperty(const QString& appId, const char* key)
{
    const KAppObj* application = findApp(appId);
    return application ? application->text(key) : QString();
}

bool runApp(const QString& appId, const std::shared_ptr<KAppContext>& context)
{
    KAppMgr* applications = KAppMgr::instance();
    if (KAppRunner* runner = applications ? applications->getAppRunner() : nullptr)
        return runner->run(appId, context);
    postAppRunSessionEvent(context->parameters, appId, QStringLiteral("KPomraUtils::runApp"),
                           appRunStatusText(AppRunStatus::NoApplicationManager), context->source);
    return false;
}
} // namespace KPomraUtils
