#include "zenpando/web/pomra/desktop_shortcuts.h"

#include "host/drawing/pictureheader.h"
#include "host/net/kpomraresnetworksdk.h"
#include "host/runtime/addresses.h"
#include "host/runtime/folders.h"
#include "host/runtime/kdesktopshortcut.h"
#include "host/runtime/localpaths.h"

#include <QDir>
#include <QFileInfo>
#include <QPointer>
#include <QSaveFile>
#include <QStandardPaths>
#include <QUrl>

namespace
{
QString iconsFolder()
{
    const QString folder = ovrt::dirs::zavuriData() + QStringLiteral("/pomracommon/icon");
    QDir().mkpath(folder);
    return folder;
}

// Empty when the folder is none where icons may lie.
QString folderForIcon(const QString& asked)
{
    const QString all = iconsFolder();
    const QString folder = QDir::cleanPath(QDir(all).absoluteFilePath(asked));
    if (folder == all)
        return all;
    if (!LocalPaths::inside(all, folder) || !(QFileInfo(folder).isDir() || QDir().mkdir(folder)))
        return {};
    return folder;
}

QString shortcutFile(const QString& name)
{
    return QStringLiteral("%1/%2.desktop").arg(QStandardPaths::writableLocation(QStandardPaths::DesktopLocation), name);
}

// One that starts something else is not ours to replace.
bool isUsersOwn(const QString& name)
{
    KDesktopShortcut::Target target;
    QString error;
    return QFileInfo::exists(shortcutFile(name)) && !KDesktopShortcut::resolveDesktopShortcut(name, target, error);
}

QString checkRequest(const QString& iconUrl, const DesktopShortcutRequest& request)
{
    if (iconUrl.isEmpty())
        return QStringLiteral("iconUrl empty");
    if (request.argument.isEmpty())
        return QStringLiteral("argument empty");
    if (request.name.isEmpty())
        return QStringLiteral("shortCutName empty");
    if (!LocalPaths::plainName(request.name))
        return QStringLiteral("shortCutName is not legal");
    if (isUsersOwn(request.name))
        return QStringLiteral("shortCutName is taken");
    if (!secureUrl(iconUrl))
        return QStringLiteral("iconUrl is not legal");
    return {};
}

// Only what can be shown as a picture is written.
QString saveIcon(const QByteArray& bytes, const QString& path)
{
    if (!ovpt::readPictureHeader(bytes).isDrawable())
        return QStringLiteral("the icon is no picture");
    QSaveFile file(path);
    const bool isWritten = file.open(QIODevice::WriteOnly) && file.write(bytes) == bytes.size() && file.flush() &&
                           file.commit();
    return isWritten ? QString() : QStringLiteral("%1 not exists").arg(path);
}

QString writeShortcut(const DesktopShortcutRequest& request, const QString& icon)
{
    const QString file = shortcutFile(request.name);
    QString error;
    const QString program = ovrt::dirs::compactLaunchExePath();
    KDesktopShortcut::createDesktopShortCut(program, request.argument, QFileInfo(program).absolutePath(), icon,
                                            request.description, file, 0, error);
    return error;
}
} // namespace

void KPomraUtils::createDesktopShortcut(QObject* requester, const QString& iconUrl,
                                        const DesktopShortcutRequest& request, ShortcutDone done)
{
    if (const QString error = checkRequest(iconUrl, request); !error.isEmpty()) {
        done(false, error);
        return;
    }
    const QString folder = folderForIcon(request.iconFolder);
    if (folder.isEmpty()) {
        done(false, QStringLiteral("errorPath=%1").arg(request.iconFolder));
        return;
    }
    const QString fileName = request.iconFileName.isEmpty() ? QUrl(iconUrl).fileName() : request.iconFileName;
    KPomraResNetworkSDK* downloads = KPomraResNetworkSDK::getInstance();
    if (!LocalPaths::plainName(fileName) || !downloads) {
        done(false, QStringLiteral("saveIconName is not legal"));
        return;
    }

    ovpomraresnetwork::DownloadArgs args;
    args.urls = QStringList{iconUrl};
    const QString icon = folder + QLatin1Char('/') + fileName;
    const QPointer<QObject> guard(requester);
    downloads->startDownload(
        args,
        [=](const QString&, const ovpomraresnetwork::DownloadSuccessInfo& result) {
            if (!guard)
                return;
            QString error = saveIcon(result.extra.value(QStringLiteral("fileByteArray")).toByteArray(), icon);
            if (error.isEmpty())
                error = writeShortcut(request, icon);
            done(error.isEmpty(), error);
        },
        {},
        [=](const QString&, const ovpomraresnetwork::DownloadFailInfo& reason) {
            if (guard)
                done(false, reason.description);
        });
}

bool KPomraUtils::deleteDesktopShortcut(const QString& name, QString& error)
{
    const bool isDeleted = KDesktopShortcut::deleteDesktopShortcut(name);
    error = isDeleted ? QString() : QStringLiteral("error, remove failed");
    return isDeleted;
}

bool KPomraUtils::resolveDesktopShortcut(const QString& name, DesktopShortcutTarget& target)
{
    if (name.isEmpty()) {
        target.error = QStringLiteral("shortCutName empty");
        return false;
    }
    KDesktopShortcut::Target found;
    if (!KDesktopShortcut::resolveDesktopShortcut(name, found, target.error))
        return false;
    target.target = found.program;
    target.argument = found.argument;
    target.iconPath = found.icon;
    target.iconIndex = found.iconIndex;
    return true;
}
