#include "zenpando/theme/template/download/cloudtemplatememory.h"

#include "host/runtime/kxloggerlite.h"
#include "zenpando/web/utils/kxnetworkmanager.h"
#include "zenpando/web/utils/signing.h"

#include <algorithm>

namespace slide_theme
{

namespace
{

constexpr int silenceMs = 10000;
constexpr int mostReservedBytes = 32 << 20; // the announced size comes from outside

bool hasSum(const QByteArray& bytes, const QString& md5)
{
    return md5.compare(QLatin1String(md5Hex(bytes)), Qt::CaseInsensitive) == 0;
}

void logError(const QString& text)
{
    KxLoggerLite::writeError(QStringLiteral("zenpando"), text);
}

} // namespace

CloudTemplateMemoryDownloader::~CloudTemplateMemoryDownloader()
{
    if (m_reply)
        m_reply->disconnect(this); // ending it tells of progress
}

bool CloudTemplateMemoryDownloader::start(const QString& url, int fileSize)
{
    KxNetworkManager* network = KxNetworkManager::instance();
    m_reply = network ? network->get(QNetworkRequest(QUrl(url))) : nullptr;
    if (!m_reply)
        return false;
    m_buffer.reserve(std::clamp(fileSize, 0, mostReservedBytes));
    m_access = std::make_unique<KCommonHttpAccess>(m_reply, QString(), silenceMs);
    connect(m_reply, &QNetworkReply::downloadProgress, this, &CloudTemplateMemoryDownloader::onProgress);
    connect(m_access.get(), &KCommonHttpAccess::done, this, &CloudTemplateMemoryDownloader::onDone);
    m_access->go();
    return true;
}

bool CloudTemplateMemoryDownloader::stopTimer()
{
    return m_access && m_access->stopTimer();
}

void CloudTemplateMemoryDownloader::startTimer()
{
    if (m_access)
        m_access->startTimer();
}

void CloudTemplateMemoryDownloader::onProgress(qint64 received, qint64 total)
{
    if (!m_reply->isOpen())
        return;
    m_access->startTimer();
    m_buffer += m_reply->readAll();
    emit progress(total, received);
}

void CloudTemplateMemoryDownloader::onDone()
{
    if (!m_access->isTimeout() && !m_access->isNetworkError())
        return emit success(m_buffer + m_access->rawResult());
    logError(QStringLiteral("CloudTemplateMemoryDownloader %1, url : %2")
                 .arg(m_access->isTimeout()
                          ? QStringLiteral("timeout")
                          : "downloadError, networkError: " + QString::number(m_access->networkError()),
                      m_reply ? m_reply->url().toString() : QString()));
    emit failure();
}

void CloudTemplateMemory::start()
{
    m_bytes.clear();
    if (takeFromCache())
        return tellEnd(true);

    m_downloader = std::make_unique<CloudTemplateMemoryDownloader>();
    connect(m_downloader.get(), &CloudTemplateMemoryDownloader::success, this, [this](const QByteArray& bytes) {
        m_bytes = bytes;
        tellEnd(m_source.md5.isEmpty() || hasSum(bytes, m_source.md5));
    });
    connect(m_downloader.get(), &CloudTemplateMemoryDownloader::failure, this, [this] { tellEnd(false); });
    connect(m_downloader.get(), &CloudTemplateMemoryDownloader::progress, this, &CloudTemplateMemory::tellProgress);
    if (!m_downloader->start(m_source.url, m_source.fileSize))
        tellEnd(false);
}

bool CloudTemplateMemory::takeFromCache()
{
    cache::ICloudTemplateCache& recent = cache::CloudTemplateCache::instance();
    bool isFound = false;
    const cache::CloudTemplateCacheEntry entry = recent.find(m_source.key, &isFound);
    if (!isFound || !hasSum(entry.data, m_source.md5)) {
        recent.remove(m_source.key);
        return false;
    }
    m_bytes = entry.data;
    m_source.fileKey = entry.fileKey;
    return true;
}

void CloudTemplateMemory::abandon()
{
    m_downloader.reset();
}

TemplataData CloudTemplateMemory::open() const
{
    TemplataData data;
    data.setFileData(m_bytes, m_source.fileKey);
    return data;
}

void CloudTemplateMemory::keep()
{
    if (!m_source.isCustom)
        cache::CloudTemplateCache::instance().insert(m_source.key, {m_bytes, m_source.fileKey});
}

void CloudTemplateMemory::discard()
{
    m_bytes.clear();
}

} // namespace slide_theme
