/*
 * Finds pictures of play buttons by name, first in the user's folder, then in the module's
 * resources, and falls back to the disc. Lookups go through one static map keyed by path, which
 * notices changed files by their time. folderOfPlayButtons copies into the user's folder what it
 * lacks.
 */
#include "zenpando/effects/mediacover/play_buttons.h"

#include "zenpando/web/utils/local_folders.h"

#include "host/runtime/localpaths.h"

#include <QDateTime>
#include <QDir>
#include <QFileInfo>
#include <QHash>

namespace
{

const QString ownFolder = QStringLiteral(":/mediacover/buttons/");
const QString plainButton = QStringLiteral("disc");
const QString suffix = QStringLiteral(".png");
constexpr int largestSide = 1024; // pixels

struct KeptImage {
    QDateTime changed;
    QImage image;
};

// Null for what is no picture of a sensible size. Kept until the file changes: covers are painted often.
QImage imageIn(const QString& path)
{
    static QHash<QString, KeptImage> images;
    const QFileInfo file(path);
    if (!file.exists())
        return {};
    const auto known = images.constFind(path);
    if (known != images.constEnd() && known->changed == file.lastModified())
        return known->image;
    QImage image(path);
    // Exactly 1024 still passes. Larger or unreadable pictures are kept as null images, so a bad
    // file isn't decoded again at each painting.
    if (image.width() > largestSide || image.height() > largestSide)
        image = {};
    images.insert(path, {file.lastModified(), image});
    return image;
}

} // namespace

QImage playButton(const QString& name)
{
    const QString file = name + suffix;
    // The check sees the name with its suffix, before a path is built; a refused name gets the
    // plain button.
    if (!name.isEmpty() && LocalPaths::plainName(file))
        for (const QString& folder : {getMediaCoverButtonDir(), ownFolder})
            if (const QImage image = imageIn(folder + file); !image.isNull())
                return image;
    return imageIn(ownFolder + plainButton + suffix);
}

QString folderOfPlayButtons()
{
    const QString folder = getMediaCoverButtonDir();
    // Files that are already there stay, so a picture the user has replaced isn't overwritten.
    for (const QString& name : QDir(ownFolder).entryList())
        if (!QFileInfo::exists(folder + name) && QFile::copy(ownFolder + name, folder + name))
            QFile::setPermissions(folder + name, QFile::ReadOwner | QFile::WriteOwner); // resources can't be written
    return folder;
}
