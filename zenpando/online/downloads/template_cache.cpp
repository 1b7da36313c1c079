/*
 * Maps a template's address to one file in the cache folder, decides whether the file there can be
 * used, and fills in the parameters for fetching it. The name is the address's last part, with a
 * short mark made from the address where that name is too long or belongs to another address. An
 * ini file keeps the owners of plain names, so that paths stay the same in later runs.
 */
#include "zenpando/online/downloads/template_cache.h"

#include "zenpando/web/utils/local_folders.h"
#include "zenpando/web/utils/signing.h"

#include <QDir>
#include <QFileInfo>
#include <QRegularExpression>
#include <QSettings>
#include <QUrl>

namespace
{
constexpr int LongestName = 80; // characters; in UTF-8 still a file name, with a mark
constexpr int MarkLength = 12;

QString fileNameOf(const QString& address)
{
    static const QRegularExpression unfit(QStringLiteral("[\\\\/:[:cntrl:]]"));
    // Matches an empty name and names of dots alone, such as .. for the parent folder; both become
    // _.
    static const QRegularExpression dots(QStringLiteral("^\\.*$"));
    QString name = address.mid(address.lastIndexOf(QLatin1Char('/')) + 1);
    return name.replace(unfit, QStringLiteral("_")).replace(dots, QStringLiteral("_"));
}

QString withMark(const QString& name, const QString& mark)
{
    const QFileInfo file(name);
    // The mark goes before the suffix: a.b.pptx becomes a.b_, the mark, then .pptx. A name like
    // .pptx has no base and is taken whole, with the mark at its end.
    const QString suffix = file.completeBaseName().isEmpty() ? QString() : file.suffix().left(LongestName);
    const QString base = suffix.isEmpty() ? name : file.completeBaseName();
    return base.left(LongestName) + QLatin1Char('_') + mark +
           (suffix.isEmpty() ? QString() : QLatin1Char('.') + suffix);
}
} // namespace

QString onlineTemplateLocalPath(const QString& url)
{
    const QString cache = getOnlineTemplateCacheDir();
    const QString folder = cache + QStringLiteral("online/");
    QDir().mkpath(folder);

    const QString address = QUrl(url).toString(QUrl::RemoveQuery | QUrl::RemoveFragment | QUrl::FullyEncoded);
    const QString name = fileNameOf(address);
    const QString mark = QString::fromLatin1(md5Hex(address.toUtf8()).left(MarkLength));
    if (name.size() > LongestName)
        return folder + withMark(name, mark);

    // The address that came first has the plain name, for good: its file may be there already.
    QSettings owners(cache + QStringLiteral("addresses.ini"), QSettings::IniFormat);
    // If /a/x.pptx comes first, it keeps x.pptx, and /b/x.pptx gets the mark from then on.
    if (!owners.contains(name))
        owners.setValue(name, mark);
    return folder + (owners.value(name).toString() == mark ? name : withMark(name, mark));
}

bool isTemplateCached(const QString& path, const QString& md5, qint64 size)
{
    const QFileInfo file(path);
    if (path.isEmpty() || !file.isFile())
        return false;
    // A size of 0 means that the length isn't compared; an empty file is refused all the same.
    if (file.size() == 0 || (size > 0 && file.size() != size)) {
        QFile::remove(path);
        return false;
    }
    return md5.isEmpty() || verifyFileMd5(path, md5.toLower());
}

KDownloadParams templateDownload(const QString& url, const QString& path, const QString& tag, const QString& md5,
                                 qint64 size)
{
    KDownloadParams download;
    download.setUrl(url);
    download.setSavePath(path);
    download.setOperation(KDownloadParams::Fetch);
    download.setPriority(3);
    download.setTag(tag);
    download.setExpectedMd5(md5);
    download.setExpectedSize(size);
    return download;
}
