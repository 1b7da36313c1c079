/*
 * Keeps the list of documents as an array in the settings and writes it anew at each change.
 * Adding reads the list, drops an entry with the same path, puts the new one in front and saves
 * the result. The name is not stored but taken from the path when reading.
 */
#include "host/runtime/recentfiles.h"

#include "host/runtime/appinfo.h"
#include "host/runtime/settings.h"

#include <QFileInfo>

#include <algorithm>

namespace
{
constexpr int LongestList = 100;
const QString listName = QStringLiteral("recentFiles");

void save(const QList<RecentFile>& files)
{
    KSettings settings;
    // Otherwise entries of a longer former array could stay behind.
    settings.remove(listName);
    settings.beginWriteArray(listName, files.size());
    for (int i = 0; i < files.size(); ++i) {
        settings.setArrayIndex(i);
        settings.setValue(QStringLiteral("application"), files[i].application);
        settings.setValue(QStringLiteral("path"), files[i].path);
        settings.setValue(QStringLiteral("time"), files[i].time.toMSecsSinceEpoch());
    }
    settings.endArray();
}
} // namespace

QList<RecentFile> recentFiles(int kind, int atMost)
{
    QList<RecentFile> files;
    if (kind != RecentDocuments)
        return files;
    KSettings settings;
    // The smallest bound wins: 60 stored and 2 asked for give 2. Zero or less gives an empty list.
    const int count = std::min({settings.beginReadArray(listName), atMost, LongestList});
    for (int i = 0; i < count; ++i) {
        settings.setArrayIndex(i);
        const QString path = settings.value(QStringLiteral("path")).toString();
        const qint64 time = settings.value(QStringLiteral("time")).toLongLong();
        files.append({settings.value(QStringLiteral("application")).toString(), QFileInfo(path).fileName(), path,
                      QDateTime::fromMSecsSinceEpoch(time)});
    }
    return files;
}

void addRecentFile(const QString& path)
{
    if (path.isEmpty())
        return;
    const QFileInfo info(path);
    // Paths are compared as full texts, so a relative one has to be completed first. Links are not
    // resolved.
    const QString full = info.absoluteFilePath();
    QList<RecentFile> files = recentFiles(RecentDocuments);
    files.erase(std::remove_if(files.begin(), files.end(), [&](const RecentFile& file) { return file.path == full; }),
                files.end());
    files.prepend({ovrt::appName(), info.fileName(), full, QDateTime::currentDateTime()});
    // A new path on top of 100 others makes 101, and the oldest, at the end, is dropped.
    save(files.mid(0, LongestList));
}
