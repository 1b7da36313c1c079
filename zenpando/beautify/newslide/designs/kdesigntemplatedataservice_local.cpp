/*
 * Finds the installed designs whose thumbnail can be read, keeps a PNG of each in a cache folder,
 * and hands them out page by page as base64 text with the design's path.
 */
#include "zenpando/beautify/newslide/designs/kdesigntemplatedataservice.h"

#include "zenpando/document/base/temporary_files.h"
#include "zenpando/web/utils/local_folders.h"

#include "host/document/installeddesigns.h"
#include "host/package/package.h"

#include <QDir>
#include <QFileInfo>

const QVector<LocalDesign>& KDesignTemplateDataService::localDesignList()
{
    // An empty list counts as not yet searched, so the search runs again on each call until it
    // finds a design.
    if (!m_localDesigns.isEmpty())
        return m_localDesigns;
    const QDir thumbnails(getOnlineTemplateCacheDir() + QStringLiteral("local"));
    thumbnails.mkpath(QStringLiteral("."));
    for (const QString& path : installedDesigns()) {
        const QString name = QFileInfo(path).completeBaseName();
        const QString thumbnail = thumbnails.filePath(name + QStringLiteral(".png"));
        // Unreadable thumbnail data gives a null image, which save() refuses, so such a design is
        // left out.
        if (QImage::fromData(package::readThumbnail(path)).save(thumbnail))
            m_localDesigns.append({name, path, thumbnail});
    }
    return m_localDesigns;
}

QVariantList KDesignTemplateDataService::localDesignThumbnails(int page, int pageSize)
{
    if (page < 1)
        return {};
    QVariantList list;
    // Pages count from 1: page 3 of size 10 starts at entry 20. mid() takes a negative length as
    // "all the rest", hence the floor of 0.
    for (const LocalDesign& design : localDesignList().mid((page - 1) * pageSize, std::max(pageSize, 0))) {
        const QByteArray png = BEAUTIFYDOCUMENT::saveImageToBuffer(QImage(design.thumbnailPath), "png");
        list.append(QVariantMap{{QStringLiteral("thumbPath"), QString::fromLatin1(png.toBase64())},
                                {QStringLiteral("templatePath"), design.path}});
    }
    return list;
}
