/*
 * Fetches the font files that a group lacks and installs them, one group at a time. m_awaited
 * holds a copy of each file still under way; when the last one has ended, the group is reported as
 * complete or failed. The group itself is held by pointer, so it must live until then or until
 * stop().
 */
#include "zenpando/theme/colorsfonts/coverfontdownloader.h"

#include "host/text/privatefonts.h"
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
    // Lies beside the archive and is deleted with its contents on return.
    const QTemporaryDir room(file.localPath + ".XXXXXX");
    QStringList files;
    if (room.isValid() && pomraUnzip(file.localPath, room.path(), &files) && !files.isEmpty()) {
        // QFile::rename() doesn't overwrite, so the old file has to go first.
        QFile::remove(file.ttfPath); // a damaged one from before
        QFile::rename(files.first(), file.ttfPath);
    }
    QFile::remove(file.localPath);
}

bool install(const FontFile& file)
{
    if (!file.ttfPath.isEmpty())
        unpack(file);
    if (!KFT_AddPrivateFont(file.fontPath()).isEmpty())
        return true;
    // Removed so that a file which can't be loaded isn't left behind as a font.
    QFile::remove(file.fontPath()); // it is none
    return false;
}

} // namespace

CoverFontDownloader::CoverFontDownloader()
{
    using Service = KBeautifyMultiOnlineDataServiceBaseEx;
    connect(&m_service, &Service::dataSuccess, this, &CoverFontDownloader::onDataSuccess);
    connect(&m_service, &Service::dataError, this, [this](int fileId) { endFile(fileId, false); });
    connect(&m_service, &Service::dataProgress, this, &CoverFontDownloader::onDataProgress);
}

void CoverFontDownloader::startGroup(FontGroup& group)
{
    const FontGroup* former = m_group && m_group != &group ? m_group : nullptr;
    if (former)
        stop();
    m_group = &group;
    for (const FontUse& font : group.fonts) {
        // Fonts that share a file cause one download, and starting the same group again doesn't
        // repeat those under way.
        if (!font.file || !font.file->needsDownload || m_awaited.contains(font.file->id))
            continue;
        const FontFile& file = *m_awaited.insert(font.file->id, *font.file);
        m_service.downloadFile(file.id, file.url, file.localPath, QStringLiteral("Font Downloader"), file.md5);
    }
    // Emitted last, when the new group is already in place for whoever reacts.
    if (former)
        emit groupDownloadError(former->id);
}

void CoverFontDownloader::stop()
{
    m_service.resetDownloads();
    // Late reports for these files then find no entry and are ignored.
    m_awaited.clear();
    m_group = nullptr;
}

void CoverFontDownloader::onDataSuccess(int fileId)
{
    // The copy stays valid even if the entry goes away during the installation.
    if (const auto file = m_awaited.constFind(fileId); file != m_awaited.constEnd())
        endFile(fileId, install(FontFile(*file)));
}

void CoverFontDownloader::onDataProgress(int percent)
{
    if (m_group)
        emit fontDownloadProgress(m_group->id, percent);
}

void CoverFontDownloader::endFile(int fileId, bool isThere)
{
    // Also keeps m_group from being null below: it is set as long as files are awaited.
    if (m_awaited.remove(fileId) == 0)
        return;
    for (FontUse& font : m_group->fonts)
        if (isThere && font.file && font.file->id == fileId)
            font.file->needsDownload = false;
    if (!m_awaited.isEmpty())
        return;
    // Cleared before the signals, so a receiver can start another group at once.
    FontGroup* group = std::exchange(m_group, nullptr);
    group->updatePending();
    if (group->pending)
        emit groupDownloadError(group->id);
    else
        emit groupDownloadSuccess(group->id);
}

} // namespace internal
