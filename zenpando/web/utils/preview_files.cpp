#include "zenpando/web/utils/preview_files.h"

#include "zenpando/web/utils/local_folders.h"

#include "host/runtime/localpaths.h"

#include <QDir>
#include <QFileInfo>
#include <QUrl>

QString onlinePreviewFilePath(const QString& url, const QString& id)
{
    const QString suffix = QFileInfo(QUrl(url).path()).suffix();
    const QString name = suffix.isEmpty() ? id : id + '.' + suffix;
    const QString folder = getOnlineTemplateCacheDir() + QStringLiteral("online/preview/");
    return LocalPaths::plainName(name) && QDir().mkpath(folder) ? folder + name : QString();
}
