#include "zenpando/theme/colorsfonts/coverfontdownloader.h"

#include "host/text/privatefonts.h"
#include "zenpando/theme/colorsfonts/fontstore.h"
#include "zenpando/web/utils/local_folders.h"

#include <QFile>
#include <QTemporaryDir>

namespace internal
{

namespace
{

// The font is the archive's first file. The others never reach the folder, where they could replace other fonts.
void unpack(const FontFile& file)
{
    const QTemporaryDir room(file.localPath + ".XXXXXX");
    QStringList files;
    if (room.isValid() && pomraUnzip(file.localPath, room.path(), &files) && !files.isEmpty())
        QFile::rename(files.first(), file.ttfPath);
    QFile::remove(file.localPath);
}

void install(const FontFile& file)
{
    if (!file.ttfPath.isEmpty())
        unpack(file);
    if (KFT_AddPrivateFont(file.fontPath()).isEmpty())
        QFile::remove(file.fontPath()); // else it would count as fetched for ever
}

} // namespace

CoverFontDownloader::CoverFontDownloader()
{
    using Service = KBeautifyMultiOnlineDataServiceBaseEx;
    connect(&m_service, &Service::dataSuccess, this, &CoverFontDownloader::onDataSuccess);
    connect(&m_service, &Service::dataError, this, &CoverFontDownloader::onDataError);
    connect(&m_service, &Service::dataProgress, this, &CoverFontDownloader::onDataProgress);
}

void CoverFontDownloader::startGroup(FontGroup& group)
{
    stop();
    m_group = &group;
    for (const FontUse& font : group.fonts) {
        FontFile* file = font.file;
        if (!file || !file->needsDownload || m_awaited.contains(file->id))
            continue;
        m_awaited.insert(file->id, file);
        m_service.downloadFile(file->id, file->url, file->localPath, QStringLiteral("Font Downloader"), file->md5);
    }
}

void CoverFontDownloader::stop()
{
    m_service.resetDownloads();
    m_awaited.clear();
    m_group = nullptr;
}

void CoverFontDownloader::onDataSuccess(int fileId)
{
    FontFile* file = m_awaited.take(fileId);
    if (!file)
        return;
    file->needsDownload = false;
    install(*file);
    endGroupWhenDone();
}

void CoverFontDownloader::onDataError(int fileId)
{
    if (m_awaited.remove(fileId))
        endGroupWhenDone();
}

void CoverFontDownloader::onDataProgress(int percent)
{
    if (m_group)
        emit fontDownloadProgress(m_group->id, percent);
}

void CoverFontDownloader::endGroupWhenDone()
{
    if (!m_awaited.isEmpty())
        return;
    FontGroup* group = std::exchange(m_group, nullptr);
    group->updatePending();
    if (group->pending)
        emit groupDownloadError(group->id);
    else
        emit groupDownloadSuccess(group->id);
}

} // namespace internal
