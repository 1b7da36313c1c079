#include "zenpando/web/utils/local_folders.h"

#include "host/runtime/folders.h"
#include "host/runtime/kxlocalstorage.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/core/zenpandomanager.h"

#include <QCryptographicHash>
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QUuid>

namespace
{
const QString moduleFolder = QStringLiteral("/dododivedod");

QString userFolder(const QString& name)
{
    const QString hidden = _ovo_GetUserDirInfo(1) + moduleFolder;
    const QString folder = hidden + QLatin1Char('/') + name + QLatin1Char('/');
    if (!QFileInfo::exists(folder) && makePrivateFolder(hidden))
        QDir().mkpath(folder);
    return folder;
}
} // namespace

QString getOnlineTemplateCacheDir()
{
    return userFolder(QStringLiteral("onlinetemplates"));
}

QString getMediaCoverButtonDir()
{
    return userFolder(QStringLiteral("mediacoverBtn"));
}

QString commonSettingsFile()
{
    const QString folder = ovrt::dirs::zavuriData() + QStringLiteral("/ovpomracommon");
    QDir().mkpath(folder);
    return folder + QStringLiteral("/default.ini");
}

ovolite::KxLocalStorage* webLocalStorage()
{
    ZenPandoManager* module = ZenPandoManager::instance();
    return module ? module->service<ovolite::KxLocalStorage>([] { return new ovolite::KxLocalStorage; }) : nullptr;
}

bool initWebLocalStorage()
{
    const QString folder = ovrt::dirs::zavuriData() + moduleFolder;
    ovolite::KxLocalStorage* storage = webLocalStorage();
    return storage && QDir().mkpath(folder) && storage->init(folder + QStringLiteral("/localstorage.db"));
}

QString fileMd5(const QString& path)
{
    QFile file(path);
    QCryptographicHash hash(QCryptographicHash::Md5);
    return file.open(QIODevice::ReadOnly) && hash.addData(&file) ? QString::fromLatin1(hash.result().toHex())
                                                                 : QString();
}

bool verifyFileMd5(const QString& path, const QString& md5)
{
    if (!md5.isEmpty() && fileMd5(path) == md5)
        return true;
    QFile::remove(path);
    return false;
}

bool removeOrRenameAside(const QString& path)
{
    if (!QFileInfo::exists(path) || QFile::remove(path))
        return true;
    const QFileInfo info(path);
    const QString id = QUuid::createUuid().toString(QUuid::Id128);
    return QFile::rename(path, QStringLiteral("%1/%2_%3.tmp").arg(info.path(), info.baseName(), id));
}

bool pomraUnzip(const QString& file, const QString& folder, QStringList* files)
{
    const IKPomraCoreLite* core = getPomraCoreLite();
    return core && core->unzip(file, folder, files);
}
