#include "zenpando/web/utils/module_version.h"

#include "host/addons/kpluginmanager.h"

#include <QFile>
#include <QFileInfo>

#include <dlfcn.h>

QString getModuleFilePath()
{
    Dl_info module;
    if (!dladdr(reinterpret_cast<const void*>(&getModuleFilePath), &module) || !module.dli_fname)
        return {};
    return QFileInfo(QFile::decodeName(module.dli_fname)).absoluteFilePath();
}

QString getModuleBaseName()
{
    return QFileInfo(getModuleFilePath()).completeBaseName().toLower();
}

QString absoluteDirPath()
{
    const QString path = getModuleFilePath();
    return path.isEmpty() ? QString() : QFileInfo(path).absolutePath();
}

QString getModuleFileVersion()
{
    return QStringLiteral(PANDO_VERSION ".0");
}

QString getPluginFolder(const QString& name)
{
    return ovpluginconfig::getPluginPath(name);
}

bool isModuleLoaded(const QString& library)
{
    void* handle = dlopen(QFile::encodeName(library).constData(), RTLD_LAZY | RTLD_NOLOAD);
    if (!handle)
        return false;
    dlclose(handle);
    return true;
}
