/*
 * Works out where the program, its data and its add-ons lie. Folders chosen through the setters
 * are kept in one process-wide record under a mutex. Without a choice, the install root comes from
 * the running executable and the data folder from the environment, while the temporary folder
 * stays empty. The other paths are put together on each call, so a later choice moves them too.
 * Only makePrivateFolder touches the disk to change it.
 */
#include "host/runtime/folders.h"

#include <QDir>
#include <QFileInfo>
#include <QStandardPaths>
#include <QVersionNumber>

#include <dlfcn.h>
#include <sys/stat.h>

#include <algorithm>
#include <mutex>

namespace
{
struct Places {
    std::mutex lock; // workers ask too
    QString installRoot;
    QString userData;
    QString temporary;
};

Places& places()
{
    static Places places;
    return places;
}

// The pointer to member picks the field, so the three folders share one way of locking. The copy
// is made while the lock is still held.
QString chosen(QString Places::*place)
{
    Places& all = places();
    const std::lock_guard lock(all.lock);
    return all.*place;
}

void choose(QString Places::*place, const QString& folder)
{
    Places& all = places();
    const std::lock_guard lock(all.lock);
    // An absolute path keeps its meaning when the working directory changes. Empty has to stay
    // empty: QDir would take it for the current folder, and the defaults would no longer apply.
    all.*place = folder.isEmpty() ? QString() : QDir(folder).absolutePath();
}

bool isFourPartVersion(const QString& name)
{
    const QStringList parts = name.split(QLatin1Char('.'));
    return parts.size() == 4 && std::all_of(parts.begin(), parts.end(), [](const QString& part) {
               bool isNumber = false;
               part.toUInt(&isNumber);
               return isNumber;
           });
}
} // namespace

namespace ovrt
{
QString getLibFileName(const QString& name)
{
    return name + QStringLiteral(".so");
}

namespace dirs
{
QString zavuriInstallRoot()
{
    const QString root = chosen(&Places::installRoot);
    // This link names the running binary, whatever the working directory or the arguments are.
    return root.isEmpty() ? QFileInfo(QFileInfo(QStringLiteral("/proc/self/exe")).symLinkTarget()).absolutePath()
                          : root;
}

QString frameworks()
{
    return zavuriInstallRoot() + QStringLiteral("/frameworks");
}

QString zavuriData()
{
    const QString folder = chosen(&Places::userData);
    if (!folder.isEmpty())
        return folder;
    const QString home = qEnvironmentVariable("PANDO_HOME");
    if (!home.isEmpty())
        return QDir(home).absolutePath();
    return QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) + QStringLiteral("/pando");
}

QString zavuriHome()
{
    return zavuriData() + QStringLiteral("/home");
}

QString compactLaunchExePath()
{
    return zavuriInstallRoot() + QStringLiteral("/pando");
}

QString separator()
{
    return QStringLiteral("/");
}

QString resources(const QString& name, const void* address)
{
    const QDir addon(frameworks() + QStringLiteral("/addons/") + name);

    Dl_info library;
    // dladdr names the library that holds the address, so an add-on finds the version it was
    // loaded from even when a newer one lies beside it.
    if (address && dladdr(address, &library) && library.dli_fname) {
        const QDir folder = QFileInfo(QString::fromLocal8Bit(library.dli_fname)).canonicalPath();
        // Both sides are canonical, so symbolic links do not spoil the comparison. An address in
        // another add-on or outside the tree fails it, and the search below decides.
        if (isFourPartVersion(folder.dirName()) && QFileInfo(folder.path()).path() == addon.canonicalPath())
            return folder.path();
    }

    QVersionNumber newest;
    QString found;
    for (const QString& version : addon.entryList(QDir::Dirs | QDir::NoDotAndDotDot)) {
        if (isFourPartVersion(version) && QVersionNumber::fromString(version) >= newest) {
            newest = QVersionNumber::fromString(version);
            found = addon.absoluteFilePath(version);
        }
    }
    return found;
}

QString temporary()
{
    return chosen(&Places::temporary);
}
} // namespace dirs

void setInstallRoot(const QString& folder)
{
    choose(&Places::installRoot, folder);
}

void setUserData(const QString& folder)
{
    choose(&Places::userData, folder);
}

void setTemporary(const QString& folder)
{
    choose(&Places::temporary, folder);
}
} // namespace ovrt

QString _ovo_GetUserDirInfo(int kind)
{
    return kind == 1 ? ovrt::dirs::zavuriData() + QStringLiteral("/user") : QString();
}

QString _XGetOSUserAppDataPath()
{
    const QString general = QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation);
    const QString own = ovrt::dirs::zavuriData();
    // Equality means that the default place is in use. With PANDO_HOME set to /tmp/x the two
    // differ, and /tmp/x is returned.
    return own == general + QStringLiteral("/pando") ? general : own;
}

bool makePrivateFolder(const QString& path)
{
    // mkpath also succeeds for a folder that exists, so its mode is set again as well. Only the
    // last folder gets this mode, not the parents made on the way.
    return QDir().mkpath(path) && chmod(QFile::encodeName(path).constData(), S_IRWXU) == 0;
}
