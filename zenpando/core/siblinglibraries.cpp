/*
 * Fetches objects of other add-ons by looking up an exported function by name and calling it. Each
 * lookup goes through resolve(), which asks the plugin manager for the library, loads it and
 * reports it when that fails; objectOf() then calls the address. Only addresses in "kpomrabase"
 * are kept, in a static slot per getter, while the objects themselves are asked for anew at each
 * call.
 */
#include "zenpando/core/siblinglibraries.h"

#include "host/addons/kpluginmanager.h"
#include "host/runtime/folders.h"
#include "host/runtime/kdcinfoc.h"
#include "host/runtime/kxloggerlite.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"

#include <QSet>

namespace
{

// A missing file is told once.
void tellMissing(const QString& library)
{
    static QSet<QString> told;
    if (told.contains(library))
        return;
    told.insert(library);
    const QString path =
        QStringLiteral("%1/addons/%2/%3").arg(ovrt::dirs::frameworks(), library, ovrt::getLibFileName(library));
    KxLoggerLite::writeWarning(QStringLiteral("zenpando"), QStringLiteral("path not exist %1").arg(path));
    if (KDcInfoC* telemetry = KDcInfoC::instance())
        telemetry->postGeneralEvent(QStringLiteral("zenpando_library_missing"),
                                    QMap<QString, QString>{{QStringLiteral("library"), library}});
}

QFunctionPointer resolve(const QString& library, const char* exportName)
{
    KPluginManager* manager = KPluginManager::getInstance();
    KPlugin* plugin = manager ? manager->getPlugin(library) : nullptr;
    // The warning is for a library that is not found or does not load. For a loaded one the answer
    // is passed on as it is, without a word in the log.
    if (plugin && plugin->load() == KPlugin::Loaded)
        return plugin->resolve(exportName);
    tellMissing(library);
    return nullptr;
}

template<class T>
T* objectOf(QFunctionPointer function)
{
    // The cast holds only for exports that take no arguments and return a T*; the compiler cannot
    // check it.
    return function ? reinterpret_cast<T* (*)()>(function)() : nullptr;
}

template<class T>
T* objectOf(const char* library, const char* exportName)
{
    return objectOf<T>(resolve(QLatin1String(library), exportName));
}

} // namespace

void resolvePomraBaseFunction(const char* exportName, QFunctionPointer& slot)
{
    // A failed lookup leaves the slot null, so the next call tries again.
    if (!slot)
        slot = resolve(QStringLiteral("kpomrabase"), exportName);
}

IKPomraBase* getPomraBase()
{
    static QFunctionPointer slot = nullptr;
    resolvePomraBaseFunction("GetPomraBase", slot);
    return objectOf<IKPomraBase>(slot);
}

KPomraNetWork* getPomraNetWork()
{
    static QFunctionPointer slot = nullptr;
    resolvePomraBaseFunction("GetPomraNetWork", slot);
    return objectOf<KPomraNetWork>(slot);
}

IKPomraCore* getPomraCore()
{
    return objectOf<IKPomraCore>("kpomracore", "GetIKPomraCore");
}

IKPomraCoreLite* getPomraCoreLite()
{
    return objectOf<IKPomraCoreLite>("kpomracorelite", "GetIKPomraCoreLite");
}

KPomraAccount* getPomraAccount()
{
    const IKPomraCoreLite* core = getPomraCoreLite();
    return core ? core->account() : nullptr;
}

bool isPandoPlaying(const QObject* object)
{
    IKPomraCore* core = getPomraCore();
    if (!core)
        return false;
    const QObject* window = kxApp ? kxApp->findRelativeMainWindowX(object) : nullptr;
    // The window travels as a number, 0 when none was found. An answer without "result" reads as
    // false.
    const QVariantMap question{{QStringLiteral("mwObj"), qulonglong(reinterpret_cast<quintptr>(window))}};
    return core->call(QStringLiteral("isPandoPlaying"), question).value(QStringLiteral("result")).toBool();
}
